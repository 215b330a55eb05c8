/*
 * Moves a knob to and fro between two points and reports how far it was when the player stopped
 * it. OnAwake finds the children and ties the buttons to their handlers, Play starts the run, and
 * DoAction either stops it and passes the power on or, if nothing runs, starts it. knobAction_ is
 * what tells these two states apart. A second button floats along a spline and is hidden once a
 * power has been chosen.
 */
#include "client/screens/legacy_ui/controls/power_bar.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/screens/fx/splines/follow_spline_action.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

void PowerBar::Describe(engine::ClassBuilder<PowerBar>& type) {
    type.Base<Node>().Field("animationTime", &PowerBar::animationTime_).Field("playOnAwake", &PowerBar::playOnAwake_);
}

void PowerBar::OnAwake() {
    Node::OnAwake();
    unlockButton_ = GetChildButton("ButtonUnlockSuperPower");
    actionButton_ = GetChildButton("ButtonAction");
    knob_ = GetChildSprite("SpriteKnob");
    knobStart_ = GetChildTransform("KnobStart");
    knobEnd_ = GetChildTransform("KnobEndLow");
    if (unlockButton_) unlockButton_->OnBeginTouch = Button::Callback::Of<&PowerBar::OnUnlockTouched>(this);
    if (actionButton_) actionButton_->OnTouched = Button::Callback::Of<&PowerBar::OnActionTouched>(this);
    ResetKnob();
}

void PowerBar::OnStart() {
    Node::OnStart();
    if (playOnAwake_) Play();
    FloatUnlockButton();
}

void PowerBar::FloatUnlockButton() {
    constexpr float Seconds = 1, Tilt = 5;
    auto* spline = GetChildWidget<BSpline>("UnlockSpline");
    if (!spline || !unlockButton_) return;

    engine::Transform& button = unlockButton_->Transform();
    button.SetLocalRotation(engine::Rotation::AroundZ(-Tilt));
    button.SetLocalScale({0.5f, 0.5f, 1});
    // Scaling on touch would interfere with the scale that ShowUnlockForceButton animates.
    unlockButton_->ScaleOnTouch = false;
    unlockButton_->Disable();
    const auto follow = NodeActionFollowSpline::Create(Seconds, spline)->Repeat(true);
    const auto sway = NodeActionRotateToQuat::Create(Seconds, engine::Rotation::AroundZ(Tilt), false, true)
                          ->SetPingPong(true)
                          ->Repeat(true);
    unlockButton_->RunAction(follow);
    unlockButton_->RunAction(sway);
    // The button already has the size that this scales to, so nothing visible changes, but its end
    // enables the button after half a second.
    ShowUnlockForceButton(true);
}

// Asks GetKnobEnd and not knobEnd_, because a derived class may send the knob to another end.
bool PowerBar::HasKnob() const {
    if (knob_ && knobStart_ && GetKnobEnd()) return true;
    KWLog::W(CommonLogCategories::UI)("Failed to find knob or start/end transforms.");
    return false;
}

void PowerBar::ResetKnob() {
    if (knob_ && knobStart_) knob_->Transform().SetPosition(knobStart_->Position());
}

void PowerBar::Play() {
    // A second call would otherwise leave two actions pulling at the knob.
    Stop();
    if (!HasKnob()) return;
    // There and back is one run.
    knobAction_ = NodeActionMoveBetween::Create(2 * animationTime_, knobStart_.Get(), GetKnobEnd());
    // With animationTime_ at 1 the action lasts 2 seconds: one to the end and one back.
    RunAction(knobAction_->SetPingPong(true)->Repeat(true), knob_);
}

void PowerBar::Stop() {
    // Emptying knobAction_ marks the bar as standing still for DoAction. The knob stays where it
    // was stopped until ResetKnob or Play moves it.
    if (knobAction_) StopAction(std::exchange(knobAction_, nullptr));
}

void PowerBar::DoAction() {
    if (!HasKnob()) return;
    if (!knobAction_) return Play();
    // Must be read before Stop, which lets go of the action.
    const float power = knobAction_->Percent();
    Stop();
    if (actionButton_) actionButton_->Disable();
    ShowUnlockForceButton(false);
    // Comes last, so that a handler which calls Play or shows the unlock button isn't undone by
    // the steps above.
    NotifyPowerChoosen(power);
}

void PowerBar::ShowUnlockForceButton(bool show) {
    constexpr float Seconds = 0.5f, Size = 0.5f;
    if (!unlockButton_) return;
    // Showing and hiding can follow each other within half a second; the earlier scaling has to
    // end, or both would work on the same button.
    if (unlockAction_) unlockButton_->StopAction(unlockAction_);
    // Touches are off while the size changes; they come back at the end, and only when the button
    // was being shown.
    unlockButton_->Disable();
    unlockAction_ = NodeActionScaleTo::Create(Seconds, show ? Size : 0);
    unlockButton_->RunAction(unlockAction_->OnFinish(
        {*unlockButton_, [button = unlockButton_.Get(), show](NodeAction&) { button->Enable(show); }}));
}

}  // namespace KestrowLib
