#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/game_names.h"
#include "engine/input/button.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The switch of the vibration: says in words and with a picture how it is.
class VibrationHandler : public Actor {
public:
    static constexpr const char* VIBRATION_ON = "Game.VibrationOn";
    static constexpr const char* VIBRATION_OFF = "Game.VibrationOff";

    static void Describe(ClassBuilder<VibrationHandler>& type);
    void Toggle();

protected:
    void OnStart() override;

private:
    void SetCorrectValues();

    Ref<KestrowLib::LocalizedLabel> vibrationMode_;
    Ref<engine::SpriteRenderer> onIcon_, offIcon_;
    Ref<engine::TapButton> button_;
};

}  // namespace TandrelRudivirod::Presentation
