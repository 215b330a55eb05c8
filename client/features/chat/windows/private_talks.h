#pragma once

#include "client/base/core/neighbours/i_private_chats.h"
#include "client/features/chat/messages/conversations.h"

namespace KestrowLib {

/// Knows which private messages the player hasn't read, also those that were sent while the game was off, and opens the
/// talks. What is unread is the badge of the door "messages".
class PrivateTalks : public IPrivateChats {
public:
    static PrivateTalks& Get();
    /// Once the services are there.
    void Start();

    std::int64_t CachedSince(std::int64_t userId) const override;
    void RequestHistory(std::int64_t userId, int limit, std::int64_t until) override;
    void StartPrivateChat(std::int64_t userId, const std::string& nickname) override;

private:
    void OnLogin();
    /// What the player who is here now hadn't read when they were here last.
    void Recall();
    void OnMessage(const ChatMessageItemPtr& item);
    void OnHeard();
    void OnConversations(const ChatConversations& conversations);
    void OnTalkBegins(std::int64_t partner, const std::string& name);
    void OnBlockedChanged();
    /// The badge, and the file for the next start.
    void Tell();

    std::map<std::int64_t, int> unread_;  ///< by the partner's account
    std::int64_t heardUntil_ = 0;         ///< in the server's time; 0: this player has never been here
};

}  // namespace KestrowLib
