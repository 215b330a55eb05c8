#pragma once

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// Lets the player choose how strong a throw is: a knob runs to and fro, and the action button stops it; pressed again
/// it lets it run. Children that it knows: "SpriteKnob", which runs from "KnobStart" to "KnobEndLow", "ButtonAction",
/// and "ButtonUnlockSuperPower", which floats along "UnlockSpline".
///   bar->OnPowerChoosen = PowerBar::Callback::Of<&Throw::OnPower>(this);  // from 0 to 1
///   bar->Play();
class PowerBar : public Node {
public:
    using Callback = engine::Delegate<void(float)>;

    static void Describe(engine::ClassBuilder<PowerBar>& type);

    void Play();
    void Stop();
    void ShowUnlockForceButton(bool show);
    void ResetKnob();

    Kestrow::SDK::React::CallbackChain<float> OnPowerChoosen;

protected:
    void OnAwake() override;
    void OnStart() override;

    /// The other button was touched.
    virtual void UnlockSuperForce() {}
    virtual void DoAction();
    virtual void NotifyPowerChoosen(float power) { OnPowerChoosen(power); }
    virtual engine::Transform* GetKnobEnd() const { return knobEnd_.Get(); }

private:
    void OnUnlockTouched(Button&) { UnlockSuperForce(); }
    void OnActionTouched(Button&) { DoAction(); }
    bool HasKnob() const;
    void FloatUnlockButton();

    float animationTime_ = 1;  ///< seconds from one end to the other
    bool playOnAwake_ = false;

    engine::Ref<Button> unlockButton_, actionButton_;
    engine::Ref<engine::SpriteRenderer> knob_;
    engine::Ref<engine::Transform> knobStart_, knobEnd_;
    NodeActionPtr knobAction_, unlockAction_;
};

}  // namespace KestrowLib
