#include "client/features/rewards/daily/popup_daily_bonus.h"

#include <algorithm>
#include <utility>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/net/requests/game_request.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::ToStringLocale;

/// The player sees the check before the calendar closes.
constexpr float SecondsAfterwards = 1;
constexpr int LastDay = 5;  ///< that may stand for all that follow

std::string PictureOf(const DailyBonusDayInfo& info, const std::string& coins) {
    if (info.Benefits.empty()) return "chestIcon";
    switch (info.Benefits.front().Description) {
        case Core::BenefitDesc::LobbyCoins:
            return coins;
        case Core::BenefitDesc::LobbyCredits:
            return "myCreditsIcon";
        default:
            return "chestIcon";
    }
}

}  // namespace

void DailyBonusDayWidget::Describe(engine::ClassBuilder<DailyBonusDayWidget>& type) {
    using Self = DailyBonusDayWidget;
    type.Base<Node>()
        .Field("title", &Self::title_)
        .Field("ground", &Self::ground_)
        .Field("reward", &Self::reward_)
        .Field("amount", &Self::amount_)
        .Field("extraCredits", &Self::extraCredits_)
        .Field("check", &Self::check_)
        .Field("frame", &Self::frame_)
        .Field("hasChest", &Self::hasChest_)
        .Field("coinsPicture", &Self::coinsPicture_)
        .Field("grounds", &Self::grounds_)
        .Field("titleColors", &Self::titleColors_);
}

void DailyBonusDayWidget::UpdateInfo(Day day, const DailyBonusDayInfo& info, int number, bool isRepeated) {
    if (day == Day::Today || day == Day::Tomorrow)
        title_->SetLabelText(day == Day::Today ? "PopupDailyBonus.today" : "PopupDailyBonus.tomorrow");
    else
        title_->SetLabelText(isRepeated ? "PopupDailyBonus.FromDay" : "PopupDailyBonus.day", {number});

    const auto look = std::size_t(std::min(day, Day::Tomorrow));
    if (look < grounds_.size()) ground_->SetSprite(grounds_[look]);
    if (look < titleColors_.size()) title_->Get<engine::TextRenderer>()->SetColor(titleColors_[look]);
    const bool isChest = hasChest_ && info.Benefits.size() > 1;
    // Each day has a larger pile of them than the one before.
    const std::string coins = coinsPicture_.empty() ? "coinsDay" + std::to_string(number) : coinsPicture_;
    reward_->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(
        isChest ? "chestIcon" : PictureOf(info, coins)));
    reward_->Object().SetActive(day != Day::Taken);
    check_->SetActive(day == Day::Taken);
    if (frame_) frame_->SetActive(day == Day::Today);
    amount_->SetText(day == Day::Taken || info.Amount == 0 ? "" : ToStringLocale(info.Amount));
    if (extraCredits_) {
        extraCredits_->SetText("+" + ToStringLocale(info.ExtraCredits));
        extraCredits_->Object().Parent()->SetActive(day != Day::Taken && info.ExtraCredits != 0);
    }
}

void PopupDailyBonus::Describe(engine::ClassBuilder<PopupDailyBonus>& type) {
    type.Base<Popup>()
        .Field("days", &PopupDailyBonus::days_)
        .Field("guestDay", &PopupDailyBonus::guestDay_)
        .Field("particles", &PopupDailyBonus::particles_)
        .Field("accept", &PopupDailyBonus::accept_)
        .Field("next", &PopupDailyBonus::next_)
        .Field("timer", &PopupDailyBonus::timer_)
        .Field("friends", &PopupDailyBonus::friends_)
        .Field("extra", &PopupDailyBonus::extra_);
}

void PopupDailyBonus::OnAwake() {
    Popup::OnAwake();
    muted_.emplace();  // not before: a template is never shown
    auto* const client = GameClient::Get();
    isOwner_ = client && !std::exchange(client->dailyBonusOpen, true);
    if (isOwner_) DailyBonusService::Current().Ask();  // there may be more friends than this morning
    if (Button* const close = GetChildButton("ButtonClose"))
        close->OnTouched += Button::Callback(*this, [this](Button&) { Close(); });
    accept_->OnTouched += Button::Callback(*this, [this](Button&) { Accept(); });
    OnChildTouched("ButtonShare", [] { Share(); });
    OnChildTouched("ButtonInvite", [] {  // each friend makes tomorrow's present larger
        if (auto* const inviter = GameClient::Get()) inviter->ShareGame();
    });
    DailyBonusService::Current().OnChanged.AddListener<&PopupDailyBonus::InitPopup>(this);
    const bool isGuest = client && client->IsGuest();
    if (!guestDay_ || days_.size() < std::size_t(LastDay)) return;
    guestDay_->Object().SetActive(false);
    if (!isGuest) return;
    auto& fifth = days_[std::size_t(LastDay) - 1];
    fifth->Object().SetActive(false);
    fifth = guestDay_;
}

void PopupDailyBonus::OnStart() {
    Popup::OnStart();
    if (IsClosing()) return;  // it was sent away before it had begun
    if (isOwner_ || !GameClient::Get()) return InitPopup();
    engine::LogError(":DailyBonus: Already open so we will close the duplciated popup.");
    Close();
}

/// From here on, another may open: it needn't wait until this one is out of sight.
void PopupDailyBonus::Close() {
    LetOthersOpen();
    Popup::Close();
}

void PopupDailyBonus::OnDie() {
    LetOthersOpen();
    Popup::OnDie();
}

void PopupDailyBonus::LetOthersOpen() {
    auto* const client = GameClient::Get();
    if (std::exchange(isOwner_, false) && client) client->dailyBonusOpen = false;
}

void PopupDailyBonus::InitPopup() {
    using Day = DailyBonusDayWidget::Day;
    const DailyBonusService& service = DailyBonusService::Current();
    const DailyBonus& bonus = service.State();
    const bool isReady = service.IsReady();
    Day day = Day::Taken;
    for (std::size_t i = 0; i < days_.size(); ++i) {
        const bool isThere = i < bonus.DayInfo.size();
        days_[i]->Object().SetActive(isThere);
        if (!isThere) continue;
        const DailyBonusDayInfo& info = bonus.DayInfo[i];
        if (info.IsToday && isReady) day = Day::Today;
        const int number = int(i) + 1;
        days_[i]->UpdateInfo(day, info, number, bonus.IsLastRepeated && number == LastDay);
        if (info.IsToday)
            day = Day::Tomorrow;
        else if (day == Day::Tomorrow)
            day = Day::Later;
    }
    accept_->Object().SetActive(isReady);
    next_->SetActive(!isReady);
    const std::int64_t now = TimeUtils::CurrentTimeMillis();
    const std::int64_t left = bonus.NextCollect - TimeUtils::CurrentAdjustedServerTimeMillis();
    timer_->Init(now, now + std::max<std::int64_t>(left, 0));
    ShowExtras(bonus);
}

void PopupDailyBonus::ShowExtras(const DailyBonus& bonus) {
    const auto today = std::ranges::find_if(bonus.DayInfo, &DailyBonusDayInfo::IsToday);
    const std::int32_t friends = today == bonus.DayInfo.end() ? 0 : today->Friends;
    friends_->Object().SetActive(friends > 0);
    if (friends > 0)
        friends_->SetLabelText("PopupDailyBonus.Friends",
                               {friends, ToStringLocale(today->CoinsPerFriend),
                                ToStringLocale(std::int64_t(friends) * today->CoinsPerFriend)});
    const std::int32_t coins = bonus.ExtraCoins, credits = bonus.ExtraCredits, one = coins != 0 ? coins : credits;
    extra_->Object().SetActive(one != 0);
    if (coins != 0 && credits != 0)
        extra_->SetLabelText("PopupDailyBonus.Extra", {coins, credits});
    else
        extra_->SetLabelText(
            "PopupDailyBonus.ExtraOne",
            {ToStringLocale(one),
             ILocales::Current().Get(coins != 0 ? "Generic.Currency.Coins" : "Generic.Currency.Credits", {one})});
}

/// The answer is the new state, which takes the button away.
engine::Task<> PopupDailyBonus::Accept() {
    accept_->SetWaiting(true);
    // Yesterday's may have been taken a moment after midnight: then today's can be taken, too.
    const std::function<bool()> isTaken = [before = DailyBonusService::Current().State().NextCollect] {
        const DailyBonusService& service = DailyBonusService::Current();
        return !service.IsReady() || service.State().NextCollect > before;
    };
    if (DailyBonusService::Current().Collect()) {
        co_await engine::UntilOrAfter(SECONDS_TO_ANSWER / 2, isTaken);
        if (!isTaken()) SendGameRequest("lobby.dailybonus");  // only the answer may have got lost
        co_await engine::UntilOrAfter(SECONDS_TO_ANSWER / 2, isTaken);
    }
    accept_->SetWaiting(false);
    if (isTaken()) {
        if (particles_) particles_->Play();
        if (auto* const client = GameClient::Get()) client->dailyBonusShowed = true;
        co_await engine::Delay(SecondsAfterwards);
    } else {
        IToasts::Current().SayWhatBecameOfIt({});
    }
    Close();
}

void PopupDailyBonus::Share() {
    const auto& days = DailyBonusService::Current().State().DayInfo;
    const auto today = std::ranges::find_if(days, &DailyBonusDayInfo::IsToday);
    const std::string amount = ToStringLocale(today == days.end() ? 0 : today->Amount);
    const ILocales& texts = ILocales::Current();
    const std::string game = texts.Get("game.presentationName");
    FacebookController::Current().PostFeed(texts.Get("PopupDailyBonus.ShareTitle", {game, amount, game}),
                                           texts.Get("PopupDailyBonus.ShareDescription"), {});
}

}  // namespace KestrowLib
