/*
 * Decodes pictures on several threads, packs them with margins onto shared pages and copies their
 * pixels there. Places stay in the order of the files throughout, so one index serves file, image
 * and place. The result can be written to a file headed by a key made from the input and a hash of
 * the rest; loading checks both before it uses anything else. Save and Load have to agree on the
 * order and layout of what they write and read.
 */
#include "engine/gfx/packed_pictures.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <numeric>
#include <thread>

#include "engine/console/console.h"
#include "engine/files/files.h"
#include "engine/gfx/rect_packer.h"

namespace engine {
namespace {

constexpr int BothMargins = 2 * PackedPictures::Margin;

using Place = PackedPictures::Place;

/// An SVG takes its time, so all processors help.
std::vector<std::optional<Image>> DrawAll(const std::vector<PictureFile>& files) {
    // Sized up front, so that each thread writes to slots of its own and needs no lock.
    std::vector<std::optional<Image>> images(files.size());
    std::atomic<std::size_t> next{0};
    const auto work = [&] {
        // The atomic counter hands out each index once, so a slow picture holds up one thread
        // while the others go on.
        for (std::size_t i = next++; i < files.size(); i = next++) {
            images[i] = Image::Decode(files[i].content, files[i].name, files[i].scale);
        }
    };
    std::vector<std::jthread> helpers;
    // Counts from 1 because the calling thread works too. Where the number of processors is
    // unknown and reported as 0, it does everything alone.
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i) helpers.emplace_back(work);
    work();
    return images;
}

/// Finds room for the pictures, the highest first, on pages of the smallest width that holds them all.
std::vector<Image> MakePages(std::vector<Place>& places, int largestSide) {
    std::vector<Place*> order;
    std::int64_t area = 0;
    for (Place& place : places) {
        // A picture that couldn't be decoded has width 0 and keeps page -1.
        if (place.width == 0) continue;
        order.push_back(&place);
        area += std::int64_t(place.width + BothMargins) * (place.height + BothMargins);
    }
    // Stable, so pictures of equal height keep the order of the files.
    std::stable_sort(order.begin(), order.end(), [](auto* a, auto* b) { return a->height > b->height; });
    // Three pictures of 100 × 50 take 3 × 102 × 52 = 15912 pixels with margins; 64 × 64 is too
    // small, so the side becomes 128.
    int side = 64;
    while (side < largestSide && std::int64_t(side) * side < area) side *= 2;

    std::vector<RectPacker> packers;
    std::vector<int> widths;
    for (Place* place : order) {
        const int width = place->width + BothMargins, height = place->height + BothMargins;
        std::optional<RectPacker::Spot> spot;
        // Tries the pages from the first on. When none has room, a new one is opened that is at
        // least as large as this picture with its margins.
        for (std::size_t page = 0; !spot; ++page) {
            if (page == packers.size()) {
                widths.push_back(std::max(side, width));
                packers.emplace_back(widths.back(), std::max(largestSide, height));
            }
            spot = packers[page].Add(width, height);
            place->page = std::int32_t(page);
        }
        // The spot includes the margins, so a spot at 0, 0 puts the picture itself at 1, 1.
        place->x = spot->x + PackedPictures::Margin;
        place->y = spot->y + PackedPictures::Margin;
    }
    std::vector<Image> pages;
    // Pages are cut to the height in use, however much the packer was allowed.
    for (std::size_t i = 0; i < packers.size(); ++i) pages.emplace_back(widths[i], packers[i].UsedHeight());
    return pages;
}

void Copy(const Image& image, Image& page, const Place& place, bool withOppositeEdges) {
    const int margin = withOppositeEdges ? PackedPictures::Margin : 0;
    for (int y = -margin; y < image.height + margin; ++y) {
        // Wraps the margin rows round: with a height of 4, row -1 reads row 3 and row 4 reads row
        // 0. The two single pixels below do the same for columns, and so for the corners too.
        const int row = (y + image.height) % image.height;
        std::memcpy(page.At(place.x, place.y + y), image.At(0, row), std::size_t(image.width) * 4);
        if (margin == 0) continue;
        std::memcpy(page.At(place.x - 1, place.y + y), image.At(image.width - 1, row), 4);
        std::memcpy(page.At(place.x + image.width, place.y + y), image.At(0, row), 4);
    }
}

std::uint64_t Hash(std::string_view text) { return std::hash<std::string_view>()(text); }

/// Differs when anything about the pictures does, or the way they are drawn.
std::uint64_t KeyOf(const std::vector<PictureFile>& files) {
    constexpr std::uint64_t Version = 1;
    // Multiplying by 31 at each step makes the order of the files count, as places are stored by
    // position alone.
    return std::accumulate(files.begin(), files.end(), Version, [](std::uint64_t key, const PictureFile& file) {
        const std::string settings = file.name + '\n' + std::to_string(file.scale) + (file.tiled ? "tiled" : "");
        return (key * 31 + Hash(settings)) * 31 + Hash(file.content);
    });
}

template <class T>
void Write(std::string& out, const T* data, std::size_t count) {
    // Raw bytes, so T must be trivially copyable and a file is tied to the byte order and struct
    // layout it was written with.
    out.append(reinterpret_cast<const char*>(data), count * sizeof(T));
}

/// False when there isn't enough left.
template <class T>
bool Read(std::string_view& in, T* data, std::size_t count) {
    // On failure the view stays where it was; on success it moves past what was read.
    if (in.size() < count * sizeof(T)) return false;
    std::memcpy(data, in.data(), count * sizeof(T));
    in.remove_prefix(count * sizeof(T));
    return true;
}

/// Drawn pictures are mostly plain areas: as runs of equal pixels they take a small part of the time to read.
struct Run {
    std::uint32_t pixel = 0;
    std::uint32_t length = 0;
};

void WriteRuns(std::string& out, const std::vector<std::uint8_t>& pixels) {
    Run run;
    for (std::size_t i = 0; i < pixels.size(); i += 4) {
        std::uint32_t pixel = 0;
        std::memcpy(&pixel, &pixels[i], 4);
        // The length check keeps the empty run before the first pixel from being written. Pixels A
        // A A B give the runs (A, 3) and (B, 1).
        if (run.length > 0 && run.pixel != pixel) {
            Write(out, &run, 1);
            run.length = 0;
        }
        run = {pixel, run.length + 1};
    }
    // The last run is still open when the loop ends.
    Write(out, &run, 1);
}

/// False when they don't fill the pixels exactly.
bool ReadRuns(std::string_view& in, std::vector<std::uint8_t>& pixels) {
    std::size_t at = 0;
    for (Run run; at < pixels.size(); at += std::size_t(run.length) * 4) {
        // Checked before any pixel is written: with 8 bytes left to fill, a run of 3 is refused.
        // So a success ends exactly at the page's end, with the view at whatever follows.
        if (!Read(in, &run, 1) || run.length > (pixels.size() - at) / 4) return false;
        // New pixels are transparent already.
        for (std::size_t i = 0; run.pixel && i < run.length; ++i) std::memcpy(&pixels[at + i * 4], &run.pixel, 4);
    }
    return true;
}

}  // namespace

PackedPictures PackedPictures::Draw(const std::vector<PictureFile>& files, int side) {
    const std::vector<std::optional<Image>> images = DrawAll(files);
    PackedPictures result;
    for (const std::optional<Image>& image : images) {
        // Page, x and y are provisional here; MakePages fills them in through pointers, without
        // reordering the list.
        result.places.push_back(image ? Place{-1, 0, 0, image->width, image->height, image->content} : Place{});
    }
    result.pages = MakePages(result.places, side);
    for (std::size_t i = 0; i < files.size(); ++i) {
        const Place& place = result.places[i];
        if (images[i]) Copy(*images[i], result.pages[std::size_t(place.page)], place, files[i].tiled);
    }
    return result;
}

// The file: key, hash of all that follows, places, then size and pixels of each page.

std::optional<PackedPictures> PackedPictures::Load(const std::string& path, const std::vector<PictureFile>& files) {
    const std::optional<std::string> file = ReadWholeFile(path);
    std::string_view rest = file ? *file : std::string_view();
    std::uint64_t key = 0, hash = 0;
    // The order matters: reading the hash takes it off the view, so what is hashed for comparison
    // is just what follows it. A missing file is an empty view and fails at the first read.
    if (!Read(rest, &key, 1) || key != KeyOf(files) || !Read(rest, &hash, 1) || hash != Hash(rest)) return std::nullopt;

    PackedPictures result;
    result.places.resize(files.size());
    // The number of places isn't stored; it comes from the files, which the key has matched by
    // now.
    if (!Read(rest, result.places.data(), files.size())) return std::nullopt;
    // The number of pages isn't stored either: reading stops when too little is left for another
    // size.
    for (std::int32_t size[2]; Read(rest, size, 2);) {
        if (!ReadRuns(rest, result.pages.emplace_back(size[0], size[1]).pixels)) return std::nullopt;
    }
    return result;
}

void PackedPictures::Save(const std::string& path, const std::vector<PictureFile>& files) const {
    std::string content;
    Write(content, places.data(), places.size());
    for (const Image& page : pages) {
        const std::int32_t size[2] = {page.width, page.height};
        Write(content, size, 2);
        WriteRuns(content, page.pixels);
    }
    // Hashed before the key and hash are put in front, as Load hashes only what comes after them.
    const std::uint64_t start[2] = {KeyOf(files), Hash(content)};
    content.insert(0, reinterpret_cast<const char*>(start), sizeof start);
    const FileProblem problem = ReplaceFile(path, content, FileSafety::Crash);
    // Failing to save only logs a warning, as the pictures in memory remain usable.
    if (problem) LogWarning("The drawn pictures can't be kept in " + path + ": " + *problem);
}

}  // namespace engine
