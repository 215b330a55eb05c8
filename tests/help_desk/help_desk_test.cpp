#include <gtest/gtest.h>

#include "client/features/community/help_desk/zendesk_menu.h"
#include "client/features/lobby/doors.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "tests/support/console_capture.h"
#include "tests/support/started_game.h"

namespace KestrowLib::Model::Zendesk {
namespace {

struct HelpDeskTest : testing::Test {
    HelpDeskTest() {
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
    }
    void Open(const char* door) {
        Doors::Current().Open(door);
        ASSERT_TRUE(game.Until([this] { return Menu() != nullptr; }));
        Wait();
    }
    ZendeskMenu* Menu() {
        const auto menus = game.app->Scenes().FindAll<ZendeskMenu>();
        return menus.empty() ? nullptr : menus.front();
    }
    void Wait() { game.Run(0.5); }
    std::string Text(const char* path) { return Menu()->Object().FindChild(path)->Get<engine::TextRenderer>()->Text(); }
    engine::TextField& Field(const char* path) { return *Menu()->Object().FindChild(path)->Get<engine::TextField>(); }
    bool IsShown(const char* path) { return Menu()->Object().FindChild(path)->IsActiveInHierarchy(); }
    /// The lines that can be tapped now.
    std::vector<std::string> Lines() {
        std::vector<std::string> lines;
        for (auto* line : game.app->Scenes().FindAll<ZendeskItem>())
            if (line->Object().IsActiveInHierarchy())
                lines.push_back(line->Object().FindChild("Title")->Get<engine::TextRenderer>()->Text());
        return lines;
    }
    void Choose(const std::string& title) {
        for (auto* line : game.app->Scenes().FindAll<ZendeskItem>())
            if (line->Object().IsActiveInHierarchy() &&
                line->Object().FindChild("Title")->Get<engine::TextRenderer>()->Text() == title) {
                line->Get<Kestrow::SDK::UI::Button>()->Click();
                return Wait();
            }
        ADD_FAILURE() << "There is no " << title;
    }
    void Search(const std::string& words) {
        Field("Search/Input").Focus();
        Wait();
        Field("Search/Input").SetText(words);
        Field("Search/Input").Unfocus();
        Wait();
    }
    void Back() {
        Menu()->OnBackKey();
        Wait();
    }

    test_support::StartedGame game;
};

TEST(ZendeskArticle, KeepsBoldAndItalicLettersOnly) {
    EXPECT_EQ(ZendeskArticle::HtmlToRichText("<p>See <strong>this</strong><br/><EM>and</EM> <em>that</em></p> 1 < 2"),
              "See <b>this</b>and <i>that</i> 1 < 2");
}

TEST_F(HelpDeskTest, AsksInTheLanguageThatWasChosen) {
    using Requests = ZendeskApiRequests;
    const std::string base = Settings::DefaultGameServerSettings::Current().Configuration.ZendeskUrl;
    for (const char* english : {"en", "EN", "en-gb"}) {
        Requests::LocaleToUse() = english;
        EXPECT_EQ(Requests::GetZendeskAPIUrl(Requests::ApiEndpoint::Categories), base + "/en-us/categories");
    }
    Requests::LocaleToUse() = "pt-BR";
    EXPECT_EQ(Requests::GetZendeskAPIUrl(Requests::ApiEndpoint::AllArticlesFromSection, "360000000001"),
              base + "/pt-br/sections/360000000001/articles.json?label_names=ANDROID");
    EXPECT_EQ(Requests::GetZendeskAPIUrl(Requests::ApiEndpoint::Search, "two words&c"),
              base + "/articles/search.json?locale=pt-br&query=two%20words%26c&label_names=ANDROID");
}

TEST_F(HelpDeskTest, LeadsBackFromEveryPage) {
    Open("help");
    const auto topics = Lines();
    ASSERT_EQ(topics.size(), 4u);
    Choose("Coins and shop");
    Choose("Purchases");
    Choose("My coins haven’t arrived");
    EXPECT_TRUE(IsShown("Article"));
    game.Tap("Contact");
    EXPECT_TRUE(IsShown("Form/Letter"));
    Back();
    EXPECT_EQ(Text("Title"), "My coins haven’t arrived");
    Back();
    EXPECT_EQ(Lines().size(), 2u);
    Search("BRIDGE");
    Choose("What is a bridge?");
    Back();
    Search("nothing like that");
    EXPECT_TRUE(IsShown("NothingFound"));
    Back();
    EXPECT_EQ(Text("Title"), "Purchases");
    EXPECT_EQ(Field("Search/Input").Text(), "");
    Back();
    Back();
    EXPECT_EQ(Lines(), topics);
    Back();
    EXPECT_TRUE(game.Until([this] { return !Menu(); }));
}

TEST_F(HelpDeskTest, SpeaksTheLanguagesOfTheHelpDesk) {
    Open("help");
    auto& languages = *Menu()->Object().FindChild("Languages")->Get<Kestrow::SDK::UI::Dropdown>();
    EXPECT_EQ(languages.Options(), (std::vector<std::string>{"EN", "ES", "AR", "PT", "DE", "FR", "NL", "PL", "IT"}));
    game.backend.Faults().Set("/help/pt-br/categories", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
    languages.Choose(3);
    Wait();
    ASSERT_TRUE(game.Tap("Retry"));
    Wait();
    EXPECT_EQ(Lines().front(), "Como jogar");
}

TEST_F(HelpDeskTest, CanBeTriedAgainWhenNothingComes) {
    game.backend.Faults().Set("/help/en-us/categories", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
    Open("help");
    EXPECT_TRUE(Lines().empty());
    EXPECT_FALSE(IsShown("Loading"));
    ASSERT_TRUE(game.Tap("Retry"));
    Wait();
    EXPECT_EQ(Lines().size(), 4u);
    game.backend.Faults().Set("/help/en-us/*", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
    Choose("Coins and shop");
    EXPECT_EQ(Lines().size(), 4u);
    Choose("Coins and shop");
    EXPECT_EQ(Lines(), std::vector<std::string>{"Purchases"});
    game.backend.Faults().Set("/help/articles/*", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
    for (const char* title : {"Coins and shop", "bridge"}) {
        Search("bridge");
        EXPECT_EQ(Text("Title"), title) << "the same words, once more";
    }
}

TEST_F(HelpDeskTest, HasItsTopicsBehindALetterThatWasFaster) {
    game.backend.Faults().Set("/help/en-us/categories", {.delay = std::chrono::milliseconds(1'000)}, 1);
    Open("help");
    ASSERT_TRUE(game.Tap("Contact"));
    game.Run(2);
    Back();
    ASSERT_TRUE(Menu());
    EXPECT_EQ(Lines().size(), 4u);
}

TEST_F(HelpDeskTest, SendsALetterAndKeepsItWhenItIsRefused) {
    Open("support");
    const char* const email = "Form/Letter/Form/Email/Input";
    const char* const words = "Form/Letter/Form/Description/Input";
    game.Tap("Send");
    EXPECT_TRUE(IsShown("Form/Letter/Form/EmailCheck"));
    EXPECT_TRUE(IsShown("Form/Letter/Form/DescriptionCheck"));
    Field(email).Focus();
    Wait();
    Field(email).SetText("ada @ example.com");
    Field(email).Unfocus();
    Wait();
    std::string letter = "It rains in my house & garden. ";
    for (int i = 0; i < 300; ++i) letter += "ش ";
    Field(words).SetText(letter);
    letter = Field(words).Text();
    test_support::ConsoleCapture console;
    game.backend.Faults().Set("/web/zendesk/*", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
    game.Tap("Send");
    Wait();
    EXPECT_EQ(Field(words).Text(), letter);
    ASSERT_TRUE(IsShown("Form/Letter/Form"));
    game.Tap("Send");
    Wait();
    EXPECT_TRUE(IsShown("Form/Letter/Confirmation"));
    EXPECT_NE(Text("Form/Letter/Confirmation/Text").find("4711"), std::string::npos);
    const sandbox::BackendCall& sent = game.backend.Calls().back();
    EXPECT_TRUE(sent.path.ends_with("/ticket"));
    EXPECT_TRUE(sent.query.IsEmpty()) << "addresses end up in logs, and may not be that long";
    for (const auto& line : console.Take()) {
        EXPECT_EQ(line.text.find("example.com"), std::string::npos) << line.text;
        EXPECT_EQ(line.text.find("It%20rains"), std::string::npos) << line.text;
    }
    Back();
    EXPECT_EQ(Lines().size(), 4u);
}

}  // namespace
}  // namespace KestrowLib::Model::Zendesk
