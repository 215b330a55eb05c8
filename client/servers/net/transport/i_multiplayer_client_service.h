#pragma once

#include "client/base/core/ioc/service.h"
#include "engine/net/multiplayer_client.h"

namespace KestrowLib {

/// Where the clients to the game server come from. They use TCP unless something else is registered:
///   ActiveContainer::Inject<IMultiplayerClientService>(std::make_shared<MultiplayerClientService>(settings));
class IMultiplayerClientService : public IOC::IService, public engine::IMultiplayerClientFactory {
public:
    static void Describe(engine::ClassBuilder<IMultiplayerClientService>& type);
};

class MultiplayerClientService : public IMultiplayerClientService {
public:
    explicit MultiplayerClientService(engine::MultiplayerClientSettings settings = {})
        : factory_(std::move(settings)) {}
    std::shared_ptr<engine::IMultiplayerClient> Create() override { return factory_.Create(); }

private:
    engine::MultiplayerClientFactory factory_;
};

}  // namespace KestrowLib
