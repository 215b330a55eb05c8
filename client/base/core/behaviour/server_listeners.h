#pragma once

#include <string>
#include <utility>
#include <vector>

#include "client/base/core/neighbours/i_server_events.h"

namespace KestrowLib {

/// For classes that hear the game server's commands until they shut down:
///   SubscribeToServerEvent("lobby.gifts", ServerCommandHandler::Of<&GiftBox::OnGifts>(this));
/// Subscribing the same method again changes nothing, so it may be done after every scene travel.
class ServerListeners : public virtual engine::Tracked {
protected:
    void SubscribeToServerEvent(const std::string& name, ServerCommandHandler handler);
    /// Gets the "params" of the extension's response.
    void SubscribeToServerExtension(const std::string& name, ServerExtensionHandler handler);
    /// All handlers under the name, whose case doesn't matter.
    void UnsubscribeToServerEvent(const std::string& name);
    void ClearServerListeners();

private:
    std::vector<std::pair<std::string, ServerCommandHandler>> commands_;
    std::vector<std::pair<std::string, ServerExtensionHandler>> extensions_;
};

}  // namespace KestrowLib
