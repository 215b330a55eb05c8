#include "client/features/chat/windows/chat_preview.h"

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/chat/messages/chat_client.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/messages/public_talk.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/lobby/doors.h"

namespace KestrowLib {

void ChatPreview::Describe(engine::ClassBuilder<ChatPreview>& type) {
    type.Base<Actor>().Field("words", &ChatPreview::words_).Field("button", &ChatPreview::button_);
}

/// Blocked players fall silent here, too.
void ChatPreview::OnAwake() {
    Actor::OnAwake();
    button_->OnClick.AddListener({*this, [] { Doors::Current().Open("chat"); }});
    ChatMessageManager& manager = ChatMessageManager::Current();
    manager.OnChatMessageReceived.AddListener({*this, [this](const ChatMessageItemPtr&) { ShowLast(); }});
    manager.OnPlayerForgotten.AddListener<&ChatPreview::ShowLast>(this);
    ChatClient::Get().OnSwitched.AddListener<&ChatPreview::ShowLast>(this);
    FriendListManager::Get().OnNotificationChange.AddListener<&ChatPreview::ShowLast>(this);
    ILocales::OnLocalesUpdated.AddListener({*this, [this](const std::string&) { ShowLast(); }});
    ShowLast();
}

void ChatPreview::ShowLast() {
    if (!IChatService::Current().IsChatEnabled()) return words_->SetText(ILocales::Current().Get("Chat.Off"));
    const PublicTalk::Lines& lines = *PublicTalk::Current().HereAndNow();
    if (lines.Count() == 0) return words_->SetText(ILocales::Current().Get("Chat.NothingSaid"));
    const ChatMessageItemPtr last = lines[lines.Count() - 1];
    const bool namesItself = last->SystemMessage() || last->GetMessageType() == MessageType::Sticker;
    const std::string name = namesItself ? "" : last->ChatMessageItemData().SenderName + ": ";
    words_->SetText(name + last->Text());
}

}  // namespace KestrowLib
