/*
 * Checks general helpers for paths, remainders, files, opening addresses and enumerations. File
 * and address helpers report trouble through their result or the console, so a captured console is
 * emptied and counted between steps. Addresses go to a recording system port in place of the real
 * one, which is put back afterwards.
 */
#include <gtest/gtest.h>

#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/collections/utils.h"
#include "client/base/util/engine/number_utils.h"
#include "client/base/util/text/file_utils.h"
#include "client/base/util/text/open_utils.h"
#include "client/base/util/text/path_utils.h"
#include "engine/ports/system_port.h"
#include "tests/support/console_capture.h"
#include "tests/support/files.h"

namespace KestrowLib::Utils {
namespace {

using engine::Table;

TEST(Utils, JoinsAndCleansPaths) {
    // A slash is added where the left side does not end in one; existing slashes are not merged.
    // Empty parts are skipped, so they don't make a path absolute.
    EXPECT_EQ(CombinePaths({"/data", "cache/", "/x.json"}), "/data/cache//x.json");
    EXPECT_EQ(CombinePaths({"", "a", "b"}), "a/b");
    EXPECT_EQ(CombinePaths({"/", "x"}), "/x");
    EXPECT_EQ(CombinePaths({"", ""}), "");
    EXPECT_EQ(CombinePaths({}), "");
    // The leading pro folder, doubled and outer slashes, dots, question marks and ampersands go;
    // the equals sign stays.
    EXPECT_EQ(CleanResourcePath("/pro/rooms//a.png?v=1&x/"), "rooms/apngv=1x");
    EXPECT_EQ(CleanResourcePath("a//"), "a");
    EXPECT_EQ(ToUnixPath("https://host//a/"), "https://host//a/");
}

TEST(Utils, RemaindersHaveTheSignOfTheDivisor) {
    EXPECT_EQ(Mod(-1, 3), 2);
    EXPECT_EQ(Mod(1, -3), -2);
    // 16777217 is 2^24 + 1, which a float can't hold; a detour through float would give 0.
    EXPECT_EQ(Mod(16777217, 2), 1);
    EXPECT_EQ(Mod(5, 0), 0);
    // The quotient does not fit into 32 bits, which makes the plain C++ remainder undefined.
    EXPECT_EQ(Mod(INT32_MIN, -1), 0);
    EXPECT_EQ(FMod(-1, 3), 2);
}

TEST(Utils, FilesKeepTheirContentWhenTheNewOneFails) {
    const test_support::TemporaryFolder folder;
    const std::string path = folder / "settings.json";
    test_support::ConsoleCapture console;
    EXPECT_FALSE(ReadTextFromFile(path));
    EXPECT_TRUE(console.Take().empty()) << "a missing file is no error";

    EXPECT_TRUE(WriteToFile(path, Table{{"name", "ñandú"}}, true));
    // With true the JSON is stored as Base64.
    EXPECT_EQ(ReadTextFromFile(path), "eyJuYW1lIjoiw7FhbmTDuiJ9");
    EXPECT_EQ(ReadHashFromFile(path, true), (Table{{"name", "ñandú"}}));
    // A colour has no JSON form. The write must fail before the old content is touched, which the
    // read after the copies confirms.
    EXPECT_FALSE(WriteToFile(path, Table{{"color", engine::Color()}}));
    EXPECT_FALSE(CopyTo(folder / "missing", path));
    // Copying a file onto itself succeeds and must not empty it first.
    EXPECT_TRUE(CopyTo(path, path));
    EXPECT_TRUE(ReadHashFromFile(path, true));
    // Of the two failures above, one is reported.
    EXPECT_EQ(console.Take().size(), 1u);

    std::istringstream input(std::string(70'000, 'x'));
    std::ostringstream output;
    CopyTo(input, output);
    // The input's str() returns its whole text even after it was read to the end.
    EXPECT_EQ(output.str(), input.str());

    test_support::WriteFile(path, "no Base64!");
    EXPECT_FALSE(ReadTextFromFile(path, true));
    // The missing parent folder is not created here, unlike in CreateDir below, which makes both
    // levels.
    EXPECT_FALSE(WriteToFile(folder / "missing/x", "text"));
    EXPECT_EQ(console.Take().size(), 2u);

    CreateDir(folder / "a", "a");
    EXPECT_TRUE(DirExists(folder / "a/a"));
    // Leaves a folder and its content in place.
    DeleteFile(folder / "a");
    EXPECT_TRUE(DirExists(folder / "a/a"));
}

// Records addresses instead of opening them and reports success.
class Desk : public engine::SystemPort {
public:
    bool OpenUrl(const std::string& url) override {
        opened.push_back(url);
        return true;
    }
    std::vector<std::string> opened;
};

TEST(Utils, OpensOnlyHarmlessAddresses) {
    const auto desk = std::make_shared<Desk>();
    // Returns the port in use so far. It is restored before the ASSERT below, which could leave
    // the test early.
    const auto former = engine::SystemPort::SetCurrent(desk);
    test_support::ConsoleCapture console;
    for (const char* url : {"file:///etc/passwd", "javascript:alert(1)", "--help", ""}) OpenInBrowser(url);
    EXPECT_TRUE(desk->opened.empty());
    EXPECT_EQ(console.Take().size(), 4u);

    // The existing %20 is kept and the bare space escaped, so nothing is escaped twice.
    OpenInBrowser("https://host/news?id=1&name=a%20b c");
    // The ampersand and equals sign are escaped, so they stay part of the id and add no parameter.
    // The mail recipient below is treated alike, except for its @.
    OpenAppStore("org.example&x=1");
    OpenMail("help?cc=me@host.org", "it's & so", "a\nb");
    SendSupportMail("Login", "It fails", "Always");
    engine::SystemPort::SetCurrent(former);
    ASSERT_EQ(desk->opened.size(), 4u);
    EXPECT_EQ(desk->opened[0], "https://host/news?id=1&name=a%20b%20c");
    EXPECT_TRUE(desk->opened[1].starts_with("market://details?id=org.example%26x%3D1&hl="));
    EXPECT_EQ(desk->opened[2], "mailto:help%3Fcc%3Dme@host.org?subject=it%27s%20%26%20so&body=a%0Ab");
    EXPECT_TRUE(desk->opened[3].starts_with("mailto:support@"));
}

enum class Sign { Minus = -1, Zero, Plus };
// The pointer is not read; its type selects the overload for this enumeration.
auto EnumNames(Sign*) { return std::vector<engine::EnumValue>{{"Minus", -1}, {"Zero", 0}, {"Plus", 1}}; }

TEST(Utils, ReadsEnumerations) {
    // Spaces around the name and its case are ignored. A number such as 7 is accepted without a
    // name, provided it fits the enumeration's type.
    EXPECT_EQ(EnumFromString<Sign>(" plus "), Sign::Plus);
    EXPECT_THROW(EnumFromString<Sign>("none"), engine::EngineException);
    EXPECT_EQ(EnumFromStringSafe<Sign>("none"), Sign::Zero);
    EXPECT_EQ(EnumFromString<Sign>("7"), Sign(7));
    EXPECT_THROW(EnumFromString<Sign>("4294967297"), engine::EngineException) << "its low bits are those of Plus";
    // Every bit has to be present: 0101 and 0110 share just 0100. Zero asks for no bit and is
    // therefore found.
    EXPECT_FALSE(IsEnumFlagPresent(Sign(0b0101), Sign(0b0110)));
    EXPECT_TRUE(IsEnumFlagPresent(Sign(0b0101), Sign::Zero));
    // The order is that of the unsigned values, which puts -1 last.
    EXPECT_EQ(GetName<Sign>(), (std::vector<std::string>{"Zero", "Plus", "Minus"}));
    EXPECT_EQ(ArrayListToString({"a", "b"}), "[a, b]");
    EXPECT_THROW(ArrayListToString({1}), engine::InvalidCastException);
}

}  // namespace
}  // namespace KestrowLib::Utils
