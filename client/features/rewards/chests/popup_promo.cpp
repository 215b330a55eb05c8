#include "client/features/rewards/chests/popup_promo.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/base/core/events/i_command_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/adverts/ad_service.h"
#include "client/screens/fx/sound/common_sfx.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

namespace {

/// The closed box rocks about its foot, and squashes before it opens.
constexpr double RockingSeconds = 2, SquashSeconds = 0.12;
constexpr float RockingDegrees = 3, Squash = 0.1f;
constexpr float SecondsToLook = 0.6f, SecondsToOpen = 0.7f, Patience = 10;

void SayFailed(const char* why) {
    const auto& texts = ILocales::Current();
    IToasts::Current().FireErrorToast(texts.Get("CollectGiftPopup.Failed"), texts.Get(why));
}

double Now() { return engine::Application::Current().Clock().PreciseTime(); }

}  // namespace

void PopupPromo::Describe(engine::ClassBuilder<PopupPromo>& type) {
    type.Base<Popup>()
        .Field("open", &PopupPromo::open_)
        .Field("double", &PopupPromo::double_)
        .Field("close", &PopupPromo::close_)
        .Field("closedBox", &PopupPromo::closedBox_)
        .Field("openBox", &PopupPromo::openBox_)
        .Field("subtitle", &PopupPromo::subtitle_)
        .Field("widget", &PopupPromo::widget_);
}

void PopupPromo::OnAwake() {
    Popup::OnAwake();
    muted_.emplace();  // not before: a template is never shown
    start_ = Now();
    const auto openBox = Button::Callback(*this, [this](Button&) { OpenBox(); });
    open_->OnTouched += openBox;
    if (auto* const box = closedBox_->Get<Button>()) box->OnTouched += openBox;
    double_->OnTouched += Button::Callback(*this, [this](Button&) { DoubleReward(); });
    close_->OnTouched += Button::Callback(*this, [this](Button&) { Close(); });
    ShowBox(false);
}

void PopupPromo::OnStart() {
    Popup::OnStart();
    if (!isSilent_) CommonSFX::PlayCoinsLoop();
}

void PopupPromo::OnDie() {
    CommonSFX::StopCoinsLoop();
    Popup::OnDie();
    onClosed_();
}

void PopupPromo::OnUpdate() {
    Popup::OnUpdate();
    const double phase = std::fmod(Now() - start_, RockingSeconds) / RockingSeconds;
    const double swing = std::sin(phase * 4 * std::numbers::pi) * std::max(0.0, 1 - 2 * phase);
    closedBox_->Transform().SetAngle(isOpened_ ? 0 : float(swing) * RockingDegrees);
    const double opened = std::clamp((Now() - openedAt_) / SquashSeconds, 0.0, 1.0);
    openBox_->Transform().SetLocalScale({1, 1 - Squash * float(1 - opened), 1});
}

void PopupPromo::ShowBox(bool isOpen) {
    openedAt_ = Now();
    closedBox_->SetActive(!isOpen);
    openBox_->SetActive(isOpen);
    open_->Object().SetActive(!isOpen);
    if (!filling_) subtitle_->SetLabelText(isOpen ? "PopupPromo.Opened" : "PopupPromo.SubTitle");
}

/// The things are the player's as soon as the backend has answered, whatever becomes of the popup.
engine::Task<> PopupPromo::OpenBox() {
    if (std::exchange(isOpened_, true)) co_return;
    open_->SetWaiting(true);
    CommonSFX::PlayRandomBoxShake();
    if (filling_) {
        co_await OpenFilledBox();
        co_return;
    }
    ChestsManager& chests = ChestsManager::Current();
    bool hasFailed = false;
    int count = 0;
    do {
        std::vector<BenefitPtr> benefits;
        count = chests.Count();
        LetOutInTime();
        try {
            benefits = co_await chests.OpenChests();
        } catch (const std::exception&) {
            hasFailed = true;
        }
        EndWait();
        if (hasFailed || benefits.empty()) break;
        CommonSFX::StopCoinsLoop();
        CommonSFX::PlayOpenEgg();
        CommonSFX::PlayRandomBoxJump();
        ShowBox(true);
        co_await engine::Delay(SecondsToLook);
        co_await ShowGifts(benefits);
        benefits_.insert(benefits_.end(), benefits.begin(), benefits.end());
    } while (chests.Count() > 0);
    if (hasFailed) co_await SayWhatBecameOfThem(count);
    if (hasFailed || benefits_.empty() || !AdService::Current().IsPlacementReady())
        Close();
    else
        OfferDouble(true);
}

/// Chests that the backend has opened without an answer are gone, and what was inside has come.
engine::Task<> PopupPromo::SayWhatBecameOfThem(int count) {
    LetOutInTime();
    const bool isKnown = co_await ChestsManager::Current().GetChests();
    EndWait();
    if (isKnown && ChestsManager::Current().Count() >= count) co_return SayFailed("PopupPromo.Failed");
    IToasts::Current().SayWhatBecameOfIt(isKnown ? std::optional(true) : std::nullopt);
}

engine::Task<> PopupPromo::ShowGifts(std::vector<BenefitPtr> benefits) {
    auto& display = IOC::ActiveContainer::Resolve<IShowGiftService>().Service();
    for (const BenefitPtr& benefit : benefits) {
        CommonSFX::PlaySwishFX();
        CommonSFX::PlayGiftLanding();
        const engine::Task<> shown = display.ShowGift(benefit, std::string(), engine::Delegate<void()>());
        co_await shown;
    }
}

void PopupPromo::OfferDouble(bool isOn) {
    isOffering_ = isOn;
    double_->Object().SetActive(isOn);
    close_->Object().SetActive(isOn);
    subtitle_->SetLabelText(isOn ? "PopupPromo.DoubleOffer" : "PopupPromo.Opened");
}

/// Whoever skips the video may still change their mind.
engine::Task<> PopupPromo::DoubleReward() {
    if (!isOffering_) co_return;
    OfferDouble(false);
    std::optional<std::vector<BenefitPtr>> again;
    bool hasFailed = false;
    LetOutInTime();
    try {
        again = co_await ChestsManager::Current().DoubleReward(benefits_);
    } catch (const std::exception&) {
        hasFailed = true;
    }
    EndWait();
    if (hasFailed) SayFailed("PopupPromo.NotDoubled");
    if (!hasFailed && !again) IToasts::Current().SayThatItComesLater();
    if (again && again->empty()) co_return OfferDouble(true);
    if (again) {
        CommonSFX::PlayGoldenEnhancer();
        co_await ShowGifts(*again);
    }
    Close();
}

/// Nobody is kept by a backend that doesn't answer: what it gives is the player's all the same.
engine::Task<> PopupPromo::LetOutInTime() {
    const int wait = ++waits_;
    co_await engine::Delay(Patience);
    if (wait == waits_) close_->Object().SetActive(true);
}

void PopupPromo::EndWait() {
    ++waits_;
    close_->Object().SetActive(false);
}

// Filled by others

void PopupPromo::Init(const std::string& message, const GiftModel& gift, engine::Delegate<void()> onClosed) {
    filling_.emplace(1, WidgetPromo::LookOf(gift));
    onClosed_ = std::move(onClosed);
    SaySubtitle(message, gift);
}

void PopupPromo::Init(const std::string& message, const TutorialClientGift& gift) {
    filling_.emplace(1, WidgetPromo::Look{.label = message, .sprite = gift.SpriteName});
}

void PopupPromo::Init(const std::vector<BenefitWrapper>& benefits) {
    filling_.emplace();
    for (const BenefitWrapper& benefit : benefits) filling_->push_back(WidgetPromo::LookOf(benefit));
}

void PopupPromo::Init(const std::vector<Core::Benefit>& benefits, engine::Delegate<void()> onClosed) {
    filling_.emplace();
    for (const Core::Benefit& benefit : benefits) filling_->push_back(WidgetPromo::LookOf(benefit));
    onClosed_ = std::move(onClosed);
    isSilent_ = true;
}

void PopupPromo::SaySubtitle(const std::string& message, const GiftModel& gift) {
    using Reason = GiftModel::ReasonEnum;
    if (!message.empty()) return subtitle_->SetPlainText(message);
    const auto item = gift.Item && gift.Item->Translated ? gift.Item->Translated : std::nullopt;
    if (gift.Reason == Reason::GIVE_ADMIN && !item) return subtitle_->SetLabelText("PopupPromo.AdminGift");
    if (!item) return;
    if (gift.Reason == Reason::GIVE_ADMIN)
        subtitle_->SetLabelText("PopupPromo.AdminItemGift", {item->Description});
    else if (gift.Sender)
        subtitle_->SetLabelText("PopupPromo.UserGift",
                                {gift.Sender->Nickname, item->ShortDescription, gift.Aggregation});
    else if (gift.Reason == Reason::BINGO_CARD_GIFT)
        subtitle_->SetLabelText("PopupPromo.CardGift", {item->ShortDescription, gift.Aggregation});
}

engine::Task<> PopupPromo::OpenFilledBox() {
    co_await engine::Delay(SecondsToOpen);
    CommonSFX::StopCoinsLoop();
    CommonSFX::PlayRandomBoxJump();
    ShowBox(true);
    for (const WidgetPromo::Look& look : *filling_) {
        look.isRemote ? CommonSFX::PlayCandyPopup() : CommonSFX::PlayRandomFruitBounce();  // a thing, or money
        const engine::Task<> taken = widget_->ShowItem(look);
        co_await taken;
    }
    IOC::ActiveContainer::Resolve<Events::ICommandService>()->Trigger(PlayerCollectedGiftEvent());
    Close();
}

}  // namespace KestrowLib
