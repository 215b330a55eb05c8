#include "engine/input/button.h"

#include <algorithm>

#include "engine/anim/ease.h"
#include "engine/app/application.h"
#include "engine/render/canvas.h"

namespace engine {
namespace {

constexpr float PressedScale = 0.94f;
constexpr float PressSeconds = 0.06f;
constexpr float ReleaseSeconds = 0.18f;

}  // namespace

void TapButton::Describe(ClassBuilder<TapButton>& type) {
    type.Base<Component>().Field("interactable", &TapButton::interactable_);
}

void TapButton::Created() {
    restScale_ = Transform().LocalScale();
    Object().GetOrAdd<TouchArea>();
}

void TapButton::EnabledChanged(bool enabled) {
    if (enabled) return;
    pressed_ = false;
    if (press_ > 0) Transform().SetLocalScale(restScale_);
    press_ = 0;
}

bool TapButton::IsInteractable() const {
    if (!interactable_ || !IsRunning()) return false;
    for (SceneObject* object = &Object(); object; object = object->Parent())
        if (const CanvasGroup* group = object->DrawRoles().group)
            if (!group->IsInteractable()) return false;
    return true;
}

bool TapButton::Tap() {
    if (!IsInteractable()) return false;
    const auto listeners = listeners_;
    for (const auto& listener : listeners) listener();
    return !listeners.empty();
}

void TapButton::Frame() {
    const float target = pressed_ ? 1 : 0;
    if (press_ == target) return;
    const float seconds = Application::Current().Clock().UnscaledDelta();
    press_ =
        pressed_ ? std::min(1.f, press_ + seconds / PressSeconds) : std::max(0.f, press_ - seconds / ReleaseSeconds);
    const float shown = pressed_ ? press_ : 1 - Apply(Ease::OutBack, 1 - press_);
    Transform().SetLocalScale(restScale_ * Lerp(1.f, PressedScale, shown));
}

}  // namespace engine
