// Pictures that players and other people outside have made, some to do harm. Each comes over the usual way.

#include <sys/resource.h>

#include "tests/content/content_test.h"

namespace KestrowLib {
namespace {

using namespace std::string_literals;

std::string Repeated(const std::string& text, int times) {
    std::string all;
    while (times-- > 0) all += text;
    return all;
}

std::string BigEndian(std::uint32_t number) {
    std::string bytes;
    for (int shift = 24; shift >= 0; shift -= 8) bytes += char(number >> shift);
    return bytes;
}

/// A part of a PNG, with its length and digest.
std::string PngPart(const std::string& content) {
    std::uint32_t digest = ~0u;
    for (const char byte : content) {
        digest ^= std::uint8_t(byte);
        for (int bit = 0; bit < 8; ++bit) digest = digest >> 1 ^ (digest & 1 ? 0xedb88320 : 0);
    }
    return BigEndian(std::uint32_t(content.size()) - 4) + content + BigEndian(~digest);
}

/// One that says more about itself than anybody wants to know: eight megabytes in each text, packed into some thousand
/// bytes.
std::string WithPackedTexts(const std::string& png, int texts) {
    const std::string zeros = engine::Image(1000, 1990).EncodePng().value();
    std::string packed;
    for (std::size_t at = zeros.find("IDAT"); at != zeros.npos; at = zeros.find("IDAT", at + 4)) {
        const std::string length = zeros.substr(at - 4, 4);
        packed += zeros.substr(at + 4, std::size_t(std::uint8_t(length[2]) << 8 | std::uint8_t(length[3])));
    }
    const std::size_t head = png.find("IDAT") - 4;
    return png.substr(0, head) + Repeated(PngPart("zTXta\0\0"s + packed), texts) + png.substr(head);
}

/// A grey square in so many scans.
std::string Jpeg(int scans) {
    return "\xff\xd8\xff\xdb\0\x43\0"s + std::string(64, '\1') + "\xff\xc2\0\x0b\x08\0\x08\0\x08\1\1\x11\0"s +
           "\xff\xc4\0\x14\0\1"s + std::string(15, '\0') + "\7\xff\xda\0\x08\1\1\0\0\0\0\x48"s +
           "\xff\xc4\0\x14\x10\1"s + std::string(16, '\0') + Repeated("\xff\xda\0\x08\1\1\0\1\x3f\0\x7f"s, scans - 1) +
           "\xff\xd9"s;
}

/// A PNG of 4 x 4 points as far as that.
std::string PngHead(char colors) {
    return "\x89PNG\r\n\x1a\n" + PngPart("IHDR" + BigEndian(4) + BigEndian(4) + "\x08"s + colors + "\0\0\0"s);
}

/// Rows for a picture of four millions of points, under a header that tells of sixteen.
std::string WithTooManyRows() {
    const std::string large = engine::Image(2000, 2000).EncodePng().value();
    return PngHead(6) + large.substr(large.find("IDAT") - 4);
}

class PicturesOfStrangers : public test_support::ContentTest {
protected:
    /// Its width; 0 when it is refused.
    int Fetch(const std::string& name) {
        std::optional<int> width;
        const DownloadController::ImageCompletion onAnswer(
            *this, [&](bool isThere, const DownloadController::TextureHandle& texture) {
                width = isThere ? texture.Data()->Data()->Width() : 0;
            });
        auto& downloads = *DownloadController::Instance();
        if (!downloads.Initialized()) downloads.Initialize("Lobby");
        downloads.DownloadImage(backend.Url("/content/" + name), CacheType::ExpireTime, 3600, onAnswer);
        EXPECT_TRUE(Until([&] { return width.has_value(); })) << name;
        return width.value_or(-1);
    }
    /// The most that the program has had since the last call, in megabytes.
    static int MostMemory() {
        rusage used{};
        getrusage(RUSAGE_SELF, &used);
        test_support::WriteFile("/proc/self/clear_refs", "5");
        return int(used.ru_maxrss / 1024);
    }
};

TEST_F(PicturesOfStrangers, AreShownOnlyWhenTheyAreSoonUnpacked) {
    const struct {
        const char* name;
        std::string file;
        int width;
    } cases[] = {
        {"an ordinary PNG", Png(), 4},
        {"an ordinary JPEG", Jpeg(10), 8},
        {"the largest", Png(4096, 1), 4096},
        {"one that is larger", Png(4097, 1), 0},
        {"one that is higher", Png(1, 4097), 0},
        {"a drawing without end",
         R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><path d="M0 0L9e9 9" stroke="red" )"
         R"(stroke-dasharray="1e-9"/></svg>)",
         0},
        {"a harmless drawing", R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>)", 0},
        {"thousands of scans", Jpeg(33'000), 0},
        {"packed texts", WithPackedTexts(Png(), 40), 4},
        {"one that ends too early", PngHead(0) + PngPart("tRNS\0\1"s), 0},
        {"one that goes on without an end", PngHead(6) + PngPart("IDAT\x78\x9c"s) + PngPart("IDAT"), 0},
        {"more rows than it tells", WithTooManyRows(), 0},
        {"more than a picture needs", Png() + std::string(17 << 20, 'x'), 0},
    };
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        SCOPED_TRACE(cases[i].name);
        const std::string name = std::to_string(i) + ".png";
        Serve(name, cases[i].file);
        MostMemory();
        const int before = MostMemory();
        EXPECT_EQ(Fetch(name), cases[i].width);
        EXPECT_LT(MostMemory() - before, 150);
        EXPECT_EQ(Requests(name), 1) << "no other try makes it better";
    }
}

}  // namespace
}  // namespace KestrowLib
