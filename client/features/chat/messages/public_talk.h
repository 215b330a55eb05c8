#pragma once

#include "client/base/util/collections/fixed_sized_queue.h"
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
    const std::shared_ptr<Lines>& HereAndNow() const { return Here().lines; }
    /// All lines for whoever complains: also those of people whom the player has blocked since.
    ChatMessageItems HeardHere() const { return {Here().heard.begin(), Here().heard.end()}; }
    /// The player has chosen another room, or is another one.
    void Clear();
    /// Another match begins.
    void LeaveTable() { table_.Clear(); }
    /// What the player had begun to write when the window closed.
    std::string Draft;
    /// Appends it, and drops the oldest one when there are more than the server wants to be kept.
    static void Add(Lines& lines, const ChatMessageItemPtr& item);

private:
    /// What was said at one place.
    struct Talk {
        std::shared_ptr<Lines> lines = std::make_shared<Lines>(0);
        FixedSizedQueue<ChatMessageItemPtr> heard{50};

        void Clear();
    };
    const Talk& Here() const;

    void OnMessage(const ChatMessageItemPtr& item);
    /// The player has blocked somebody, or nobody any more.
    void OnBlockedChanged();

    Talk lobby_, table_;
};

}  // namespace KestrowLib
