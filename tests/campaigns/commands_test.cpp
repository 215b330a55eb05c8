#include <gmock/gmock.h>

#include <filesystem>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/accounts/guest_popups.h"
#include "client/features/campaigns/engine/campaign_manager_service.h"
#include "client/features/goods/inventory/inventory_loader.h"
#include "client/features/lobby/footer.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/servers/net/requests/requests.h"
#include "client/shell/travel/traveler.h"
#include "engine/ports/system_port.h"
#include "tests/support/started_game.h"

namespace {

using engine::Table;
using engine::ValueList;
using Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor;
using KestrowLib::Node;
using testing::ElementsAre;

struct Browser : engine::SystemPort {
    bool OpenUrl(const std::string& url) override {
        opened.push_back(url);
        return true;
    }
    std::vector<std::string> opened;
};

class Commands : public testing::Test, public test_support::StartedGame {
protected:
    Commands() {
        Start();
        EXPECT_TRUE(ComesToLobby());
        StartedGame::Run(2);
    }
    ~Commands() override { engine::SystemPort::SetCurrent(nullptr); }

    static void Run(const std::string& name, const Table& content = {}, const Table& data = {}) {
        Get<ICampaignManagerCommandProcessor>().ProcessCommand(name, content, data);
    }
    void PlanCampaigns(const std::string& plans) {
        const std::string file = app.folder / "plans.json";
        test_support::WriteFile(file, plans);
        backend.Options().campaigns = std::filesystem::relative(file, backend.Options().data);
    }
    bool ComesToTab(const std::string& name) {
        const auto* const footer = app->Scenes().FindFirst<TandrelRudivirod::Presentation::FooterLobbyController>();
        return Until([&] { return footer->CurrentTab()->Object().Name() == name; }, 3);
    }

    std::shared_ptr<Browser> browser = std::make_shared<Browser>();
    std::shared_ptr<engine::SystemPort> real = engine::SystemPort::SetCurrent(browser);
};

TEST_F(Commands, LeadToTheScreensOfTheGame) {
    Run("open.protectors");
    EXPECT_TRUE(ComesToTab("Pets"));
    Run("open.store", {{"type", "credits"}});
    EXPECT_TRUE(ComesToTab("Shop"));
    Run("game", {{"call", "elsewhere"}, {"turnGame", Table{{"numUsers", 2}}}});
    Run("game", {{"call", "room.play"}, {"turnGame", Table{{"numUsers", 2}, {"coinsl", std::int64_t(100)}}}});
    ASSERT_TRUE(Until([this] { return IsIn("GameScene"); }, 15));
    StartedGame::Run(1);
    EXPECT_FALSE(Tap("Leave"));
    Run("game.exit");
    EXPECT_TRUE(Press("Leave")) << "nobody loses a match without being asked";
}

TEST_F(Commands, LeadToATabOnceThePlayerIsFree) {
    auto& popups = KestrowLib::IPopups::Current();
    const std::pair<const char*, const char*> ways[] = {{"open.protectors", "Pets"}, {"open.store", "Shop"}};
    for (const auto& [command, tab] : ways) {
        ASSERT_TRUE(popups.Open({.popup = "PopupInbox"}));
        StartedGame::Run(1);
        Run(command, {{"type", "coins"}});
        EXPECT_FALSE(ComesToTab(tab));
        EXPECT_TRUE(popups.IsOpen("PopupInbox"));
        popups.Close("PopupInbox");
        EXPECT_TRUE(ComesToTab(tab));
    }
}

/// As on a letter that promises the shop.
TEST_F(Commands, LeadToATabAtOnceWhereThePlayerHasTappedForIt) {
    PlanCampaigns(R"({"PUSH": {"command": "open.store", "content": {"type": "coins"}}})");
    ASSERT_TRUE(KestrowLib::IPopups::Current().Open({.popup = "PopupInbox"}));
    StartedGame::Run(1);
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("PUSH");
    EXPECT_TRUE(ComesToTab("Shop"));
}

/// Only the lobby has tabs.
TEST_F(Commands, LeadToATabAfterTheMatchAtWhoseEndTheyCome) {
    PlanCampaigns(R"({"GAME_END_WIN": {"command": "open.protectors"}})");
    SitDown();
    ASSERT_TRUE(Until([this] { return IsIn("GameScene") && !KestrowLib::Traveler::IsTraveling(); }, 30));
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("GAME_END_WIN");
    StartedGame::Run(2);
    KestrowLib::GameRequests::RequestExitRoom(false);
    ASSERT_TRUE(Until([this] { return IsIn("LobbyScene") && !KestrowLib::Traveler::IsTraveling(); }, 30));
    EXPECT_TRUE(ComesToTab("Pets"));
}

TEST_F(Commands, OpenOnlyAddressesOfTheWebAndTheStore) {
    const Table links{{"URI", ValueList{"https://a.test/", "https://b.test/", "https://c.test/"}}};
    for (const int chosen : {2, 5, -1}) Run("link", links, {{"uri_data", Table{{"uri", chosen}}}});
    Run("link", {{"URI", ValueList{"file:///etc/passwd"}}});
    Run("link", {{"URI", ValueList{"tel:123"}}});
    Run("link", {{"URI", ValueList{"market://details?id=other"}}});
    Run("link");
    Run("open.browser", links);
    EXPECT_THAT(browser->opened,
                ElementsAre("https://c.test/", "https://a.test/", "https://a.test/", "market://details?id=other"));
}

/// Moments that nobody asked for wait for the player to be free, and for some time after the last campaign.
TEST_F(Commands, LeadToTheNextCampaignAtOnce) {
    using Kestrow::SDK::Services::Campaign::CampaignManagerService;
    Run("knock_decision_point", {{"decisionPoint", "OPEN_PETS"}});
    const auto* const knock = CampaignManagerService::Get().Manager().CurrentKnockData();
    ASSERT_TRUE(knock);
    EXPECT_EQ(knock->DecisionPoint, "OPEN_PETS");
}

TEST_F(Commands, CountActionsForAReward) {
    const auto says = [](const std::string& text) {
        const auto* const popup = Node::FindPopup<KestrowLib::PopupSystem>();
        return popup && popup->GetChildLabel("LabelText")->Text().find(text) != std::string::npos;
    };
    Run("native.reward.ad", {{"periodicAction", "watchVideo"}, {"incAmount", 0}});
    EXPECT_TRUE(Until([&] { return says("1"); })) << "one more video";
}

/// The lower orders first, whatever their place in the list. One that isn't known ends the row.
TEST_F(Commands, LetGuestsMakeTheGameTheirOwn) {
    const auto popup = [](const char* name, int order, bool isEnabled) {
        return Table{{"name_popup", name}, {"order", order}, {"enable", isEnabled}};
    };
    Run("guest.custom_popups",
        {{"enable_change_popup", ValueList{popup("change_avatar", 4, true), popup("change_avatar", 2, false),
                                           popup("change_pet", 3, true), popup("change_nickname", 1, true)}},
         {"uid", ValueList{"face_cat", "face_frog"}}});
    ASSERT_TRUE(Until([] { return Node::FindPopup<KestrowLib::PopupChangeNicknameGuest>(); }));
    EXPECT_FALSE(Node::FindPopup<KestrowLib::PopupChangeAvatarGuest>());
    for (const char* const picture : {"Background", "Character"})
        EXPECT_TRUE(Until([&] { return app->Scenes().FindObject(std::string(picture) + "/Remote"); })) << picture;
    Node::FindPopup<KestrowLib::PopupChangeNicknameGuest>()->Close();
    ASSERT_TRUE(Until([] { return Node::FindPopup<KestrowLib::PopupChangeAvatarGuest>(); }));
    const auto faces = [this] { return app->Scenes().FindAll<KestrowLib::WidgetChangeAvatarGuest>(); };
    ASSERT_TRUE(Until([&] { return faces().size() >= 2; }));
    KestrowLib::Button& frog = *faces().back();
    frog.OnTouched(frog);
    backend.Faults().Set("*/promo/*", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);  // only the answer gets lost
    KestrowLib::Button& accept = *Node::FindPopup<KestrowLib::PopupChangeAvatarGuest>()->GetChildButton("ButtonAccept");
    accept.OnTouched(accept);
    const auto& account = *server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    EXPECT_TRUE(Until([&] {
        const engine::GameServerArray worn = server.BenefitsOf(account);
        const auto* const face = worn.Find<engine::GameServerObject>(0);
        return face && *face->Find<std::string>("g") == "items/avatar_frog";
    }));
    EXPECT_TRUE(Until([] {
        using Kestrow::SDK::Services::Feature::Items::Inventory::IInventoryLoader;
        const auto inventory = Get<IInventoryLoader>().Execute();
        if (inventory.Status() != engine::TaskStatus::Succeeded || !inventory.Result()) return false;
        const auto isFrog = [](const auto& item) { return item->Id == 22 && item->IsEquipped; };
        return std::ranges::any_of(*inventory.Result(),
                                   [&](const auto& group) { return std::ranges::any_of(group.second, isFrog); });
    })) << "the inventory knows of it";
    EXPECT_FALSE(Node::FindPopup<KestrowLib::PopupChangeAvatarGuest>());
}

TEST_F(Commands, ShowGuestsTheirNewNameOnceItIsAccepted) {
    const Table name{{"name_popup", "change_nickname"}, {"order", 1}, {"enable", true}};
    Run("guest.custom_popups", {{"enable_change_popup", ValueList{name}}});
    ASSERT_TRUE(Until([] { return Node::FindPopup<KestrowLib::PopupChangeNicknameGuest>(); }));
    const auto& popup = *Node::FindPopup<KestrowLib::PopupChangeNicknameGuest>();
    const auto* const accepted = popup.GetChildLabel("LabelNewAcceptedNick");
    const auto size = [&] { return accepted->Transform().WorldScale().x / popup.Transform().WorldScale().x; };
    StartedGame::Run(1);
    popup.GetChildWidget<KestrowLib::InputField>("TextField")->SetText("Ada.L");
    EXPECT_EQ(size(), 0) << "it would lie over what is typed";
    KestrowLib::Button& accept = *popup.GetChildButton("ButtonAccept");
    accept.OnTouched(accept);
    EXPECT_TRUE(Until([&] { return size() == 1; }));
    EXPECT_EQ(accepted->Text(), "Ada.L");
}

/// Without a face and without a close button nobody would get out.
TEST_F(Commands, AskNoGuestToChooseAmongFacesThatAreGone) {
    const Table avatar{{"name_popup", "change_avatar"}, {"order", 1}, {"enable", true}, {"has_close_button", false}};
    const Table name{{"name_popup", "change_nickname"}, {"order", 2}, {"enable", true}};
    Run("guest.custom_popups", {{"enable_change_popup", ValueList{avatar, name}}, {"uid", ValueList{"face_dodo"}}});
    EXPECT_TRUE(Until([] { return Node::FindPopup<KestrowLib::PopupChangeNicknameGuest>(); }));
    EXPECT_FALSE(Node::FindPopup<KestrowLib::PopupChangeAvatarGuest>());
}

TEST_F(Commands, AskQuestionsThatOtherFoldersKnow) {
    auto& commands = Get<ICampaignManagerCommandProcessor>();
    commands.AddNative("yes", ICampaignManagerCommandProcessor::Question::Free(
                                  [](engine::CompletionSource<bool> answer) { answer.Complete(true); }));
    commands.AddNative("forgotten", ICampaignManagerCommandProcessor::Question::Free([](auto) {}));
    EXPECT_TRUE(commands.ProcessNativeCommand("yes").Result());
    EXPECT_FALSE(commands.ProcessNativeCommand("forgotten").Result());
    EXPECT_FALSE(commands.ProcessNativeCommand("unknown").Result());
}

}  // namespace
