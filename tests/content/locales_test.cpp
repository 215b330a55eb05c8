#include "client/screens/content/texts/locales.h"

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/screens/content/texts/locale_codes.h"
#include "client/screens/content/texts/properties_parser.h"
#include "client/servers/settings/project_settings_manager.h"
#include "engine/data/json.h"
#include "engine/render/text_renderer.h"
#include "engine/web/web.h"
#include "sandbox/backend/backend.h"
#include "sandbox/game_server/game_server.h"
#include "tests/settings/settings_test.h"
#include "tests/support/console_capture.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::ValueList;

TEST(PropertiesTest, AreReadLineByLine) {
    const struct {
        const char* text;
        Table entries;
    } cases[] = {
        {" Key = a text \r\nOther=1=2", {{"key", "a text"}, {"other", "1=2"}}},
        {"#comment=1\n #no=comment\n!also=one\nneither: this", {{"#no", "comment"}, {"!also", "one"}}},
        {"a=1\na=2\n\n", {{"a", "2"}}},
        {"a=one\\ntwo\nb=\ttab", {{"a", "one\ntwo"}, {"b", "\ttab"}}},
        {"a=\\u00E9\\u00e9", {{"a", "é\\u00e9"}}},
        {"a=x\\:y\nb\\=c=d\ne=f\\\ng=h", {{"a", "x:y"}, {"b", "c=d"}, {"e", "f\\"}, {"g", "h"}}},
        {"p\\q=x\\:y", {{"pq", "x:y"}}},
        {"", {}},
    };
    for (const auto& [text, entries] : cases)
        EXPECT_EQ(JavaPropertiesParser::ToDiccionary(text, Locales::TRIM_CHARS, true), entries) << text;
    EXPECT_EQ(JavaPropertiesParser::ToDiccionary("A =b\r\n"), (Table{{"A ", "b\r"}}));
}

/// A device with two string tables, and the translation service.
class LocalesTest : public test_support::SettingsTest, public IProjectSettings {
protected:
    LocalesTest() {
        RegisterTypes();
        IProjectSettings::SetCurrent(this);
        SetCultures({});
        AddAsset("texts/game_en_GB.properties", "Hello=Hello, {0}\nOnlyEnglish=English\nShared=game");
        AddAsset("texts/game_es_ES.properties", "Hello=Hola, {0}\nNumber={0:N1}");
        AddAsset("texts/game_es_MX.properties", "Hello=Qué onda, {0}");
        AddAsset("texts/common_en_GB.properties", "Shared=common\nTip.1=one\nTip.2=two\nOther=x");
        StartGame("es_VE");
    }
    std::string GetGameHost() const override { return host; }
    std::int32_t GetGameVersion() const override { return version; }

    void SetCultures(const ValueList& allowed) {
        const auto file = [](const char* name) {
            return Table{{"file", name}, {"base_path", "texts"}, {"category", "c"}, {"sub_category", name}};
        };
        const Table locales{{"allowed_cultures", allowed},
                            {"fallback_locale_code", "en"},
                            {"fallback_lang_culture_name", "en_GB"},
                            {"files", ValueList{file("common"), file("game")}}};
        AddAsset("settings/project.json", engine::WriteJson(Table{{"Locales", locales}}).value());
    }
    /// What the service has in Spanish.
    void Serve(const std::string& text) {
        std::filesystem::create_directories(folder / "server/translations/c");
        test_support::WriteFile(folder / "server/translations/c/game_es_VE.properties", text);
    }

    /// The next start, until all answers have come.
    void StartGame(const std::string& culture) {
        engine::Culture::SetCurrent(engine::Culture::Find(culture).value());
        Prefs::Save(true);
        Restart();
        IOC::ActiveContainer::Resolve<IProjectSettingsManager>()->InitializeSettings();
        Locales::Instance().InitLocales();
        WaitForAnswers();
    }
    void WaitForAnswers() {
        for (int i = 0; i < 300; ++i) {
            backend.Update();
            Step();
            if (i % 30 == 0) engine::Web::Current().WaitForActivity(std::chrono::milliseconds(2));
        }
    }
    static std::string Get(const char* key, const ValueList& arguments = {}) {
        return Locales::Instance().Get(key, arguments);
    }
    int Downloads() const {
        return int(std::ranges::count_if(
            backend.Calls(), [](const sandbox::BackendCall& call) { return call.path.ends_with(".properties"); }));
    }

    test_support::ConsoleCapture console;
    engine::Culture device = engine::Culture::Current();
    sandbox::GameServer game{{.listens = false}};
    sandbox::BackendOptions options{.data = folder / "server"};
    sandbox::Backend backend{game, options};
    std::string host = backend.Url("");
    std::int32_t version = 1;

    ~LocalesTest() override { engine::Culture::SetCurrent(device); }
};

TEST_F(LocalesTest, FindsTheTextOfTheNearestCulture) {
    EXPECT_EQ(Get(" hello\r", {"Ada"}), "Qué onda, Ada");
    EXPECT_EQ(Get("Number", {1234567.25}), "1.234.567,3");
    EXPECT_EQ(Get("OnlyEnglish"), "English");
    EXPECT_EQ(Get("Shared"), "game");
    EXPECT_EQ(Get("HELLO"), "Qué onda, {0}");
    EXPECT_EQ(Get(" No Such Key"), " No Such Key");

    const Locales& locales = Locales::Instance();
    std::string text = "before";
    EXPECT_FALSE(locales.TryGet("missing", text));
    EXPECT_EQ(text, "");
    EXPECT_EQ(locales.GetRaw(" Missing "), "missing");
    EXPECT_EQ(locales.GetMatching("^tip\\."), (std::vector<std::string>{"one", "two"}));
    EXPECT_EQ(locales.GetCultureValue<int>({{"es_ES", 1}, {"en_GB", 2}}, 0), 1);
    EXPECT_EQ(locales.GetCultureValue<int>({{"de_DE", 1}}, 7), 7);
}

/// By signs that can't be seen, as texts follow their first letter.
TEST_F(LocalesTest, KeepsTheDirectionOfASentenceThatBeginsWithAName) {
    AddAsset("texts/game_es_MX.properties", "Won={0} ha ganado {1:N0}\nWonThere={0} فاز\nOnly={0} {1:N0}");
    Locales::Instance().ReloadLocales("es_MX");
    EXPECT_EQ(Get("Won", {"Ada", 5}), "Ada ha ganado 5");
    EXPECT_EQ(Get("Won", {"سارة", 5}), "\u200Eسارة ha ganado 5");
    EXPECT_EQ(Get("WonThere", {"سارة"}), "سارة فاز");
    EXPECT_EQ(Get("WonThere", {"Ada"}), "\u200FAda فاز");
    EXPECT_EQ(Get("Only", {"سارة", 5}), "سارة 5");
}

TEST_F(LocalesTest, TakesTheFormThatGoesWithTheNumber) {
    AddAsset("texts/game_es_MX.properties", "Coins={0:N0} monedas\nCoins[one]=una moneda");
    Locales::Instance().ReloadLocales("es_MX");
    EXPECT_EQ(Get("Coins", {1}), "una moneda");
    EXPECT_EQ(Get("Coins", {2000}), "2,000 monedas");
    EXPECT_EQ(Get("Coins", {"Ada", 1}), "una moneda") << "names aside";

    AddAsset("texts/game_es_MX.properties", "Coins=monedas: {0}");
    AddAsset("texts/common_es_MX.properties", "Coins={0:N0} monedas\nCoins[one]=una moneda");
    Locales::Instance().ReloadLocales("es_MX");
    EXPECT_EQ(Get("Coins", {1}), "monedas: 1") << "a text that replaces another one replaces all its forms";
}

TEST_F(LocalesTest, KnowsEachCultureOrItsNearest) {
    const struct {
        const char* name;
        const char* culture;
    } cases[] = {{"es_MX", "es_MX"}, {"fr_CH", "fr_FR"}, {"ru_RU", "en_GB"}, {"ar_AR", "ar_SA"}, {"pt", "pt_BR"},
                 {"", "en_GB"},      {"nl_BE", "nl_BE"}, {"es-MX", "es_MX"}, {"fr-CH", "fr_FR"}};
    for (const auto& [name, culture] : cases) EXPECT_EQ(LocaleCodes::ValidateCultureName(name), culture) << name;
    EXPECT_EQ(LocaleCodes::GetCulturePriorityList("pt_PT"), (std::vector<std::string>{"en_GB", "pt_BR", "pt_PT"}));
    EXPECT_TRUE(LocaleCodes::GetCulturePriorityList("ru_RU").empty());
    EXPECT_EQ(LocaleCodes::LocaleCode("es-ES"), "es") << "as devices write it";
    EXPECT_EQ(LocaleCodes::LocaleCodeChat("nl"), "en");
    EXPECT_EQ(LocaleCodes::ValidateLocaleImage("pl"), "en");
    EXPECT_EQ(LocaleCodes::SystemLanguageCultureName("Catalan"), "es_ES");

    SetCultures({"en_GB", "ar_SA", "xx_XX"});
    StartGame("es_ES");
    EXPECT_EQ(Locales::Instance().LocaleCultureCode(), "en_GB");
    EXPECT_EQ(LocaleCodes::ValidateLocaleCode("a"), "a");
    EXPECT_EQ(LocaleCodes::ValidateLocaleCode("x"), "en") << "no such culture";
}

TEST_F(LocalesTest, FetchesNewerTextsOnce) {
    Serve("__last_update__=5\nHello=Epa\nNew=nuevo\\nmás");
    StartGame("es_VE");
    EXPECT_EQ(Get("Hello"), "Epa");
    EXPECT_EQ(Get("New"), "nuevo\nmás");
    EXPECT_EQ(Get("OnlyEnglish"), "English");
    EXPECT_EQ(Downloads(), 1);

    StartGame("es_VE");
    EXPECT_EQ(Downloads(), 1);
    host = "http://127.0.0.1:1";
    StartGame("es_VE");
    EXPECT_EQ(Get("New"), "nuevo\nmás") << "from this device";
    AddAsset("texts/game_es_VE.properties", "Added=desde hoy");
    StartGame("es_VE");
    EXPECT_EQ(Get("Added"), "desde hoy") << "packaged since then";
    EXPECT_EQ(Get("Hello"), "Epa");

    version = 2;
    StartGame("es_VE");
    EXPECT_EQ(Get("Hello"), "Qué onda, {0}") << "the new version has texts of its own";
    host = backend.Url("");
    StartGame("es_VE");
    EXPECT_EQ(Get("Hello"), "Epa");

    host = "http://127.0.0.1:1";
    StartGame("en_GB");
    EXPECT_EQ(Get("Hello"), "Hello, {0}");
}

TEST_F(LocalesTest, FetchesWhatItMissedWhenThePlayerHasComeIn) {
    Serve("__last_update__=5\nHello=Epa");
    host = "http://127.0.0.1:1";
    StartGame("es_VE");
    EXPECT_EQ(Get("Hello"), "Qué onda, {0}");
    host = backend.Url("");
    ConnectionEvents::OnLoginComplete.InvokeSafe();
    WaitForAnswers();
    EXPECT_EQ(Get("Hello"), "Epa");
    ConnectionEvents::OnLoginComplete.InvokeSafe();
    WaitForAnswers();
    EXPECT_EQ(Downloads(), 1);
}

/// The login may be over by the time that an answer fails to come.
TEST_F(LocalesTest, FetchesByItselfWhatANetworksLoginPageKeptBack) {
    Serve("__last_update__=5\nHello=Epa");
    for (const auto& [kept, times] : {std::pair("*/lastUpdate", 2), std::pair("*.properties", 1)}) {
        SCOPED_TRACE(kept);
        Locales::Instance().ClearPrefs();
        backend.Faults().Set(kept, {.kind = sandbox::CallMishap::Kind::WebPage}, times);
        StartGame("es_VE");
        EXPECT_EQ(Get("Hello"), "Qué onda, {0}");
        for (int i = 0; i < 200; ++i) application->Step(0.1);
        WaitForAnswers();
        EXPECT_EQ(Get("Hello"), "Epa");
    }
}

TEST_F(LocalesTest, ChangesTheLanguageOfWhatIsOnTheScreen) {
    engine::SceneObject& screen = engine::SceneObject::Create("Screen (Clone)");
    const auto add = [&](const char* name) -> LocalizedLabel& {
        auto& object = engine::SceneObject::Create(name, screen);
        object.Add<engine::TextRenderer>();
        return object.Add<LocalizedLabel>();
    };
    LocalizedLabel& hello = add("Hello");
    LocalizedLabel& unnamed = add("Number");
    Step();
    const auto text = [](LocalizedLabel& label) { return label.Get<engine::TextRenderer>()->Text(); };
    hello.SetLabelText("Hello", {"Ada"});
    EXPECT_EQ(text(hello), "Hello.Hello") << "relative to its own name";
    EXPECT_EQ(unnamed.GetLocalKey(), "Number.Number");
    unnamed.SetLabelText("Number");
    unnamed.SetPlainText("Bartholomew the Second");
    EXPECT_EQ(unnamed.Get<engine::TextRenderer>()->VisibleLength(), -1) << "nor as much as of the text before";

    Serve("__last_update__=5\nHello.Hello=Epa, {0}");
    Locales::Instance().ReloadLocales("es_VE");
    Locales::Instance().ReloadLocales("en_GB");
    WaitForAnswers();
    EXPECT_EQ(Get("Hello", {"Ada"}), "Hello, Ada") << "answers in the former language came too late";
    EXPECT_EQ(text(hello), "Hello.Hello");
    Locales::Instance().ReloadLocales("es_VE");
    WaitForAnswers();
    EXPECT_EQ(text(hello), "Epa, Ada");
    StartGame("en_GB");
    EXPECT_EQ(Locales::Instance().LocaleCultureCode(), "es_VE") << "what was chosen is kept";
}

}  // namespace
}  // namespace KestrowLib
