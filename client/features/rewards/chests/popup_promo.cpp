#include "client/features/rewards/chests/popup_promo.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/base/core/neighbours/i_locales.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

/// The closed box rocks about its foot, and squashes before it opens.
constexpr double RockingSeconds = 2, SquashSeconds = 0.12;
constexpr float RockingDegrees = 3, Squash = 0.1f;
constexpr float SecondsToLook = 0.6f;

double Now() { return engine::Application::Current().Clock().PreciseTime(); }

}  // namespace

void PopupPromo::Describe(engine::ClassBuilder<PopupPromo>& type) {
    type.Base<Popup>()
        .Field("open", &PopupPromo::open_)
        .Field("closedBox", &PopupPromo::closedBox_)
        .Field("openBox", &PopupPromo::openBox_)
        .Field("subtitle", &PopupPromo::subtitle_);
}

void PopupPromo::OnAwake() {
    Popup::OnAwake();
    muted_.emplace();  // not before: a template is never shown
    start_ = Now();
    const auto openBox = Button::Callback(*this, [this](Button&) { OpenBox(); });
    open_->OnTouched += openBox;
    if (auto* const box = closedBox_->Get<Button>()) box->OnTouched += openBox;
    ShowBox(false);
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
    subtitle_->SetLabelText(isOpen ? "PopupPromo.Opened" : "PopupPromo.SubTitle");
}

/// The things are the player's as soon as the backend has answered, whatever becomes of the popup.
engine::Task<> PopupPromo::OpenBox() {
    if (std::exchange(isOpened_, true)) co_return;
    open_->SetWaiting(true);
    ChestsManager& chests = ChestsManager::Current();
    bool hasFailed = false;
    do {
        std::vector<BenefitPtr> benefits;
        try {
            benefits = co_await chests.OpenChests();
        } catch (const std::exception&) {
            hasFailed = true;
        }
        if (hasFailed || benefits.empty()) break;
        ShowBox(true);
        co_await engine::Delay(SecondsToLook);
        auto& display = IOC::ActiveContainer::Resolve<IShowGiftService>().Service();
        for (const BenefitPtr& benefit : benefits) {
            const engine::Task<> shown = display.ShowGift(benefit, std::string(), engine::Delegate<void()>());
            co_await shown;
        }
    } while (chests.Count() > 0);
    const auto& texts = ILocales::Current();
    if (hasFailed)
        IToasts::Current().FireErrorToast(texts.Get("CollectGiftPopup.Failed"), texts.Get("PopupPromo.Failed"));
    Close();
}

}  // namespace KestrowLib
