/*
 * Plays a skeleton's animations and draws its parts. Frame moves the main animation and its queue
 * through Advance, then each overlay track through AdvanceOver, and ends with Sample, which
 * rebuilds pose_ for Draw. Setters that change the pose call Sample themselves, so it is right
 * before the next frame. Listeners are called in the middle of advancing and may play, queue or
 * rest, so state is stored before they are told and looked up again after. SetSkeleton sizes the
 * lists per part and has to run before anything indexes them.
 */
#include "engine/anim/skeleton_player.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"
#include "engine/gfx/draw_list.h"
#include "engine/gfx/sprite.h"
#include "engine/gfx/sprite_mesh.h"
#include "engine/render/render_system.h"

namespace engine {
namespace {

// Seconds in which a new animation takes over from the pose of the one before, about four frames
// at 60 a second.
constexpr float ShortMix = 0.06f;

// Needs keys in rising time; holds the first value before them and the last one after. The ease is
// that of the key being approached: linear from 0 at 0 s to 40 at 0.2 s gives 20 at 0.1 s. Two
// keys at the same time make a jump: the earlier counts at that moment, the later just after it.
Vec2 ValueAt(const std::vector<Skeleton::Key>& keys, float time, Vec2 otherwise) {
    if (keys.empty()) return otherwise;
    if (time <= keys.front().time) return keys.front().value;
    for (std::size_t i = 1; i < keys.size(); ++i) {
        if (time > keys[i].time) continue;
        const float span = keys[i].time - keys[i - 1].time;
        const float t = span > 0 ? (time - keys[i - 1].time) / span : 1;
        return Lerp(keys[i - 1].value, keys[i].value, Apply(keys[i].ease, t));
    }
    return keys.back().value;
}

}  // namespace

void SkeletonPlayer::Describe(ClassBuilder<SkeletonPlayer>& type) {
    type.Base<Renderer>()
        .Field("skeleton", &SkeletonPlayer::skeleton_)
        .Field("animation", &SkeletonPlayer::firstAnimation_)
        .Field("skin", &SkeletonPlayer::skin_);
}

// An empty skinSprites_ means that the lists per part are not set up yet. When a setter has done
// that before, it is not repeated, since it would wipe sprites and colours already given.
void SkeletonPlayer::Created() {
    if (skinSprites_.empty()) SetSkeleton(skeleton_);
    // Passes a copy because SetSkin takes a view and assigns it to skin_, the very string it would
    // look into.
    if (!skin_.empty()) SetSkin(std::string(skin_));
    if (!firstAnimation_.empty()) Play(firstAnimation_, true);
}

// Whatever points into the old skeleton has to go with it: animation_, the overlays and the keys
// of shown_, which are addresses of its strings. The queue goes too, because Advance dereferences
// what FindAnimation gives for a queued name without a check.
void SkeletonPlayer::SetSkeleton(std::shared_ptr<const Skeleton> skeleton) {
    skeleton_ = std::move(skeleton);
    animation_ = nullptr;
    current_.clear();
    queue_.clear();
    overlays_.clear();
    skinSprites_.clear();
    shown_.clear();
    partColors_.assign(skeleton_ ? skeleton_->Parts().size() : 0, {});
    skinTints_.assign(partColors_.size(), engine::Color::White());
    if (skeleton_)
        for (const auto& part : skeleton_->Parts()) skinSprites_.push_back(FindSprite(part.sprite));
    Sample();
}

std::shared_ptr<const Sprite> SkeletonPlayer::FindSprite(const std::string& name) const {
    return name.empty() ? nullptr : Application::Current().Assets().Load<const Sprite>(name);
}

bool SkeletonPlayer::SetSkin(std::string_view name) {
    if (!skeleton_) return false;
    if (skinSprites_.empty()) SetSkeleton(skeleton_);  // dressed before its object is on
    for (const auto& skin : skeleton_->Skins()) {
        if (skin.name != name) continue;
        skin_ = name;
        for (const auto& [part, sprite] : skin.sprites) skinSprites_[std::size_t(part)] = FindSprite(sprite);
        // A skin lists just the parts that it tints, so the former skin's tints are taken back
        // first.
        skinTints_.assign(skinTints_.size(), engine::Color::White());
        for (const auto& [part, tint] : skin.tints) skinTints_[std::size_t(part)] = tint;
        Sample();
        return true;
    }
    return false;
}

void SkeletonPlayer::SetPartSprite(std::string_view part, std::shared_ptr<const Sprite> sprite) {
    if (!skeleton_) return;
    if (skinSprites_.empty()) SetSkeleton(skeleton_);
    const auto& parts = skeleton_->Parts();
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (parts[i].name == part) skinSprites_[i] = sprite;
    Sample();
}

// Needs no Sample, because Draw reads partColors_ directly.
void SkeletonPlayer::SetPartColors(std::string_view part, const engine::Color* light, const engine::Color* dark) {
    if (!skeleton_) return;
    if (skinSprites_.empty()) SetSkeleton(skeleton_);
    const auto& parts = skeleton_->Parts();
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (parts[i].name != part) continue;
        if (light) partColors_[i].Set("_LightColor", *light);
        if (dark) partColors_[i].Set("_DarkColor", *dark);
    }
}

// The animation must belong to skeleton_, as its address is kept. animation_ stays set after an
// animation has ended, so the next one still mixes from the last pose; after Rest or SetSkeleton
// it is null, and the new one shows at once.
void SkeletonPlayer::Begin(const Skeleton::Animation& animation, bool loop) {
    mixFrom_ = pose_;
    mix_ = mixLength_ = animation_ ? ShortMix : 0;
    animation_ = &animation;
    current_ = animation.name;
    loop_ = loop;
    time_ = 0;
    Sample();
}

bool SkeletonPlayer::Play(std::string_view name, bool loop) {
    const auto* animation = skeleton_ ? skeleton_->FindAnimation(name) : nullptr;
    if (!animation) return false;
    queue_.clear();
    Begin(*animation, loop);
    return true;
}

bool SkeletonPlayer::Queue(std::string_view name, bool loop, float delay) {
    if (!skeleton_ || !skeleton_->FindAnimation(name)) return false;
    if (current_.empty() && delay <= 0) return Play(name, loop);
    queue_.push_back({std::string(name), loop, delay});
    return true;
}

// The main animation stops without telling the completion listeners, and overlays go on. With a
// mix of 0 the parts snap to their own pose.
void SkeletonPlayer::Rest(float mix) {
    queue_.clear();
    mixFrom_ = pose_;
    mix_ = mixLength_ = mix;
    animation_ = nullptr;
    current_.clear();
    Sample();
}

bool SkeletonPlayer::PlayOver(int track, std::string_view name, bool loop) {
    const auto* animation = skeleton_ ? skeleton_->FindAnimation(name) : nullptr;
    if (!animation) return false;
    // Replaces the whole overlay, so its time starts at 0 and what was queued on this track is
    // dropped.
    overlays_[track] = {animation, loop};
    Sample();
    return true;
}

bool SkeletonPlayer::QueueOver(int track, std::string_view name, bool loop, float delay) {
    const auto* animation = skeleton_ ? skeleton_->FindAnimation(name) : nullptr;
    if (!animation) return false;
    const auto over = overlays_.find(track);
    if (over == overlays_.end() && delay <= 0) return PlayOver(track, name, loop);
    // On an idle track this makes an overlay without an animation, whose length counts as 0, so
    // AdvanceOver starts on the delay at once.
    overlays_[track].queue.push_back({std::string(name), loop, delay});
    return true;
}

void SkeletonPlayer::RestOver(int track) {
    if (overlays_.erase(track)) Sample();
}

// Events between the old and the new place are not told.
void SkeletonPlayer::SetNormalizedTime(float time) {
    if (animation_) time_ = time * animation_->duration;
    Sample();
}

void SkeletonPlayer::Tell(const std::vector<Delegate<void(const std::string&)>>& listeners, const std::string& name) {
    // The copy lets a listener add or remove listeners without disturbing this loop; one removed
    // meanwhile is still called this time.
    const auto told = listeners;
    const std::string kept = name;  // a listener may play something else
    for (const auto& listener : told) listener(kept);
}

void SkeletonPlayer::Frame() {
    const float seconds = Application::Current().Clock().Delta() * speed_;
    if (mix_ > 0) mix_ = std::max(0.f, mix_ - seconds);
    Advance(seconds);
    for (auto over = overlays_.begin(); over != overlays_.end();) {
        const int track = over->first;
        // Overlays run forwards even when speed_ is below 0.
        AdvanceOver(track, std::abs(seconds));
        over = overlays_.upper_bound(track);  // the events may have changed all of them
    }
    Sample();
}

// Takes one step on one track. The new time, or the next animation, is stored before any listener
// is told, and over is not used after that, since a listener may erase the track. Something queued
// keeps a loop from wrapping: it holds its last pose until the delay has run out.
void SkeletonPlayer::AdvanceOver(int track, float seconds) {
    const auto found = overlays_.find(track);  // an event may have ended it
    if (found == overlays_.end()) return;
    Overlay& over = found->second;
    const auto* const playing = over.animation;
    const float length = playing ? playing->duration : 0;
    const float before = over.time, now = before + seconds;
    over.time = std::min(now, length);
    if (now >= length && !over.queue.empty()) {
        over.queue.front().delay -= seconds;
        if (over.queue.front().delay <= 0) {
            const Queued next = over.queue.front();
            over.queue.erase(over.queue.begin());
            over.animation = skeleton_->FindAnimation(next.name);
            over.loop = next.loop;
            over.time = 0;
        }
    } else if (now >= length && over.loop && length > 0) {
        // Keeps the surplus: a length of 0.3 reached with 0.33 goes on at 0.03.
        over.time = std::fmod(now, length);
    }
    // Also catches an overlay without an animation, whose length is 0, before playing is
    // dereferenced.
    if (before >= length) return;  // it has ended before
    for (const auto& [at, name] : playing->events)
        if (before <= at && at < now) Tell(events_, name);
    if (now >= length) Tell(completed_, playing->name);
}

// The queue waits while an animation runs. In the step in which it ends, the front entry's delay
// already counts down, so one without delay begins at once, from time 0. Later entries keep their
// delay until they are in front.
void SkeletonPlayer::Advance(float seconds) {
    if (!current_.empty() && !AdvanceCurrent(seconds)) return;
    if (queue_.empty()) return;
    queue_.front().delay -= std::abs(seconds);
    if (queue_.front().delay > 0) return;
    const Queued next = queue_.front();
    queue_.erase(queue_.begin());
    Begin(*skeleton_->FindAnimation(next.name), next.loop);
}

// Needs animation_, which is set whenever current_ is not empty.
bool SkeletonPlayer::AdvanceCurrent(float seconds) {
    const auto* const playing = animation_;
    const float before = time_;
    time_ += seconds;
    const bool backwards = seconds < 0;
    for (const auto& [at, name] : playing->events)
        if (backwards ? time_ < at && at <= before : before <= at && at < time_) Tell(events_, name);
    // A listener has begun something else, whose time must not be touched here.
    if (animation_ != playing) return false;
    const float over = backwards ? -time_ : time_ - playing->duration;
    if (over < 0) return false;
    // over is how far the end was passed, in either direction. With a length of 1, going from 0.9
    // by 0.3 lands on 0.2, and going backwards from 0.1 by 0.3 lands on 0.8.
    if (loop_ && queue_.empty()) {
        time_ = playing->duration > 0 ? std::fmod(over, playing->duration) : 0;
        if (backwards) time_ = playing->duration - time_;
        Tell(completed_, playing->name);
        return false;
    }
    // Emptied before telling, so a listener finds nothing playing and can start the next one with
    // Queue; if it does, the result is false and Advance leaves the queue alone. time_ is set
    // before as well, so as not to overwrite the listener's.
    const std::string ended = std::exchange(current_, {});
    time_ = backwards ? 0 : playing->duration;
    Tell(completed_, ended);
    return current_.empty();
}

// Builds the pose anew from the parts' own values, so nothing adds up over frames. The order makes
// the layers: main animation, mix with the old pose, then overlays by rising track, so higher
// tracks win and overlays are not faded. The size check skips a mix from a pose with another
// number of parts.
void SkeletonPlayer::Sample() {
    if (!skeleton_) return;
    const auto& parts = skeleton_->Parts();
    pose_.resize(parts.size());
    for (std::size_t i = 0; i < parts.size(); ++i)
        pose_[i] = {parts[i].position, parts[i].scale, parts[i].angle, parts[i].alpha, skinSprites_[i]};
    if (animation_) Apply(*animation_, time_);
    if (mix_ > 0 && mixFrom_.size() == pose_.size()) Mix();
    for (const auto& [track, over] : overlays_)
        if (over.animation) Apply(*over.animation, over.time);
}

// Keys work on the part's own value, not on the pose so far, so an overlay replaces the main
// animation: a part at 20 with a key of 40 stands at 60, wherever the main one had put it.
// Properties without keys keep the layer below.
void SkeletonPlayer::Apply(const Skeleton::Animation& animation, float time) {
    for (const auto& track : animation.tracks) {
        const auto& part = skeleton_->Parts()[std::size_t(track.part)];
        Pose& pose = pose_[std::size_t(track.part)];
        if (!track.position.empty()) pose.position = part.position + ValueAt(track.position, time, {});
        if (!track.scale.empty()) pose.scale = part.scale * ValueAt(track.scale, time, {1, 1});
        if (!track.angle.empty()) pose.angle = part.angle + ValueAt(track.angle, time, {}).x;
        if (!track.alpha.empty()) pose.alpha = part.alpha * ValueAt(track.alpha, time, {1, 1}).x;
        const std::string* name = nullptr;
        for (const auto& [at, sprite] : track.sprites)
            if (at <= time) name = &sprite;
        if (!name) continue;
        // Keyed by the string's address in the skeleton, so each name is looked up once and not on
        // every sample, even when no sprite was found.
        const auto [place, isNew] = shown_.try_emplace(name);
        if (isNew) place->second = FindSprite(*name);
        pose.sprite = place->second;
    }
}

// Runs just while mix_ is above 0, so mixLength_ is not 0 either. With 0.03 of 0.06 seconds left,
// half of the old pose remains. Sprites switch at once.
void SkeletonPlayer::Mix() {
    const float old = mix_ / mixLength_;
    for (std::size_t i = 0; i < pose_.size(); ++i) {
        pose_[i].position = Lerp(pose_[i].position, mixFrom_[i].position, old);
        pose_[i].scale = Lerp(pose_[i].scale, mixFrom_[i].scale, old);
        pose_[i].angle = Lerp(pose_[i].angle, mixFrom_[i].angle, old);
        pose_[i].alpha = Lerp(pose_[i].alpha, mixFrom_[i].alpha, old);
    }
}

// The figure stands on its origin, two thirds as wide as high: a height of 75 gives {-25, 0, 50,
// 75}.
Rect SkeletonPlayer::LocalBounds() const {
    if (!skeleton_) return {};
    const float height = skeleton_->Height();
    return {-height / 3, 0, height * 2 / 3, height};
}

void SkeletonPlayer::Draw(const DrawContext& context) {
    if (!skeleton_) return;
    const auto& parts = skeleton_->Parts();
    DrawItem item = MakeItem(context, context.system.SpriteMaterial());
    const Matrix place = item.transform;
    const engine::Color tint = item.tint;
    const auto* const standard = item.material;
    const auto* const parameters = item.parameters;
    matrices_.resize(parts.size());
    for (std::size_t i = 0; i < parts.size(); ++i) {
        const Pose& pose = pose_[i];
        matrices_[i] = Matrix::Transform(pose.position, Rotation::AroundZ(pose.angle), {pose.scale.x, pose.scale.y, 1});
        // The parent's matrix is already there, because parents come first. This has to precede
        // the skip below, or children of a part that shows nothing would lose their place.
        matrices_[i] = (parts[i].parent >= 0 ? matrices_[std::size_t(parts[i].parent)] : place) * matrices_[i];
        if (!pose.sprite || !pose.sprite->texture || pose.alpha <= 0) continue;
        mesh_.Clear();
        AddSprite(mesh_, *pose.sprite, pose.sprite->Area(), Color32(255, 255, 255));
        item.mesh = &mesh_;
        item.texture = pose.sprite->texture.get();
        item.transform = matrices_[i];
        // Starts from the saved tint, since item is reused and the factors would otherwise pile up
        // from part to part. A parent's alpha does not reach its children.
        item.tint = tint * skinTints_[i];
        item.tint.a *= pose.alpha;
        const bool isPainted = !partColors_[i].IsEmpty();
        // A material set on the renderer wins over the two-tone one, but still gets the part's
        // colours as parameters.
        item.material = isPainted && !Material() ? &context.system.TwoToneMaterial() : standard;
        item.parameters = isPainted ? &partColors_[i] : parameters;
        Submit(context, item);
    }
}

}  // namespace engine
