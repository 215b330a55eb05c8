#include "client/features/chat/match/instant_chat.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/bucket.h"
#include "client/features/chat/messages/public_talk.h"
#include "client/match/turn/signals/turn_signals.h"

namespace TandrelRudivirod::Domain::Chat {

using KestrowLib::ChatMessageManager;

void InstantChat::Describe(engine::ClassBuilder<InstantChat>& type) { type.Inject(&InstantChat::signals_); }

void InstantChat::PostInjection() {
    ChatMessageManager::Current().OnChatMessageReceived.AddListener<&InstantChat::OnChatMessageReceived>(this);
}

/// What two say to each other isn't for the table.
void InstantChat::OnChatMessageReceived(const KestrowLib::ChatMessageItemPtr& item) {
    if (item && item->ChatMessageItemData().ReceiverId != 0) return;
    signals_->Publish(StateMachines::Game::Signals::InstantChatMessageReceivedSignal{.MessageItem = item});
}

void InstantChat::SendStickerMessage(const std::string& packName, const std::string& url) {
    ChatMessageManager::Current().FormatAndSendStickerMessage(packName, url, false);
}

void InstantChat::SendInstantMessage(const std::string& localeKey, bool translatedFromSender) {
    ChatMessageManager::Current().FormatAndSendInstantMessage(localeKey, translatedFromSender);
}

void ChatModule::Describe(engine::ClassBuilder<ChatModule>& type) { type.Base<MatchModule>(); }

void ChatModule::AddServices(KestrowLib::IOC::BucketBuilder& services, GameFramework::GameMode) {
    services.Add<IInstantChat, InstantChat>();
}

/// It listens from the start of the match.
void ChatModule::OnMatchCreated() {
    KestrowLib::PublicTalk::Current().LeaveTable();
    KestrowLib::IOC::ActiveContainer::Resolve<IInstantChat>().Service();
}

}  // namespace TandrelRudivirod::Domain::Chat
