/*
 * Keeps the application's enabled cameras in a list sorted by draw order, and converts between
 * world and screen places. Both conversions rest on WorldView, which in turn takes its shape from
 * Aspect.
 */
#include "engine/render/camera.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/gfx/render_texture.h"
#include "engine/render/screen.h"

namespace engine {
namespace {

struct ActiveCameras {
    std::vector<Camera*> all;
};

std::vector<Camera*>& Active() { return Application::Current().Get<ActiveCameras>().all; }

}  // namespace

void Camera::Describe(ClassBuilder<Camera>& type) {
    type.Base<Component>()
        .Field("halfHeight", &Camera::halfHeight_)
        .Field("leastWidth", &Camera::leastWidth_)
        .Field("drawOrder", &Camera::drawOrder_)
        .Field("background", &Camera::background_);
}

Camera* Camera::Main() {
    for (Camera* camera : Active())
        if (camera->Object().Tag() == "MainCamera") return camera;
    return nullptr;
}

// This is the live list: enabling or disabling a camera while walking through it invalidates the
// iterators.
const std::vector<Camera*>& Camera::InDrawOrder() { return Active(); }

void Camera::EnabledChanged(bool enabled) {
    auto& all = Active();
    if (!enabled) {
        std::erase(all, this);
        return;
    }
    // Equal orders keep the sequence of enabling, as upper_bound places a newcomer behind them.
    // The search needs a sorted list, so drawOrder_ has to hold still while the camera is enabled.
    const auto behind = std::upper_bound(
        all.begin(), all.end(), this, [](const Camera* a, const Camera* b) { return a->drawOrder_ < b->drawOrder_; });
    all.insert(behind, this);
}

float Camera::Aspect() const {
    if (target_) return float(target_->Width()) / float(target_->Height());
    return Application::Current().Get<Screen>().Aspect() * viewport_.width / viewport_.height;
}

Rect Camera::WorldView() const {
    const float aspect = Aspect();
    // The view grows taller where the width would fall short: with half height 5, least width 8
    // and aspect 0.5, 8 / 0.5 = 16 beats 10, giving a view of 8 by 16.
    const float height = std::max(halfHeight_ * 2, leastWidth_ / aspect);
    return Rect::FromCenter(Transform().Position().Xy(), {height * aspect, height});
}

Vec2 Camera::WorldToScreen(Vec3 world) const {
    const auto& screen = Application::Current().Get<Screen>();
    const Rect view = WorldView();
    const Vec2 part = (world.Xy() - view.Min()) * Vec2{1 / view.width, 1 / view.height};
    return (viewport_.Min() + part * viewport_.Size()) * Vec2{float(screen.Width()), float(screen.Height())};
}

Vec3 Camera::ScreenToWorld(Vec2 pixel) const {
    const auto& screen = Application::Current().Get<Screen>();
    const Rect view = WorldView();
    // WorldToScreen backwards: pixel to share of the screen, less the viewport's corner, then
    // scaled up to the view.
    const Vec2 part = pixel * Vec2{1.f / float(screen.Width()), 1.f / float(screen.Height())} - viewport_.Min();
    return view.Min() + part * Vec2{view.width / viewport_.width, view.height / viewport_.height};
}

}  // namespace engine
