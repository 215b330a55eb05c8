#include "engine/gfx/image.h"

#include <SDL.h>
#include <SDL_image.h>

#include <cstring>
#include <memory>

#include "engine/console/console.h"
#include "engine/files/files.h"
#include "engine/gfx/svg_picture.h"

namespace engine {
namespace {

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

std::nullopt_t Refuse(const std::string& name, const std::string& problem) {
    LogError("The picture " + name + " " + problem);
    return std::nullopt;
}

/// Small files can claim to be huge pictures: the size is looked up before anything is unpacked.
struct PictureSize {
    int width = 0, height = 0;

    bool IsKnown() const { return width > 0 && height > 0; }
    bool IsAllowed() const { return width <= Image::MaxSide && height <= Image::MaxSide; }
};

int BigEndian(const std::uint8_t* bytes) { return bytes[0] << 8 | bytes[1]; }

/// The header must come first: whoever looked for it further behind could miss the one that the library takes.
PictureSize SizeOfPng(std::span<const std::uint8_t> file) {
    if (file.size() < 24 || std::memcmp(&file[12], "IHDR", 4) != 0) return {};
    const bool isHuge = BigEndian(&file[16]) || BigEndian(&file[20]);
    return isHuge ? PictureSize{1 << 16, 1 << 16} : PictureSize{BigEndian(&file[18]), BigEndian(&file[22])};
}

/// Passes over stray bytes between the segments, as the library does.
PictureSize SizeOfJpeg(std::span<const std::uint8_t> file) {
    for (std::size_t at = 2;;) {
        while (at < file.size() && file[at] != 0xFF) ++at;
        while (at < file.size() && file[at] == 0xFF) ++at;
        if (at + 8 > file.size()) return {};
        const std::uint8_t marker = file[at++];
        const bool hasContent = marker > 0x01 && (marker < 0xD0 || marker > 0xD9);
        const bool isFrame = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
        if (isFrame) return {BigEndian(&file[at + 5]), BigEndian(&file[at + 3])};
        if (hasContent) at += std::size_t(BigEndian(&file[at]));
    }
}

/// A JPEG that was cut off is unpacked all the same, with a grey end. Small pictures inside it end like the whole one,
/// but near its beginning.
bool IsWholeJpeg(std::string_view file) {
    const std::size_t end = file.rfind("\xFF\xD9");
    return end != file.npos && file.size() - end < 4096;
}

struct FileKind {
    PictureSize size;
    SDL_Surface* (*load)(SDL_RWops*) = nullptr;
};

FileKind KindOfFile(std::span<const std::uint8_t> file) {
    if (file.size() > 2 && file[0] == 0xFF && file[1] == 0xD8) return {SizeOfJpeg(file), IMG_LoadJPG_RW};
    if (file.size() > 2 && file[0] == 0x89 && file[1] == 'P') return {SizeOfPng(file), IMG_LoadPNG_RW};
    return {};
}

std::uint8_t Multiply(int color, int alpha) { return std::uint8_t((color * alpha + 127) / 255); }
std::uint8_t Divide(int color, int alpha) { return std::uint8_t(std::min(255, (color * 255 + alpha / 2) / alpha)); }

Image FromSurface(const SDL_Surface& surface) {
    Image image(surface.w, surface.h);
    for (int y = 0; y < image.height; ++y) {
        const auto* from = static_cast<const std::uint8_t*>(surface.pixels) + std::size_t(y) * surface.pitch;
        std::uint8_t* to = image.At(0, image.height - 1 - y);
        for (const std::uint8_t* end = from + std::size_t(image.width) * 4; from < end; from += 4, to += 4) {
            const std::uint8_t alpha = from[3];
            for (int i = 0; i < 3; ++i) to[i] = alpha == 255 ? from[i] : Multiply(from[i], alpha);
            to[3] = alpha;
        }
    }
    return image;
}

Surface ToSurface(const Image& image) {
    Surface surface(SDL_CreateRGBSurfaceWithFormat(0, image.width, image.height, 32, SDL_PIXELFORMAT_RGBA32));
    for (int y = 0; surface && y < image.height; ++y) {
        const std::uint8_t* from = image.At(0, image.height - 1 - y);
        auto* to = static_cast<std::uint8_t*>(surface->pixels) + std::size_t(y) * surface->pitch;
        for (const std::uint8_t* end = from + std::size_t(image.width) * 4; from < end; from += 4, to += 4) {
            for (int i = 0; i < 3; ++i) to[i] = from[3] ? Divide(from[i], from[3]) : 0;
            to[3] = from[3];
        }
    }
    return surface;
}

std::size_t Append(SDL_RWops* stream, const void* data, std::size_t size, std::size_t count) {
    static_cast<std::string*>(stream->hidden.unknown.data1)->append(static_cast<const char*>(data), size * count);
    return count;
}

}  // namespace

std::optional<Image> Image::Load(const std::string& path, float scale) {
    const std::optional<std::string> file = ReadWholeFile(path);
    if (!file) return Refuse(path, "can't be read");
    return Decode({reinterpret_cast<const std::uint8_t*>(file->data()), file->size()}, path, scale);
}

std::optional<Image> Image::Decode(std::span<const std::uint8_t> file, const std::string& name, float scale) {
    static const int libraries = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    std::optional<SvgPicture> svg;
    FileKind kind = KindOfFile(file);
    if (text.starts_with('<') && (svg = SvgPicture::Scale(text, scale))) {
        file = {reinterpret_cast<const std::uint8_t*>(svg->text.data()), svg->text.size()};
        kind = {{svg->width, svg->height}, IMG_LoadSVG_RW};
    }
    if (!kind.load || !libraries) return Refuse(name, "is no PNG, JPEG or SVG with a size");
    if (!kind.size.IsKnown()) return Refuse(name, "is broken: it tells no size");
    if (!kind.size.IsAllowed()) return Refuse(name, "is too large");
    if (kind.load == IMG_LoadJPG_RW && !IsWholeJpeg(text)) return Refuse(name, "is cut off");

    SDL_RWops* stream = SDL_RWFromConstMem(file.data(), int(file.size()));
    Surface surface(stream ? kind.load(stream) : nullptr);
    if (stream) SDL_RWclose(stream);
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32) {
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    }
    if (!surface) return Refuse(name, std::string("is broken: ") + SDL_GetError());
    Image image = FromSurface(*surface);
    if (svg) image.content = svg->size;
    return image;
}

std::optional<std::string> Image::EncodePng() const {
    std::string file;
    const Surface surface = ToSurface(*this);
    SDL_RWops* stream = SDL_AllocRW();
    bool isPacked = false;
    if (surface && stream) {
        stream->write = Append;
        stream->hidden.unknown.data1 = &file;
        isPacked = IMG_SavePNG_RW(surface.get(), stream, 0) == 0;
    }
    SDL_FreeRW(stream);
    return isPacked ? std::optional(std::move(file)) : std::nullopt;
}

bool Image::SavePng(const std::string& path) const {
    const auto file = EncodePng();
    const FileProblem problem = file ? ReplaceFile(path, *file, FileSafety::Crash) : SDL_GetError();
    if (problem) LogError("The picture " + path + " can't be written: " + *problem);
    return !problem;
}

}  // namespace engine
