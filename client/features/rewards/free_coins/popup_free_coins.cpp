#include "client/features/rewards/free_coins/popup_free_coins.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/util/text/open_utils.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/adverts/ad_service.h"
#include "client/features/game_client/game_client.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/requests/requests.h"

namespace KestrowLib {
namespace {

constexpr const char* Sharing = "social.share";
constexpr float PopInSeconds = 1;

}  // namespace

void PopupFreeCoins::Describe(engine::ClassBuilder<PopupFreeCoins>& type) { type.Base<PopupWithTiles>(); }

void PopupFreeCoins::ShowData(const engine::Table& data) {
    isAdOptionEnabled_ = data["ad"] == engine::Value(true);
    ShowButton("ButtonVideo", isAdOptionEnabled_ && AdService::Current().IsPlacementReady());
}

void PopupFreeCoins::OnAwake() {
    PopupWithTiles::OnAwake();
    SetButtonInputs();
    ShowButton("ButtonVideo", false);
    ShowButton("ButtonShare", false);
}

void PopupFreeCoins::OnStart() {
    PopupWithTiles::OnStart();
    AskForReward();
}

void PopupFreeCoins::AskForReward() {
    GameRequests::RequestHaveRewardAction(Sharing, 1);
    again_.Later();
}

void PopupFreeCoins::RegisterServerCommands() {
    PopupWithTiles::RegisterServerCommands();
    SubscribeToServerExtension("lobby.haveRewardAction",
                               ServerExtensionHandler::Of<&PopupFreeCoins::CheckIfRewardIsAvailable>(this));
}

void PopupFreeCoins::SetButtonInputs() {
    const auto onTouch = [this](const char* name, std::function<void()> action) {
        if (Button* const button = GetChildButton(name))
            button->OnTouched += Button::Callback(*this, [action = std::move(action)](Button&) { action(); });
    };
    onTouch("ButtonClose", [this] { Close(); });
    onTouch("ButtonInviteFriends", [] { GameClient::Get()->ShareGame(); });
    onTouch("ButtonShare", [this] {
        const auto share = [this] {
            Close();
            FacebookController::Current().ShareStandard();
        };
        FacebookController::Current().EnsureLoggedIn({*this, share}, "facebook.loginreminder",
                                                     "PopupSystem.FacebookLoginReminder");
    });
    onTouch("ButtonMoreOffers", [this] {
        IPopups::Current().Open({.popup = "PopupStoreWebview", .unique = true});
        Close();
    });
    constexpr const char* Page = "Facebook.pageUrl";
    onTouch("ButtonLike", [this] {
        Utils::OpenInBrowser(ILocales::Current().Get(Page));
        Close();
    });
    ShowButton("ButtonLike", ILocales::Current().HasKey(Page));
    onTouch("ButtonVideo", [this] {
        Close();
        const auto onAnswered = [](bool isProcessed) {
            if (!isProcessed) AdService::SayNoVideo();
        };
        ICampaigns::Current().KnockDecisionPoint("OPEN_AD", {}, engine::Delegate<void(bool)>::Free(onAnswered));
    });
}

/// Each answer about sharing decides anew, but for one without coins.
void PopupFreeCoins::CheckIfRewardIsAvailable(const engine::GameServerObject& answer) {
    const ServerObject reward(answer);
    if (reward.GetString("d", Sharing) != Sharing) return;
    again_.Settle();
    if (!reward.ContainsKey("benefits")) return ShowButton("ButtonShare", false);
    std::vector<Core::Benefit> benefits;
    reward.Read("benefits", benefits);
    Button* const share = GetChildButton("ButtonShare");
    if (!share || share->IsActiveInHierarchy() || std::ranges::none_of(benefits, &Core::Benefit::IsCoins)) return;
    ShowButton("ButtonShare", true);
    share->Transform().SetLocalScale({0, 0, 1});
    share->RunAction(NodeActionScaleTo::Create(PopInSeconds, 1)->SetInterpolator(Interpolator::ElasticOutInst));
}

void PopupFreeCoins::ShowButton(const char* name, bool isShown) {
    if (Button* const button = GetChildButton(name)) button->Object().SetActive(isShown);
    FitCard();
}

}  // namespace KestrowLib
