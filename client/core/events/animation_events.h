#pragma once

#include <string>

#include "client/core/events/managed_event.h"
#include "engine/scene/component.h"

namespace KestrowLib::Events {

/// What an animation clip says at one of its key frames.
class BaseAnimationEvent : public IManagedEvent {
public:
    const std::string Name;
    const std::string Data;

protected:
    BaseAnimationEvent(std::string name, std::string data) : Name(std::move(name)), Data(std::move(data)) {}
};

struct AnimationEvent : BaseAnimationEvent {
    AnimationEvent(std::string name, std::string data) : BaseAnimationEvent(std::move(name), std::move(data)) {}
};

/// Asks for the sound with this key.
struct PlayShoutAnimEvent : BaseAnimationEvent {
    explicit PlayShoutAnimEvent(std::string shout) : BaseAnimationEvent("animevent.playshout", std::move(shout)) {}
};

/// Its operations are called by animation clips and raise events on the global event manager: at once, or in the late
/// pass.
class AnimationEventTrigger : public engine::Component {
public:
    void TriggerEvent(const std::string& eventName, const std::string& eventData);
    void QueueEvent(const std::string& eventName, const std::string& eventData);
};

class AnimationEventShouterTrigger : public AnimationEventTrigger {
public:
    void PlayShout(const std::string& shout);
    void QueueShout(const std::string& shout);
};

/// For the sounds that are values of an enumeration; their keys are its name and theirs in lower case.
class CommonAnimationEventShouterTrigger : public AnimationEventShouterTrigger {
public:
    template <engine::NamedEnum TShout>
    void PlayCommonSFX(TShout shout) {
        PlayShout(KeyOf(engine::TypeOf<TShout>(), std::int64_t(shout)));
    }
    template <engine::NamedEnum TShout>
    void QueueCommonSFX(TShout shout) {
        QueueShout(KeyOf(engine::TypeOf<TShout>(), std::int64_t(shout)));
    }

private:
    static std::string KeyOf(const engine::Type& type, std::int64_t shout);
};

}  // namespace KestrowLib::Events
