#include "client/features/chat/windows/conversation_list.h"

#include <algorithm>

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/game_client/game_client.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/culture/culture.h"

namespace KestrowLib {

void ChatConversationPooledElement::Describe(engine::ClassBuilder<ChatConversationPooledElement>& type) {
    type.Base<ScrollListElementBase>()
        .With(UI::UIWidgetAttribute{"Chats"})
        .With(UI::UIWidgetPooledAttribute())
        .Field("avatar", &ChatConversationPooledElement::avatar_)
        .Field("userName", &ChatConversationPooledElement::userName_)
        .Field("conversation", &ChatConversationPooledElement::conversation_)
        .Field("date", &ChatConversationPooledElement::date_)
        .Field("friendIcon", &ChatConversationPooledElement::friendIcon_)
        .Field("button", &ChatConversationPooledElement::button_);
}

void ChatConversationPooledElement::OnAwake() {
    ScrollListElement::OnAwake();
    button_->OnTouched += Button::Callback(*this, [this](Button&) {
        auto* const list = Object().GetInAncestors<ChatConversationPooledList>();
        if (list && Data()) list->OnConversationSelected(*Data());
    });
}

void ChatConversationPooledElement::UpdateElements() {
    ScrollListElement::UpdateElements();
    const ChatConversationItem* const talk = Data();
    if (!talk) return;
    userName_->SetText(talk->UserNickName);
    conversation_->SetText(talk->LastMessage.empty() ? ILocales::Current().Get("Chat.NothingSaid") : talk->LastMessage);
    const auto day = TimeUtils::DateTimeFromUnixTimestampMilliseconds(std::max<std::int64_t>(0, talk->TimeStamp));
    date_->SetText(ILocales::Current().CI().Format(TimeUtils::GetLocalDateTime(day), "d"));
    const GameClient* const client = GameClient::Get();
    const auto isPartner = [&](const Friend& each) { return each.KestrowId == talk->UserId; };
    friendIcon_->SetActive(client && std::ranges::any_of(client->Player().Friends, isPartner));
    avatar_->SetAvatarSprite(talk->UserId, AvatarType::MediumAvatar);
}

void ChatConversationPooledList::Describe(engine::ClassBuilder<ChatConversationPooledList>& type) {
    type.Base<ScrollListPooledBase>().Field("notice", &ChatConversationPooledList::notice_);
}

void ChatConversationPooledList::OnAwake() {
    ScrollListPooled::OnAwake();
    SetData(conversations_);
    auto& manager = ChatMessageManager::Current();
    manager.OnChatConversationReceived.AddListener<&ChatConversationPooledList::OnConversations>(this);
    manager.OnChatMessageReceived.AddListener<&ChatConversationPooledList::OnMessage>(this);
    manager.RequestPrivateChat();
}

/// The talk that it belongs to goes on, or is a new one. Whoever opens it before the server answers sees the line, too.
void ChatConversationPooledList::OnMessage(const ChatMessageItemPtr& item) {
    const ChatMessageItemData& data = item->ChatMessageItemData();
    if (data.ReceiverId == ChatMessageManager::Everybody || !IsActiveInHierarchy()) return;
    const std::int64_t partner = item->IsSenderSelf() ? data.ReceiverId : data.SenderId;
    for (const auto& talk : conversations_->GetListData())
        if (talk->UserId == partner) talk->TimeStamp = TimeUtils::CurrentAdjustedServerTimeMillis();
    ChatMessageManager::Current().RequestPrivateChat();
}

void ChatConversationPooledList::OnConversations(const ChatConversations& conversations) {
    conversations_->Clear();
    conversations_->AddRange(conversations);
    conversations_->Sort([](const auto& a, const auto& b) { return a.TimeStamp > b.TimeStamp; });
    conversations_->NotifyChanged();
    ScrollToBegin();
    if (notice_) notice_->SetActive(conversations.empty());
}

}  // namespace KestrowLib
