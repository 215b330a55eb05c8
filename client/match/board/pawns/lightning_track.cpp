#include "client/match/board/pawns/lightning_track.h"

#include "client/match/board/camera/camera_shaker.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {

void LightningTrack::Describe(ClassBuilder<LightningTrack>& type) {
    type.Base<TimelineTrack>()
        .Inject(&LightningTrack::sounds_)
        .Field("start", &LightningTrack::start_)
        .Field("bolt", &LightningTrack::bolt_)
        .Field("wave", &LightningTrack::wave_)
        .Field("smoke", &LightningTrack::smoke_);
}

void LightningTrack::Begin() {
    for (const auto& part : {bolt_, wave_}) {
        engine::KillTweensOf(*part);
        part->SetAlpha(0);
    }
}

void LightningTrack::Strike() {
    sounds_->PlaySound(Application::Shouter::ZuruvevShouterKeys::Thunderbolt);
    if (auto* shaker = Get<CameraShaker>()) shaker->Shake();
    bolt_->SetAlpha(1);
    bolt_->Transform().SetLocalScale({1, 0.2f, 1});
    engine::ScaleTo(bolt_->Transform(), {1, 1, 1}, 0.08f).SetEase(engine::Ease::OutQuad);
    engine::FadeTo(*bolt_, 0, 0.2f).SetDelay(0.2f);
    wave_->SetAlpha(1);
    wave_->Transform().SetLocalScale({0.1f, 0.06f, 1});
    engine::ScaleTo(wave_->Transform(), {1.1f, 0.6f, 1}, 0.45f).SetEase(engine::Ease::OutCubic);
    engine::FadeTo(*wave_, 0, 0.45f).SetEase(engine::Ease::InQuad);
    smoke_->Emit(8);
}

}  // namespace TandrelRudivirod::Presentation
