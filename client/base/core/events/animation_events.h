#pragma once

#include <string>

#include "client/base/core/events/managed_event.h"
#include "engine/scene/component.h"

namespace KestrowLib {
enum class CommonSFXKeys;
}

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

/// Raises events on the global event manager: at once, or in the late pass. The animations of its object name what is
/// to happen at their key frames: clips as the member of an event, with its text, skeletons in one line, "PlayShout
/// bell". Anything else that a skeleton says is raised at once, the first word as the name and the rest as the data.
class AnimationEventTrigger : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<AnimationEventTrigger>& type);

    void TriggerEvent(const std::string& eventName, const std::string& eventData);
    void QueueEvent(const std::string& eventName, const std::string& eventData);

protected:
    void Created() override;

private:
    void TriggerLine(const std::string& line);
    void QueueLine(const std::string& line);
    void OnSkeletonEvent(const std::string& line);
};

/// Asks for sounds by their keys.
class AnimationEventShouterTrigger : public AnimationEventTrigger {
public:
    static void Describe(engine::ClassBuilder<AnimationEventShouterTrigger>& type);

    void PlayShout(const std::string& shout);
    void QueueShout(const std::string& shout);
};

/// Also for the common effects, which animations know as "SFX_001" and so on.
class CommonAnimationEventShouterTrigger : public AnimationEventShouterTrigger {
public:
    static void Describe(engine::ClassBuilder<CommonAnimationEventShouterTrigger>& type);

    void PlayCommonSFX(CommonSFXKeys shout);
    void QueueCommonSFX(CommonSFXKeys shout);

private:
    void PlayNamedSFX(const std::string& name);
    void QueueNamedSFX(const std::string& name);
};

}  // namespace KestrowLib::Events
