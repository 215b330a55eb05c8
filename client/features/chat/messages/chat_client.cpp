#include "client/features/chat/messages/chat_client.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/chat/history/chat_cache_controller.h"
#include "client/features/chat/messages/lost_words.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/messages/player_words.h"
#include "client/features/chat/messages/public_talk.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/servers/net/objects/server_object_helpers.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/prefs.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;

constexpr const char* ChatGroup = "chats";
constexpr const char* MutedKey = "chatIsMuted";

/// The list of talks has only the words of the last message, and those of a sticker are its sender's name.
std::string WordsOf(const std::string& message, const std::string& partner) {
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    const bool isSticker = !message.empty() && (message == partner || (player && message == player->NickName()));
    return isSticker ? ILocales::Current().Get("chat.message.sentsticker", {CleanWords(message)}) : CleanWords(message);
}

}  // namespace

ChatClient& ChatClient::Get() { return engine::Application::Current().Get<ChatClient>(); }

void ChatClient::Start() {
    SetCurrent(this);
    server_ = IOC::ActiveContainer::Resolve<IGameServerClient>();
    connection_ = IOC::ActiveContainer::Resolve<IGameServerConnection>();
    using Handler = ServerExtensionHandler;
    auto& events = IOC::ActiveContainer::Resolve<IServerEvents>().Service();
    events.SubscribeToServerExtension(*this, "lobby.message", Handler::Of<&ChatClient::OnMessage>(this));
    events.SubscribeToServerExtension(*this, "lobby.privateChat", Handler::Of<&ChatClient::OnConversations>(this));
    events.SubscribeToServerExtension(*this, "lobby.privateChatHistory", Handler::Of<&ChatClient::OnHistory>(this));
}

bool ChatClient::ChatSubscribed() const { return server_->IsInRoomsGroup(ChatGroup); }
bool ChatClient::IsChatEnabled() const { return Prefs::Get(MutedKey, std::int32_t(0)) == 0; }
void ChatClient::SetIsChatEnabled(bool isEnabled) {
    Prefs::Set(MutedKey, std::int32_t(isEnabled ? 0 : 1));
    OnSwitched.InvokeSafe();
}

// What the player wants

bool ChatClient::Send(std::int64_t receiver, const std::string& message, const engine::Table& meta) {
    // Before a login the server hears nobody, and says nothing of it. A line that is being mended may not hold: until
    // it does, the player keeps the words.
    if (!connection_->IsConnectedAndLoggedIn()) {
        if (!server_->IsPauseInProgress()) IGameController::Current().HintConnectionLost();
        return false;
    }
    GameServerObject request{{"m", message}, {"l", ChatSettings::ChatLocale()}};
    if (receiver > 0) request.Put("id", receiver);
    if (!meta.IsEmpty()) request.Put("meta", ServerObjectHelpers::FromHash(meta));
    return server_->SendRequest("lobby.message", request);
}

void ChatClient::RequestPrivateChat() { server_->SendRequest("lobby.privateChat", GameServerObject()); }

void ChatClient::RequestHistory(std::int64_t partner, std::int32_t limit, std::int64_t from, std::int64_t until,
                                bool checkDisk) {
    const bool backward = from == -1;
    const std::int64_t start = until != -1 ? until : from;
    if (const auto kept =
            checkDisk ? ChatCacheController::Current().GetMessages(partner, start, limit, backward) : std::nullopt)
        return ChatMessageManager::Current().OnReceivedChatConversationItems({partner, *kept, backward});
    GameServerObject request;
    if (partner != 0) request.Put("id", partner);
    if (limit != -1) request.Put("limit", limit);
    if (from != -1) request.Put("from", from);
    if (until != -1) request.Put("until", until);
    asked_[partner] = {from, until};
    server_->SendRequest("lobby.privateChatHistory", request);
}

// What the server says

void ChatClient::OnMessage(const GameServerObject& message) {
    if (const auto item = ChatMessageItemFactory::Create(message))
        ChatMessageManager::Current().OnReceivedChatMessage(item);
}

void ChatClient::OnConversations(const GameServerObject& answer) {
    const GameServerArray chats = Read::GetArray(answer, "chats", GameServerArray());
    ChatConversations all;
    for (std::size_t i = 0; i < chats.Size(); ++i) {
        const ServerObject chat(Read::GetObject(chats, i, nullptr));
        const ServerObject partner = chat.GetObject("withUser");
        if (!partner) continue;
        const auto with = BasicUserVariables::CreateOrEmpty(partner);
        auto& item = *all.emplace_back(std::make_shared<ChatConversationItem>());
        item.TimeStamp = chat.GetLong("timestamp", -1);
        item.UserId = with.Id;
        item.UserNickName = CleanWords(with.Nickname);
        item.LastMessage = WordsOf(chat.GetObject("lastMessage").GetString("message"), with.Nickname);
    }
    LostWords::Current().OnHeardUntil(ChatMessageManager::Everybody, Read::GetLong(answer, "lastPublicMessage", -1));
    ChatMessageManager::Current().OnReceivedChatConversation(all);
}

void ChatClient::OnHistory(const GameServerObject& answer) {
    const std::int64_t partner = Read::GetLong(answer, "id", 0);
    const std::int64_t from = Read::GetLong(answer, "from", -1);
    auto items = ChatMessageItemFactory::Create(Read::GetArray(answer, "history", GameServerArray()));
    std::ranges::stable_sort(items, {}, [](const auto& item) { return item->ChatMessageItemData().TimeStamp; });
    ChatCacheController::Current().WriteMessages(partner, items, asked_[partner]);
    ChatMessageManager::Current().OnReceivedChatConversationItems({partner, items, from == -1});
}

void ChatClient::ForgetPlayer() {
    receiverId_ = 0;
    asked_.clear();
    ChatCacheController::Current().Forget();
    PublicTalk::Current().Clear();
    ChatMessageManager::Current().OnPlayerForgotten.InvokeSafe();
}

// What nobody has sent

void ChatClient::OnChatSystemMessage(const GenericSystemMessage& message) {
    ChatMessageManager::Current().OnReceivedChatMessage(ChatMessageItemFactory::CreateSystem(message));
}

void ChatClient::OnChatTutorialMessage(std::int64_t userId, const std::string& userName, const std::string& message) {
    ChatMessageManager::Current().OnReceivedChatMessage(ChatMessageItemFactory::CreateUser(userId, userName, message));
}

}  // namespace KestrowLib
