#pragma once

#include <cstdint>
#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/data/value.h"

namespace KestrowLib {

/// The words that players exchange: with everybody in the lobby, or with one other.
class IChatService : public Neighbour<IChatService> {
public:
    /// The player hears what is said in the lobby.
    virtual bool ChatSubscribed() const { return false; }
    /// The player wants to see it.
    virtual bool IsChatEnabled() const { return false; }
    virtual void SetIsChatEnabled(bool /*isEnabled*/) {}

    /// To the one whom the player talks to, or else to everybody. `meta` says what the words alone don't.
    virtual void SendChatMessage(const std::string& /*message*/, const engine::Table& /*meta*/ = {}) {}
    virtual void StartPrivateChat(std::int64_t /*receiver*/) {}
    virtual void StopPrivateChat() {}
    /// With whom the player has talked.
    virtual void RequestPrivateChat() {}
    /// So many lines between two moments; from this device if it has them.
    virtual void RequestPrivateChatHistory(std::int32_t /*limit*/, std::int64_t /*from*/, std::int64_t /*until*/,
                                           bool /*checkDisk*/) {}

    // Lines that no player has written.

    virtual void OnChatSystemMessage(const std::string& /*message*/) {}
    virtual void OnChatTutorialMessage(std::int64_t /*userId*/, const std::string& /*userName*/,
                                       const std::string& /*message*/) {}
};

}  // namespace KestrowLib
