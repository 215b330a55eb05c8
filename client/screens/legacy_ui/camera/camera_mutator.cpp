/*
 * Picks the first mutator that fits the device and gives its scale and letter box modes to a
 * camera. This happens on creation and again after each OnScreenSizeChangedEvent from
 * CameraHandler. CameraHandler in turn hears of an applied mutator, or of the destruction of this
 * component, through events and sets its letter boxes to match.
 */
#include "client/screens/legacy_ui/camera/camera_mutator.h"

#include <cmath>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/screens/legacy_ui/camera/camera_handler.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace KestrowLib::UI {

using KestrowLib::Events::GlobalEventManager;

// As in the list below, the numbers are those of the enum, in the order of its declaration.
std::vector<engine::EnumValue> EnumNames(CameraMutator::MutatorSelector*) {
    return {{"ByResolution", 0}, {"ByAspectRatio", 1}};
}

std::vector<engine::EnumValue> EnumNames(CameraMutator::MutatorOperator*) {
    return {{"Equals", 0}, {"Greater", 1}, {"GreaterOrEquals", 2}, {"Lower", 3}, {"LowerOrEquals", 4}};
}

void CameraMutator::MutatorOverride::Describe(engine::ClassBuilder<MutatorOverride>& type) {
    type.Field("autoScaleMode", &MutatorOverride::autoScaleMode)
        .Field("letterBoxMode", &MutatorOverride::letterBoxMode);
}

void CameraMutator::Mutator::Describe(engine::ClassBuilder<Mutator>& type) {
    type.Field("selector", &Mutator::Selector)
        .Field("operator", &Mutator::Operator)
        .Field("matcher", &Mutator::Matcher)
        .Field("override", &Mutator::Override);
}

void CameraMutator::Describe(engine::ClassBuilder<CameraMutator>& type) {
    type.Base<Component>()
        .Field("mutators", &CameraMutator::mutators_)
        .Field("applyToCamera", &CameraMutator::applyToCamera_);
}

void CameraMutator::Created() {
    AddEventListener<&CameraMutator::OnScreenSizeChanged>(this);
    ApplyMutators();
}

void CameraMutator::Destroyed() {
    // Unsubscribes first, so nothing raised from here on can apply the mutators of a component
    // that is going away. Camera() may give none by now, which the event allows.
    ClearEventListeners();
    GlobalEventManager::TriggerEvent(OnCameraMutatorDestroyedEvent(Camera()));
}

void CameraMutator::ApplyMutators() {
    SpriteCamera* camera = Camera();
    if (!camera) return;
    for (const Mutator& mutator : mutators_) {
        // The order of the list decides, so narrow conditions belong before wide ones. If none
        // matches, the camera isn't touched and no event is raised.
        if (!mutator.IsMatch()) continue;
        // Must come before the event: CameraHandler reads the scale mode of the camera while
        // handling it, to decide whether boxes are shown.
        camera->SetOverride(mutator.Override.autoScaleMode, mutator.Override.letterBoxMode);
        GlobalEventManager::TriggerEvent(OnCameraMutatorAppliedEvent(*camera, mutator));
        return;
    }
}

bool CameraMutator::Mutator::IsMatch() const {
    const auto& screen = engine::Application::Current().Get<engine::Screen>();
    if (Selector == MutatorSelector::ByResolution) {
        // Width and height must both match exactly, so the same screen turned on its side doesn't.
        if (Operator == MutatorOperator::Equals)
            return Matcher == engine::Vec2{float(screen.Width()), float(screen.Height())};
        Kestrow::SDK::Diagnostics::CoreLogger::UI().Warning()(
            "CameraMutator by resolution only supports the 'Equals' operator though '{0}' was given", Operator);
        return false;
    }
    // Width over height, so 16 by 9 gives about 1.7778. A matcher without a positive width and
    // height gives 0 instead of a division by zero; any real screen is then Greater, and never
    // Equals.
    const float target = Matcher.x > 0 && Matcher.y > 0 ? Matcher.x / Matcher.y : 0;
    const float aspect = screen.Aspect();
    switch (Operator) {
        case MutatorOperator::Equals:
            // Allows for rounding but not for similar shapes: 1366 by 768 is about 1.7786, which
            // differs from 16 by 9 by 0.0009 and so isn't equal, but Greater.
            return std::abs(aspect - target) <= 0.0001f;
        case MutatorOperator::Greater:
            return aspect > target;
        case MutatorOperator::GreaterOrEquals:
            return aspect >= target;
        case MutatorOperator::Lower:
            return aspect < target;
        case MutatorOperator::LowerOrEquals:
            return aspect <= target;
    }
    // Reached only with an operator outside the enum, which then matches nothing.
    return false;
}

}  // namespace KestrowLib::UI
