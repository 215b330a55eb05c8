/*
 * Turns what animations say at their key frames into events on the global event manager. The
 * Describe methods register members whose writing is a call, and OnSkeletonEvent finds them by the
 * first word of a skeleton's line. The Trigger and Play methods raise their event at once, the
 * Queue methods hand it to the manager's queue.
 */
#include "client/base/core/events/animation_events.h"

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/sound_keys.h"
#include "engine/anim/skeleton_player.h"

namespace KestrowLib::Events {
namespace {

using Kestrow::SDK::Extensions::EnumExtensions::ToEnum;

// Splits at the first blank: "PlayShout bell" gives the name of 9 characters and the data from
// position 10, "bell". Without a blank the whole text is the name, and the min keeps the start of
// the data at the end of the text, where a string may still begin; one further would throw.
struct Line {
    explicit Line(const std::string& text)
        : name(text, 0, text.find(' ')), data(text, std::min(name.size() + 1, text.size())) {}
    // The name must stay first, because the start of the data is worked out from its length.
    std::string name, data;
};

}  // namespace

// Any event

void AnimationEventTrigger::Describe(engine::ClassBuilder<AnimationEventTrigger>& type) {
    // There is nothing to read back, hence the null getters: assigning a line to the member raises
    // the event.
    type.Base<Component>()
        .Property("TriggerEvent", nullptr, &AnimationEventTrigger::TriggerLine)
        .Property("QueueEvent", nullptr, &AnimationEventTrigger::QueueLine);
}

void AnimationEventTrigger::TriggerEvent(const std::string& eventName, const std::string& eventData) {
    GlobalEventManager::TriggerEvent(AnimationEvent(eventName, eventData));
}

void AnimationEventTrigger::QueueEvent(const std::string& eventName, const std::string& eventData) {
    // On the heap, unlike in TriggerEvent, because the event has to outlive this call.
    GlobalEventManager::QueueEvent(std::make_shared<AnimationEvent>(eventName, eventData));
}

void AnimationEventTrigger::TriggerLine(const std::string& line) {
    const Line event(line);
    TriggerEvent(event.name, event.data);
}

void AnimationEventTrigger::QueueLine(const std::string& line) {
    const Line event(line);
    QueueEvent(event.name, event.data);
}

void AnimationEventTrigger::Created() {
    if (auto* player = Get<engine::SkeletonPlayer>())
        player->OnEvent(engine::Delegate<void(const std::string&)>::Of<&AnimationEventTrigger::OnSkeletonEvent>(this));
}

void AnimationEventTrigger::OnSkeletonEvent(const std::string& line) {
    const Line call(line);
    const engine::Member* member = GetType().FindMember(call.name);
    // Only members that take a string can be called this way; any other name makes the line a
    // plain event. So "PlayShout bell" asks for a sound on a shouter, but on a bare
    // AnimationEventTrigger it raises an event named "PlayShout" with the data "bell".
    if (!member || member->type != &engine::TypeOf<std::string>()) return TriggerLine(line);
    // The member may be declared by another class of the hierarchy than this one, so it gets the
    // object as its declaring class.
    member->write(member->declaringType->Cast(this), &call.data);
}

// Sounds

void AnimationEventShouterTrigger::Describe(engine::ClassBuilder<AnimationEventShouterTrigger>& type) {
    type.Base<AnimationEventTrigger>()
        .Property("PlayShout", nullptr, &AnimationEventShouterTrigger::PlayShout)
        .Property("QueueShout", nullptr, &AnimationEventShouterTrigger::QueueShout);
}

void AnimationEventShouterTrigger::PlayShout(const std::string& shout) {
    GlobalEventManager::TriggerEvent(PlayShoutAnimEvent(shout));
}

void AnimationEventShouterTrigger::QueueShout(const std::string& shout) {
    GlobalEventManager::QueueEvent(std::make_shared<PlayShoutAnimEvent>(shout));
}

void CommonAnimationEventShouterTrigger::Describe(engine::ClassBuilder<CommonAnimationEventShouterTrigger>& type) {
    type.Base<AnimationEventShouterTrigger>()
        .Property("PlayCommonSFX", nullptr, &CommonAnimationEventShouterTrigger::PlayNamedSFX)
        .Property("QueueCommonSFX", nullptr, &CommonAnimationEventShouterTrigger::QueueNamedSFX);
}

void CommonAnimationEventShouterTrigger::PlayCommonSFX(CommonSFXKeys shout) { PlayShout(ShoutKey(shout).Text()); }
void CommonAnimationEventShouterTrigger::QueueCommonSFX(CommonSFXKeys shout) { QueueShout(ShoutKey(shout).Text()); }

void CommonAnimationEventShouterTrigger::PlayNamedSFX(const std::string& name) {
    PlayCommonSFX(ToEnum<CommonSFXKeys>(name));
}
void CommonAnimationEventShouterTrigger::QueueNamedSFX(const std::string& name) {
    QueueCommonSFX(ToEnum<CommonSFXKeys>(name));
}

}  // namespace KestrowLib::Events
