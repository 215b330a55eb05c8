#pragma once

#include "engine/base/ref.h"
#include "engine/render/camera.h"

namespace KestrowLib {

/// The camera of a scene, whichever family draws it.
class ICameraAdapter {
public:
    virtual ~ICameraAdapter() = default;
    /// None once the camera is gone.
    virtual engine::Transform* Transform() const = 0;
    /// What the player sees of the scene.
    virtual engine::Rect ScreenExtents() const = 0;
};

/// For scenes of canvases: in pixels, what cut-outs and round corners leave free.
class CameraAdapter : public ICameraAdapter {
public:
    explicit CameraAdapter(engine::Camera* camera) : camera_(camera) {}
    engine::Transform* Transform() const override { return camera_ ? &camera_->Transform() : nullptr; }
    engine::Rect ScreenExtents() const override;

private:
    engine::Ref<engine::Camera> camera_;
};

/// For scenes of sprites: in units of the world, within the letter box.
class SpriteCameraAdapter : public ICameraAdapter {
public:
    explicit SpriteCameraAdapter(engine::Camera* camera) : camera_(camera) {}
    engine::Transform* Transform() const override { return camera_ ? &camera_->Transform() : nullptr; }
    engine::Rect ScreenExtents() const override;

private:
    engine::Ref<engine::Camera> camera_;
};

}  // namespace KestrowLib
