#include "client/features/chat/windows/private_talks.h"

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/chat/history/chat_cache_controller.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/windows/chat_popups.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/lobby/doors.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

constexpr const char* TalkPopup = "PopupPrivateChat";
/// The server's clock isn't known more exactly.
constexpr std::int64_t ClockError = 2'000;
/// Nobody has written to the player so far.
constexpr std::int64_t FirstVisit = 1;

}  // namespace

PrivateTalks& PrivateTalks::Get() { return engine::Application::Current().Get<PrivateTalks>(); }

void PrivateTalks::Start() {
    SetCurrent(this);
    auto& manager = ChatMessageManager::Current();
    manager.OnChatMessageReceived.AddListener<&PrivateTalks::OnMessage>(this);
    manager.OnPrivateMessageSent.AddListener<&PrivateTalks::OnHeard>(this);
    manager.OnChatConversationReceived.AddListener<&PrivateTalks::OnConversations>(this);
    manager.OnChatConversationStart.AddListener<&PrivateTalks::OnTalkBegins>(this);
    manager.OnPlayerForgotten.AddListener<&PrivateTalks::Recall>(this);
    FriendListManager::Get().OnNotificationChange.AddListener<&PrivateTalks::OnBlockedChanged>(this);
    ConnectionEvents::OnLoginComplete.AddListener<&PrivateTalks::OnLogin>(this);
}

// For others

std::int64_t PrivateTalks::CachedSince(std::int64_t userId) const {
    return ChatCacheController::Current().NewestMessage(userId);
}

void PrivateTalks::RequestHistory(std::int64_t userId, int limit, std::int64_t until) {
    ChatMessageManager::Current().RequestPrivateChatHistory(userId, limit, -1, until, true);
}

void PrivateTalks::StartPrivateChat(std::int64_t userId, const std::string& nickname) {
    const engine::Table data{{"id", userId}, {"name", nickname}};
    if (IPopups::Current().IsOpen(TalkPopup)) return IPopups::Current().ShowData(TalkPopup, data);
    IPopups::Current().Open({.popup = TalkPopup, .data = data, .unique = true});
}

// What is unread

void PrivateTalks::OnLogin() {
    Recall();
    ChatMessageManager::Current().RequestPrivateChat();
}

void PrivateTalks::Recall() {
    const auto kept = ChatCacheController::Current().LoadUnread();
    unread_ = kept.unread;
    heardUntil_ = kept.heardUntil;
    Tell();
}

void PrivateTalks::OnMessage(const ChatMessageItemPtr& item) {
    const ChatMessageItemData& data = item->ChatMessageItemData();
    if (data.ReceiverId == ChatMessageManager::Everybody) return;
    const bool isRead = item->IsSenderSelf() || PopupPrivateChat::IsReading(data.SenderId);
    if (!isRead) ++unread_[data.SenderId];
    OnHeard();
}

/// What was said until now is no news at the next start, nor is what the player has just written.
void PrivateTalks::OnHeard() {
    heardUntil_ = TimeUtils::CurrentAdjustedServerTimeMillis() + ClockError;
    Tell();
}

/// The first list comes before the server's time does.
void PrivateTalks::OnConversations(const ChatConversations& conversations) {
    const std::int64_t before = heardUntil_;
    heardUntil_ = std::max(before, FirstVisit);
    for (const auto& talk : conversations) {
        const bool isNews = before != 0 && talk->TimeStamp > before;
        if (isNews && !PopupPrivateChat::IsReading(talk->UserId)) unread_.try_emplace(talk->UserId, 1);
        heardUntil_ = std::max(heardUntil_, talk->TimeStamp);
    }
    Tell();
}

void PrivateTalks::OnTalkBegins(std::int64_t partner, const std::string&) {
    if (unread_.erase(partner) > 0) Tell();
}

void PrivateTalks::OnBlockedChanged() {
    if (std::erase_if(unread_, [](const auto& talk) { return IFriends::Current().IsBlocked(talk.first); }) > 0) Tell();
}

void PrivateTalks::Tell() {
    int count = 0;
    for (const auto& [partner, messages] : unread_) count += messages;
    Doors::Current().SetBadge("messages", count);
    ChatCacheController::Current().SaveUnread({unread_, heardUntil_});
}

}  // namespace KestrowLib
