/*
 * Supplies the transport that is used when none is registered.
 */
#include "client/base/core/neighbours/i_server_events.h"

namespace KestrowLib {
namespace {

class NullServerEvents : public IServerEvents {
public:
    // Handlers are dropped, not stored for a transport that comes later. Unregistering therefore
    // has nothing to undo and may be called at any time, also for unknown listeners.
    void RegisterServerListener(const engine::Tracked&, const std::string&, ServerCommandHandler) override {}
    void SubscribeToServerExtension(const engine::Tracked&, const std::string&, ServerExtensionHandler) override {}
    void UnregisterServerListener(const engine::Tracked&) override {}
    void UnregisterServerListener(const engine::Tracked&, const std::string&) override {}
};

}  // namespace

void IServerEvents::Describe(engine::ClassBuilder<IServerEvents>& type) {
    type.With(IOC::ServiceAttribute().Null<NullServerEvents>());
}

}  // namespace KestrowLib
