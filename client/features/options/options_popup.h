#pragma once

#include <initializer_list>
#include <string>

#include "client/base/core/behaviour/actor.h"
#include "client/features/options/options_switch.h"
#include "client/servers/settings/records/audio_user_settings.h"
#include "engine/anim/tween.h"
#include "engine/input/button.h"
#include "engine/input/touch.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation {

/// What the screens of options have in common: a card in front of the shaded game, the switches for the sound, buttons
/// one below the other, and the ways out. Each is a scene of its own.
class OptionsPopup : public Kestrow::SDK::Behaviour::Actor, public engine::ITouchHandler {
public:
    static void Describe(engine::ClassBuilder<OptionsPopup>& type);

    void EnableSoundButton(bool value);
    void EnableMusicButton(bool value);
    void Exit();

    /// Beside the card: closes it.
    void Tapped(const engine::TouchEvent& event) override;

protected:
    void OnStart() override;
    void Frame() override;
    /// How the card goes away.
    virtual engine::Tween Outro() = 0;

    using OnTap = engine::Delegate<void()>;
    /// A button that leads nowhere is hidden. Without a key it keeps the text that it has.
    void Bind(engine::SceneObject* button, const char* captionKey, bool leadsSomewhere, OnTap onTap);
    /// Puts the lists' buttons one below the other, and the card around them; in columns where the screen isn't high
    /// enough for that. A card that is still too high becomes smaller.
    void FitCard(std::initializer_list<engine::SceneObject*> lists);

    engine::Ref<engine::CanvasGroup> group_;
    engine::Ref<engine::RectTransform> card_;

private:
    void Arrange();
    bool TakeBackKey();
    void OnSoundButtonClicked();
    void OnMusicButtonClicked();
    /// By the player's hand here, or on another device.
    void OnAudioChanged(const KestrowLib::Settings::AudioUserSettingsChangedEvent& event);
    void ShowAudio();

    std::vector<engine::Ref<engine::SceneObject>> lists_;
    engine::Vec2 frame_;  ///< the card without any list
    engine::Vec2 fittedInto_;
    engine::Ref<engine::SceneObject> shade_;
    engine::Ref<engine::TapButton> close_;
    engine::Ref<OptionsSwitch> soundButton_, musicButton_;
};

}  // namespace TandrelRudivirod::Presentation
