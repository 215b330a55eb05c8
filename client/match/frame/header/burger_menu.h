#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/game_names.h"
#include "client/match/frame/buttons/decision_point_button.h"
#include "client/match/model/composition/game_mode_controller.h"
#include "client/screens/content/pictures/sprite_binding.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The menu of a match: what is played, the rules, the music, the vibration, the other options and the way out, as far
/// as the scene has them on. Scenes open and close it by its operations "show" and "hide".
class BurgerMenu : public Actor {
public:
    static void Describe(ClassBuilder<BurgerMenu>& type);

    // Nothing happens to a menu that is there, or gone, already.
    void Show();
    void Hide();
    void OnMusicButtonCLicked();

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    using Sequence = Ref<Kestrow::SDK::Tweening::Sequencer::TweenSequencer>;
    using KitButton = Kestrow::SDK::UI::Button;

    engine::Task<> SetModeText();
    void EnableMusicButton(bool isOn);
    void SetOpen(bool isOpen);
    bool TakeBackKey();

    ServiceBridge<Domain::GameFramework::IGameModeController> match_;
    Sequence showSequencer_, hideSequencer_;
    Ref<engine::CanvasGroup> mainCanvasGroup_;
    Ref<KitButton> closeTransparentButton_;  ///< covers the screen while it is open
    Ref<KestrowLib::LocalizedLabel> modeText_, musicButtonLabel_;
    Ref<SceneObject> rulesButton_, vibrationToggle_, optionsButton_, exitButton_;
    Ref<DecisionPointButton> rulesButtonBehaviour_;
    Ref<KitButton> musicButton_;
    Ref<engine::SpriteRenderer> musicIcon_;
    Ref<Kestrow::SDK::Sprites::SpriteBinding> musicIconBinding_;
    std::shared_ptr<const engine::Sprite> musicOnSprite_, musicOffSprite_;
    bool enableRules_ = false, enableVibration_ = false, enableExit_ = false, enableMusic_ = false;
    bool shown_ = false;
};

}  // namespace TandrelRudivirod::Presentation
