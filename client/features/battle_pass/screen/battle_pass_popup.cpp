#include "client/features/battle_pass/screen/battle_pass_popup.h"

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/date/date_utils.h"
#include "client/features/battle_pass/screen/unlock_popups.h"
#include "client/shell/neighbours/i_toasts.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {
namespace {

using Kestrow::SDK::Services::Feature::BattlePass::BattlePassService;

/// Nobody counts down a season that lasts longer.
constexpr std::int64_t SecondsOfAYear = std::int64_t(365) * 24 * 3600;
/// Milliseconds that the store may need.
constexpr std::int64_t TimeToPay = 120'000;

}  // namespace

void BattlePassPopup::Describe(ClassBuilder<BattlePassPopup>& type) {
    type.Base<BaseUIView>()
        .Field("list", &BattlePassPopup::list_)
        .Field("slider", &BattlePassPopup::slider_)
        .Field("season", &BattlePassPopup::season_)
        .Field("noSeason", &BattlePassPopup::noSeason_)
        .Field("timer", &BattlePassPopup::timer_)
        .Field("titleText", &BattlePassPopup::titleText_)
        .Field("seasonText", &BattlePassPopup::seasonText_)
        .Field("timerText", &BattlePassPopup::timerText_)
        .Field("closeButton", &BattlePassPopup::closeButton_)
        .Field("helpButton", &BattlePassPopup::helpButton_)
        .Field("premiumButton", &BattlePassPopup::premiumButton_)
        .Field("premiumSprite", &BattlePassPopup::premiumSprite_)
        .Field("premiumSpriteWithoutPrizes", &BattlePassPopup::premiumSpriteWithoutPrizes_);
}

engine::Task<> BattlePassPopup::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    closeButton_->OnClick.AddListener({*this, [this] { Quit(); }});
    premiumButton_->OnClick.AddListener<&BattlePassPopup::KnockBuyBattlePassDecisionPoint>(this);
    helpButton_->OnClick.AddListener<&BattlePassPopup::KnockHelpDecisionPoint>(this);
    BattlePassService& service = BattlePassService::Get();
    service.HoldBattlePassStatusAfterExpiration();
    for (auto* const news : {&service.UpdatedToPremium, &service.Advanced, &service.RewardCollected})
        news->AddListener<&BattlePassPopup::Refresh>(this);
    service.Activated.AddListener<&BattlePassPopup::ShowSeason>(this);
    Load();
    return BaseUIView::Initialize(parameters);
}

engine::Task<> BattlePassPopup::ExecuteOutroAnimation() {
    viewService_->CloseView<UnlockSkipLevelPopup>();
    return BaseUIView::ExecuteOutroAnimation();
}

void BattlePassPopup::OnDie() {
    BaseUIView::OnDie();
    BattlePassService::Get().ReleaseBattlePassStatusAfterExpiration();
}

/// Whoever opens it may come before the season does.
engine::Task<> BattlePassPopup::Load() {
    season_->SetActive(false);
    noSeason_->SetActive(false);
    BattlePassService& service = BattlePassService::Get();
    if (!service.IsBattlePassActive()) co_await service.GetBattlePassStatus();
    ShowSeason();
    if (service.IsBattlePassActive()) service.RequestAdvance();  // what was gathered and didn't reach the backend
}

/// It may be another one than before, or the same one after a step or a reward whose answer got lost.
void BattlePassPopup::ShowSeason() {
    const BattlePassService& service = BattlePassService::Get();
    const bool isActive = service.IsBattlePassActive();
    season_->SetActive(isActive);
    noSeason_->SetActive(!isActive);
    if (!isActive) return;
    Refresh();
    const std::int32_t season = service.Status()->Season().Id;
    if (std::exchange(shownSeason_, season) != season) list_->LoadData();
}

void BattlePassPopup::Refresh() {
    const auto* const status = BattlePassService::Get().Status();
    if (!status) return;
    titleText_->SetText(status->Season().Translated.ShortDescription);
    seasonText_->SetText(status->Season().Translated.Description);
    ShowPremiumOffer();
    ShowPremiumButton(!status->User().HasPendingPrizes());
    slider_->UpdateCurrentMilestoneText();
    slider_->UpdateProgress();
    list_->RefreshData();
}

/// What is paid for once the season is over counts for the next one.
void BattlePassPopup::ShowPremiumOffer() {
    const auto& status = *BattlePassService::Get().Status();
    const bool canPayInTime = status.GetRemainingTimeForExpiration() > TimeToPay;
    premiumButton_->Object().SetActive(canPayInTime && !status.User().PremiumPath);
}

/// While there are prizes to collect, those are what is gold.
void BattlePassPopup::ShowPremiumButton(bool isMostImportant) {
    constexpr engine::Color OnGold = engine::Color::Hex(0x2B2140);
    engine::SceneObject& button = premiumButton_->Object();
    button.Get<engine::SpriteRenderer>()->SetSprite(isMostImportant ? premiumSpriteWithoutPrizes_ : premiumSprite_);
    const engine::Color color = isMostImportant ? OnGold : engine::Color::White();
    for (const char* part : {"Crown", "Label"})
        if (engine::SceneObject* const found = button.FindChild(part)) found->Get<engine::Renderer>()->SetColor(color);
}

void BattlePassPopup::Frame() {
    const auto* const status = BattlePassService::Get().Status();
    if (!status) return;
    const std::int64_t seconds = std::max<std::int64_t>(0, status->GetRemainingTimeForExpiration() / 1000);
    if (std::exchange(shownSeconds_, seconds) == seconds) return;
    if (seconds <= TimeToPay / 1000) ShowPremiumOffer();
    timer_->SetActive(seconds < SecondsOfAYear);
    using namespace Kestrow::SDK::Date;
    timerText_->SetText(DateUtils::ParseTime(seconds, DateUtils::DisplayType::OnlyTwoGroups));
}

void BattlePassPopup::KnockHelpDecisionPoint() {
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("HELP", {{"help_name", "battle_pass"}});
}

void BattlePassPopup::KnockBuyBattlePassDecisionPoint() {
    const auto onAnswered = [](bool isProcessed) {
        if (isProcessed) return;
        const std::string text = KestrowLib::ILocales::Current().Get("PopupError.Purchase.ProductUnavailable");
        KestrowLib::IToasts::Current().FireInfoToast("", text);
    };
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("BUY_BATTLE_PASS", {},
                                                         engine::Delegate<void(bool)>::Free(onAnswered));
}

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
