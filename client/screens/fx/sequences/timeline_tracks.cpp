/*
 * Lets the tracks of a timeline act on objects bound from outside: they start animations, fade a
 * renderer or move it to another sorting layer. Bind looks up the component to act on, then the
 * director calls Begin, Process in each frame, and End. Clips that start something fire in the one
 * frame that reaches them, while fades and layer changes last for a span and are undone at the
 * end.
 */
#include "client/screens/fx/sequences/timeline_tracks.h"

#include <algorithm>

#include "client/screens/fx/players/animation_player.h"
#include "engine/anim/skeleton_player.h"

namespace Kestrow::SDK::Animation {
namespace {

/// On the object or below it, also where it is switched off.
template <class T>
T* FindFirst(const engine::SceneObject* object, bool alsoInactive = true) {
    // No object gives no component, so binding null releases what a track acted on before.
    const auto all = object ? object->GetAllInTree<T>(alsoInactive) : std::vector<T*>();
    return all.empty() ? nullptr : all.front();
}

}  // namespace

// The clips have to be sorted by start, as Duration takes the start of the last one in the list.
void SkeletonTrack::Describe(engine::ClassBuilder<SkeletonTrack>& type) {
    type.Base<TimelineTrack>().Field("clips", &SkeletonTrack::clips_);
}

void SkeletonTrack::Bind(engine::SceneObject* object) { skeleton_ = FindFirst<engine::SkeletonPlayer>(object); }

void SkeletonTrack::Process(float time, float delta) {
    // A clip counts as reached from time - delta up to, but not including, time: at 0.32 with a
    // delta of 0.04, a clip at 0.3 begins now and not in the next frame.
    for (const Clip& clip : clips_)
        if (skeleton_ && IsReached(clip.start, time, delta)) skeleton_->Play(clip.animation, clip.loop);
}

void AnimationTrack::Describe(engine::ClassBuilder<AnimationTrack>& type) {
    type.Base<TimelineTrack>().Field("clips", &AnimationTrack::clips_);
}

void AnimationTrack::Bind(engine::SceneObject* object) {
    // IAnimationPlayer is kept as a Component, which a Ref can hold; Process casts it back in each
    // frame.
    player_ = dynamic_cast<engine::Component*>(FindFirst<IAnimationPlayer>(object));
}

void AnimationTrack::Process(float time, float delta) {
    auto* const player = dynamic_cast<IAnimationPlayer*>(player_.Get());
    for (const Clip& clip : clips_)
        if (player && IsReached(clip.start, time, delta)) player->Play(clip.animation);
}

void FadeTrack::Describe(engine::ClassBuilder<FadeTrack>& type) {
    type.Base<TimelineTrack>()
        .Field("start", &FadeTrack::start_)
        .Field("duration", &FadeTrack::duration_)
        .Field("fade", &FadeTrack::fade_)
        .Field("alpha", &FadeTrack::alpha_);
}

// Has to find switched off objects as well, since this track itself switches its object off
// outside its time.
void FadeTrack::Bind(engine::SceneObject* object) { renderer_ = FindFirst<engine::Renderer>(object); }

void FadeTrack::Process(float time, float) {
    if (!renderer_) return;
    // The nearer end decides. With start 0, duration 1 and fade 0.15, a time of 0.075 gives 0.5,
    // and 0.9 gives about 0.67; before the start and after the end it is negative, so the object
    // is switched off. A duration below twice the fade never reaches the full alpha_. The lower
    // bound avoids a division by zero.
    const float shown = std::min(time - start_, start_ + duration_ - time) / std::max(fade_, 0.001f);
    renderer_->Object().SetActive(shown > 0);
    renderer_->SetAlpha(alpha_ * std::clamp(shown, 0.f, 1.f));
}

void FadeTrack::End() {
    if (renderer_) renderer_->Object().SetActive(false);
}

void ChangeSortingLayerBehaviour::ProcessFrame(engine::SceneObject* object) {
    if (!savedLayer_.empty()) return;
    // Only active ones: while none is found, the next frame tries again.
    if (!renderer_) renderer_ = FindFirst<engine::Renderer>(object, false);
    if (!renderer_) return;
    savedLayer_ = renderer_->SortingLayer();
    savedOrder_ = renderer_->SortingOrder();
    if (!SortingLayer.empty()) renderer_->SetSortingLayer(SortingLayer);
    renderer_->SetSortingOrder(SortingOrder);
}

void ChangeSortingLayerBehaviour::Restore() {
    // Giving up the renderer makes further calls do nothing; they come in each frame after the
    // clip and again at the stop. The saved layer stays, so ProcessFrame doesn't change the object
    // a second time.
    const auto renderer = std::exchange(renderer_, nullptr);
    if (!renderer || savedLayer_.empty()) return;
    renderer->SetSortingLayer(savedLayer_);
    renderer->SetSortingOrder(savedOrder_);
}

void ChangeSortingLayerTrack::Describe(engine::ClassBuilder<ChangeSortingLayerTrack>& type) {
    type.Base<TimelineTrack>().Field("clips", &ChangeSortingLayerTrack::clips_);
}

float ChangeSortingLayerTrack::Duration() const {
    float end = 0;
    for (const auto& clip : clips_) end = std::max(end, clip.start + clip.duration);
    return end;
}

void ChangeSortingLayerTrack::Begin() {
    // This restores nothing by itself; it relies on the director having called End for the play
    // before.
    playing_.clear();
    for (const auto& clip : clips_) playing_.emplace_back(clip);
}

void ChangeSortingLayerTrack::Process(float time, float delta) {
    for (std::size_t i = 0; i < playing_.size(); ++i) {
        // playing_ and clips_ share their index. For a clip from 1 with duration 2, a time of 2.5
        // is inside, while 3.1 is past it and restores the renderer.
        const float inClip = time - clips_[i].start;
        if (inClip < 0) continue;
        if (inClip < clips_[i].duration)
            playing_[i].ProcessFrame(object_.Get());
        else
            playing_[i].OnBehaviourPause(inClip, clips_[i].duration, delta);
    }
}

void ChangeSortingLayerTrack::End() {
    for (auto& clip : std::exchange(playing_, {})) clip.OnGraphStop();
}

void TimelineTrack::Describe(engine::ClassBuilder<TimelineTrack>& type) {
    type.Base<Actor>().Field("group", &TimelineTrack::group_);
}

void SkeletonTrack::Clip::Describe(engine::ClassBuilder<Clip>& type) {
    type.Field("start", &Clip::start).Field("animation", &Clip::animation).Field("loop", &Clip::loop);
}

void AnimationTrack::Clip::Describe(engine::ClassBuilder<Clip>& type) {
    type.Field("start", &Clip::start).Field("animation", &Clip::animation);
}

// An empty sortingLayer keeps the object's layer, but sortingOrder is set in any case, so its
// default of 0 replaces the object's own order, too.
void ChangeSortingLayerAsset::Describe(engine::ClassBuilder<ChangeSortingLayerAsset>& type) {
    type.Field("start", &ChangeSortingLayerAsset::start)
        .Field("duration", &ChangeSortingLayerAsset::duration)
        .Field("sortingLayer", &ChangeSortingLayerAsset::sortingLayer)
        .Field("sortingOrder", &ChangeSortingLayerAsset::sortingOrder);
}

}  // namespace Kestrow::SDK::Animation
