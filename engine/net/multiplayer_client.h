#pragma once

#include <memory>

#include "engine/net/frame_channel.h"
#include "engine/net/i_multiplayer_client.h"
#include "engine/net/steady_clock.h"

namespace engine {

struct MultiplayerClientSettings {
    /// Over TCP when empty. A test can give MultiplayerServer::MemoryConnector().
    OpenChannel open = {};
    SteadyClock clock = SystemSteadyTime;
};

/// Makes the clients for our own servers (see MultiplayerServer).
class MultiplayerClientFactory : public IMultiplayerClientFactory {
public:
    explicit MultiplayerClientFactory(MultiplayerClientSettings settings = {});
    std::shared_ptr<IMultiplayerClient> Create() override;

private:
    MultiplayerClientSettings settings_;
};

}  // namespace engine
