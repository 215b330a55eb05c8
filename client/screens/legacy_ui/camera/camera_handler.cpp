/*
 * Keeps track of how much of the world the main camera shows, covers the sides with letter boxes
 * and runs single tasks around rendering. A change of size found in OnLateUpdate updates the
 * stored sizes and the boxes, and then raises OnScreenSizeChangedEvent. CameraMutator answers that
 * event by applying its mutators again, and its own events come back here to show or hide the
 * boxes. A routine started in OnAwake empties the two task lists in each frame.
 */
#include "client/screens/legacy_ui/camera/camera_handler.h"

#include <cmath>

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/legacy_ui/camera/camera_mutator.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib::UI {

using engine::Rect;
using engine::Vec2;
using Settings::BaseGameSettings;

void CameraHandler::OnAwake() {
    PersistentSingleton::OnAwake();
    // Comes before OnScreenSizeChanged, whose UpdateLetterBox skips boxes that don't exist yet.
    if (BaseGameSettings::Current().UsesLetterBox) SpawnBoxes();
    AddEventListener<&CameraHandler::OnMutatorApplied>(this);
    AddEventListener<&CameraHandler::OnMutatorDestroyed>(this);
    OnScreenSizeChanged();
    StartRoutine(RunCameraTasks());
}

// The size

void CameraHandler::OnLateUpdate() {
    const SpriteCamera* camera = SpriteCamera::Main();
    if (!camera) return;
    const Vec2 change = camera->ScreenExtents().Size() - screenSize_;
    // Only the size is compared, so a camera that merely moves raises no event. The tolerance
    // ignores rounding.
    if (std::abs(change.x) >= 0.001f || std::abs(change.y) >= 0.001f) OnScreenSizeChanged();
}

// Without a camera the last size stays, but the event is still raised. Sizes and boxes are brought
// up to date first, so listeners read the new values and get the former size from the event.
void CameraHandler::OnScreenSizeChanged() {
    const Vec2 former = screenSize_;
    if (const SpriteCamera* camera = SpriteCamera::Main()) screenSize_ = camera->ScreenExtents().Size();
    screenSizeWithoutBoxes_ = screenSize_;
    if (BaseGameSettings::Current().UsesLetterBox) UpdateLetterBox();
    Events::GlobalEventManager::TriggerEvent(OnScreenSizeChangedEvent(former));
}

// The letter boxes

void CameraHandler::SpawnBoxes() {
    static constexpr const char* Names[] = {"LetterBox_Left", "LetterBox_Right"};
    for (std::size_t i = 0; i < boxes_.size(); ++i) {
        // SetLetterBoxVisibility calls this each time, so boxes that are there already are kept.
        if (boxes_[i]) continue;
        boxes_[i] = &engine::SceneObject::Create(Names[i], Object());
        auto& shape = boxes_[i]->Add<engine::ShapeRenderer>();
        // Opaque, whatever alpha the project's colour has, or the world would show through.
        shape.SetColor(BaseGameSettings::Current().LetterBoxColor.WithAlpha(1));
        shape.SetSortingLayer(LETTER_BOX_LAYER);
        boxes_[i]->SetActive(false);
    }
}

/// Half of each covers what is seen beside the native width.
void CameraHandler::UpdateLetterBox() {
    screenSizeWithoutBoxes_ = screenSize_;
    const SpriteCamera* camera = SpriteCamera::Main();
    const Rect seen = camera ? camera->ScreenExtents() : Rect();
    const float beside = camera ? seen.width - camera->NativeResolution().x : 0;
    // Other scale modes, or a view no wider than the native width, hide the boxes, even if
    // SetLetterBoxVisibility has just switched them on.
    const bool isShown = camera && camera->ScaleMode() == AutoScaleMode::FitHeight && beside > 0;
    for (std::size_t i = 0; i < boxes_.size(); ++i) {
        if (!boxes_[i]) continue;
        boxes_[i]->SetActive(isShown);
        if (!isShown) continue;
        // Each visible box takes away the half that lies inside the view. With 1200 seen and a
        // native width of 1000, `beside` is 200: both boxes are 200 wide, centred on the edges,
        // and 1200 - 100 - 100 leaves 1000.
        screenSizeWithoutBoxes_.x -= beside / 2;
        boxes_[i]->Transform().SetPosition({i == 0 ? seen.x : seen.Max().x, 0});
        boxes_[i]->Transform().SetLocalScale({beside, seen.height + LETTER_BOX_OFFSET, 1});
    }
}

void CameraHandler::SetLetterBoxVisibility(bool show) {
    screenSizeWithoutBoxes_ = screenSize_;
    // A mutator may want boxes where the project doesn't, so they may not exist yet; the loop
    // below needs both.
    SpawnBoxes();
    for (const auto& box : boxes_) box->SetActive(show);
    if (show) UpdateLetterBox();
    ScreenUtils::OnCameraMutatorChanged();
}

void CameraHandler::OnMutatorApplied(const OnCameraMutatorAppliedEvent& event) {
    // DontOverride leaves the boxes as they are, and mutators on cameras without the main tag
    // don't touch them.
    const LetterBoxMode mode = event.Mutator.Override.letterBoxMode;
    if (event.Camera->Object().Tag() == "MainCamera" && mode != LetterBoxMode::DontOverride)
        SetLetterBoxVisibility(mode == LetterBoxMode::UseLetterBox);
}

void CameraHandler::OnMutatorDestroyed(const OnCameraMutatorDestroyedEvent& event) {
    // Goes back to the project's setting. An event without a camera is treated like one from the
    // main camera.
    if (!event.Camera || event.Camera->Object().Tag() == "MainCamera")
        SetLetterBoxVisibility(BaseGameSettings::Current().UsesLetterBox);
}

// What others do once with the cameras

engine::Routine CameraHandler::RunCameraTasks() {
    while (true) {
        co_await engine::AfterLatePass();
        RunTasks(preRenderTasks_);
        co_await engine::EndOfFrame();
        RunTasks(postRenderTasks_);
    }
}

void CameraHandler::RunTasks(CameraTasks& tasks) {
    const auto& cameras = engine::Camera::InDrawOrder();
    // Without a camera the tasks stay in the list and wait for a later frame.
    if (tasks.empty() || cameras.empty()) return;
    engine::Camera& first = *cameras.front();
    // What they add meanwhile is for the next picture.
    for (const CameraTask& task : std::exchange(tasks, {})) Kestrow::SDK::Extensions::SafeInvoke(task, first);
}

}  // namespace KestrowLib::UI
