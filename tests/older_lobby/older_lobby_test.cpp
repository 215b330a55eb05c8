#include <gmock/gmock.h>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/buying/shop/popup_store.h"
#include "client/features/campaigns/engine/campaign_manager.h"
#include "client/features/campaigns/engine/host.h"
#include "client/features/chat/older_box/widget_chat.h"
#include "client/features/community/friends/game_invitations.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/features/older_lobby/lobby_buttons.h"
#include "client/features/older_lobby/user_economy_info_widget.h"
#include "client/features/rooms/match_listing.h"
#include "client/features/rooms/popup_create_game.h"
#include "client/match/board/pawns/players_equipped_items_provider.h"
#include "client/match/turn/before_disconnection_state_provider.h"
#include "client/screens/legacy_ui/effects/move_particles.h"
#include "client/screens/legacy_ui/menus/i_menu_destinations.h"
#include "client/screens/legacy_ui/menus/popup_menu_options.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/users/player_avatars.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/input.h"
#include "engine/net/multiplayer_client.h"
#include "engine/ports/system_port.h"
#include "engine/scene/scene_reader.h"
#include "tests/chat/other_player.h"
#include "tests/support/drawn_game.h"
#include "tests/support/older_screens.h"

namespace KestrowLib {
namespace {

using testing::ElementsAre;

class OlderLobby : public testing::Test, public virtual engine::Tracked {
protected:
    OlderLobby() {
        game.ChooseOlderLobby();
        game.Start();
        EXPECT_TRUE(game.Until([this] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }));
        Run(1);
    }
    void Run(double seconds) { game.Run(seconds); }
    engine::SceneObject* Find(const std::string& name) { return game.app->Scenes().FindObject(name); }
    static void Touch(Button& button) { button.OnTouched(button); }
    template <class T>
    T& Make(const std::string& type) {
        const std::string name = "made_" + type;
        test_support::WriteFile(game.app.folder / ("assets/" + name + ".json"),
                                R"({"objects": [{"name": "Made", "components": [{"class": ")" + type + R"("}]}]})");
        const auto original = engine::LoadTemplate(name);
        T& made = *IOC::ActiveContainer::Instantiate(original.get(), &CurrentScene::Get()->Host().Object()).Get<T>();
        Run(0.1);
        return made;
    }

    test_support::StartedGame game;
};

TEST_F(OlderLobby, StacksTheSideButtonsThatTheServerHasChosen) {
    auto& column = *game.app->Scenes().FindFirst<LobbyButtonsManager>();
    const auto names = [&] {
        std::vector<std::string> all;
        for (const auto& button : column.Buttons()) all.push_back(button->Name());
        return all;
    };
    EXPECT_THAT(names(), ElementsAre("ButtonDailyBonus", "ButtonOffers")) << "for newcomers";
    EXPECT_FALSE(Find("ButtonDailyGift") && Find("ButtonDailyGift")->IsActiveInHierarchy());

    auto& choices = Settings::DefaultGameServerSettings::Instance()->Options.LobbyButtons.Normal;
    choices.resize(3);
    const std::size_t own = std::size_t(GameClient::Get()->GetPlayerKestrowId() - 1) % 3;
    for (std::size_t i = 0; i < 3; ++i)
        choices[i].Buttons = i == own ? std::vector<std::string>{"DailyGift", "Community", "Nothing", "DailyBonus"}
                                      : std::vector<std::string>{"DailyBonus"};
    column.Init(false);
    EXPECT_THAT(names(), ElementsAre("ButtonDailyGift", "ButtonDailyBonus"));
    EXPECT_GT(column.FirstButton()->Transform().Position().y, column.LastButton()->Transform().Position().y);
}

TEST_F(OlderLobby, HasRoomForAllButtonsOnPhonesThatStandAndThatLie) {
    auto& choices = Settings::DefaultGameServerSettings::Instance()->Options.LobbyButtons.Normal;
    choices.resize(1);
    choices[0].Buttons = {"DailyBonus", "DailyGift", "Offers"};
    game.app->Scenes().FindFirst<LobbyButtonsManager>()->Init(false);
    test_support::ExpectRoomForButtons(game, 15);
}

TEST_F(OlderLobby, TakesThePlayerToATableOfTheGameThatTheyTap) {
    const auto* const ludo = Find("tandrelLudo");
    ASSERT_TRUE(ludo);
    EXPECT_EQ(ludo->FindChild("Title")->Get<engine::TextRenderer>()->Text(), "Ludo");
    ASSERT_TRUE(game.Tap("tandrelLudo"));
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30));
    const auto* const match =
        game.server.FindMatch(*game.server.People().Find(GameClient::Get()->GetPlayerKestrowId()));
    ASSERT_TRUE(match);
    EXPECT_EQ(match->Mode(), "tandrelLudo");
    EXPECT_EQ(GameClient::Get()->Modes().LastGameMode()->Name, "tandrelLudo") << "the next choice begins there";
}

/// Rivals of the next match would wear the same, and its first turn would be taken for one that was interrupted.
TEST_F(OlderLobby, ForgetsWhatIsLeftOfAMatch) {
    using namespace TandrelRudivirod::Domain;
    auto& skins = game.Get<Providers::IPlayersEquippedItemsProvider>();
    auto& turn = game.Get<StateMachines::Game::IBeforeDisconnectionStateProvider>();
    game.SitDown();
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30));
    Run(2);
    skins.AddOrUpdatePawn(1, "a crown");
    turn.SaveState(1, 7);
    game.Get<Requests::IExitGameRequest>().SendAsync(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }, 30));
    EXPECT_EQ(skins.GetPawnUrlForPlayer(1), "");
    EXPECT_FALSE(turn.HasSavedData());
}

struct Campaigns : ICampaigns {
    void KnockDecisionPoint(const std::string& name, const engine::Table&, engine::Delegate<void(bool)>) override {
        asked.push_back(name);
    }
    void ProcessCommand(const std::string& name, const engine::Table&) override { asked.push_back(name); }
    std::vector<std::string> asked;
};

TEST_F(OlderLobby, HasButtonsThatDoWhatTheBackendSays) {
    Campaigns campaigns;
    ICampaigns::SetCurrent(&campaigns);
    using Component = Settings::ButtonComponent;
    Component offer;
    offer.Visible = true;
    offer.GameUIComponentActionType = Component::ActionType::DECISION_POINT;
    offer.CampaignDecisionPoint = "OFFERS";
    auto& button = Make<LobbyButton>("LobbyButton");
    button.Init(offer);
    button.Init(offer, true);
    Touch(button);
    EXPECT_THAT(campaigns.asked, ElementsAre("OFFERS")) << "once, however often it was set up";
    EXPECT_EQ(button.GetInputOrder(), LobbyButton::CORNER_BUTTON_INPUT_ORDER);
    button.SetButtonActive(false);
    button.TabChanged(true);
    EXPECT_FALSE(button.Object().IsActive()) << "its owner has switched it off";
    button.SetButtonActive(true);
    button.TabChanged(false);
    EXPECT_FALSE(button.Object().IsActive()) << "another tab is open";

    offer.GameUIComponentActionType = Component::ActionType::COMMAND;
    offer.CommandUID = "menu";
    auto& menu = Make<LobbyMenuMetroButton>("LobbyMenuMetroButton");
    menu.Init(offer);
    for (const bool isOpen : {true, false}) {
        Touch(menu);
        Run(1);
        EXPECT_EQ(Node::IsPopupOpen<PopupMenuOptions>(), isOpen);
    }
    EXPECT_THAT(campaigns.asked, ElementsAre("OFFERS", "menu", "menu"));
}

TEST_F(OlderLobby, HasOffersInThePicturesAndWordsOfTheBackend) {
    auto& button = *Find("ButtonMoreOffers")->Get<LobbyButton>();
    const auto words = [&] { return button.GetChildLabel("Label")->Text(); };
    EXPECT_NE(words(), "") << "its own, as long as the backend has none";
    Settings::ButtonComponent offer;
    offer.Visible = true;
    offer.GraphicPath = "rooms/garden";
    offer.ShortDescription = "Summer";
    button.Init(offer);
    const auto* const picture = button.Object().FindChild("Remote");
    ASSERT_TRUE(picture && picture->IsActive());
    EXPECT_THAT(picture->Get<RemoteSprite>()->Resource(), testing::StartsWith(offer.GraphicPath));
    ILocales::OnLocalesUpdated.InvokeSafe(ILocales::Current().LocaleCode());
    EXPECT_EQ(words(), "Summer") << "also when newer texts have come";
}

TEST_F(OlderLobby, SaysWhichVersionItIsAndSoDoesItsMenu) {
    const auto versionOn = [](const engine::SceneObject& place) {
        const auto* const label = place.FindDescendant("BuildVersionLabel");
        return label ? label->Get<engine::TextRenderer>()->Text() : "";
    };
    const std::string version = ProjectSettings::GetGameVersionLabel();
    EXPECT_EQ(versionOn(*Find("Scene")), version);
    Node::OpenPopup<PopupMenuOptions>();
    Run(1);
    EXPECT_EQ(versionOn(Node::FindPopup<PopupMenuOptions>()->Object()), version);
}

TEST_F(OlderLobby, GivesTheBackKeyToAQuestionAlsoWhenAnotherPopupCameLater) {
    const auto pressBack = [this] {
        game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
        Run(1);
    };
    pressBack();
    ASSERT_TRUE(Node::IsPopupOpen<PopupGeneric>()) << "whether to leave";
    Node::OpenPopup<PopupMenuOptions>();
    Run(1);
    pressBack();
    EXPECT_FALSE(Node::IsPopupOpen<PopupGeneric>());
    EXPECT_TRUE(Node::IsPopupOpen<PopupMenuOptions>());
    pressBack();
    EXPECT_FALSE(Node::IsPopupOpen<PopupMenuOptions>());
}

TEST_F(OlderLobby, LeadsToTheFriendsAndSaysWhatIsNewThere) {
    const auto news = [this] {
        const engine::SceneObject* const badge = Find("ButtonCommunity")->FindChild("ButtonCommunity_IconPosition");
        return badge->IsActive() ? badge->FindChild("LabelCount")->Get<engine::TextRenderer>()->Text() : "";
    };
    EXPECT_EQ(news(), "");
    Doors::Current().SetBadge("requests", 2);
    Doors::Current().SetBadge("post", 1);
    EXPECT_EQ(news(), "3");
    Doors::Current().SetBadge("post", 150);
    EXPECT_EQ(news(), "99");
    ASSERT_TRUE(game.Tap("ButtonCommunity"));
    EXPECT_TRUE(game.Until([this] { return game.app->Scenes().Find("WidgetFriendList") != nullptr; }));
}

TEST_F(OlderLobby, ShowsTheNewGameForAFriendInPlaceOfTheFriends) {
    ASSERT_TRUE(game.Tap("ButtonCommunity"));
    ASSERT_TRUE(game.Until([this] { return game.app->Scenes().Find("WidgetFriendList") != nullptr; }));
    Run(1);
    GameInvitations::Get().Invite(7, "Ada");
    Run(1);
    EXPECT_TRUE(Node::IsPopupOpen<PopupCreateGame>());
    EXPECT_FALSE(game.app->Scenes().Find("WidgetFriendList"));
}

/// Some buttons show themselves as soon as there is something behind them.
TEST(OlderLobbyOfAGuest, LacksWhatTheServerHidesFromGuests) {
    test_support::StartedGame game;
    game.ChangeServerProperties(R"("guest_login": {)", R"("hooks": [{"path": "*/button*", "active": false}],)");
    game.ChooseOlderLobby();
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }));
    game.Run(1);
    Doors::Current().SetBadge("post", 1);
    for (const auto* const button : game.app->Scenes().FindAll<Button>())
        EXPECT_FALSE(button->Object().Name().starts_with("Button") && button->IsRunning()) << button->Path();

    IConnectionStateService::Current().MergeToFacebook({}, {});
    EXPECT_TRUE(game.Until([&] {
        if (!game.player->question.empty()) game.player->Answer(0);
        return game.app->Scenes().FindObject("ButtonCommunity") != nullptr;
    })) << "nobody with an account of a network is a guest";
    const auto isNews = [](const engine::TextRenderer* label) {
        return label->Text() == ILocales::Current().Get("GuestLogin.Linked");
    };
    EXPECT_TRUE(game.Until([&] {
        return std::ranges::any_of(game.app->Scenes().FindAll<engine::TextRenderer>(), isNews);
    })) << "the lobby that comes anew takes no news away";
}

TEST_F(OlderLobby, LaysOtherButtonsOverItsOwnOnceTheirPicturesAreThere) {
    const std::string pictures = game.app.folder / "server/content/";
    const std::string folder = pictures + "graphicsResources/mobile/common/menuMetro";
    std::filesystem::create_directories(folder);
    std::filesystem::copy(pictures + "rooms/garden.svg", folder + "/offer.svg");
    const auto extra = [](const char* over, const char* picture, const char* name) {
        return engine::Table{{"enabled", true},
                             {"buttonToOverlap", over},
                             {"imageToUse", picture},
                             {"nameDelta", name},
                             {"type", "matchListing"}};
    };
    engine::SceneObject& covered = *Find("ButtonMatchList");
    engine::SceneObject& other = *Find("ButtonPlayNow");
    dynamic_cast<LobbyScene&>(*CurrentScene::Get())
        .ConfigureLobbyButtons({{"extraButtons", engine::ValueList{extra("ButtonMatchList", "offer", "Offer"),
                                                                   extra("ButtonPlayNow", "missing", "Missing")}}});
    ASSERT_TRUE(game.Until([&] { return !covered.IsActive(); }));
    Run(1);
    EXPECT_TRUE(other.IsActive()) << "its picture never comes";
    EXPECT_EQ(Find("Missing")->Transform().LocalScale().x, 0);
    Button& offer = *Find("Offer")->Get<Button>();
    EXPECT_EQ(offer.Transform().LocalScale().x, 1);
    const auto picture = engine::AreaOf(*offer.Object().Children().front());
    EXPECT_NEAR(picture->height, engine::AreaOf(covered)->height, 1) << "as large as what it covers";
    Touch(offer);
    EXPECT_TRUE(game.Until([] { return Node::IsPopupOpen<PopupMatchListing>(); }));
}

TEST_F(OlderLobby, ShowsTheWaysToInviteFriends) {
    auto& button = Make<GenericLobbyButton>("GenericLobbyButton");
    button.Configure({{"type", "inviteFriends"}}, Find("ButtonMatchList"));
    const auto isOpen = [] { return IPopups::Current().IsOpen("PopupSmartInvites"); };
    Touch(button);
    EXPECT_TRUE(game.Until(isOpen));
    IPopups::Current().Close("PopupSmartInvites");
    ASSERT_TRUE(game.Until([&] { return !isOpen(); }));
    IMenuDestinations::Current().Open("invite_friends");
    EXPECT_TRUE(game.Until(isOpen)) << "by a tile of the options menu";
}

TEST_F(OlderLobby, SharesWhereTheGameCanBeHad) {
    struct Phone : engine::SystemPort {
        void Share(const Shared& shared) override { text = shared.text; }
        std::string text;
    };
    const auto phone = std::make_shared<Phone>();
    const auto real = engine::SystemPort::SetCurrent(phone);
    EXPECT_TRUE(game.Tap("ShareButton"));
    EXPECT_TRUE(game.Until([&] { return phone->text.ends_with("/redirect"); })) << phone->text;
    engine::SystemPort::SetCurrent(real);
}

TEST_F(OlderLobby, SellsCoinsInAPopup) {
    Touch(*Find("ButtonBuyCoins")->Get<Button>());
    ASSERT_TRUE(game.Until([this] { return Find("Band") != nullptr; })) << "what can be bought has come";
    Run(1);
    Touch(*Node::FindPopup<PopupStore>()->GetChildButton("ButtonClose"));
    EXPECT_TRUE(game.Until([] { return !Node::IsPopupOpen<PopupStore>(); }));
}

TEST_F(OlderLobby, MovesThePresentThatCanBeTaken) {
    const auto* const present = Find("DailyBonusImage");
    const auto size = [&] { return present->Transform().LocalScale().x; };
    const sandbox::Account& me = *game.server.People().Find(GameClient::Get()->GetPlayerKestrowId());
    for (const int minutes : {-1, 60, -1}) {
        game.server.Tell(me, "lobby.dailybonus", {{"ncc", game.server.Options().UnixTime() + minutes * 60'000}});
        Run(0.5);
        EXPECT_EQ(present->IsActiveInHierarchy(), minutes < 0) << "in " << minutes << " minutes";
        if (minutes > 0) continue;
        EXPECT_TRUE(game.Until([&] { return size() > 1.1f; }, 2));
        EXPECT_TRUE(game.Until([&] { return size() < 1.05f; }, 2));
    }
}

TEST_F(OlderLobby, MarksThePresentsOfTheHourUntilTheyAreTaken) {
    const auto isMarked = [this](const char* counter) {
        return Find(counter)->FindDescendant("Present")->IsActiveInHierarchy();
    };
    EXPECT_TRUE(game.Until([&] { return isMarked("ButtonCoins") && isMarked("ButtonCredits"); }));
    Touch(*Find("ButtonBuyCoins")->Get<Button>());
    const auto present = [this]() -> Kestrow::SDK::UI::Button* {
        const engine::SceneObject* const object = Find("HourlyCoins");
        return object ? object->Get<Kestrow::SDK::UI::Button>() : nullptr;
    };
    ASSERT_TRUE(game.Until([&] { return present() && present()->IsActiveAndInteractable(); }));
    present()->Click();
    EXPECT_TRUE(game.Until([&] { return !isMarked("ButtonCoins"); }));
    EXPECT_TRUE(isMarked("ButtonCredits"));
}

TEST_F(OlderLobby, HasTheQuizAndTheMinigames) {
    for (const auto& [button, popup] :
         {std::pair{"ButtonMiniGame2", "PopupQuizz"}, std::pair{"ButtonMiniGames", "PopupMiniGames"}}) {
        Touch(*Find(button)->Get<Button>());
        EXPECT_TRUE(game.Until([popup = popup] { return IPopups::Current().IsOpen(popup); })) << popup;
        Run(1);
        IPopups::Current().Close(popup);
        Run(1);
    }
}

TEST_F(OlderLobby, HidesItsMinigameWhileACampaignRuns) {
    const SimpleMutex& minigame = SceneMutexes::Current().MiniGame;
    using Events::GlobalEventManager;
    using namespace Kestrow::SDK::Campaign;
    ASSERT_TRUE(game.Until([&] { return minigame.IsOpen(); }));
    GlobalEventManager::TriggerEvent(CampaignStarted());
    EXPECT_FALSE(minigame.IsOpen());
    GlobalEventManager::TriggerEvent(CampaignFinished());
    EXPECT_TRUE(minigame.IsOpen());
    GlobalEventManager::TriggerEvent(CampaignStarted());
    Find("WidgetMiniGameView")->Destroy();
    Run(0.1);
    EXPECT_TRUE(minigame.IsOpen()) << "the campaign has led out of this lobby";
}

TEST_F(OlderLobby, TellsWhenThereIsNoRoomForMoreCoins) {
    UserVariables& player = GameClient::Get()->Player().UserVariables;
    Button& limit = *game.app->Scenes().FindFirst<UserEconomyInfoWidget>()->GetChildButton("ButtonLockCoins");
    EXPECT_FALSE(limit.IsActiveInHierarchy());
    player.Coins += 250;
    player.MaxCoins = player.Coins;
    player.OnValuesChanged.InvokeSafe(player, true, false);
    EXPECT_EQ(Find("LabelCoinsAdded")->Get<engine::TextRenderer>()->Text(), "+250");
    ASSERT_TRUE(limit.IsActiveInHierarchy());
    Touch(limit);
    ASSERT_TRUE(game.Until([] { return Node::FindPopup<PopupSystem>() != nullptr; }));
    Run(1);
    Touch(*Node::FindPopup<PopupSystem>()->GetChildButton("ButtonBuy"));
    EXPECT_TRUE(game.Until([] { return Node::IsPopupOpen<PopupStore>(); }));
}

TEST_F(OlderLobby, ShowsHowFarThePlayerIs) {
    const auto& bar = *Find("levelBar")->FindChild("SpriteBarFill")->Get<engine::SpriteRenderer>();
    const auto& level = *Find("levelStarLabel")->Get<engine::TextRenderer>();
    EXPECT_EQ(level.Text(), "1");
    EXPECT_FALSE(bar.Object().IsActive());
    UserVariables& me = *GameClient::Get()->PlayerVariables();
    me.SetLevel(3);
    me.SetNextLevelPct(100);
    me.IncrementCurrency(CurrencyType::Exp, 20);
    Run(2);
    EXPECT_EQ(level.Text(), "3");
    EXPECT_TRUE(bar.Object().IsActive());
    EXPECT_EQ(bar.Size().x, 140);
    EXPECT_EQ(Find("LabelTotalPoints")->Get<engine::TextRenderer>()->Text(), "20");
    EXPECT_EQ(Find("LabelNextLevel")->Get<engine::TextRenderer>()->Text(), "100");
}

TEST_F(OlderLobby, CelebratesGains) {
    GameClient& client = *GameClient::Get();
    int told = 0;
    client.OnPopupCurrencyAddedOpened.AddListener({*this, [&] { ++told; }});
    const auto bursts = [this] { return game.app->Scenes().FindAll<MoveParticles>().size(); };
    sandbox::Account& me = *game.server.People().Find(client.GetPlayerKestrowId());
    me.coins += 500;
    Run(0.5);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(bursts(), 1u);
    Run(2);
    EXPECT_EQ(bursts(), 0u) << "they are over, and wait for the next time";
    EXPECT_EQ(Find("LabelCoinsAdded")->Get<engine::TextRenderer>()->Text(), "+500");
    me.coins -= 300;
    Run(0.5);
    client.OpenPopupCurrencyAdded(CurrencyType::Lives, 1);
    EXPECT_EQ(told, 2);
    EXPECT_EQ(Find("LabelCoinsAdded")->Get<engine::TextRenderer>()->Text(), "-300");
    EXPECT_EQ(bursts(), 0u) << "what is spent, and lives, fly nowhere";
}

/// As for a new name. In between nobody is there, and nobody owns anything.
TEST_F(OlderLobby, NeitherTakesNorGivesAnythingWhenTheGameLogsInAnew) {
    GameClient& client = *GameClient::Get();
    game.server.People().Find(client.GetPlayerKestrowId())->experience = 40;
    Run(2);
    int told = 0, logins = 0;
    client.OnPopupCurrencyAddedOpened.AddListener({*this, [&] { ++told; }});
    ConnectionEvents::OnReloginComplete.AddListener({*this, [&] { ++logins; }});
    Touch(*Find("ButtonBuyCoins")->Get<Button>());
    Run(3);
    const auto& balance = *Find("LabelCoinsValue")->Get<engine::TextRenderer>();
    EXPECT_EQ(balance.Text(), "10,000");
    client.Reconnect();
    EXPECT_FALSE(game.Until([&] { return balance.Text() != "10,000"; }, 2)) << "in the store";
    EXPECT_EQ(logins, 1);
    EXPECT_EQ(told, 0);
    EXPECT_EQ(Find("LabelCoinsAdded")->Get<engine::TextRenderer>()->Text(), "");
}

/// The popup of a new level, or of a purchase, tells of them first.
TEST_F(OlderLobby, CountsWhatAPopupHasHeldBackOnceItIsClosed) {
    GameClient& client = *GameClient::Get();
    sandbox::Account& me = *game.server.People().Find(client.GetPlayerKestrowId());
    me.experience = 10;
    Run(1);
    int bursts = 0;
    client.OnPopupCurrencyAddedOpened.AddListener({*this, [&] { ++bursts; }});
    const auto text = [this](const char* label) { return Find(label)->Get<engine::TextRenderer>()->Text(); };
    const std::string coins = text("LabelNumCoins"), level = text("levelStarLabel");
    GameController::Instance()->MuteNotifications();
    me.coins += 500;
    me.experience += 5'000;
    Run(1);
    EXPECT_EQ(text("LabelNumCoins"), coins);
    EXPECT_EQ(bursts, 0);
    GameController::Instance()->UnMuteNotifications(false, true, true);
    Run(0.5);
    EXPECT_EQ(bursts, 2) << "one of coins, one of experience";
    EXPECT_NE(text("levelStarLabel"), level);
    const std::string all = Extensions::MiscExt::ToStringLocaleShortened(me.coins);
    EXPECT_NE(text("LabelNumCoins"), all) << "it counts";
    Run(4);
    EXPECT_EQ(text("LabelNumCoins"), all);
}

/// Also in the next lobby: the bursts are the same.
TEST(OlderLobbyOnTheScreen, SendsGainsToTheirCounters) {
    test_support::DrawnGame game(720, 1280, "en_GB");
    game.ChooseOlderLobby();
    game.Start();
    const std::pair<std::int64_t sandbox::Account::*, const char*> gains[] = {
        {&sandbox::Account::coins, "CoinCounter"}, {&sandbox::Account::experience, "LevelCounter"}};
    const auto isAt = [&](const char* name, const MoveParticles* burst) {
        const engine::Vec3 counter = game.app->Scenes().FindObject(name)->Transform().Position();
        const auto& all = burst->Object().Get<engine::ParticleEmitter>()->Particles();
        return !all.empty() && std::ranges::all_of(all, [&](const auto& each) {
            return (burst->Transform().TransformPoint(each.position) - counter).Length() < 40;
        });
    };
    const auto bursts = [&] { return game.app->Scenes().FindAll<MoveParticles>(); };
    for (int visit = 0; visit < 2; ++visit) {
        if (visit > 0) Traveler::TravelToScene(TravelConfig::Transparent("OlderLobbyScene", {}, false));
        ASSERT_TRUE(game.Until([&] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }));
        game.Run(1);
        game.Picture();  // what was never drawn isn't seen
        for (int i = 0; i < 10; ++i) {
            const auto& gain = gains[i % 2];
            game.server.People().Find(GameClient::Get()->GetPlayerKestrowId())->*gain.first += 5;
            const auto isThere = [&](const MoveParticles* burst) { return isAt(gain.second, burst); };
            EXPECT_TRUE(game.Until([&] { return std::ranges::any_of(bursts(), isThere); }, 3)) << visit << gain.second;
            ASSERT_TRUE(game.Until([&] { return bursts().empty(); }, 3));
        }
    }
}

TEST(OlderLobbyWelcome, ShowsNewPlayersWhoIsHereAndLeadsToATable) {
    test_support::StartedGame game;
    game.ChooseOlderLobby();
    game.server.Options().greetsNewPlayers = true;
    game.Start();
    ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupWelcome"); }));
    const auto isShown = [&](const char* row) {
        const auto* const person = game.app->Scenes().FindObject(row);
        return person && person->IsActiveInHierarchy();
    };
    EXPECT_TRUE(game.Until([&] { return isShown("Friend1") && isShown("Friend5"); }));
    EXPECT_LE(GameClient::Get()->Player().Friends.size(), std::size_t(game.server.Options().friendsOfAll));
    ASSERT_TRUE(game.Until([&] { return game.Tap("PopupWelcome/Play") || game.Tap("View/Play"); }));
    EXPECT_TRUE(game.Until([&] { return game.IsIn("GameScene"); }));
}

TEST(OlderLobbyOnTheScreen, TheBoxOfAdvertsCanBeTappedInItsFlightButNotThroughTheChat) {
    test_support::DrawnGame game(720, 1280, "en_GB");
    game.ChooseOlderLobby();
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }));
    game.Run(2);
    using Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor;
    game.Get<ICampaignManagerCommandProcessor>().ProcessCommand("show.aerobox",
                                                                {{"delayMinInSec", 0}, {"delayMaxInSec", 0}}, {});
    game.Run(4);
    const auto tap = [&] {
        ASSERT_TRUE(game.app->Scenes().FindObject("AeroWidget"));
        game.Touch(*game.app->Scenes().FindObject("AeroWidget"));
        game.Run(0.5);
    };
    const auto isOpen = [] { return IPopups::Current().IsOpen("PopupWatchVideo"); };
    auto& chat = *game.app->Scenes().FindFirst<WidgetChat>();
    chat.RequestToggleFullChat();
    ASSERT_TRUE(game.Until([&] { return chat.IsChatUnrolled() && !chat.IsUpdatingUI(); }));
    tap();
    EXPECT_FALSE(isOpen());
    chat.RequestToggleFullChat();
    ASSERT_TRUE(game.Until([&] { return !chat.IsChatUnrolled() && !chat.IsUpdatingUI(); }));
    tap();
    EXPECT_TRUE(isOpen());
}

TEST_F(OlderLobby, LetsPlayersMakeGamesOfTheirOwnFromTheLevelOnThatItNames) {
    const auto isLocked = [this] { return Find("ButtonCreateGame")->Get<Button>()->Disabled(); };
    const auto canMakeOneFromTheList = [this] {
        Touch(*Find("ButtonMatchList")->Get<Button>());
        EXPECT_TRUE(game.Until([] { return Node::IsPopupOpen<PopupMatchListing>(); }));
        Run(1);
        Button* const newGame = Node::FindPopup<PopupMatchListing>()->GetChildButton("ButtonNewGame");
        const bool can = newGame->Object().IsActiveInHierarchy();
        if (can)
            Touch(*newGame);
        else
            Node::FindPopup<PopupMatchListing>()->Close();
        Run(1);
        return can;
    };
    EXPECT_TRUE(isLocked());
    EXPECT_FALSE(canMakeOneFromTheList());
    GameClient::Get()->PlayerVariables()->SetLevel(3);
    Traveler::TravelToScene(TravelConfig::Transparent("OlderLobbyScene", {}, false));
    ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }));
    Run(1);
    EXPECT_FALSE(isLocked());
    EXPECT_TRUE(canMakeOneFromTheList());
    Touch(*Find("ButtonCreateGame")->Get<Button>());
    Run(1);
    EXPECT_EQ(Node::FindPopups<PopupCreateGame>().size(), 1u);
}

TEST_F(OlderLobby, OpensItsNewGameWithTheLevelAndCelebratesInFront) {
    sandbox::Account& player = *game.server.People().Find(GameClient::Get()->GetPlayerKestrowId());
    player.experience += 2 * sandbox::Account::kExperiencePerLevel;
    game.server.TellProfile(player, {});
    EXPECT_TRUE(game.Until([this] { return !Find("ButtonCreateGame")->Get<Button>()->Disabled(); }));
    IPopups::Current().Open({.popup = "PopupLevelUp", .data = {{"l", 3}}});
    ASSERT_TRUE(game.Until([this] { return Find("PopupLevelUp") != nullptr; }));
    EXPECT_EQ(Find("PopupLevelUp")->FindChild("Title")->Get<engine::TextRenderer>()->SortingLayer(), "Game popups");
}

TEST_F(OlderLobby, LeadsFromTheOwnFaceToOthers) {
    Button& face = *Find("ImagePlayerAvatar")->Get<Button>();
    ASSERT_TRUE(face.HasInput && !face.Disabled());
    Touch(face);
    ASSERT_TRUE(game.Until([this] { return game.Tap("ChangeAvatar"); }));
    EXPECT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupStoreWebview"); }));
}

TEST_F(OlderLobby, ShowsANewFaceAtOnce) {
    const auto asked = [this] {
        const auto isPicture = [](const sandbox::BackendCall& call) { return call.path.ends_with("/picture"); };
        return std::ranges::count_if(game.backend.Calls(), isPicture);
    };
    ASSERT_TRUE(game.Until([&] { return asked() > 0; }));
    const auto former = asked();
    SearchAndRefreshAvatars(GameClient::Get()->GetPlayerKestrowId());
    EXPECT_TRUE(game.Until([&] { return asked() > former; }));
}

TEST_F(OlderLobby, TakesBothToATableWhenAnInvitationIsAccepted) {
    sandbox::Account& me = *game.server.People().Find(GameClient::Get()->GetPlayerKestrowId());
    game.server.People().Add("somebody", "secret").nickname = "Somebody";
    const auto other = engine::MultiplayerClientFactory(
                           {.open = game.server.Network().MemoryConnector(), .clock = game.server.Options().clock})
                           .Create();
    other->Connect("sandbox", 1);
    const auto hears = [&](const std::function<bool()>& condition) {
        return game.Until([&] {
            other->ProcessEvents();
            return condition();
        });
    };
    ASSERT_TRUE(hears([&] { return other->IsConnected(); }));
    other->Send(engine::LoginRequest{"somebody", "secret", "Rudivirod", {}});
    ASSERT_TRUE(hears([&] { return other->MySelf() != nullptr; }));
    const auto invite = [&] {
        other->Send(engine::ExtensionRequest{"room.invite", {{"invitees", std::vector<std::string>{me.nickname}}}});
        const bool isAsked = hears([] { return Node::FindPopup<PopupGeneric>() != nullptr; });
        Run(1);
        return isAsked;
    };
    ASSERT_TRUE(invite());
    Touch(*Node::FindPopup<PopupGeneric>()->ButtonCancel());
    Run(2);
    EXPECT_TRUE(game.IsIn("OlderLobbyScene"));
    EXPECT_TRUE(Node::FindPopups<Popup>().empty()) << "who says no hears no more of it";

    ASSERT_TRUE(invite());
    Touch(*Node::FindPopup<PopupGeneric>()->ButtonAccept());
    ASSERT_TRUE(hears([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }));
    ASSERT_TRUE(game.server.FindMatch(me));
    EXPECT_TRUE(game.server.FindMatch(me)->HasSeatOf(*game.server.People().Find("somebody")));
}

/// Two may ask each other at the same time.
TEST_F(OlderLobby, TakesAQuestionBackWhenTheOtherHasAgreed) {
    const sandbox::Account& me = *game.server.People().Find(GameClient::Get()->GetPlayerKestrowId());
    test_support::OtherPlayer bruno(game);
    GameClient::Get()->Rooms().RequestInvite({"bruno"});
    bruno.Send("room.invite", {{"invitees", std::vector{me.nickname}}});
    ASSERT_TRUE(game.Until([] { return Node::FindPopup<PopupGeneric>() != nullptr; }));
    bruno.Send("room.inviteresponse", {{"inviter", me.nickname}, {"response", true}});
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30));
    EXPECT_FALSE(Node::FindPopup<PopupGeneric>());
}

}  // namespace
}  // namespace KestrowLib
