/*
 * Supplies a game server transport that does nothing and names it as the null implementation of
 * the interface.
 */
#include "client/core/neighbours/i_game_server_transport.h"

namespace KestrowLib {
namespace {

// Handlers given to it are dropped without being stored, so they are never called and the two ways
// to unregister have nothing to undo.
class NullGameServerTransport : public IGameServerTransport {
public:
    void RegisterServerListener(const engine::Tracked&, const std::string&, ServerCommandHandler) override {}
    void SubscribeToServerExtension(const engine::Tracked&, const std::string&, ServerExtensionHandler) override {}
    void UnregisterServerListener(const engine::Tracked&) override {}
    void UnregisterServerListener(const engine::Tracked&, const std::string&) override {}
};

}  // namespace

void IGameServerTransport::Describe(engine::ClassBuilder<IGameServerTransport>& type) {
    type.With(IOC::ServiceAttribute().Null<NullGameServerTransport>());
}

}  // namespace KestrowLib
