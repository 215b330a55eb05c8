#pragma once

#include <cstdint>
#include <string>

#include "engine/base/tracked.h"

namespace Kestrow::SDK::Services::Chat {

enum class MessageType {
    User,
    System,
    Instant,  ///< one of those that every player can send, by the key of its text
    Sticker
};

/// A line of a chat, for those who show it outside of the chat.
class IChatMessageItem : public virtual engine::Tracked {
public:
    virtual MessageType GetMessageType() const = 0;
    /// The account.
    virtual std::int64_t SenderId() const = 0;
    /// The player at this device has sent it.
    virtual bool IsSenderSelf() const { return false; }
    /// A text, or the key of one.
    virtual std::string Message() const = 0;
    /// Its text is in the sender's words and no key.
    virtual bool IsTranslatedFromSender() const { return true; }
    /// Where a sticker's picture lies on the content server; empty for others.
    virtual std::string StickerUrl() const { return {}; }
};

}  // namespace Kestrow::SDK::Services::Chat
