#include "engine/gfx/image.h"

#include <SDL.h>
#include <SDL_image.h>
#include <zlib.h>

#include <algorithm>
#include <array>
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
    bool IsWithin(int side) const { return width <= side && height <= side; }
};

std::uint32_t BigEndian(std::string_view bytes) {
    std::uint32_t number = 0;
    for (const char byte : bytes) number = number << 8 | std::uint8_t(byte);
    return number;
}

/// The header must come first: whoever looked for it further behind could miss the one that the library takes.
PictureSize SizeOfPng(std::string_view file) {
    if (file.size() < 24 || file.substr(12, 4) != "IHDR") return {};
    const auto side = [file](std::size_t at) { return int(std::min(BigEndian(file.substr(at, 4)), 1u << 16)); };
    return {side(16), side(20)};
}

constexpr std::size_t PngMark = 8, PngFrame = 12;  ///< the file's first bytes; length, name and digest of each part

/// Those in front of the end, as far as they are whole.
std::vector<std::string_view> PartsOfPng(std::string_view png) {
    std::vector<std::string_view> parts;
    for (std::size_t at = PngMark; at + PngFrame <= png.size(); at += parts.back().size()) {
        const std::uint32_t length = BigEndian(png.substr(at, 4));
        if (length > png.size() - at - PngFrame || png.substr(at + 4, 4) == "IEND") break;
        parts.push_back(png.substr(at, PngFrame + length));
    }
    return parts;
}

/// The picture alone. Texts and profiles beside it may be packed a thousandfold, and the library would unpack them all.
/// Where there is no end it would read the last part for ever.
std::string WithoutExtras(std::string_view png) {
    constexpr std::string_view Needed[] = {"IHDR", "PLTE", "tRNS", "IDAT"};
    std::string picture(png.substr(0, PngMark));
    for (const std::string_view part : PartsOfPng(png))
        if (std::ranges::find(Needed, part.substr(4, 4)) != std::end(Needed)) picture += part;
    return picture.append("\0\0\0\0IEND\xAE\x42\x60\x82", PngFrame);
}

/// The library unpacks also what comes behind the last row, and some megabytes may be packed gigabytes.
bool HoldsMoreThanItsRows(std::string_view png, const PictureSize& size) {
    const std::size_t most = (std::size_t(size.width) * 8 + 8) * (std::size_t(size.height) + 8);  // of any sort
    std::array<Bytef, 1 << 16> rows;
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) return true;
    for (const std::string_view part : PartsOfPng(png)) {
        if (part.substr(4, 4) != "IDAT" || stream.total_out > most) continue;
        std::string data(part.substr(8, part.size() - PngFrame));
        stream.next_in = reinterpret_cast<Bytef*>(data.data());
        stream.avail_in = uInt(data.size());
        do {
            stream.next_out = rows.data();
            stream.avail_out = uInt(rows.size());
        } while (inflate(&stream, Z_NO_FLUSH) == Z_OK && stream.total_out <= most);  // until it wants the next part
    }
    inflateEnd(&stream);
    return stream.total_out > most;
}

/// Passes over stray bytes between the segments, as the library does.
PictureSize SizeOfJpeg(std::string_view file) {
    for (std::size_t at = 2;;) {
        at = file.find_first_not_of('\xFF', std::min(file.find('\xFF', at), file.size()));
        if (at == file.npos || at + 8 > file.size()) return {};
        const auto marker = std::uint8_t(file[at++]);
        const bool hasContent = marker > 0x01 && (marker < 0xD0 || marker > 0xD9);
        const bool isFrame = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
        if (isFrame) return {int(BigEndian(file.substr(at + 5, 2))), int(BigEndian(file.substr(at + 3, 2)))};
        if (hasContent) at += BigEndian(file.substr(at, 2));
    }
}

/// Each scan goes over the whole picture once more, and may take a few bytes. Cameras write ten, and as many for each
/// small picture that lies inside. Nowhere else does their mark appear but by chance.
bool HasFewScans(std::string_view jpeg) {
    constexpr int Most = 100;
    int count = 0;
    for (std::size_t at = jpeg.find("\xFF\xDA"); at != jpeg.npos; at = jpeg.find("\xFF\xDA", at + 2)) ++count;
    return count <= Most;
}

/// A JPEG that was cut off is unpacked all the same, with a grey end. Small pictures inside it end like the whole one,
/// but near its beginning.
bool IsWholeJpeg(std::string_view file) {
    const std::size_t end = file.rfind("\xFF\xD9");
    return end != file.npos && file.size() - end < 4096;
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

std::optional<Image> Unpack(std::string_view file, SDL_Surface* (*load)(SDL_RWops*), const std::string& name) {
    SDL_RWops* stream = SDL_RWFromConstMem(file.data(), int(file.size()));
    Surface surface(stream ? load(stream) : nullptr);
    if (stream) SDL_RWclose(stream);
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32) {
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    }
    if (!surface) return Refuse(name, std::string("is broken: ") + SDL_GetError());
    return FromSurface(*surface);
}

std::optional<Image> DecodePixels(std::string_view file, const std::string& name, bool isFromOutside) {
    static const int libraries = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
    const bool isPng = file.starts_with("\x89PNG"), isJpeg = file.starts_with("\xFF\xD8");
    if (!libraries || !(isPng || isJpeg)) return Refuse(name, "is no PNG or JPEG");
    const PictureSize size = isPng ? SizeOfPng(file) : SizeOfJpeg(file);
    if (!size.IsKnown()) return Refuse(name, "is broken: it tells no size");
    if (!size.IsWithin(isFromOutside ? Image::MaxSideFromOutside : Image::MaxSide)) return Refuse(name, "is too large");
    if (isPng && isFromOutside && HoldsMoreThanItsRows(file, size)) return Refuse(name, "would take too long");
    if (isPng) return Unpack(WithoutExtras(file), IMG_LoadPNG_RW, name);
    if (!IsWholeJpeg(file)) return Refuse(name, "is cut off");
    if (!HasFewScans(file)) return Refuse(name, "would take too long");
    return Unpack(file, IMG_LoadJPG_RW, name);
}

}  // namespace

std::optional<Image> Image::Load(const std::string& path, float scale) {
    const std::optional<std::string> file = ReadWholeFile(path);
    if (!file) return Refuse(path, "can't be read");
    return Decode(*file, path, scale);
}

std::optional<Image> Image::Decode(std::string_view file, const std::string& name, float scale) {
    if (!file.starts_with('<')) return DecodePixels(file, name, false);
    const auto svg = SvgPicture::Scale(file, scale);
    if (!svg) return Refuse(name, "is an SVG without a size");
    if (!PictureSize{svg->width, svg->height}.IsWithin(MaxSide)) return Refuse(name, "is too large");
    std::optional<Image> image = Unpack(svg->text, IMG_LoadSVG_RW, name);
    if (image) image->content = svg->size;
    return image;
}

std::optional<Image> Image::DecodeFromOutside(std::string_view file, const std::string& name) {
    return DecodePixels(file, name, true);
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
