#include "client/features/chat/messages/lost_words.h"

#include <algorithm>

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/features/chat/messages/message_manager.h"
#include "engine/app/application.h"

namespace KestrowLib {

LostWords& LostWords::Current() { return engine::Application::Current().Get<LostWords>(); }

void LostWords::Start() {
    auto& manager = ChatMessageManager::Current();
    manager.OnAnyLanguageReceived.AddListener<&LostWords::OnMessage>(this);
    manager.OnChatConversationItemsReceived.AddListener<&LostWords::OnHistory>(this);
    manager.OnPlayerForgotten.AddListener<&LostWords::OnPlayerForgotten>(this);
    ConnectionEvents::OnLoginComplete.AddListener<&LostWords::OnLogin>(this);
}

void LostWords::Watch(std::int64_t receiver, const std::string& words) {
    said_.push_back({receiver, TimeUtils::CurrentAdjustedServerTimeMillis(), words});
}

void LostWords::Keep(std::int64_t receiver, const std::string& words) {
    if (!words.empty()) lost_.push_back({receiver, 0, words});
}

std::string LostWords::Take(std::int64_t receiver) {
    std::string all;
    for (const Words& words : lost_)
        if (words.receiver == receiver) all += (all.empty() ? "" : " ") + words.text;
    std::erase_if(lost_, [=](const Words& words) { return words.receiver == receiver; });
    return all;
}

/// The line has held until then. What has left since may still get lost.
void LostWords::OnMessage(const ChatMessageItemPtr& item) {
    if (!item->IsSenderSelf()) return;
    const auto heard = std::ranges::find(said_, item->Message(), &Words::text);
    said_.erase(said_.begin(), heard == said_.end() ? heard : heard + 1);
}

void LostWords::OnLogin() {
    doubted_.insert(doubted_.end(), said_.begin(), said_.end());
    said_.clear();
}

void LostWords::OnHistory(const ChatHistoryPage& page) {
    std::int64_t time = -1;
    for (const ChatMessageItemPtr& item : page.Items)
        if (item->IsSenderSelf()) time = item->ChatMessageItemData().TimeStamp;
    OnHeardUntil(page.Partner, time);
}

void LostWords::OnHeardUntil(std::int64_t receiver, std::int64_t time) {
    for (const Words& words : doubted_)
        if (words.receiver == receiver && words.time > time) lost_.push_back(words);
    std::erase_if(doubted_, [=](const Words& words) { return words.receiver == receiver; });
}

}  // namespace KestrowLib
