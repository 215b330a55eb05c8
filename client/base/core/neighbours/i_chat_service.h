#pragma once

#include <cstdint>
#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/data/value.h"
#include "engine/math/color.h"

namespace Kestrow::SDK::Services::Chat {

/// Something that the game itself says in the chat: a hint, or that somebody has won a prize.
struct GenericSystemMessage {
    std::string Message;
    std::string TypeSystemDataMessage;  ///< how it looks: "system_special", "system_own", "system_other" or plain
    std::string TypeDecoration;         ///< the picture beside it
    engine::Color ColorBackground = engine::Color::White(), ColorText{0, 0, 0, 1}, ColorTextBorder{0, 0, 0, 0};
    /// Whom it is about, if anybody.
    std::int64_t UserId = 0;
    std::string UserNick, UserCountry;

    /// Of a prize.
    std::string PrizeName;
    bool UseImagePrize = false;  ///< its picture is shown, not its name
    std::string AnyWinnerMessage;
    const std::string& Text() const { return AnyWinnerMessage.empty() ? Message : AnyWinnerMessage; }
};

}  // namespace Kestrow::SDK::Services::Chat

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

    /// Another account plays: nothing stays of what the former one has said and read.
    virtual void ForgetPlayer() {}

    // Lines that no player has written.

    virtual void OnChatSystemMessage(const Kestrow::SDK::Services::Chat::GenericSystemMessage& /*message*/) {}
    virtual void OnChatTutorialMessage(std::int64_t /*userId*/, const std::string& /*userName*/,
                                       const std::string& /*message*/) {}
};

}  // namespace KestrowLib
