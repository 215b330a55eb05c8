#pragma once

#include <span>

#include "client/features/chat/lines/message_list.h"
#include "client/features/chat/messages/public_talk.h"
#include "client/features/chat/panels/chat_panels.h"
#include "client/features/chat/windows/free_area.h"
#include "client/features/online/analytics/chat_events.h"
#include "client/screens/legacy_ui/input/input_events.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// Attach a line with which newcomers are greeted: a chat has opened, or the player has gone to another room.
struct WelcomeMessageEvent : Events::IManagedEvent {};

/// A window in which people talk: what they have said, a text field, and panels with what can be said by a tap. It lies
/// over as much of the screen as there is, above the keyboard. What is written in it goes to its own Receiver, whatever
/// other windows do meanwhile.
class ChatWidgetManager : public Widget {
public:
    enum class ChatUIState {
        None,
        Hidden,                ///< only the text bar is there, with the last message in it
        ShowingConversations,  ///< open
        ShowingKeyboard        ///< open, and the player writes
    };

    static void Describe(engine::ClassBuilder<ChatWidgetManager>& type);
    ChatWidgetManager() { PropagateTouch = PropagateTouchPassThrough = true; }
    /// The one that the player uses: a private talk lies over that of the room. None when no chat is there.
    static ChatWidgetManager* Current();

    /// The chat opens, or goes away.
    Kestrow::SDK::React::Event<bool> OnChatToggled;

    void OpenChatDirectly() { UpdateUIState(ChatUIState::ShowingConversations); }
    /// First the keyboard goes, then the chat.
    void RevertChatUIState();
    /// The back key: the same, but the panel that is open goes before.
    void GoBack();
    /// All at once.
    void FullHideChat();
    void ToggleFullScreen();

    const std::shared_ptr<ChatMessageListProvider>& MessageProvider() const { return messageProvider_; }
    /// The player wants larger words, or smaller ones.
    void RefreshTexts() { messageList_->ApplyTextSizePreset(); }
    void HideAllPanels();
    /// The player has come, or is in another room.
    void Welcome();

    /// Whom it is for: an account, or everybody.
    virtual std::int64_t Receiver() const = 0;

protected:
    /// In which states a button is there.
    struct ButtonRule {
        engine::Ref<Button> ChatWidgetManager::*button;
        bool hidden, conversations, keyboard;
    };

    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDie() override;

    virtual std::span<const ButtonRule> ButtonRules() const = 0;
    virtual bool ShouldShowMessage(const ChatMessageItem& item) const = 0;
    /// An accepted one has come.
    virtual void Keep(const ChatMessageItemPtr&) {}
    /// What was said before is still on its way.
    virtual bool IsWaiting() const { return false; }
    virtual void OnStateChanged(ChatUIState /*former*/) {}

    /// Counts what the player says here from now on.
    void SetAnalyticsEvent(std::shared_ptr<Analytics::ChatUIAnalyticsEvent> event) { analytics_ = std::move(event); }

    void UpdateUIState(ChatUIState state);
    ChatUIState State() const { return uiState_; }
    void SetData(std::shared_ptr<ChatMessageListProvider> messages);
    /// The number on the chat's button of the older scenes: one more, or 0.
    static void UpdateOldNotificationsSystem(int count);

    // What the player has begun to write.
    std::string Draft() const { return textField_ ? textField_->GetText() : std::string(); }
    void SetDraft(const std::string& text) { textField_->SetText(text); }

    engine::Ref<ChatMessagePooledList> messageList_;
    engine::Ref<Button> chatShowButton_, chatHideButton_, chatHideKeyboardButton_, chatSendButton_, stickersButton_,
        instantMessagesButton_, settingsButton_, usersButton_;

private:
    /// What decides how it lies on the screen.
    struct Place {
        FreeArea free;
        float unit = 1;       ///< of the popup that it lies in, which grows and shrinks when the phone is turned
        engine::Vec2 middle;  ///< of that popup
        float drawer = 0;     ///< a panel that takes the place of the keyboard
        ChatUIState state = ChatUIState::None;
        bool isMaximized = false;
        bool operator==(const Place&) const = default;
    };
    Place FindPlace() const;
    void Arrange(const Place& place);

    void OnMessage(const ChatMessageItemPtr& item);
    void OnBenefitsChanged();
    void OnScrollPending(bool isPending);
    // Beside all that takes touches.
    void OnTouchBeganInputRootListener(const OnTouchBeganInputRoot& touch) { touch_ = touch.InputData.ScreenPos; }
    void OnTouchEndedInputRootListener(const OnTouchEndedInputRoot& touch);
    void OnTapBeside(engine::Vec2 place);
    /// The panels, of which one at a time is open.
    std::vector<engine::SceneObject*> Panels() const;
    void OnKeyboardShow(bool isShown, float height);
    void OnSubmit(ITextField& field);
    void TakeBackLostWords();
    void OnSticker(const std::string& pack, const std::string& url);
    void OnPhrase(const std::string& key);
    void TogglePanel(const engine::Ref<engine::SceneObject>& panel);
    void ShowPreview();
    void ShowWhatCanBeDone();
    void ShowWhichPanelIsOpen() const;

    std::shared_ptr<ChatMessageListProvider> messageProvider_;
    std::shared_ptr<Analytics::ChatUIAnalyticsEvent> analytics_;
    ChatUIState uiState_ = ChatUIState::None;
    bool isMaximized_ = false;
    FreeArea free_;
    std::optional<Place> place_;
    std::string unsent_;                 ///< the text field gets it back
    std::optional<engine::Vec2> touch_;  ///< that has begun beside everything; in pixels

    engine::Ref<engine::SceneObject> messageListContainer_, textBarContainer_;
    engine::Ref<engine::SceneObject> disabledConversationContainer_, disabledTextBarContainer_;  ///< the chat is off
    engine::Ref<RichTextWidgets::TextField> textField_;
    engine::Ref<Button> chatOnButton_;
    engine::Ref<engine::SceneObject> nothingSaid_;  ///< a notice, while that is so
    engine::Ref<Button> scrollToLastButton_;
    engine::Ref<engine::SceneObject> newMark_;  ///< on it
    engine::Ref<ChatStickerPanel> stickerPanel_;
    engine::Ref<ChatInstantMessagePanel> instantMessagePanel_;
    engine::Ref<engine::SceneObject> settingsPanel_, usersPanel_;
    engine::Ref<ChatMessagePooledElement> textBarMessage_;
    ChatMessageItemPtr preview_;  ///< what it shows
};

}  // namespace KestrowLib
