#pragma once

#include <string>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/input/touch.h"

namespace engine {

/// Something to tap. A press shrinks it; it springs back.
class TapButton : public Component, public ITouchHandler {
public:
    static void Describe(ClassBuilder<TapButton>& type);

    /// Called for each tap, in the order of addition.
    void OnTap(Delegate<void()> listener) { listeners_.push_back(std::move(listener)); }

    bool IsInteractable() const;
    void SetInteractable(const bool& interactable) { interactable_ = interactable; }
    /// Taps it, as a finger would; does nothing while it is switched off. False when nobody hears it.
    bool Tap();

    void TouchDown(const TouchEvent&) override { pressed_ = IsInteractable(); }
    void TouchUp(const TouchEvent&) override { pressed_ = false; }
    void Tapped(const TouchEvent&) override { Tap(); }

protected:
    void Created() override;
    void EnabledChanged(bool enabled) override;
    void Frame() override;

private:
    std::vector<Delegate<void()>> listeners_;
    bool interactable_ = true;
    bool pressed_ = false;
    float press_ = 0;  ///< 0 is at rest, 1 fully pressed
    Vec3 restScale_{1, 1, 1};
};

}  // namespace engine
