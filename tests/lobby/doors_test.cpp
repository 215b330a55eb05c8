#include "client/features/lobby/doors.h"

#include <gmock/gmock.h>

#include "client/features/lobby/lobby_signals.h"
#include "client/features/lobby/popup_door.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/popups/popup_services.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/shell/travel/traveler.h"
#include "client/subsystems.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using testing::IsEmpty;

struct PopupOfTest : Popup {
    static void Describe(engine::ClassBuilder<PopupOfTest>& type) { type.Base<Popup>(); }
};
/// No screen by itself.
struct PanelOfTest : engine::Component {
    static void Describe(engine::ClassBuilder<PanelOfTest>& type) { type.Base<Component>(); }
};

constexpr Doors::Way Ways[] = {
    {"friends", ""},
    {"post", "PopupOfTest", "friends"},
    {"requests", "PanelOfTest", "friends"},
    {"cup", "PopupThatNobodyHasBuilt", "friends"},
};

class DoorsTest : public testing::Test {
protected:
    DoorsTest() {
        RegisterTypes();
        engine::TypeRegistry::Instance().Add<PopupOfTest, PanelOfTest>();
        IPopups::SetCurrent(&popups);
        IGameClient::SetCurrent(&client);
    }

    struct Client : IGameClient {
        std::int64_t GetPlayerKestrowId() const override { return account; }
        std::int64_t account = 7;
    };
    /// Opens nothing, and says what it was asked for.
    struct Popups : NamedPopups {
        bool Open(const PopupWish& wish) override {
            opened = wish.popup;
            return true;
        }
        std::string opened;
    };

    const test_support::TestApplication app;
    Client client;
    Popups popups;
    Doors doors{Ways};
};

TEST_F(DoorsTest, AreThereAsSoonAsTheirScreensCanBeOpened) {
    EXPECT_TRUE(doors.IsThere("post"));
    EXPECT_TRUE(doors.IsThere("friends")) << "there is something behind it";
    EXPECT_FALSE(doors.IsThere("cup"));
    EXPECT_FALSE(doors.IsThere("requests")) << "who would open it?";
    EXPECT_FALSE(doors.Open("requests"));

    int opened = 0;
    doors.SetOpener("requests", {client, [&] { ++opened; }});
    doors.SetOpener("cup", {client, [&] { ++opened; }});
    EXPECT_TRUE(doors.Open("requests"));
    EXPECT_FALSE(doors.Open("cup")) << "an opener alone is no screen";
    EXPECT_EQ(opened, 1);
    EXPECT_TRUE(doors.Open("post"));
    EXPECT_EQ(popups.opened, "PopupOfTest");

    doors.SetClosed("post", true);
    doors.SetClosed("requests", true);
    EXPECT_FALSE(doors.IsThere("friends"));
    EXPECT_THROW(doors.Open("psot"), engine::EngineException);
}

TEST_F(DoorsTest, CountWhatWaitsBehindThemForThePresentPlayer) {
    int changes = 0;
    doors.OnChanged.AddListener({client, [&] { ++changes; }});
    doors.SetOpener("requests", {client, [] {}});
    doors.SetBadge("post", 2);
    doors.SetBadge("requests", 3);
    doors.SetBadge("cup", 40);  // has nothing to show it
    EXPECT_EQ(doors.Badge("friends"), 5);
    EXPECT_EQ(changes, 4);
    doors.SetBadge("post", 2);
    EXPECT_EQ(changes, 4) << "nothing is new";

    client.account = 8;
    EXPECT_EQ(doors.Badge("friends"), 0);
    doors.SetBadge("post", 1);
    EXPECT_EQ(doors.Badge("friends"), 1);
}

/// Everything that can be tapped, whoever has built it.
class DoorsOfTheLobby : public testing::Test {
protected:
    /// On top of the lobby.
    bool IsAnythingOpen() { return !PopupStack::Current().popups.empty() || game.app->Scenes().Scenes().size() > 1; }
    bool Tap(PopupDoor& door) {
        if (auto* kit = door.Get<Kestrow::SDK::UI::Button>()) {
            kit->Click();
            return true;
        }
        auto* const button = door.Get<Button>();
        if (button) button->OnTouched(*button);
        return button;
    }
    bool Closes() {
        for (const auto& popup : std::vector(PopupStack::Current().popups)) popup->Close();
        for (auto* const view : game.app->Scenes().FindAll<Kestrow::SDK::Views::BaseUIView>()) view->Quit();
        return game.Until([this] { return !IsAnythingOpen(); });
    }

    void ExpectScreen(const std::string& door) {
        EXPECT_TRUE(game.Until([this] { return IsAnythingOpen(); }, 5)) << door << " opens nothing";
        EXPECT_TRUE(Closes()) << door << " stays open";
    }

    test_support::StartedGame game;
};

TEST_F(DoorsOfTheLobby, LeadSomewhere) {
    using namespace TandrelRudivirod::Presentation;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling(); }));
    for (const LobbyTab tab : {LobbyTab::Social, LobbyTab::Inventory, LobbyTab::Home}) {
        OpenTabSignal signal;
        signal.TabType = tab;
        game.Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
        game.Run(1);
        const auto doors = game.app->Scenes().FindAll<PopupDoor>();
        if (tab == LobbyTab::Home) EXPECT_GE(doors.size(), 2u);
        for (PopupDoor* const door : doors) {
            ASSERT_TRUE(Tap(*door)) << door->Object().Path();
            ExpectScreen(door->Object().Path());
        }
    }
    for (const Doors::Way& way : Doors::Current().Ways())  // also those that are elsewhere
        if (!way.screen.empty() && Doors::Current().Open(way.door)) ExpectScreen(std::string(way.door));
    EXPECT_THAT(game.app.errors, IsEmpty());
}

}  // namespace
}  // namespace KestrowLib
