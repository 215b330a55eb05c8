#include "client/board/pawns/death_lightning.h"

#include "client/board/camera/camera_shaker.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {

void DeathLightning::Describe(ClassBuilder<DeathLightning>& type) {
    type.Base<Actor>()
        .Field("bolt", &DeathLightning::bolt_)
        .Field("wave", &DeathLightning::wave_)
        .Field("smoke", &DeathLightning::smoke_);
}

void DeathLightning::OnStart() {
    Actor::OnStart();
    if (auto* shaker = Get<CameraShaker>()) shaker->Shake();
    bolt_->Transform().SetLocalScale({1, 0.2f, 1});
    engine::ScaleTo(bolt_->Transform(), {1, 1, 1}, 0.08f).SetEase(engine::Ease::OutQuad);
    engine::FadeTo(*bolt_, 0, 0.2f).SetDelay(0.2f);
    wave_->Transform().SetLocalScale({0.1f, 0.06f, 1});
    engine::ScaleTo(wave_->Transform(), {1.1f, 0.6f, 1}, 0.45f).SetEase(engine::Ease::OutCubic);
    engine::FadeTo(*wave_, 0, 0.45f).SetEase(engine::Ease::InQuad);
    smoke_->Emit(8);
    Object().Destroy(1.2f);
}

}  // namespace TandrelRudivirod::Presentation
