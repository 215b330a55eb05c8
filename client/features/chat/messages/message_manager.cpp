#include "client/features/chat/messages/message_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/engine/color_extensions.h"
#include "client/features/chat/messages/chat_client.h"
#include "client/features/chat/messages/lost_words.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/server/instant_chat_server_settings.h"
#include "client/shell/neighbours/i_friends.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

using engine::Table;

std::string ToHtml(const engine::Color& color) {
    return "#" + Kestrow::SDK::Extensions::ColorExtensions::ColorToHex(color);
}

/// What goes with every message of this player.
Table MetaOf(const char* type) {
    const UI::ChatTextColorPreset color = ChatSettings::CurrentTextColorPreset();
    return {{"type", type},
            {"color_bg", ToHtml(color.backgroundColor)},
            {"color_text", ToHtml(color.textColor)},
            {"room", ChatSettings::CurrentRoomPreset().roomName}};
}

}  // namespace

ChatMessageManager& ChatMessageManager::Current() { return engine::Application::Current().Get<ChatMessageManager>(); }

// What the player says

bool ChatMessageManager::Send(std::int64_t receiver, const std::string& text, const Table& meta) const {
    const auto& change = OnCreateMetaForUserMessageDelegate;
    const bool isSent = ChatClient::Get().Send(receiver, text, change ? change(meta) : meta);
    if (isSent && receiver != Everybody) OnPrivateMessageSent.InvokeSafe();
    return isSent;
}

bool ChatMessageManager::FormatAndSendUserMessage(const std::string& text, std::int64_t receiver) {
    const bool isSent = Send(receiver, text, MetaOf("User"));
    if (isSent) LostWords::Current().Watch(receiver, text);
    return isSent;
}

bool ChatMessageManager::FormatAndSendInstantMessage(const std::string& localeKey, bool translatedFromSender,
                                                     std::int64_t receiver) {
    Table meta = MetaOf("Instant");
    meta.Set("locale_key", localeKey);
    meta.Set("translated_from_sender", translatedFromSender);
    OnChatInstantMessageSentDelegate(localeKey);
    return Send(receiver, translatedFromSender ? ILocales::Current().Get(localeKey) : localeKey, meta);
}

/// The words of a sticker are the sender's name: receivers make a sentence of it where they have no place for it.
bool ChatMessageManager::FormatAndSendStickerMessage(const std::string& packName, const std::string& url,
                                                     bool translatedFromSender, std::int64_t receiver) {
    Table meta = MetaOf("Sticker");
    meta.Set("pack", packName);
    meta.Set("url", url);
    meta.Set("translated_from_sender", translatedFromSender);
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    return Send(receiver, player ? player->NickName() : "", meta);
}

// Private talks

void ChatMessageManager::RequestPrivateChat() { ChatClient::Get().RequestPrivateChat(); }

void ChatMessageManager::StartPrivateChat(std::int64_t partner, const std::string& nickName) {
    ChatClient::Get().StartPrivateChat(partner);
    OnChatConversationStart.InvokeSafe(partner, nickName);
}

void ChatMessageManager::StopPrivateChat(std::int64_t partner) {
    if (ChatClient::Get().Receiver() == partner) ChatClient::Get().StopPrivateChat();
}

void ChatMessageManager::RequestPrivateChatHistory(std::int64_t partner, std::int32_t limit, std::int64_t from,
                                                   std::int64_t until, bool checkDisk) {
    ChatClient::Get().RequestHistory(partner, limit, from, until, checkDisk);
}

void ChatMessageManager::OnReceivedChatConversation(const ChatConversations& conversations) {
    ChatConversations wanted = conversations;
    std::erase_if(wanted, [](const auto& each) { return IFriends::Current().IsBlocked(each->UserId); });
    OnChatConversationReceived.InvokeSafe(wanted);
}

// What others say

/// Only the older scenes know what their phrases mean, see InstantChatMessageManager.
void ChatMessageManager::OnReceivedChatMessage(const ChatMessageItemPtr& item) {
    const bool isOlderPhrase = Settings::InstantChatServerSettings::IsItem(item->Message());
    if (isOlderPhrase || IFriends::Current().IsBlocked(item->SenderId())) return;
    if (item->GetMessageType() == MessageType::Sticker)
        item->UpdateChatMessage(ILocales::Current().Get("chat.message.sentsticker", {item->Message()}));
    OnAnyLanguageReceived.InvokeSafe(item);
    if (ValidateMessage(*item)) OnChatMessageReceived.InvokeSafe(item);
}

bool ChatMessageManager::ValidateMessage(const ChatMessageItem& item) {
    const ChatMessageItemData& data = item.ChatMessageItemData();
    const bool isForEverybody = data.ReceiverId == Everybody && item.GetMessageType() != MessageType::System;
    if (!isForEverybody) return true;
    if (ChatSettings::FilterByLanguage) {
        const bool isSameLanguage = data.Locale == ChatSettings::ChatLocale();
        if (!isSameLanguage)
            KWLog::W(CommonLogCategories::ChatMessages)("You may not see chat messages because of locale");
        return isSameLanguage || !data.Meta.TranslatedFromSender;
    }
    return !ChatSettings::FilterByRoom || data.Meta.Room == ChatSettings::Room();
}

}  // namespace KestrowLib
