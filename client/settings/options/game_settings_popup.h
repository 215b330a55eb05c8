#pragma once

#include <string>
#include <vector>

#include "client/core/behaviour/actor.h"
#include "client/settings/options/options_switch.h"
#include "engine/input/button.h"
#include "engine/input/touch.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Domain {
struct SettingsButtonHash;
}

namespace TandrelRudivirod::Presentation {

/// The options of the game, a scene of its own in front of the others. The server says which of its buttons are shown,
/// and in which order; it knows them by the names of their objects. A button that leads nowhere stays hidden.
class GameSettingsPopup : public Kestrow::SDK::Behaviour::Actor, public engine::ITouchHandler {
public:
    static void Describe(engine::ClassBuilder<GameSettingsPopup>& type);

    void EnableSoundButton(bool value);
    void EnableMusicButton(bool value);
    void ToggleButtonsInteraction(bool interactable) { group_->SetInteractable(interactable); }
    void Exit();

    /// Beside the card: closes it.
    void Tapped(const engine::TouchEvent& event) override;

protected:
    void OnStart() override;
    void Frame() override;

private:
    struct Button;
    static const Button Buttons[];
    using ButtonSettings = std::vector<Domain::SettingsButtonHash>;

    void OnSoundButtonClicked();
    void OnMusicButtonClicked();
    void OnHelpButtonClicked();
    void OnSupportButtonClicked();
    void OnFollowButtonClicked();
    void OnTosButtonClicked();
    void OnPrivacyButtonClicked();

    void BindButtons();
    static void ArrangeButtons(engine::SceneObject& list, const ButtonSettings& settings);
    void ShowInfo();
    void FitCard();

    engine::Ref<engine::CanvasGroup> group_;
    engine::Ref<engine::SceneObject> shade_;
    engine::Ref<engine::RectTransform> card_;
    engine::Ref<engine::TapButton> close_;
    engine::Ref<engine::SceneObject> topSettingsButtons_, mainSettingsButtons_;
    engine::Ref<OptionsSwitch> soundButton_, musicButton_;
    engine::Ref<engine::TextRenderer> gameVersionText_, playerIdText_;
};

}  // namespace TandrelRudivirod::Presentation
