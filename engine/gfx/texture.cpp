#include "engine/gfx/texture.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "engine/assets/packaged_files.h"
#include "engine/base/errors.h"
#include "engine/gfx/image.h"

namespace engine {
namespace {

GraphicsHandle MakeTexture() {
    GLuint number = 0;
    glGenTextures(1, &number);
    return {number, [](std::uint32_t used) { glDeleteTextures(1, &used); }};
}

void SetParameters(std::initializer_list<std::pair<GLenum, GLint>> parameters) {
    for (const auto& [name, value] : parameters) glTexParameteri(GL_TEXTURE_2D, name, value);
}

}  // namespace

Texture::Texture(std::string name, TextureFormat format, int width, int height)
    : name_(std::move(name)), format_(format), width_(width), height_(height) {
    if (!GraphicsHandle::CanDraw()) return;
    handle_ = MakeTexture();
    glBindTexture(GL_TEXTURE_2D, handle_.Number());
    glTexStorage2D(GL_TEXTURE_2D, 1, format == TextureFormat::Color ? GL_RGBA8 : GL_R8, width, height);
    SetParameters({{GL_TEXTURE_MIN_FILTER, GL_LINEAR},
                   {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                   {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE},
                   {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE}});
}

Texture::Texture(std::string name, const Image& image)
    : Texture(std::move(name), TextureFormat::Color, image.width, image.height) {
    Update(0, 0, width_, height_, image.pixels.data());
}

std::shared_ptr<Texture> Texture::Load(const std::string& path, float scale) {
    const std::optional<Image> image = Image::Load(path, scale);
    return image ? std::make_shared<Texture>(path, *image) : nullptr;
}

std::shared_ptr<Texture> Texture::LoadPackaged(const std::string& path) {
    for (const char* extension : {".png", ".jpg", ".svg"}) {
        const auto file = ReadPackagedFile(path + extension);
        if (!file) continue;
        const auto image = Image::Decode(*file, path + extension);
        return image ? std::make_shared<Texture>(path, *image) : nullptr;
    }
    return nullptr;
}

std::shared_ptr<Texture> Texture::White(std::string name) {
    Image pixel(1, 1);
    pixel.pixels.assign(4, 255);
    return std::make_shared<Texture>(std::move(name), pixel);
}

int Texture::LargestSide() {
    GLint side = 4096;
    if (GraphicsHandle::CanDraw()) glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
    return std::min(side, 4096);
}

void Texture::Update(int x, int y, int width, int height, const std::uint8_t* pixels, int rowLength) {
    if (x < 0 || y < 0 || width < 0 || height < 0 || x + width > width_ || y + height > height_) {
        throw EngineException("The update leaves the texture " + name_);
    }
    if (!handle_.Number()) return;
    glBindTexture(GL_TEXTURE_2D, handle_.Number());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, rowLength);
    const GLenum format = format_ == TextureFormat::Color ? GL_RGBA : GL_RED;
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, format, GL_UNSIGNED_BYTE, pixels);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

void Texture::SetWrap(TextureWrap wrap) {
    wrap_ = wrap;
    if (!handle_.Number()) return;
    const GLint mode = wrap == TextureWrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
    glBindTexture(GL_TEXTURE_2D, handle_.Number());
    SetParameters({{GL_TEXTURE_WRAP_S, mode}, {GL_TEXTURE_WRAP_T, mode}});
}

}  // namespace engine
