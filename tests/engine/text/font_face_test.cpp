#include "engine/text/font_face.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/text/font_library.h"
#include "tests/support/files.h"

namespace engine {
namespace {

std::string FindFont(const std::string& name) {
    for (const std::string& folder : FontLibrary::SystemFolders()) {
        std::error_code missing;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing))
            if (entry.path().filename() == name) return entry.path();
    }
    return {};
}

// Its list of tables claims to be longer than the file: the library that shapes text refuses such a font, the one that
// draws it doesn't.
TEST(FontFace, SurvivesADamagedFile) {
    const test_support::TemporaryFolder folder;
    std::string font = test_support::ReadFile(FindFont("DejaVuSans.ttf"));
    ASSERT_GT(font.size(), 100'000u);
    font[4] = font[5] = '\xff';
    test_support::WriteFile(folder / "damaged.ttf", font);
    FontFace face(folder / "damaged.ttf", 0, 1);
    if (!face.Open()) GTEST_SKIP() << "refused by both";
    EXPECT_FALSE(face.Has('a'));
    for (std::uint32_t glyph = 0; glyph < 100; ++glyph) face.Outline(glyph);
}

}  // namespace
}  // namespace engine
