/*
 * Shows clips of named pictures on the renderer beside it, at a position that is counted in
 * pictures, not seconds. Play chooses a clip and a first step, PlayFromFrame makes it the current
 * one, and Frame adds the elapsed time and walks step_ up one by one. While playing, step_ grows
 * without wrapping: FrameAt folds it into a place in the clip's frames, and HasEnded tells when a
 * clip has run out. A clip's handle shares ownership of its library.
 */
#include "engine/anim/sprite_animator.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"

namespace engine {

std::vector<EnumValue> EnumNames(SpriteWrap*) {
    return {{"Loop", 0}, {"LoopSection", 1}, {"Once", 2}, {"PingPong", 3}, {"Single", 4}, {"RandomLoop", 5}};
}

void SpriteClip::Describe(ClassBuilder<SpriteClip>& type) {
    type.Field("name", &SpriteClip::name)
        .Field("framesPerSecond", &SpriteClip::framesPerSecond)
        .Field("wrapMode", &SpriteClip::wrapMode)
        .Field("loopStart", &SpriteClip::loopStart)
        .Field("frames", &SpriteClip::frames);
}

bool SpriteClip::IsLooping() const {
    return wrapMode == SpriteWrap::Loop || wrapMode == SpriteWrap::LoopSection || wrapMode == SpriteWrap::RandomLoop;
}

void SpriteAnimator::Describe(ClassBuilder<SpriteAnimator>& type) {
    type.Base<Component>()
        .Field("library", &SpriteAnimator::library_)
        .Field("defaultClip", &SpriteAnimator::defaultClip_)
        .Field("playOnStart", &SpriteAnimator::playOnStart_);
}

void SpriteAnimator::FirstFrame() {
    if (playOnStart_ && !isPlaying_) Play();
}

// A clip that plays goes on, as its handle keeps the old library. The default name is dropped, so
// SetDefaultClip belongs after this call.
void SpriteAnimator::SetLibrary(std::shared_ptr<const SpriteAnimation> library) {
    library_ = std::move(library);
    defaultClip_.clear();
}

SpriteAnimator::Clip SpriteAnimator::FindClip(std::string_view name) const {
    if (library_)
        for (const SpriteClip& clip : library_->Clips)
            if (clip.name == name) return Clip(library_, &clip);
    return nullptr;
}

// A named default that the library doesn't have gives none, not the first clip.
SpriteAnimator::Clip SpriteAnimator::DefaultClip() const {
    if (!defaultClip_.empty()) return FindClip(defaultClip_);
    return library_ && !library_->Clips.empty() ? Clip(library_, &library_->Clips.front()) : nullptr;
}

// Needs a current clip with pictures. With five pictures and loopStart 2, step 4 gives 4, step 5
// gives 2 and step 7 gives 4 again.
int SpriteAnimator::FrameAt(int step) const {
    const int count = int(clip_->frames.size());
    const int start = clip_->wrapMode == SpriteWrap::LoopSection ? std::clamp(clip_->loopStart, 0, count - 1) : 0;
    switch (clip_->wrapMode) {
        case SpriteWrap::Single:
            return 0;
        case SpriteWrap::Once:
            return std::min(step, count - 1);
        case SpriteWrap::PingPong: {
            // Four pictures make a turn of 6: 0 1 2 3 2 1. One picture would make it 0, which no
            // remainder can be taken of.
            const int turn = std::max(1, 2 * (count - 1));
            const int place = step % turn;
            return place < count ? place : turn - place;
        }
        default:
            return step < count ? step : start + (step - start) % (count - start);
    }
}

// Once ends a step after its last picture, so that this one is also on for its full time.
bool SpriteAnimator::HasEnded(int step) const {
    if (clip_->wrapMode == SpriteWrap::Single) return true;
    return clip_->wrapMode == SpriteWrap::Once && step >= int(clip_->frames.size());
}

void SpriteAnimator::Show(int frame) {
    // Set before the early return: events and CurrentFrame go on without a renderer or a picture's
    // name.
    frame_ = frame;
    auto* const renderer = Get<SpriteRenderer>();
    const std::string& name = clip_->frames[std::size_t(frame)].sprite;
    if (!renderer || name.empty()) return;
    auto sprite = collection_ ? collection_->Find(name) : Application::Current().Assets().Load<const Sprite>(name);
    if (sprite) renderer->SetSprite(std::move(sprite));
}

void SpriteAnimator::Tell(const std::vector<Listener>& listeners, std::string text) {
    // A copy, as a listener may add or remove others while it is called.
    const auto told = listeners;
    for (const Listener& listener : told) listener(text);
}

void SpriteAnimator::Play(Clip clip, float fromSeconds) {
    if (!clip) clip = DefaultClip();
    if (!clip) return;
    const int count = int(clip->frames.size());
    const int start = clip->wrapMode == SpriteWrap::RandomLoop && fromSeconds <= 0
                          ? Application::Current().Random().Below(count)
                          : int(std::max(0.f, fromSeconds) * clip->framesPerSecond);
    PlayFromFrame(clip, start);
}

void SpriteAnimator::PlayFromFrame(const Clip& clip, int frame) {
    const Clip played = clip ? clip : DefaultClip();
    if (!played || played->frames.empty()) return;
    clip_ = played;
    isPlaying_ = true;
    SetFrame(frame);
    if (const std::string& event = clip_->frames[std::size_t(frame_)].event; !event.empty()) Tell(events_, event);
}

void SpriteAnimator::SetFrame(int frame) {
    if (!clip_) clip_ = DefaultClip();
    if (!clip_ || clip_->frames.empty()) return;
    step_ = std::max(0, frame);
    time_ = step_;
    Show(FrameAt(step_));
}

void SpriteAnimator::StopAndResetFrame() {
    Stop();
    SetFrame(0);
}

void SpriteAnimator::Frame() {
    if (!isPlaying_ || !clip_) return;
    const Clip playing = clip_;
    // The 1e-4 below makes up for rounding: 0.99995 already counts as picture 1.
    time_ += double(Application::Current().Clock().Delta()) * playing->framesPerSecond;
    // Each picture's event is told, also of those that were on for less than a frame.
    while (step_ < int(time_ + 1e-4)) {
        ++step_;
        if (HasEnded(step_)) {
            // Stops first, so that a listener may play the next clip without it being stopped
            // again.
            Stop();
            return Tell(completed_, playing->name);
        }
        Show(FrameAt(step_));
        if (const std::string& event = playing->frames[std::size_t(frame_)].event; !event.empty()) Tell(events_, event);
        // A listener may have stopped it or changed the clip; step_ then no longer belongs to this
        // loop.
        if (!isPlaying_ || clip_ != playing) return;
    }
}

}  // namespace engine
