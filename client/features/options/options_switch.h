#pragma once

#include <memory>
#include <string>

#include "client/base/core/behaviour/localized_label.h"
#include "engine/gfx/sprite.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {

/// A line of the options that turns something on and off: a picture and a text that say how it is, and a switch.
class OptionsSwitch : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<OptionsSwitch>& type);

    void Show(bool isOn, const std::string& textKey);

private:
    using SpritePtr = std::shared_ptr<const engine::Sprite>;

    engine::Ref<engine::SpriteRenderer> icon_, track_;
    engine::Ref<engine::RectTransform> knob_;
    engine::Ref<KestrowLib::LocalizedLabel> label_;
    SpritePtr iconOn_, iconOff_, trackOn_, trackOff_;
    bool isShown_ = false;
};

}  // namespace TandrelRudivirod::Presentation
