/*
 * Draws one on/off line of the options: Show swaps the icon and track sprites, sets the text and
 * puts the knob right or left of the middle. It keeps no on/off value, so the caller passes the
 * state each time.
 */
#include "client/features/options/options_switch.h"

#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {
namespace {

constexpr float KnobWay = 20;  ///< from the middle of the track
constexpr float KnobSeconds = 0.12f;

}  // namespace

void OptionsSwitch::Describe(engine::ClassBuilder<OptionsSwitch>& type) {
    type.Base<Actor>()
        .Field("icon", &OptionsSwitch::icon_)
        .Field("track", &OptionsSwitch::track_)
        .Field("knob", &OptionsSwitch::knob_)
        .Field("label", &OptionsSwitch::label_)
        .Field("iconOn", &OptionsSwitch::iconOn_)
        .Field("iconOff", &OptionsSwitch::iconOff_)
        .Field("trackOn", &OptionsSwitch::trackOn_)
        .Field("trackOff", &OptionsSwitch::trackOff_);
}

void OptionsSwitch::Show(bool isOn, const std::string& textKey) {
    icon_->SetSprite(isOn ? iconOn_ : iconOff_);
    track_->SetSprite(isOn ? trackOn_ : trackOff_);
    label_->SetLabelText(textKey);
    const engine::Vec2 place{isOn ? KnobWay : -KnobWay, 0};
    // std::exchange returns the old flag while setting it: the first call puts the knob straight
    // at 20 or -20, later calls let it glide there.
    if (std::exchange(isShown_, true))
        engine::MoveAnchoredTo(*knob_, place, KnobSeconds);
    else
        knob_->SetAnchoredPosition(place);
}

}  // namespace TandrelRudivirod::Presentation
