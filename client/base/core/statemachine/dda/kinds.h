/*
 * Turns the event, variable, collection and listener templates into concrete classes, one for each
 * value type in use. The bodies are empty because behaviour and Describe come from the templates;
 * a class adds only a type of its own, which can be registered and named as a listener's event.
 */
#pragma once

#include "client/base/core/statemachine/dda/collection.h"
#include "client/base/core/statemachine/dda/game_event_listener.h"
#include "client/base/core/statemachine/dda/variable.h"

namespace Kestrow::SDK::GameFramework::DDA {

using engine::Ref;
using engine::SceneObject;

class VoidGameEvent final : public SDK::DDA::BaseGameEvent<> {};
class BoolGameEvent final : public SDK::DDA::BaseGameEvent<bool> {};
class ByteGameEvent final : public SDK::DDA::BaseGameEvent<std::uint8_t> {};
class SceneObjectGameEvent final : public SDK::DDA::BaseGameEvent<Ref<SceneObject>> {};

class BoolVariable : public SDK::DDA::BaseVariable<bool> {};
// The one variable here with limits. With clamping on between 10 and 200, SetValue(250) stores and
// raises 200; a second SetValue(250) is clamped to 200 again, equals the stored value and raises
// nothing.
class ByteVariable : public SDK::DDA::ClampableVariable<std::uint8_t> {};
class SceneObjectVariable : public SDK::DDA::BaseVariable<Ref<SceneObject>> {};

// Listeners get just the bool, which doesn't tell whether it was added or removed.
class BoolCollection : public SDK::DDA::BaseCollection<bool> {};

/// For every event without arguments.
class GameEventListener : public SDK::DDA::BaseGameEventListener<SDK::DDA::BaseGameEvent<>> {};
// Takes a VoidGameEvent only, where GameEventListener takes whatever derives from BaseGameEvent<>.
class VoidGameEventListener : public SDK::DDA::BaseGameEventListener<VoidGameEvent> {};
class BoolGameEventListener : public SDK::DDA::BaseGameEventListener<BoolGameEvent, bool> {};
class ByteGameEventListener : public SDK::DDA::BaseGameEventListener<ByteGameEvent, std::uint8_t> {};
class SceneObjectGameEventListener : public SDK::DDA::BaseGameEventListener<SceneObjectGameEvent, Ref<SceneObject>> {};

}  // namespace Kestrow::SDK::GameFramework::DDA
