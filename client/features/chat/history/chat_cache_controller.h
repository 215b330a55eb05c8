#pragma once

#include <map>
#include <optional>

#include "client/features/chat/history/chat_records.h"
#include "client/features/chat/messages/message_item.h"

namespace KestrowLib {

/// Keeps past private talks on this device, so that the server isn't asked twice. They lie in the folder "chat" beside
/// the downloads, a folder for each partner with a page for each answer of the server:
///   chat/chatsDescriptor.json                     who has how many pages, and whose talks these are
///   chat/7/chatDescriptor.json                    the pages, from when to when
///   chat/7/3/3content.json, chat/7/3/3.json       the messages of page 3, and their times
/// They belong to the account that plays: for another one all of them are gone. What each player hasn't read yet stays,
/// in a file of its own beside that folder.
class ChatCacheController : public virtual engine::Tracked {
public:
    /// For which request an answer of the server came, see ChatClient::RequestHistory.
    struct Request {
        std::int64_t from = -1, until = -1;
    };

    static ChatCacheController& Current();

    /// Only those that aren't there yet, and that touch those which are: what is kept has no gap. The oldest first.
    void WriteMessages(std::int64_t partner, const ChatMessageItems& messages, const Request& request);
    void WriteMessages(std::int64_t partner, const ChatMessageItems& messages) { WriteMessages(partner, messages, {}); }
    /// So many messages before that time, or after it; with -1 the newest. Nothing unless all of them are here.
    std::optional<ChatMessageItems> GetMessages(std::int64_t partner, std::int64_t start, std::int32_t amount,
                                                bool backward);
    /// When the newest message was sent that is here; -1 for none.
    std::int64_t NewestMessage(std::int64_t partner);

    /// What the player hadn't read when they were here last.
    struct Unread {
        std::map<std::int64_t, int> unread;  ///< messages by the partner's account
        std::int64_t heardUntil = 0;         ///< later ones have never come to this device
    };
    Unread LoadUnread();
    void SaveUnread(const Unread& unread);

    /// Nothing stays in memory.
    void CleanChatBuffer() { talk_ = {}; }
    /// Nothing stays at all.
    void Forget();

private:
    struct Page {
        std::int32_t index = 0;
        std::vector<std::int64_t> times;
        ChatMessageItems items;  ///< empty until they are wanted
    };
    /// The talk that was asked for last.
    struct Talk {
        std::int64_t partner = 0;
        Chat::Cache::ChatDescriptorMeta descriptor;
        std::vector<Page> pages;  ///< the oldest first
    };

    /// The store of the present player's talks, made empty if it was another's. None without a player.
    std::optional<Chat::Cache::ChatsDescriptor> OpenStore();
    Talk& Load(std::int64_t partner);
    static bool LoadItems(std::int64_t partner, Page& page);
    bool WritePage(Talk& talk, const ChatMessageItems& messages, bool isNewest);
    void KeepLimit(Chat::Cache::ChatsDescriptor& store);
    /// Drops the oldest page of the talk. False when there is none.
    bool DeleteLastPage(std::int64_t partner);

    Talk talk_;
};

}  // namespace KestrowLib
