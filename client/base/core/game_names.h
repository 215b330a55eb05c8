#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/i_signal_bus.h"

/// The names that nearly every component of the game uses, so that a new one reads as short as it is; see Actor.
namespace TandrelRudivirod {

using engine::ClassBuilder;
using engine::Ref;
using engine::SceneObject;
using Kestrow::SDK::Behaviour::Actor;
using Kestrow::SDK::React::ISignalBus;
using Kestrow::SDK::React::Signal;
using KestrowLib::IOC::ServiceBridge;

}  // namespace TandrelRudivirod
