#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <set>
#include <sstream>

#include "client/screens/content/texts/locales.h"
#include "client/screens/content/texts/properties_parser.h"
#include "engine/culture/plural_form.h"
#include "engine/culture/regex.h"
#include "engine/data/json.h"
#include "tests/support/files.h"

// What the game is packaged with, looked through as text: whoever forgets a translation learns it here.

namespace KestrowLib {
namespace {

using engine::Regex;
using engine::RegexOptions;
using engine::Table;
using engine::Value;

constexpr const char* Cultures[] = {"en_GB", "es_ES", "de_DE", "fr_FR", "nl_NL", "ar_SA", "pl_PL", "pt_BR", "it_IT"};

/// With `forms` also those for some numbers, "Shop.Coins[one]", which each language has as it needs them.
Table Texts(const std::string& culture, bool forms = false) {
    Table all;
    for (const char* file : {"common", "game"}) {
        const std::string text =
            test_support::ReadFile("assets/texts/" + std::string(file) + "_" + culture + ".properties");
        for (const auto& [key, value] : JavaPropertiesParser::ToDiccionary(text, Locales::TRIM_CHARS, true))
            EXPECT_TRUE((!forms && key.ends_with(']')) || all.Add(key, value)) << key << " is there twice";
    }
    return all;
}

template <class Visit>
void ForEachFile(const char* folder, std::set<std::string> extensions, const Visit& visit) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (extensions.contains(entry.path().extension())) visit(entry.path().string());
}

std::multiset<std::string> Places(const Value& text) {
    std::multiset<std::string> places;
    for (const auto& match : Regex(R"(\{\d+)").Matches(*text.If<std::string>())) places.emplace(match[0]);
    return places;
}

TEST(PackagedTexts, AreThereInEveryLanguageWithTheSamePlaces) {
    const Table english = Texts("en_GB");
    for (const char* culture : Cultures) {
        const Table texts = Texts(culture);
        for (const auto& [key, text] : english) {
            const Value* translated = texts.Find(key);
            ASSERT_TRUE(translated) << culture << " lacks " << key;
            const bool mayBeEmpty = key.ends_with(".url");  // news without a page
            EXPECT_TRUE(mayBeEmpty || !translated->If<std::string>()->empty()) << culture << ": " << key;
            EXPECT_EQ(Places(*translated), Places(text)) << culture << ": " << key;
        }
        EXPECT_EQ(texts.Size(), english.Size()) << culture << " has keys that English lacks";
    }
}

TEST(PackagedTexts, HaveOnlyFormsThatTheirLanguageAsksFor) {
    for (const char* name : Cultures) {
        const engine::Culture culture = *engine::Culture::Find(name);
        std::set<std::string> known;
        for (int number = 0; number <= 200; ++number) known.insert("[" + engine::PluralForm(culture, number) + "]");
        const Table texts = Texts(name, true);
        for (const auto& [key, text] : texts) {
            const std::size_t form = key.find('[');
            if (form == key.npos) continue;
            EXPECT_TRUE(known.contains(key.substr(form))) << name << ": " << key;
            const Value* const other = texts.Find(key.substr(0, form));
            ASSERT_TRUE(other) << name << " has no text for other numbers beside " << key;
            EXPECT_TRUE(std::ranges::includes(Places(*other), Places(text))) << name << ": " << key;
        }
    }
}

/// Whether there is a text under the key, or under one that the code makes of it.
bool IsKnown(const Table& texts, const std::string& key) {
    std::string pattern = Regex(R"(\\\{\d+\\\})").Replace(Regex::Escape(key), ".+");
    const Regex known("^" + pattern + "($|\\.)", RegexOptions::IgnoreCase);
    return std::any_of(texts.begin(), texts.end(),
                       [&](const Table::Entry& entry) { return known.IsMatch(entry.first); });
}

struct Screen {
    const Table& texts;
    std::string file;

    void Check(const Value& value) const {
        if (const auto* list = value.If<engine::ValueList>())
            for (const Value& item : *list) Check(item);
        const auto* table = value.If<Table>();
        if (!table) return;
        const auto text = [&](const char* name) {
            const auto* found = (*table)[name].If<std::string>();
            return found ? *found : "";
        };
        const bool isLiteral = text("class") == "TextRenderer" && Regex("\\p{L}{2}").IsMatch(text("text"));
        EXPECT_FALSE(isLiteral) << file << ": \"" << text("text") << "\" needs a key";
        const std::string key = text("class") == "LocalizedLabel" ? text("key") : "";
        EXPECT_TRUE(key.empty() || IsKnown(texts, key)) << file << ": " << key;
        for (const auto& entry : *table) Check(entry.second);
    }
};

TEST(PackagedTexts, HaveEveryKeyOfTheScreens) {
    const Table texts = Texts("en_GB");
    ForEachFile("assets", {".json"}, [&](const std::string& file) {
        const auto content = engine::ParseJson(test_support::ReadFile(file));
        ASSERT_TRUE(content) << file;
        Screen{texts, file}.Check(*content);
    });
}

TEST(PackagedTexts, HaveEveryKeyOfTheCode) {
    // Addresses, which come from the servers' tables alone: what leads to them is hidden until then.
    // And the names under which dialogs find their records.
    const std::set<std::string> optional{
        "Support.Mail",        "Facebook.pageUrl",         "game.url_help",
        "GenericPopup.Params", "PopupPaymentMethod.Texts", "PopupPaymentMethod.OnAnswer"};
    const Table texts = Texts("en_GB");
    std::set<std::string> groups;
    for (const auto& [key, text] : texts) groups.insert(key.substr(0, key.find('.')));
    const Regex literal(R"re((\w+\()?(?:[\w. ]+, )?"(([A-Z]\w*)(?:\.[\w{}]+)+)")re");
    const Regex lowerCase(R"re((?:Current\(\)|ocales|exts)\.Get\("([a-z]\w*(?:\.\w+)+)")re");
    const Regex shown(R"re((?:SetText|SetPlainText|ShowMessage)\("[^"]*\p{L}{2}[^"]*")re");
    ForEachFile("client", {".cpp", ".h"}, [&](const std::string& file) {
        const std::string code = Regex("//[^\n]*").Replace(test_support::ReadFile(file), "");
        std::istringstream lines(code);
        for (std::string line; std::getline(lines, line);) {
            if (line.find('"') == std::string::npos) continue;
            for (const auto& match : literal.Matches(line)) {
                const std::string key(match[2]);
                const bool isKey =
                    match[1] == "SetLabelText(" || groups.contains(engine::Culture::Invariant().ToLower(match[3]));
                EXPECT_TRUE(!isKey || optional.contains(key) || IsKnown(texts, key)) << file << ": " << key;
            }
        }
        for (const auto& match : lowerCase.Matches(code)) {
            const std::string key(match[1]);
            EXPECT_TRUE(optional.contains(key) || IsKnown(texts, key)) << file << ": " << key;
        }
        for (const auto& match : shown.Matches(code)) ADD_FAILURE() << file << ": " << match[0] << " needs a key";
    });
}

}  // namespace
}  // namespace KestrowLib
