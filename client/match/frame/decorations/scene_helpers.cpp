#include "client/match/frame/decorations/scene_helpers.h"

#include "engine/anim/tween.h"
#include "engine/render/camera.h"

namespace TandrelRudivirod::Presentation {

void GenericFade::Describe(ClassBuilder<GenericFade>& type) {
    type.Base<Actor>()
        .Field("canvasGroup", &GenericFade::canvasGroup_)
        .Field("delay", &GenericFade::delay_)
        .Field("duration", &GenericFade::duration_)
        .Field("instantOut", &GenericFade::instantOut_);
}

void GenericFade::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    if (!canvasGroup_) return;
    engine::KillTweensOf(*canvasGroup_);
    if (!active && instantOut_) return canvasGroup_->SetAlpha(0);
    engine::FadeTo(*canvasGroup_, active ? 1 : 0, duration_).SetDelay(delay_);
}

void ObjectShouter::Describe(ClassBuilder<ObjectShouter>& type) {
    type.Base<Actor>()
        .Inject(&ObjectShouter::sounds_)
        .Field("keyToShout", &ObjectShouter::keyToShout_)
        .Operation("shout", &ObjectShouter::Shout)
        .Operation("shoutLoop", &ObjectShouter::ShoutLoop)
        .Operation("stopLoop", &ObjectShouter::StopLoop);
}

void CameraSetter::Describe(ClassBuilder<CameraSetter>& type) {
    type.Base<Actor>().Field("canvas", &CameraSetter::canvas_).Field("sortingLayer", &CameraSetter::sortingLayer_);
}

void CameraSetter::OnAwake() {
    Actor::OnAwake();
    if (!canvas_) return;
    canvas_->SetCamera(engine::Camera::Main());
    if (!sortingLayer_) return;
    canvas_->SetSortingLayer(sortingLayer_->LayerName);
    canvas_->SetSortingOrder(sortingLayer_->OrderIncrememnet);
}

void DontDestroy::Describe(ClassBuilder<DontDestroy>& type) { type.Base<Actor>(); }

void DontDestroy::OnAwake() {
    Actor::OnAwake();
    if (!Object().Parent()) Object().MakePersistent();
}

}  // namespace TandrelRudivirod::Presentation
