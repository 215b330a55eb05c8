#pragma once

#include <string>

#include "client/base/core/events/managed_event.h"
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

/// Raises events on the global event manager: at once, or in the late pass. What the animations of its object say at
/// their key frames is raised as well, with the first word as the name and the rest as the data: "land softly".
class AnimationEventTrigger : public engine::Component {
public:
    void TriggerEvent(const std::string& eventName, const std::string& eventData);
    void QueueEvent(const std::string& eventName, const std::string& eventData);

protected:
    void Created() override;
    virtual void OnKeyFrame(const std::string& name, const std::string& data) { TriggerEvent(name, data); }

private:
    void OnClipEvent(const std::string& text);
};

/// Animations ask for sounds with "PlayShout key" and "QueueShout key".
class AnimationEventShouterTrigger : public AnimationEventTrigger {
public:
    void PlayShout(const std::string& shout);
    void QueueShout(const std::string& shout);

protected:
    void OnKeyFrame(const std::string& name, const std::string& data) override;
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
