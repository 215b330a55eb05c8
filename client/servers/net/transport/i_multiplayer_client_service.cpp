/*
 * Names MultiplayerClientService as the service to use while no other one is registered.
 */
#include "client/servers/net/transport/i_multiplayer_client_service.h"

namespace KestrowLib {

void IMultiplayerClientService::Describe(engine::ClassBuilder<IMultiplayerClientService>& type) {
    type.With(IOC::ServiceAttribute().Null<MultiplayerClientService>());
}

}  // namespace KestrowLib
