#include "client/features/chat/messages/public_talk.h"

#include "client/base/core/neighbours/i_chat_service.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "engine/app/application.h"

namespace KestrowLib {

PublicTalk& PublicTalk::Current() { return engine::Application::Current().Get<PublicTalk>(); }

void PublicTalk::Start() {
    ChatMessageManager::Current().OnChatMessageReceived.AddListener<&PublicTalk::OnMessage>(this);
    FriendListManager::Get().OnNotificationChange.AddListener<&PublicTalk::OnBlockedChanged>(this);
}

const PublicTalk::Talk& PublicTalk::Here() const { return ICurrentScene::Current().IsGame() ? table_ : lobby_; }

void PublicTalk::Talk::Clear() {
    heard.Clear();
    if (lines->Clear()) lines->NotifyChanged();
}

void PublicTalk::Clear() {
    Draft.clear();
    for (Talk* const talk : {&lobby_, &table_}) talk->Clear();
}

void PublicTalk::Add(Lines& lines, const ChatMessageItemPtr& item) {
    lines.Enqueue(item);
    if (lines.Count() > ChatSettings::Configuration().MaxMessagesPublicChat) lines.Dequeue();
    lines.NotifyChanged();
}

void PublicTalk::OnMessage(const ChatMessageItemPtr& item) {
    const ChatMessageItemData& data = item->ChatMessageItemData();
    if (data.ReceiverId != ChatMessageManager::Everybody || !IChatService::Current().IsChatEnabled()) return;
    Talk& talk = data.IsLobbyMessage || !ICurrentScene::Current().IsGame() ? lobby_ : table_;
    talk.heard.Enqueue(item);
    Add(*talk.lines, item);
}

void PublicTalk::OnBlockedChanged() {
    const auto isBlocked = [](const ChatMessageItem& item) { return IFriends::Current().IsBlocked(item.SenderId()); };
    for (const Talk* const talk : {&lobby_, &table_})
        if (talk->lines->RemoveAll(isBlocked)) talk->lines->NotifyChanged();
}

}  // namespace KestrowLib
