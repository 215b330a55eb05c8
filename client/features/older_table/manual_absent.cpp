/*
 * Asks the lobby client to start or end the player's absence, and animates the popup that goes
 * with it. The away button just sends the request and opens nothing itself. In the popup the ready
 * button, the close event and the object's death all lead to Dismiss, where a flag lets the first
 * call through and turns the later ones into no-ops. The robot and the ready button are optional:
 * delays, not their moves, time the intro and the outro.
 */
#include "client/features/older_table/manual_absent.h"

#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/camera/anchors.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {
namespace {

constexpr float RobotBelow = -800;
// The outro's delay ends 0.05 seconds before the moves that run beside it.
constexpr float MoveSeconds = 0.5f, OutroSeconds = 0.45f;

}  // namespace

void WidgetButtonAway::Describe(engine::ClassBuilder<WidgetButtonAway>& type) { type.Base<Button>(); }

void WidgetButtonAway::OnAwake() {
    Button::OnAwake();
    OnTouched = Callback::Free([](Button&) { ILobbyClient::Current().RequestManualAbsent(true); });
}

void PopupManualAbsent::Describe(engine::ClassBuilder<PopupManualAbsent>& type) { type.Base<Popup>(); }

void PopupManualAbsent::PreInit() {
    Popup::PreInit();
    AlwaysOnTop = true;
}

void PopupManualAbsent::OnAwake() {
    Popup::OnAwake();
    OnClosed += {*this, [this](Popup&) { Dismiss(); }};
    robot_ = GetChildTransform("Robot");
    button_ = GetChildTransform("ButtonReady");
    if (Button* const ready = GetChildButton("ButtonReady"))
        ready->OnTouched = Button::Callback(*this, [this](Button&) { Dismiss(); });
}

void PopupManualAbsent::OnStart() {
    Popup::OnStart();
    for (const char* const name : {"AnchorMiddleCenter", "AnchorLowerLeft"})
        if (auto* const anchor = GetChildWidget<CameraAnchor>(name)) anchor->SetCamera(SpriteCamera::Main());
}

void PopupManualAbsent::OnDie() {
    // Catches a popup that is destroyed without having been dismissed, so that the request to end
    // the absence still goes out.
    Popup::OnDie();
    Dismiss();
}

bool PopupManualAbsent::Dismiss() {
    // The flag is set before Close, because closing can lead back here through OnClosed or OnDie.
    // Such a second call returns at once and sends nothing.
    if (std::exchange(dismissed_, true)) return true;
    ILobbyClient::Current().RequestManualAbsent(false);
    // The cast gives null when the current scene is no GameScene; the request and the closing
    // happen all the same.
    if (auto* const table = dynamic_cast<GameScene*>(CurrentScene::Get())) table->ManualAbsentActive = false;
    Close();
    return true;
}

void PopupManualAbsent::IntroTween() {
    if (robot_) {
        // The place set in the scene is the target, so it is read before the robot is moved down.
        const engine::Vec3 place = robot_->LocalPosition();
        robot_->SetLocalPosition({place.x, RobotBelow, place.z});
        RunAction(NodeActionMoveTo::Create(MoveSeconds, place.Xy(), false, Interpolator::Elastic2OutInst),
                  robot_->Object());
    }
    if (button_) {
        const engine::Vec3 scale = button_->LocalScale();
        button_->SetLocalScale({0, 0, scale.z});
        RunAction(
            NodeActionScaleTo::Create(MoveSeconds, scale.x, scale.y)->SetInterpolator(Interpolator::Elastic06OutInst),
            button_->Object());
    }
    // Reports the end of the intro even when neither the robot nor the button is there.
    RunAction(NodeActionDelay::Create(MoveSeconds)->OnFinish({*this, [this](NodeAction&) { IntroTweenFinished(); }}));
}

NodeActionPtr PopupManualAbsent::GetOutroTween() {
    if (robot_)
        RunAction(NodeActionMoveTo::Create(MoveSeconds, {robot_->LocalPosition().x, RobotBelow}, false,
                                           Interpolator::Exp10In),
                  robot_->Object());
    if (button_)
        RunAction(NodeActionScaleTo::Create(MoveSeconds, 0)->SetInterpolator(Interpolator::ElasticInInst),
                  button_->Object());
    return NodeActionDelay::Create(OutroSeconds);
}

}  // namespace KestrowLib
