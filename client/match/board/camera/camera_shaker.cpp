#include "client/match/board/camera/camera_shaker.h"

#include "engine/anim/tween.h"
#include "engine/render/camera.h"

namespace TandrelRudivirod::Presentation {

void CameraShaker::Describe(ClassBuilder<CameraShaker>& type) {
    type.Base<Actor>()
        .Field("duration", &CameraShaker::duration_)
        .Field("strength", &CameraShaker::strength_)
        .Field("vibrato", &CameraShaker::vibrato_)
        .Field("randomness", &CameraShaker::randomness_)
        .Field("fadeOut", &CameraShaker::fadeOut_)
        .Operation("shake", &CameraShaker::Shake);
}

void CameraShaker::Shake() {
    if (auto* camera = engine::Camera::Main())
        engine::ShakePosition(camera->Transform(), {duration_, strength_, vibrato_, randomness_, fadeOut_});
}

}  // namespace TandrelRudivirod::Presentation
