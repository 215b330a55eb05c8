#pragma once

#include <deque>

#include "client/base/util/collections/fixed_sized_queue.h"
#include "client/features/chat/lines/message_list.h"
#include "client/features/chat/older_box/logged_chat_message.h"
#include "client/features/chat/windows/free_area.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/screens/legacy_ui/menus/badge.h"
#include "client/screens/legacy_ui/texts/text_field.h"

/// The chat of the older scenes. Rolled up it is one line at the lower edge: what was said last, which goes after a
/// while. A tap on that, or on the button beside it, opens what was said lately, and a field to write. Its rows are
/// WidgetChatMessages.
class WidgetChat : public KestrowLib::Widget {
public:
    static void Describe(engine::ClassBuilder<WidgetChat>& type);
    WidgetChat();

    /// Nothing of people whom the player has blocked, nor what a listener of OnCheckValidMessage refuses.
    void AddNewMessage(const KestrowLib::ChatMessageItemPtr& message);
    /// Adds the message when those before it have been there for a while.
    void QueueNewMessage(const KestrowLib::ChatMessageItemPtr& message);
    void ClearQueuedMessages() { pendingMessages_.clear(); }
    void ClearCachedMessages();
    const KestrowLib::ChatMessageListProvider& Messages() const { return *messages_; }
    /// For whoever complains: more of them, and also those of people whom the player has blocked since.
    const KestrowLib::FixedSizedQueue<KestrowLib::ChatMessageItemPtr>& QueuedMessages() const {
        return queuedMessages_;
    }

    /// Once nothing moves.
    void RequestToggleFullChat() { requestedRoll_ = true; }
    bool IsChatUnrolled() const { return isUnrolled_; }
    bool IsUpdatingUI() const;
    /// Messages that have come while it was rolled up.
    int UnreadMessages() const { return unreadMessages_; }
    /// Closes the chat and opens what a line is about.
    void OpenLink(const std::string& url);
    void RequestInputFocus();
    void ClearInput();

    /// Each says whether a message may come, for the language of the chat.
    std::vector<engine::Delegate<bool(const KestrowLib::ChatMessageItem&, const std::string& locale)>>
        OnCheckValidMessage;
    /// Something new is shown, or the chat was opened or closed.
    Kestrow::SDK::React::Event<WidgetChat&> OnMessagesUpdated;
    Kestrow::SDK::React::Event<bool> OnChatToggled;

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDie() override;
    void RegisterServerCommands() override;

private:
    void OnMessage(const KestrowLib::ChatMessageItemPtr& item);
    void OnAnnouncement(const engine::GameServerObject& message);
    void OnTweet(const engine::GameServerObject& status);
    bool Hears(bool isLobbyMessage) const;
    bool IsChatMessageValid(const KestrowLib::ChatMessageItem& message) const;
    void OnBlockedChanged();
    void OnPlayerForgotten();
    void ReleaseMessages();

    void OnEnteredChatMessage(KestrowLib::ITextField& field);
    void OpenRules();

    void Arrange();
    void PlaceWindow();
    void ToggleFullChat();
    void ShowNewest();
    /// At the edge, for a while.
    void ShowLine();
    /// What is there makes room for the newest one.
    void SendLineAway();
    void CountUnread(int unread);

    engine::Ref<KestrowLib::Node> line_;  ///< at the edge
    engine::Ref<KestrowLib::ChatMessagePooledElement> lineMessage_;
    engine::Ref<KestrowLib::Node> leavingLine_;  ///< what was there before
    engine::Ref<KestrowLib::Button> rollButton_;
    engine::Ref<KestrowLib::Node> window_, dim_;  ///< all of it, and what covers the scene then
    engine::Ref<KestrowLib::ChatMessagePooledList> list_;
    engine::Ref<KestrowLib::InputField> textField_;
    std::string unsent_;  ///< the text field gets it back

    std::shared_ptr<KestrowLib::ChatMessageListProvider> messages_;
    KestrowLib::FixedSizedQueue<KestrowLib::ChatMessageItemPtr> queuedMessages_;
    KestrowLib::ChatMessageItemPtr currentMessage_;  ///< at the edge, or as soon as the chat is rolled up
    std::deque<KestrowLib::ChatMessageItemPtr> pendingMessages_;
    double nextQueuedMessageTime_ = -1;  ///< in game time
    double lastUITransitionTime_ = -1;   ///< in real time
    bool hasNew_ = false;
    bool requestedRoll_ = false;
    bool isUnrolled_ = false;
    bool hearsLobby_ = false;
    bool hideMiniChat_ = false;  ///< nothing is seen of it while it is rolled up: the scene has its own button
    int unreadMessages_ = 0;
    KestrowLib::FreeArea free_;
    KestrowLib::Badge badge_;
};

namespace KestrowLib {

/// Takes the touches while an older chat is open, and closes it with the back key.
class ChatWidgetContainer : public SortableWidgetContainer {
public:
    static void Describe(engine::ClassBuilder<ChatWidgetContainer>& type) { type.Base<SortableWidgetContainer>(); }
    int GetContainerSortingOrder() const override { return CONTAINER_ODER_CHAT; }
    bool OnBackButtonPressed() override;
};

/// A line of the older chat. A tap on one with an address opens it.
class WidgetChatMessage : public ChatMessagePooledElement {
public:
    static void Describe(engine::ClassBuilder<WidgetChatMessage>& type);

protected:
    void OnAwake() override;
    void UpdateElements() override;
};

class WidgetChatList : public ChatMessagePooledList {
public:
    static void Describe(engine::ClassBuilder<WidgetChatList>& type) { type.Base<ChatMessagePooledList>(); }

protected:
    const engine::Type& ElementType() const override { return engine::TypeOf<WidgetChatMessage>(); }
};

}  // namespace KestrowLib
