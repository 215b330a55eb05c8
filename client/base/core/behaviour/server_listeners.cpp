#include "client/base/core/behaviour/server_listeners.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "engine/culture/unicode.h"

namespace KestrowLib {
namespace {

auto Transport() { return IOC::ActiveContainer::Resolve<IServerEvents>(); }

/// False when it is there already.
template <class Handler>
bool Remember(std::vector<std::pair<std::string, Handler>>& handlers, const std::string& name, const Handler& handler) {
    std::pair<std::string, Handler> entry(name, handler);
    if (std::find(handlers.begin(), handlers.end(), entry) != handlers.end()) return false;
    handlers.push_back(std::move(entry));
    return true;
}

}  // namespace

void ServerListeners::SubscribeToServerEvent(const std::string& name, ServerCommandHandler handler) {
    if (Remember(commands_, name, handler)) Transport()->RegisterServerListener(*this, name, std::move(handler));
}

void ServerListeners::SubscribeToServerExtension(const std::string& name, ServerExtensionHandler handler) {
    if (Remember(extensions_, name, handler)) Transport()->SubscribeToServerExtension(*this, name, std::move(handler));
}

void ServerListeners::UnsubscribeToServerEvent(const std::string& name) {
    const auto isNamedSo = [folded = engine::FoldCase(name)](const auto& entry) {
        return engine::FoldCase(entry.first) == folded;
    };
    std::erase_if(commands_, isNamedSo);
    std::erase_if(extensions_, isNamedSo);
    Transport()->UnregisterServerListener(*this, name);
}

void ServerListeners::ClearServerListeners() {
    commands_.clear();
    extensions_.clear();
    // While the program ends there may be no container any more, and none should make a transport now.
    if (!IOC::ActiveContainer::HasContainers()) return;
    if (const auto transport = Transport(); transport.HasService()) transport->UnregisterServerListener(*this);
}

}  // namespace KestrowLib
