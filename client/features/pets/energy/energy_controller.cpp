/*
 * Keeps a gauge on screen in step with the energy summary that the pets database shares with it.
 * Backend answers, spending signals and the passing of time change that summary, and DrawStatus
 * then reads it back and sets the mode, slider and animations. A currency event carries no such
 * summary, so it leads to a new request instead. Frame compares the summary with the amounts and
 * the second shown last, so an unchanged gauge is not redrawn.
 */
#include "client/features/pets/energy/energy_controller.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/servers/net/users/currency_type.h"

namespace TandrelRudivirod::Presentation::Ui::Energy {

using KestrowLib::Extensions::MiscExt::SetActive;

namespace {

/// Between two questions whether the energy without an end has ended.
constexpr std::int64_t TimeBetweenQuestions = 5'000;

}  // namespace

void EnergyController::Describe(ClassBuilder<EnergyController>& type) {
    using Self = EnergyController;
    type.Base<Actor>()
        .Inject(&Self::signals_)
        .Inject(&Self::pets_)
        .Inject(&Self::features_)
        .Inject(&Self::commands_)
        .Field("currentEnergyText", &Self::currentEnergyText_)
        .Field("maxEnergyText", &Self::maxEnergyText_)
        .Field("cooldownText", &Self::cooldownText_)
        .Field("infiniteMode", &Self::infiniteMode_)
        .Field("defaultMode", &Self::defaultMode_)
        .Field("timer", &Self::timer_)
        .Field("infiniteAnimation", &Self::infiniteAnimation_)
        .Field("updateCurrentEnergySequence", &Self::updateCurrentEnergySequence_)
        .Field("energySlider", &Self::energySlider_);
}

void EnergyController::OnStart() {
    Actor::OnStart();
    // With the feature off the gauge hides itself before it subscribes to anything or asks the
    // backend.
    if (!features_->IsEnabled("pets.enabled")) return Object().SetActive(false);
    commands_->Register<&EnergyController::OnCustomCurrencyUpdated>(this);
    signals_->Subscribe<&EnergyController::OnConsumedEnergy>(this);
    signals_->Subscribe<&EnergyController::OnPetUserEnergyUpdated>(this);
    // The labels follow the observed values by themselves, so DrawStatus writes neither. The
    // database copies fresh values into the same summary, which keeps these bindings attached.
    if (currentEnergyText_) currentEnergyText_->Bind(pets_->PetUserEnergySummary().CurrentEnergy);
    if (maxEnergyText_) maxEnergyText_->Bind(pets_->PetUserEnergySummary().PetUserEnergy->MaxEnergy);
    // What is held already is drawn first, as the answer to the request comes later.
    DrawStatus();
    GetAndDrawStatus();
}

/// The player may have been away for long.
void EnergyController::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    shownSecond_ = -1;
}

// A thrown error and an answer without energy end alike: one warning, and the held values are
// drawn again.
engine::Task<> EnergyController::GetAndDrawStatus() {
    bool isTold = false;
    try {
        isTold = co_await pets_->GetStatus();
    } catch (const std::exception&) {  // told below
    }
    if (!isTold) RudivirodLogger::Rudivirod().Warning()("Could not fetch status energy. Check with backend.");
    DrawStatus();
}

void EnergyController::DrawStatus() {
    const auto& energy = pets_->PetUserEnergySummary();
    const bool isInfinite = energy.PetUserEnergy->InfiniteEnergy;
    SetActive(infiniteMode_, isInfinite);
    SetActive(defaultMode_, !isInfinite);
    // DrawStatus runs often, so the animation is touched only when its state differs from the
    // mode.
    if (infiniteAnimation_ && infiniteAnimation_->IsPlaying() != isInfinite) {
        if (isInfinite) {
            infiniteAnimation_->Execute();
        } else {
            infiniteAnimation_->Stop();
            infiniteAnimation_->ResetTransform();
        }
    }
    const auto current = float(energy.CurrentEnergy.Value()), max = float(energy.PetUserEnergy->MaxEnergy.Value());
    // With 3 of 5 the slider stands at 0.6. A maximum of 0 gives an empty slider instead of a
    // division by zero.
    if (energySlider_) energySlider_->SetProgress(isInfinite ? 1 : max > 0 ? current / max : 0);
    shownSecond_ = -1;
    const Amounts amounts = CurrentAmounts(), before = std::exchange(shownAmounts_, amounts);
    // The shown amounts start as 0 and 0, so going from there to 3 of 5 plays nothing, while 3 of
    // 5 to 2 of 5 does.
    const bool isKnown = before.second > 0;
    if (isKnown && before != amounts && updateCurrentEnergySequence_) updateCurrentEnergySequence_->Execute();
}

EnergyController::Amounts EnergyController::CurrentAmounts() const {
    const auto& energy = pets_->PetUserEnergySummary();
    return {energy.CurrentEnergy.Value(), energy.PetUserEnergy->MaxEnergy.Value()};
}

std::int64_t EnergyController::TimeLeft(std::int64_t serverTime) const {
    const auto& energy = pets_->PetUserEnergySummary();
    return energy.PetUserEnergy->InfiniteEnergy
               ? std::max<std::int64_t>(0, energy.PetUserEnergy->InfiniteUntil - serverTime)
               : energy.TimeToRefill(serverTime);
}

void EnergyController::Frame() {
    auto& energy = pets_->PetUserEnergySummary();
    const std::int64_t now = TimeUtils::CurrentAdjustedServerTimeMillis();
    // Energy that time has brought is added first, so that the amounts and the time left below
    // agree.
    energy.Refill(now);
    if (CurrentAmounts() != shownAmounts_) DrawStatus();
    // Rounded up: 1 ms left still shows as one second, and 1001 ms as two.
    const std::int64_t left = TimeLeft(now), second = (left + 999) / 1000;
    // The flag stays set until the backend says otherwise, so its end is asked for. Setting the
    // next time before the call keeps the following frames from asking too.
    if (energy.PetUserEnergy->InfiniteEnergy && left == 0 && now >= nextQuestion_) {
        nextQuestion_ = now + TimeBetweenQuestions;
        GetAndDrawStatus();
    }
    // DrawStatus sets the shown second to -1, so the countdown is written anew after a redraw.
    if (std::exchange(shownSecond_, second) == second) return;
    SetActive(timer_, left > 0);
    if (cooldownText_) cooldownText_->SetText(TimeUtils::InHours(second));
}

/// The game server tells the balance alone.
void EnergyController::OnCustomCurrencyUpdated(const KestrowLib::Events::UserCurrencyUpdatedEvent& event) {
    if (event.CurrencyType != KestrowLib::CurrencyType::Generic1) return;
    // The same balance told twice in a row costs one request.
    if (std::exchange(energyCache_, event.Amount) != event.Amount) GetAndDrawStatus();
}

void EnergyController::OnConsumedEnergy(const Popups::Signals::ConsumeEnergySignal& signal) {
    // Spent locally at once, so the gauge drops without waiting for the backend.
    pets_->PetUserEnergySummary().Spend(signal.Energy, TimeUtils::CurrentAdjustedServerTimeMillis());
    DrawStatus();
}

}  // namespace TandrelRudivirod::Presentation::Ui::Energy
