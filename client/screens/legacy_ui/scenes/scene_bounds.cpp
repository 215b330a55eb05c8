/*
 * Spans the camera's visible area around the world origin, less the margins, taking the scene's
 * own camera first and the engine's main camera as a fallback.
 */
#include "client/screens/legacy_ui/scenes/scene_bounds.h"

#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib::UI {

void SceneBounds::Describe(engine::ClassBuilder<SceneBounds>& type) {
    type.Base<Component>()
        .Field("verticalMargin", &SceneBounds::VerticalMargin)
        .Field("horizontalMargin", &SceneBounds::HorizontalMargin);
}

engine::Bounds SceneBounds::GetBounds() const {
    const auto* const scene = CurrentScene::Get();
    const ICameraAdapter* camera =
        scene ? const_cast<Core::ScenesLogic::IScene*>(scene)->BaseScene().MainCamera.get() : nullptr;
    const SpriteCameraAdapter main(engine::Camera::Main());
    // The adapter lives outside this branch because camera may point to it until the return.
    if (!camera && main.Transform()) camera = &main;
    if (!camera) return {};
    const engine::Vec2 half = camera->ScreenExtents().Size() * 0.5f;
    // With half extents of 5 and horizontal margins {1, 2}, x runs from 2 - 5 = -3 to 5 - 1 = 4.
    return engine::Bounds::FromMinMax({HorizontalMargin.y - half.x, VerticalMargin.y - half.y, 0},
                                      {half.x - HorizontalMargin.x, half.y - VerticalMargin.x, 0});
}

}  // namespace KestrowLib::UI
