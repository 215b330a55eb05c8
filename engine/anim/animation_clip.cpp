#include "engine/anim/animation_clip.h"

#include <algorithm>
#include <cmath>

#include "engine/console/console.h"
#include "engine/scene/event_call.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

constexpr std::string_view PartNames = "xyz";
constexpr std::string_view ColorPartNames = "rgba";

/// "position.y" is the second part of the position; a name without a part means the first one.
int PartOf(std::string_view name) {
    for (const std::string_view names : {PartNames, ColorPartNames})
        if (const auto at = names.find(name); name.size() == 1 && at != std::string_view::npos) return int(at);
    return 0;
}

bool SetNumber(const Type& type, void* value, int part, float number) {
    switch (type.Kind()) {
        case TypeKind::Float:
            *static_cast<float*>(value) = number;
            return true;
        case TypeKind::Int32:
            *static_cast<std::int32_t*>(value) = std::int32_t(std::lround(number));
            return true;
        case TypeKind::Bool:
            *static_cast<bool*>(value) = number >= 0.5f;
            return true;
        case TypeKind::Vec2: {
            Vec2& v = *static_cast<Vec2*>(value);
            (part == 0 ? v.x : v.y) = number;
            return true;
        }
        case TypeKind::Vec3: {
            Vec3& v = *static_cast<Vec3*>(value);
            (part == 0 ? v.x : part == 1 ? v.y : v.z) = number;
            return true;
        }
        case TypeKind::Color: {
            Color& c = *static_cast<Color*>(value);
            (part == 0 ? c.r : part == 1 ? c.g : part == 2 ? c.b : c.a) = number;
            return true;
        }
        default:
            return false;
    }
}

}  // namespace

void AnimationClip::Track::Describe(ClassBuilder<Track>& type) {
    type.Field("target", &Track::target).Field("member", &Track::member).Field("curve", &Track::curve);
}

void AnimationClip::Event::Describe(ClassBuilder<Event>& type) {
    type.Field("time", &Event::time).Field("member", &Event::member).Field("text", &Event::text);
}

void AnimationClip::Describe(ClassBuilder<AnimationClip>& type) {
    type.Base<DataAsset>()
        .Field("length", &AnimationClip::Length)
        .Field("loop", &AnimationClip::Loop)
        .Field("tracks", &AnimationClip::Tracks)
        .Field("events", &AnimationClip::Events);
}

void AnimationClip::Loaded() { std::ranges::stable_sort(Events, {}, &Event::time); }

ClipMotion::ClipMotion(std::shared_ptr<const AnimationClip> clip, SceneObject& object)
    : clip_(std::move(clip)), object_(&object) {
    for (const auto& track : clip_->Tracks)
        if (Place place = Find(track); place.object) places_.push_back(std::move(place));
}

ClipMotion::Place ClipMotion::Find(const AnimationClip::Track& track) const {
    Place place{.curve = &track.curve,
                .object = track.target.empty() ? object_.Get() : object_->FindChild(track.target),
                .component = {},
                .own = {},
                .value = {}};
    const auto complain = [&] {
        LogError("'" + object_->Path() + "' has no '" + track.target + ":" + track.member + "' for the clip " +
                 clip_->Name());
        return Place{};
    };
    if (!place.object) return complain();
    const std::size_t dot = std::min(track.member.find('.'), track.member.size());
    const std::string owner = track.member.substr(0, dot);
    const std::string rest = dot < track.member.size() ? track.member.substr(dot + 1) : std::string();
    if (owner == "position" || owner == "scale" || owner == "angle") {
        place.own = owner;
        place.part = rest.empty() ? -1 : PartOf(rest);
        return place;
    }
    const std::size_t second = std::min(rest.find('.'), rest.size());
    for (const auto& component : place.object->Components()) {
        const Type& type = component->GetType();
        if (type.Name() != owner && type.FullName() != owner) continue;
        const Member* member = type.FindMember(std::string_view(rest).substr(0, second));
        if (!member || !member->write || !member->read) continue;
        place.value = member->type->MakeDefault();
        if (!place.value || !SetNumber(*member->type, place.value.get(), 0, 0)) continue;
        place.component = component.get();
        place.member = member;
        place.part = second < rest.size() ? PartOf(std::string_view(rest).substr(second + 1)) : 0;
        return place;
    }
    return complain();
}

void ClipMotion::Write(Place& place, float value) {
    if (place.member) {
        if (!place.component) return;
        void* const object = place.member->declaringType->Cast(place.component.Get());
        void* const held = place.value.get();
        place.member->read(object, held);
        SetNumber(*place.member->type, held, place.part, value);
        place.member->write(object, held);
        return;
    }
    if (!place.object) return;
    engine::Transform& transform = place.object->Transform();
    if (place.own == "angle") return transform.SetAngle(value);
    const bool isScale = place.own == "scale";
    if (isScale && place.part < 0) return transform.SetLocalScale({value, value, value});
    Vec3 changed = isScale ? transform.LocalScale() : transform.LocalPosition();
    SetNumber(TypeOf<Vec3>(), &changed, std::max(0, place.part), value);
    isScale ? transform.SetLocalScale(changed) : transform.SetLocalPosition(changed);
}

void ClipMotion::Sample() {
    for (Place& place : places_) Write(place, Evaluate(*place.curve, time_));
}

void ClipMotion::SetTime(float time) {
    time_ = std::clamp(time, 0.f, clip_->Length);
    Sample();
}

void ClipMotion::Raise(float from, float to) const {
    const auto clip = clip_;  // an event may end all of this
    const Ref<SceneObject> object = object_;
    const bool backwards = to < from;
    for (const AnimationClip::Event& event : clip->Events) {
        const bool isDue = backwards ? to <= event.time && event.time < from : from <= event.time && event.time < to;
        if (isDue && object) EventCall{.target = object, .asset = {}, .member = event.member}(event.text);
    }
}

bool ClipMotion::Advance(float seconds) {
    const float length = clip_->Length, from = time_;
    float to = time_ + seconds;
    const bool isOver = seconds < 0 ? to <= 0 : to >= length;
    if (isOver && clip_->Loop && length > 0) {
        const float next = seconds < 0 ? length + std::fmod(to, length) : std::fmod(to, length);
        time_ = next;
        Sample();
        if (seconds < 0) {
            Raise(from, 0);
            Raise(length, next);
        } else {
            Raise(from, length);
            Raise(0, next);
        }
        return false;
    }
    to = std::clamp(to, 0.f, length);
    time_ = to;
    Sample();
    // What lies at the very end belongs to it.
    Raise(from, isOver && seconds >= 0 ? std::nextafter(length, length + 1) : to);
    return isOver;
}

}  // namespace engine
