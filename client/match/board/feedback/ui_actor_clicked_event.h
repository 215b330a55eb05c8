#pragma once

#include "client/base/core/events/managed_event.h"
#include "engine/base/ref.h"
#include "engine/scene/scene_object.h"

namespace KestrowLib::Events {

/// Somebody tapped this object. Travels through the command service.
struct UiActorClickedEvent : IManagedEvent {
    explicit UiActorClickedEvent(engine::SceneObject& actor) : Actor(&actor) {}
    const engine::Ref<engine::SceneObject> Actor;
};

}  // namespace KestrowLib::Events
