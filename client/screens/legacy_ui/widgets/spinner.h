#pragma once

#include "client/base/core/behaviour/update_handlers.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace KestrowLib {

/// Turns its object while the player has to wait for something: Play() and Stop().
class Spinner : public engine::Component, public IUpdateHandler {
public:
    static void Describe(engine::ClassBuilder<Spinner>& type);

    void Play();
    void Stop();
    bool IsPlaying() const { return isPlaying_; }

    void HandleUpdate() override;
    void HandleLateUpdate() override {}
    int GetUpdateOrder() const override { return 0; }
    bool CanUpdate() const override { return isPlaying_ && IsRunning(); }

protected:
    void Created() override;

private:
    void Turn(float degrees);

    float stepAngle_ = 30;
    float timeStep_ = 0.1f;  ///< seconds; 0: it turns evenly, by the angle in each second
    engine::Vec3 axis_{0, 0, 1};
    bool playOnAwake_ = true;
    bool startWithRandomAngle_ = false;
    bool isPlaying_ = false;
    float time_ = 0;
};

}  // namespace KestrowLib
