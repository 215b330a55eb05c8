/*
 * Drives the life of a scene by passing its stages on to baseScene_: awake makes this the current
 * scene, start finds the camera and sets up the menu button and managers, each update looks after
 * notifications, listeners and the back button, and travel events tell of leaving and arriving.
 * Input is refused through a shared mutex or until a deadline in blockTime_. A camera shake is one
 * routine that moves camera and anchors from remembered rest positions, so OnStart has to record
 * the camera's position first.
 */
#include "client/screens/legacy_ui/scenes/sprite_scene.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/neighbours/i_shouter.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/content/resources/redirector.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/legacy_ui/camera/sprite_camera.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/neighbours/i_purchases.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr char MenuButtonPrefab[] = "Prefabs/Widgets/MenuMetroButton";
constexpr int CornerMenuBaseSortingLayer = 200;

}  // namespace

void SpriteScene::Describe(engine::ClassBuilder<SpriteScene>& type) {
    type.Base<WidgetContainer>()
        .Field("notifyIconTemplate", &SpriteScene::notifyIconTemplate_)
        .Field("loadingScreenTemplate", &SpriteScene::loadingScreenTemplate_)
        .Field("backgroundSprites", &SpriteScene::backgroundSprites_)
        .Field("topMenuBaseSortingLayer", &SpriteScene::topMenuBaseSortingLayer_)
        .Field("chatBaseSortingLayer", &SpriteScene::chatBaseSortingLayer_)
        .Field("shouldOverrideTheme", &SpriteScene::shouldOverrideTheme_);
}

// Its life

void SpriteScene::OnAwake() {
    WidgetContainer::OnAwake();
    // Set before the queue and the data are initialized, so that code run by them can already find
    // this scene.
    CurrentScene::Set(this);
    baseScene_.InitializeJobQueue();
    baseScene_.InitializeData();
}

void SpriteScene::RegisterServerCommands() {
    WidgetContainer::RegisterServerCommands();
    baseScene_.RegisterCommonCommands();
}

void SpriteScene::OnStart() {
    WidgetContainer::OnStart();
    AddEventListenerOnce<&SpriteScene::NotifyTravelStart>(this);
    AddEventListenerOnce<&SpriteScene::NotifyTravelOutroCompleted>(this);
    // Unlike the two travel events above, purchases may come more than once, so this listener
    // stays.
    AddEventListener<&SpriteScene::OnPurchaseFeedback>(this);
    if (engine::Camera* const camera = engine::Camera::Main()) {
        baseScene_.MainCamera = std::make_unique<SpriteCameraAdapter>(camera);
        // MoveCamera starts from this position each time, so it has to be read before anything
        // shakes the camera.
        baseScene_.InitialCameraPos = camera->Transform().Position();
    }
    ShowBuildVersion();
    AddMenuButton();
    baseScene_.InitializeLoadingScreen();
    baseScene_.UpdateNotifications();
    EnableInput(true);
    baseScene_.InitializeManagers();
}

void SpriteScene::SetupBackground() {
    const bool hasLetterBox = ScreenUtils::ShouldUseLetterBox();
    for (const auto& background : backgroundSprites_)
        if (background) background->SetFullScreen(!hasLetterBox);
}

void SpriteScene::ShowBuildVersion() {
    if (engine::TextRenderer* const label = Node::GetChildLabel("BuildVersionLabel"))
        label->SetText(ProjectSettings::GetGameVersionLabel());
}

void SpriteScene::AddMenuButton() {
    engine::SceneObject* const anchor = HasMenuMetroButton() ? GetChildSceneObject("Anchor (LowerLeft)") : nullptr;
    const auto original = anchor ? Redirector::LoadResource<engine::SceneObject>(MenuButtonPrefab) : nullptr;
    // Covers a scene without the button, a missing anchor and a prefab that didn't load; past here
    // the anchor is not null.
    if (!original) return;
    engine::SceneObject& made = InstantiateObject(*original, anchor, {}, true);
    made.Transform().SetLocalScale(anchor->Transform().LocalScale());
    // Adds to the orders instead of replacing them, so the parts keep their order among
    // themselves: 3 and 5 become 203 and 205.
    for (engine::Renderer* const drawn : made.GetAllInTree<engine::Renderer>(true))
        drawn->SetSortingOrder(drawn->SortingOrder() + CornerMenuBaseSortingLayer);
    menuMetroButton_ = made.Get<Widget>();
}

void SpriteScene::OnUpdate() {
    WidgetContainer::OnUpdate();
    baseScene_.OnUpdateNotifications();
    baseScene_.OnClearListeners();
    baseScene_.OnCheckBackButton();
}

void SpriteScene::OnPauseChanged(bool isPaused) {
    // Set before the container is told, so that handlers it calls already see the new state in
    // IsPaused.
    isPaused_ = isPaused;
    WidgetContainer::OnPauseChanged(isPaused);
}

void SpriteScene::OnDie() {
    baseScene_.StopJobQueue();
    baseScene_.ResetData();
    StopCameraShake();
    WidgetContainer::OnDie();
}

void SpriteScene::NotifyTravelStart(const Events::AppLifeCycleTravelStartedEvent&) {
    baseScene_.OnLeave();
    globalInputProcessors_.clear();
}

void SpriteScene::NotifyTravelOutroCompleted(const Events::AppLifeCycleTravelOutroCompletedEvent&) {
    baseScene_.OnArrived();
}

void SpriteScene::PlayCommonSound(const std::string& name) { AudioManager::Instance()->PlaySound(name, true); }

void SpriteScene::Greet(CommonShouterKeys sound) {
    // The key is a parameter and not a capture: a coroutine keeps its parameters in its own frame,
    // while captures would be gone with this lambda once Greet returns.
    const auto greet = [](CommonShouterKeys key) -> engine::Routine {
        co_await engine::Until([] { return !Traveler::IsTraveling(); });
        IShouter::Current().QueueShout({key});
    };
    StartRoutine(greet(sound));
}

engine::Component* SpriteScene::GetChildWidget(const std::string& name) { return Node::GetChildWidget<Widget>(name); }

// Input

bool SpriteScene::IsInputBlocked() const {
    // Either one is enough to block: a mutex still held, or a deadline not yet passed.
    return !SceneMutexes::Current().BlockInput.IsOpen() ||
           blockTime_ >= engine::Application::Current().Clock().PreciseTime();
}

void SpriteScene::BlockInput(float seconds) {
    // The later deadline wins, so a short request can't cut a long one: with input blocked until
    // 15, asking for 1 second at 12 gives 13 and leaves 15. Negative times are ignored.
    if (seconds >= 0) blockTime_ = std::max(blockTime_, engine::Application::Current().Clock().PreciseTime() + seconds);
}

void SpriteScene::RegisterInputProcessor(IInputHandler* processor) {
    const auto known = std::find(globalInputProcessors_.begin(), globalInputProcessors_.end(), processor);
    // Null and known processors are skipped, so one call to unregister undoes any number of
    // registrations.
    if (processor && known == globalInputProcessors_.end()) globalInputProcessors_.push_back(processor);
}

bool SpriteScene::UnregisterInputProcessor(IInputHandler* processor) {
    return processor && std::erase(globalInputProcessors_, processor) > 0;
}

void SpriteScene::CheckForBackButton() {
    IScene::CheckForBackButton();
    if (engine::Application::Current().Get<engine::Input>().WentDown(engine::Key::Escape)) OfferBackButton();
}

// The camera

void SpriteScene::PlayCameraShake(float duration, float magnitude) {
    // Comes before the offsets are collected, since it puts the anchors back; otherwise a shaken
    // offset would be remembered as the place of rest.
    StopCameraShake();
    sceneAnchors_.clear();
    for (CameraAnchor* const anchor : Object().GetAllInTree<CameraAnchor>(true))
        sceneAnchors_.push_back({anchor, anchor->Offset()});
    shake_ = StartRoutine(Shake(duration, magnitude));
}

/// As hard as the magnitude says for three quarters of the time, then softer and softer.
engine::Routine SpriteScene::Shake(float duration, float magnitude) {
    engine::Application& game = engine::Application::Current();
    for (float elapsed = 0; elapsed < duration;) {
        // Unscaled time, so slowing or stopping the game's time doesn't stretch the shake.
        elapsed += game.Clock().UnscaledDelta();
        // For a duration of 2, the clamped part is 0 up to 1.5 seconds (full strength), 0.5 at
        // 1.75 (half) and 1 at 2 (none). A duration of 0 never enters the loop, so nothing is
        // divided by it.
        const float strength = magnitude * (1 - std::clamp(4 * elapsed / duration - 3, 0.f, 1.f));
        MoveCamera({game.Random().Between(-1.f, 1.f) * strength, game.Random().Between(-1.f, 1.f) * strength});
        co_await engine::NextFrame();
    }
    MoveCamera({});
}

void SpriteScene::MoveCamera(engine::Vec2 offset) {
    engine::Transform* const camera = baseScene_.MainCamera ? baseScene_.MainCamera->Transform() : nullptr;
    if (!camera) return;
    // Counted from the initial position and not from the current one, so the random offsets don't
    // add up. The camera goes against the offset and the anchors go with it.
    camera->SetPosition(baseScene_.InitialCameraPos - engine::Vec3{offset.x, offset.y, 0});
    for (const Anchor& cached : sceneAnchors_)
        if (cached.anchor) cached.anchor->SetOffset(cached.offset + offset);
}

void SpriteScene::StopCameraShake() {
    // The routine is stopped first, so that it can't move the camera again after the reset.
    shake_.Stop();
    MoveCamera({});
}

}  // namespace KestrowLib
