#include "client/features/rewards/daily/popup_daily_gift.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/accounts/social_ports.h"
#include "client/features/community/invitations/invite_all_friends.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/gifts/show_gift_service.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/prefs.h"
#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr const char* Action = "social.dailyGift";
constexpr int Usages = 10;

// What this device remembers of the gifts.

constexpr char FirstLinkKey[] = "dailyGift.facebook";  ///< the gift of the first link to the social network
constexpr char InvitedKey[] = "dailyGift.invite";      ///< how often invitations have paid
constexpr char VideoKey[] = "dailyGift.video";

constexpr const char* Titles[] = {"PopupDailyGift.FbLogin", "PopupDailyGift.Permissions",
                                  "PopupDailyGift.Share",   "PopupDailyGift.InviteFriends",
                                  "PopupDailyGift.Video",   "PopupDailyGift.LoginGoogle"};

}  // namespace

DailyGiftOffer& DailyGiftOffer::Current() { return engine::Application::Current().Get<DailyGiftOffer>(); }

void DailyGiftOffer::Start() {
    Doors::Current().SetClosed("dailyGift", true);
    IOC::ActiveContainer::Resolve<IServerEvents>()->SubscribeToServerExtension(
        *this, "lobby.haveRewardAction", ServerExtensionHandler::Of<&DailyGiftOffer::OnReward>(this));
    // Whoever has linked an account stays in the lobby, where nobody else asks for what that one has.
    ConnectionEvents::OnPlayerGone.AddListener({*this, [this] {
                                                    ++version_;
                                                    again_.Later();
                                                    SetBenefits({});
                                                }});
    ConnectionEvents::OnLoginComplete.AddListener<&DailyGiftOffer::ShowBadge>(this);
}

void DailyGiftOffer::Ask() {
    GameRequests::RequestHaveRewardAction(Action, 0);
    again_.Later();
}

void DailyGiftOffer::OnReward(const engine::GameServerObject& answer) {
    const ServerObject reward(answer);
    if (reward.GetString("d") != Action) return;
    again_.Settle();
    std::vector<Core::Benefit> benefits;
    reward.Read("benefits", benefits);
    const std::int32_t required = reward.GetInt("required", std::int32_t(RewardType::Share));
    if (required < 0 || required >= std::int32_t(std::size(Titles))) engine::LogError("Reward not supported.");
    Required = RewardType(std::clamp(required, 0, std::int32_t(std::size(Titles)) - 1));
    if (Required == RewardType::Video || Required == RewardType::LoginGoogle) benefits.clear();  // nobody can do that
    SetBenefits(std::move(benefits));
    if (Benefits.empty()) IPopups::Current().Close("PopupDailyGift");  // nobody shares for nothing
    AskEachHour();
}

/// Who has had the gift can earn the next one once a new day has begun.
engine::Task<> DailyGiftOffer::AskEachHour() {
    const int version = ++version_;
    while (Benefits.empty() && version == version_) {
        const std::function<bool()> isOver = [this, version, end = TimeUtils::NextServerHour()] {
            return version != version_ || TimeUtils::CurrentAdjustedServerTimeMillis() >= end;
        };
        co_await engine::Until(isOver);
        if (version == version_) Ask();
    }
}

void DailyGiftOffer::SetBenefits(std::vector<Core::Benefit> benefits) {
    Benefits = std::move(benefits);
    Doors::Current().SetClosed("dailyGift", Benefits.empty());
    ShowBadge();
}

/// Guests can't share anything before they have linked an account.
void DailyGiftOffer::ShowBadge() const {
    const bool isPossible = Required != RewardType::Share || ConnectionHelpers::IsLoggedWithFacebook();
    Doors::Current().SetBadge("dailyGift", !Benefits.empty() && isPossible ? 1 : 0);
}

void DailyGiftOffer::Give(const Core::Benefit& benefit, bool isKnown) {
    if (Benefits.empty() && !isKnown) return;
    SetBenefits({});
    if (isKnown)
        Ask();
    else
        GameRequests::RequestLobbyAction(Action, Usages, benefit.GetId());
    const auto shown = GiftModel::CreateOrNull(engine::Table{{"type", benefit.IsItem() ? "ITEM" : "INTEGER"},
                                                             {"description", benefit.DescriptionRaw},
                                                             {"value", benefit.IntValue()}});
    shown->Item = benefit.ItemValue();
    IShowGiftService::TellReceived(*shown);
    IOC::ActiveContainer::Resolve<IShowGiftService>()->ShowGift(GiftPtr(shown), std::string(),
                                                                IShowGiftService::Collect());
}

void PopupDailyGift::Describe(engine::ClassBuilder<PopupDailyGift>& type) {
    type.Base<Popup>()
        .Field("choices", &PopupDailyGift::choices_)
        .Field("amounts", &PopupDailyGift::amounts_)
        .Field("pictures", &PopupDailyGift::pictures_);
}

void PopupDailyGift::OnAwake() {
    Popup::OnAwake();
    const DailyGiftOffer& offer = DailyGiftOffer::Current();
    GetChildLabel("LabelTitle")->SetText(ILocales::Current().Get(Titles[std::size_t(offer.Required)]));
    GetChildButton("ButtonClose")->OnTouched += Button::Callback(*this, [this](Button&) { Close(); });
    for (std::size_t i = 0; i < choices_.size(); ++i) {
        choices_[i]->Object().SetActive(i < offer.Benefits.size());
        if (i >= offer.Benefits.size()) continue;
        const Core::Benefit benefit = offer.Benefits[i];
        ShowBenefit(benefit, *amounts_[i], *pictures_[i]);
        choices_[i]->OnTouched += Button::Callback(*this, [this, benefit](Button&) { Choose(benefit); });
    }
}

void PopupDailyGift::ShowBenefit(const Core::Benefit& benefit, engine::TextRenderer& text,
                                 engine::SpriteRenderer& picture) {
    text.SetText(benefit.IsItem() ? benefit.GetLocalTitleText()
                                  : Extensions::MiscExt::ToStringLocale(benefit.IntValue()));
    const char* const name = benefit.IsCoins()     ? "pack_coins_3"
                             : benefit.IsCredits() ? "pack_credits_3"
                                                   : "chest_closed";
    picture.SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(name));
    if (!benefit.IsItem()) return;
    const Item& item = *benefit.ItemValue();
    DownloadImage(item.StoreGraphicApiRest ? item.StoreGraphicApiRest->Path : item.StoreGraphic, &picture.Object());
}

void PopupDailyGift::Choose(const Core::Benefit& benefit) {
    using RewardType = DailyGiftOffer::RewardType;
    if (DailyGiftOffer::Current().Benefits.empty()) return;  // the server hasn't said yet what a linked account has
    FacebookController& network = FacebookController::Current();
    const RewardType required = DailyGiftOffer::Current().Required;
    if (required == RewardType::FBLogin && !Prefs::HasKey(FirstLinkKey)) Prefs::Set(FirstLinkKey, benefit.GetId());
    // Linking an account and many invitations may outlast the popup.
    const auto onDone = [popup = engine::Ref<PopupDailyGift>(this), benefit, required] {
        if (required == RewardType::Share) Prefs::DeleteKey(VideoKey);
        if (required == RewardType::InviteFriends) Prefs::Set(InvitedKey, Prefs::Get(InvitedKey, std::int32_t(0)) + 1);
        DailyGiftOffer::Current().Give(benefit, required == RewardType::FBLogin);
        if (popup) popup->Close();
    };
    const auto give = engine::Delegate<void()>::Free(onDone);
    const auto share = [give](const SocialResult& result) {
        if (result.IsShared()) give();
    };
    const auto invite = [give](const SocialResult& result) {
        if (result.Error.empty())
            InviteAllFriends::Run(InviteAllFriends::ReadIds(result.RawResult), {},
                                  engine::Delegate<void(int)>::Free([give](int) { give(); }));
    };
    switch (required) {
        case RewardType::FBLogin:
            IOC::ActiveContainer::Resolve<IConnectionStateService>()->MergeToFacebook(
                give, {*this, [this](const RequestError&) { Close(); }});
            break;
        case RewardType::Permissions:
            network.CheckScopeAndRun("email,user_friends", give, {}, {.showError = true});
            break;
        case RewardType::Share:
            network.ShareStandard(FacebookController::OnResult::Free(share));
            break;
        case RewardType::InviteFriends:
            network.ListInvitableFriends(FacebookController::OnResult::Free(invite), {});
            break;
        default:
            break;
    }
}

}  // namespace KestrowLib
