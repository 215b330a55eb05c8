#pragma once

#include <string>
#include <vector>

#include "client/features/chat/messages/message_item.h"
#include "client/servers/net/users/user_records.h"

namespace KestrowLib {

/// A talk of the player with one other, as the list of them shows it.
struct ChatConversationItem : UITypes::DataProvider {
    std::int64_t TimeStamp = -1;  ///< of its last message, in milliseconds since 1970
    std::int64_t UserId = -1;     ///< the other one's account
    std::string UserNickName;
    std::string LastMessage;
};
using ChatConversations = std::vector<std::shared_ptr<ChatConversationItem>>;

/// Some lines of a past talk, the oldest first.
struct ChatHistoryPage {
    std::int64_t Partner = 0;
    ChatMessageItems Items;
    bool Backward = true;  ///< older ones than those that were asked about
};

}  // namespace KestrowLib
