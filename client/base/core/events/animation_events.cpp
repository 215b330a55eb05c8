#include "client/base/core/events/animation_events.h"

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "engine/anim/skeleton_player.h"

namespace KestrowLib::Events {

void AnimationEventTrigger::TriggerEvent(const std::string& eventName, const std::string& eventData) {
    GlobalEventManager::TriggerEvent(AnimationEvent(eventName, eventData));
}

void AnimationEventTrigger::QueueEvent(const std::string& eventName, const std::string& eventData) {
    GlobalEventManager::QueueEvent(std::make_shared<AnimationEvent>(eventName, eventData));
}

void AnimationEventTrigger::Created() {
    if (auto* player = Get<engine::SkeletonPlayer>())
        player->OnEvent(engine::Delegate<void(const std::string&)>::Of<&AnimationEventTrigger::OnClipEvent>(this));
}

void AnimationEventTrigger::OnClipEvent(const std::string& text) {
    const std::size_t end = std::min(text.find(' '), text.size());
    OnKeyFrame(text.substr(0, end), text.substr(std::min(end + 1, text.size())));
}

void AnimationEventShouterTrigger::OnKeyFrame(const std::string& name, const std::string& data) {
    if (name == "PlayShout") return PlayShout(data);
    if (name == "QueueShout") return QueueShout(data);
    AnimationEventTrigger::OnKeyFrame(name, data);
}

void AnimationEventShouterTrigger::PlayShout(const std::string& shout) {
    GlobalEventManager::TriggerEvent(PlayShoutAnimEvent(shout));
}

void AnimationEventShouterTrigger::QueueShout(const std::string& shout) {
    GlobalEventManager::QueueEvent(std::make_shared<PlayShoutAnimEvent>(shout));
}

std::string CommonAnimationEventShouterTrigger::KeyOf(const engine::Type& type, std::int64_t shout) {
    return Extensions::MiscExt::Name(type, shout);
}

}  // namespace KestrowLib::Events
