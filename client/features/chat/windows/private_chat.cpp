#include "client/features/chat/windows/private_chat.h"

#include <algorithm>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/chat/history/chat_cache_controller.h"
#include "client/features/chat/messages/lost_words.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/messages/public_talk.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/servers/net/users/user_variables.h"

namespace KestrowLib {
namespace {

constexpr std::int32_t FirstPage = 20, NextPage = 5;

}  // namespace

void PrivateChatWidgetManager::Describe(engine::ClassBuilder<PrivateChatWidgetManager>& type) {
    type.Base<ChatWidgetManager>().Field("headerNameLabel", &PrivateChatWidgetManager::headerNameLabel_);
}

void PrivateChatWidgetManager::OnAwake() {
    ChatWidgetManager::OnAwake();
    SetData(lines_);
    auto& manager = ChatMessageManager::Current();
    manager.OnChatConversationItemsReceived.AddListener<&PrivateChatWidgetManager::OnHistory>(this);
    manager.OnPlayerForgotten.AddListener({*this, [this] { SetDraft(""); }});
    messageList_->OnOlderWanted.AddListener<&PrivateChatWidgetManager::RequestHistoryBackward>(this);
    ConnectionEvents::OnLoginComplete.AddListener<&PrivateChatWidgetManager::Reload>(this);
    if (Button* const on = GetChildButton("ButtonOn"))  // which also turns the chat on
        on->OnTouched += Button::Callback(*this, [this](Button&) { Reload(); });
    FriendListManager::Get().OnNotificationChange.AddListener({*this, [this] {
                                                                   if (IFriends::Current().IsBlocked(partner_))
                                                                       FullHideChat();
                                                               }});
    UpdateUIState(ChatUIState::ShowingConversations);
}

void PrivateChatWidgetManager::OnDie() {
    End();
    ChatWidgetManager::OnDie();
}

std::span<const ChatWidgetManager::ButtonRule> PrivateChatWidgetManager::ButtonRules() const {
    using Self = PrivateChatWidgetManager;
    static constexpr ButtonRule Rules[] = {
        {&Self::chatShowButton_, false, false, false}, {&Self::chatHideButton_, false, true, true},
        {&Self::chatSendButton_, false, false, true},  {&Self::stickersButton_, false, true, true},
        {&Self::settingsButton_, false, true, false},  {&Self::instantMessagesButton_, false, true, false}};
    return Rules;
}

void PrivateChatWidgetManager::OnStateChanged(ChatUIState) {
    if (State() == ChatUIState::Hidden) OnChatToggled.InvokeSafe(false);
}

// With whom

void PrivateChatWidgetManager::Begin(std::int64_t partner, const std::string& nickName, std::int64_t lastMessage) {
    End();
    SetDraft("");  // it was for the former one
    partner_ = partner;
    headerNameLabel_->SetText(nickName);
    lines_->Clear();
    lines_->NotifyChanged();
    isFirstPage_ = hasOlder_ = true;
    auto& store = ChatCacheController::Current();
    store.CleanChatBuffer();
    ChatMessageManager::Current().StartPrivateChat(partner, nickName);
    const bool isStored = lastMessage != -1 && store.NewestMessage(partner) >= lastMessage;
    ChatMessageManager::Current().RequestPrivateChatHistory(partner, FirstPage, -1, -1, isStored);
}

/// What was begun for them waits for the next talk: the results of a match close this one under the player's fingers.
void PrivateChatWidgetManager::End() {
    if (partner_ == Nobody) return;
    LostWords::Current().Keep(partner_, Draft());
    ChatMessageManager::Current().StopPrivateChat(std::exchange(partner_, Nobody));
}

void PrivateChatWidgetManager::Reload() {
    if (partner_ == Nobody) return;
    isFirstPage_ = true;
    ChatMessageManager::Current().RequestPrivateChatHistory(partner_, FirstPage, -1, -1, false);
}

// What they say

/// What the partner says to everybody is no secret, and mustn't look like one. While the chat is off, the player's own
/// words come with the history.
bool PrivateChatWidgetManager::ShouldShowMessage(const ChatMessageItem& item) const {
    const ChatMessageItemData& data = item.ChatMessageItemData();
    if (partner_ == Nobody || data.ReceiverId == ChatMessageManager::Everybody) return false;
    if (!item.IsSenderSelf()) return data.SenderId == partner_;
    return data.ReceiverId == partner_ && IChatService::Current().IsChatEnabled();
}

void PrivateChatWidgetManager::Keep(const ChatMessageItemPtr& item) {
    const ChatMessageItemPtr oldest = lines_->Peek();
    PublicTalk::Add(*lines_, item);
    if (oldest && oldest != lines_->Peek()) hasOlder_ = true;
}

/// The first page has all that was said until it was sent. Older lines that were wanted before the talk was opened
/// again may come ahead of it, or later. One that brings nothing new answers again.
void PrivateChatWidgetManager::OnHistory(const ChatHistoryPage& page) {
    if (page.Partner != partner_) return;
    const bool isFirst = std::exchange(isFirstPage_, false) || (!isAsking_ && EndsLater(page.Items));
    if (!isFirst && !isAsking_) return;
    ChatMessageItems older = isFirst ? page.Items : OlderOnes(page.Items);
    if (older.empty() && !page.Items.empty()) return;
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    for (const ChatMessageItemPtr& item : older)
        item->SetSenderName(!item->IsSenderSelf() ? headerNameLabel_->Text() : player ? player->NickName() : "");
    isAsking_ = false;
    hasOlder_ = int(older.size()) >= (isFirst ? FirstPage : NextPage);
    if (isFirst) {
        lines_->Clear();
        messageList_->ForceScrollToEndNextRefresh();
    }
    if (lines_->Count() == 0)
        lines_->AddRange(std::move(older));
    else
        lines_->InsertRange(0, std::move(older));
    lines_->NotifyChanged();
}

/// Its last line is newer than all that are there.
bool PrivateChatWidgetManager::EndsLater(const ChatMessageItems& items) const {
    const auto isOlder = [&](const auto& line) {
        return line->ChatMessageItemData().TimeStamp < items.back()->ChatMessageItemData().TimeStamp;
    };
    return !items.empty() && std::ranges::all_of(lines_->GetListData(), isOlder);
}

/// Without those that are there.
ChatMessageItems PrivateChatWidgetManager::OlderOnes(ChatMessageItems items) const {
    const std::int64_t oldest = OldestTime();
    if (oldest > 0)
        std::erase_if(items, [=](const auto& item) { return item->ChatMessageItemData().TimeStamp >= oldest; });
    else
        items.resize(items.size() - std::min(items.size(), std::size_t(lines_->Count())));
    return items;
}

std::int64_t PrivateChatWidgetManager::OldestTime() const {
    return lines_->Count() > 0 ? (*lines_)[0]->ChatMessageItemData().TimeStamp : -1;
}

/// New lines have no time by which the server could be asked for those before them: they come once more.
void PrivateChatWidgetManager::RequestHistoryBackward() {
    if (isFirstPage_ || isAsking_ || !hasOlder_ || lines_->Count() == 0) return;
    isAsking_ = true;
    const std::int64_t oldest = OldestTime();
    const std::int32_t limit = oldest > 0 ? NextPage : lines_->Count() + NextPage;
    ChatMessageManager::Current().RequestPrivateChatHistory(partner_, limit, -1, oldest > 0 ? oldest : -1, oldest > 0);
}

}  // namespace KestrowLib
