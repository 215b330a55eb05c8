#pragma once

#include <chrono>
#include <functional>
#include <memory>

#include "engine/net/frame_channel.h"
#include "engine/net/i_multiplayer_client.h"

namespace engine {

struct MultiplayerClientSettings {
    /// Over TCP when empty. A test can give MultiplayerServer::MemoryConnector().
    OpenChannel open;
    /// Time for the lag monitor; it only has to run forward. The system's steady clock when empty.
    std::function<std::chrono::milliseconds()> clock;
};

/// The client for our own servers (see MultiplayerServer).
class MultiplayerClientFactory : public IMultiplayerClientFactory {
public:
    explicit MultiplayerClientFactory(MultiplayerClientSettings settings = {}) : settings_(std::move(settings)) {}
    std::shared_ptr<IMultiplayerClient> Create() override;

private:
    MultiplayerClientSettings settings_;
};

}  // namespace engine
