#pragma once

#include "client/features/chat/messages/message_item.h"

namespace KestrowLib {

/// What was said to everybody lately, in the lobby and at the table, also while nobody looked. Windows of the chat show
/// it as their data.
class PublicTalk : public virtual engine::Tracked {
public:
    /// The oldest first.
    using Lines = UITypes::QueueDataProvider<ChatMessageItem>;

    static PublicTalk& Current();
    void Start();

    /// Of the place where the player is.
    const std::shared_ptr<Lines>& HereAndNow() const;
    /// The player has chosen another room, or is another one.
    void Clear();
    /// Another match begins.
    void LeaveTable() { table_->Clear(); }
    /// What the player had begun to write when the window closed.
    std::string Draft;
    /// Appends it, and drops the oldest one when there are more than the server wants to be kept.
    static void Add(Lines& lines, const ChatMessageItemPtr& item);

private:
    void OnMessage(const ChatMessageItemPtr& item);
    /// The player has blocked somebody, or nobody any more.
    void OnBlockedChanged();

    std::shared_ptr<Lines> lobby_ = std::make_shared<Lines>(0), table_ = std::make_shared<Lines>(0);
};

}  // namespace KestrowLib
