#pragma once

#include <string>

#include "client/base/core/ioc/service.h"
#include "engine/base/delegate.h"

namespace engine {
class GameServerObject;
}

namespace KestrowLib {

/// A command that the game server sent.
class ServerCommand;

using ServerCommandHandler = engine::Delegate<void(const ServerCommand&)>;
/// Gets the parameters of an extension's response.
using ServerExtensionHandler = engine::Delegate<void(const engine::GameServerObject&)>;

/// The part of the game-server transport that the base classes need: where one listens to the server. While no
/// transport is registered, nothing is ever received.
class IServerEvents : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IServerEvents>& type);

    /// Handlers belong to a listener. One that is registered twice is called twice.
    virtual void RegisterServerListener(const engine::Tracked& listener, const std::string& eventName,
                                        ServerCommandHandler handler) = 0;
    virtual void SubscribeToServerExtension(const engine::Tracked& listener, const std::string& name,
                                            ServerExtensionHandler handler) = 0;
    /// All handlers of the listener, or those under one name, whose case doesn't matter.
    virtual void UnregisterServerListener(const engine::Tracked& listener) = 0;
    virtual void UnregisterServerListener(const engine::Tracked& listener, const std::string& eventName) = 0;
};

}  // namespace KestrowLib
