#pragma once

#include "client/base/core/react/event.h"
#include "client/features/chat/messages/conversations.h"

namespace KestrowLib {

/// What all screens of the chat talk to: it says which messages this player wants to read, and sends the player's own
/// with all that others need to show them.
///   ChatMessageManager::Current().OnChatMessageReceived.AddListener<&Room::OnMessage>(this);
///   ChatMessageManager::Current().FormatAndSendUserMessage("Hello!", partner);
/// Whom a message is for is said with each: windows come and go, and private words must not end in the room.
class ChatMessageManager : public virtual engine::Tracked {
public:
    static constexpr std::int64_t Everybody = 0;

    static ChatMessageManager& Current();

    /// Not those of people whom the player has blocked, nor those for everybody in a language that they don't read.
    Kestrow::SDK::React::Event<const ChatMessageItemPtr&> OnChatMessageReceived;
    /// Also in a language that the player doesn't read: at an older table people see all that is said there.
    Kestrow::SDK::React::Event<const ChatMessageItemPtr&> OnAnyLanguageReceived;
    Kestrow::SDK::React::Event<const ChatConversations&> OnChatConversationReceived;
    /// Of any talk, see its partner.
    Kestrow::SDK::React::Event<const ChatHistoryPage&> OnChatConversationItemsReceived;
    /// The player talks to that account from now on, which has this name.
    Kestrow::SDK::React::Event<std::int64_t, const std::string&> OnChatConversationStart;

    /// The player has written to one other.
    Kestrow::SDK::React::Event<> OnPrivateMessageSent;

    /// Hears of each ready phrase that the player sends.
    engine::Delegate<void(const std::string& localeKey)> OnChatInstantMessageSentDelegate;
    /// Makes what goes with each message of the player's out of what would go with it.
    engine::Delegate<engine::Table(const engine::Table& meta)> OnCreateMetaForUserMessageDelegate;

    /// Another account plays: windows with talks of the former one close.
    Kestrow::SDK::React::Event<> OnPlayerForgotten;

    // False when there is no line to the server.

    bool FormatAndSendUserMessage(const std::string& text, std::int64_t receiver = Everybody);
    /// A ready phrase. Translated: others read it in the language of this player; else each in their own.
    bool FormatAndSendInstantMessage(const std::string& localeKey, bool translatedFromSender,
                                     std::int64_t receiver = Everybody);
    bool FormatAndSendStickerMessage(const std::string& packName, const std::string& url, bool translatedFromSender,
                                     std::int64_t receiver = Everybody);

    /// Asks for the list of talks.
    void RequestPrivateChat();
    void StartPrivateChat(std::int64_t partner, const std::string& nickName);
    /// Nothing while it is with somebody else.
    void StopPrivateChat(std::int64_t partner);
    /// See ChatClient::RequestHistory.
    void RequestPrivateChatHistory(std::int64_t partner, std::int32_t limit, std::int64_t from, std::int64_t until,
                                   bool checkDisk);

    // What the chat client has received.

    void OnReceivedChatMessage(const ChatMessageItemPtr& item);
    void OnReceivedChatConversation(const ChatConversations& conversations);
    void OnReceivedChatConversationItems(const ChatHistoryPage& page) {
        OnChatConversationItemsReceived.InvokeSafe(page);
    }

private:
    bool Send(std::int64_t receiver, const std::string& text, const engine::Table& meta) const;
    static bool ValidateMessage(const ChatMessageItem& item);
};

}  // namespace KestrowLib
