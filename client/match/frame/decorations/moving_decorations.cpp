#include "client/match/frame/decorations/moving_decorations.h"

#include <algorithm>
#include <cmath>

#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

using engine::Ease;

// Dots

void LoadingDots::Describe(ClassBuilder<LoadingDots>& type) {
    type.Base<Actor>()
        .Field("dots", &LoadingDots::dots_)
        .Field("bounceHeight", &LoadingDots::bounceHeight_)
        .Field("repeatTime", &LoadingDots::repeatTime_)
        .Field("bounceTime", &LoadingDots::bounceTime_);
}

void LoadingDots::OnAwake() {
    Actor::OnAwake();
    repeatTime_ = std::max(repeatTime_, bounceTime_ * float(dots_.size()));
}

void LoadingDots::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    cycle_.Stop();
    for (engine::Tween& hop : hops_) hop.Complete();  // all dots are down again
    hops_.clear();
    if (active) cycle_ = StartRoutine(Bounce());
}

engine::Routine LoadingDots::Bounce() {
    while (true) {
        hops_.clear();
        for (std::size_t i = 0; i < dots_.size(); ++i) {
            if (!dots_[i]) continue;
            engine::Transform& dot = dots_[i]->Transform();
            const engine::Axes onlyUp{.x = false, .z = false};
            const auto hop = [&](float height) {
                return engine::MoveLocalTo(dot, {0, height, 0}, bounceTime_ / 2, onlyUp).SetRelative();
            };
            hops_.push_back(engine::TweenSequence()
                                .AppendPause(bounceTime_ * float(i) / 2)
                                .Append(hop(bounceHeight_).SetEase(Ease::OutQuad))
                                .Append(hop(-bounceHeight_).SetEase(Ease::InQuad))
                                .Start());
        }
        co_await engine::Delay(repeatTime_);
    }
}

// A background

void LoopBackground::Describe(ClassBuilder<LoopBackground>& type) {
    type.Base<Actor>()
        .Field("rectTransform", &LoopBackground::rectTransform_)
        .Field("speed", &LoopBackground::speed_)
        .Field("delta", &LoopBackground::delta_);
}

void LoopBackground::OnStart() {
    Actor::OnStart();
    if (!rectTransform_ || speed_ <= 0) return;
    const engine::Vec2 place{-delta_, -delta_}, size{delta_, delta_};
    const auto secondsTo = [this](engine::Vec2 from, engine::Vec2 to) {
        return std::hypot(to.x - from.x, to.y - from.y) / speed_;
    };
    position_ = engine::MoveAnchoredTo(*rectTransform_, place, secondsTo(rectTransform_->AnchoredPosition(), place));
    size_ = engine::ResizeTo(*rectTransform_, size, secondsTo(rectTransform_->SizeDelta(), size));
    for (engine::Tween* tween : {&position_, &size_}) tween->SetEase(Ease::Linear).SetLoops(-1);
}

void LoopBackground::OnDie() {
    position_.Kill();
    size_.Kill();
    Actor::OnDie();
}

// What turns

void SpinningImage::Describe(ClassBuilder<SpinningImage>& type) {
    type.Base<Component>().Field("image", &SpinningImage::image_);
}

void SpinningImage::FirstFrame() {
    engine::Transform& turned = image_ ? image_->Transform() : Transform();
    spin_ = engine::RotateLocalTo(turned, {0, 0, -360}, TIME_TO_DO_ONE_SPIN, engine::RotateMode::FastBeyond360);
    spin_.SetEase(Ease::Linear).SetLoops(-1);
}

void RotatingObject::Describe(ClassBuilder<RotatingObject>& type) {
    type.Base<Actor>().Field("rotation", &RotatingObject::rotation_).Field("speed", &RotatingObject::speed_);
}

void RotatingObject::OnStart() {
    Actor::OnStart();
    turning_ = engine::RotateTo(Transform(), rotation_, speed_);
    turning_.SetEase(Ease::Linear).SetLoops(-1, engine::LoopKind::Incremental);
}

void RotatingObject::OnDie() {
    turning_.Kill();
    Actor::OnDie();
}

}  // namespace TandrelRudivirod::Presentation
