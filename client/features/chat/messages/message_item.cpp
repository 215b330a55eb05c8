#include "client/features/chat/messages/message_item.h"

#include <algorithm>

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/chat/messages/player_words.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/servers/net/objects/server_object_utils.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::Table;

constexpr std::size_t LongestName = 64;

/// By the exact names that travel with messages.
constexpr std::pair<std::string_view, MessageType> TypeNames[] = {
    {"System", MessageType::System}, {"Instant", MessageType::Instant}, {"Sticker", MessageType::Sticker}};

MessageType TypeOf(std::string_view name) {
    const auto* found = std::ranges::find(TypeNames, name, [](const auto& each) { return each.first; });
    return found == std::end(TypeNames) ? MessageType::User : found->second;
}

ChatMessageItemMetaInfo ReadMeta(const GameServerObject& message) {
    const GameServerObject meta = Read::GetObject(message, "meta", nullptr);
    if (!meta) return {};
    return ChatMessageItemMetaInfo::CreateOrNull<ChatMessageItemMetaInfo>(ServerObject(meta).ToHash(), true);
}

/// By this game's own server.
bool IsOffered(const std::string& sticker) {
    return std::ranges::any_of(ChatSettings::Configuration().StickerPacks, [&](const auto& pack) {
        return std::ranges::find(pack.Sprites, sticker) != pack.Sprites.end();
    });
}

/// Nobody outside of this program may speak as the game.
ChatMessageItemPtr MakeItem(ChatMessageItemData data) {
    if (TypeOf(data.Meta.MessageType) == MessageType::System) return nullptr;
    data.Message = CleanWords(data.Message);
    data.SenderName = CleanWords(data.SenderName, LongestName);
    return std::make_shared<ChatMessageItem>(std::move(data));
}

}  // namespace

void ChatMessageItemMetaInfo::Describe(ClassBuilder<ChatMessageItemMetaInfo>& type) {
    using Self = ChatMessageItemMetaInfo;
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("type", &Self::MessageType)
        .Field("color_bg", &Self::MessageColorBackground)
        .Field("color_text", &Self::MessageColorText)
        .Field("room", &Self::Room)
        .Field("extensions", &Self::Extensions)
        .Field("translated_from_sender", &Self::TranslatedFromSender)
        .Field("locale_key", &Self::LocaleKey)
        .Field("pack", &Self::Pack)
        .Field("url", &Self::Url);
}

void ChatMessageItemData::Describe(ClassBuilder<ChatMessageItemData>& type) {
    using Self = ChatMessageItemData;
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("isLobbyMessage", &Self::IsLobbyMessage)
        .Field("senderId", &Self::SenderId)
        .Field("roomId", &Self::RoomId)
        .Field("receiverId", &Self::ReceiverId)
        .Field("timeStamp", &Self::TimeStamp)
        .Field("receivedTime", &Self::ReceivedTime)
        .Field("message", &Self::Message)
        .Field("senderName", &Self::SenderName)
        .Field("locale", &Self::Locale)
        .Field("country", &Self::Country)
        .Field("meta", &Self::Meta);
}

bool ChatMessageItemData::HasBenefit(Core::BenefitDesc benefit) const {
    return std::ranges::any_of(Benefits, [&](const Core::Benefit& each) { return each.Description == benefit; });
}

ChatMessageItem::ChatMessageItem(KestrowLib::ChatMessageItemData data, std::optional<GenericSystemMessage> system)
    : data_(std::move(data)),
      type_(system ? MessageType::System : TypeOf(data_.Meta.MessageType)),
      system_(std::move(system)) {}

bool ChatMessageItem::IsSenderSelf() const {
    return IGameClient::HasCurrent() && data_.SenderId == IGameClient::Current().GetPlayerKestrowId();
}

std::string ChatMessageItem::Text() const {
    if (system_) return system_->Text();
    const bool isKnown = type_ == MessageType::Instant && ILocales::Current().HasKey(data_.Meta.LocaleKey);
    return isKnown ? ILocales::Current().Get(data_.Meta.LocaleKey) : data_.Message;
}

std::string ChatMessageItem::StickerUrl() const {
    constexpr std::string_view Foreign = ":%?#@\\";
    const std::string& url = data_.Meta.Url;
    const bool isElsewhere = url.starts_with('/') || url.starts_with("www.") || url.find("..") != url.npos ||
                             url.find_first_of(Foreign) != url.npos;
    return type_ != MessageType::Sticker || (isElsewhere && !IsOffered(url)) ? std::string() : url;
}

namespace ChatMessageItemFactory {

ChatMessageItemPtr Create(const GameServerObject& message) {
    const GameServerArray parts = Read::GetArray(message, "d", nullptr);
    const GameServerArray sender = parts ? Read::GetArray(parts, 4, nullptr) : nullptr;
    if (!sender) return nullptr;
    ChatMessageItemData data;
    data.IsLobbyMessage = Read::GetString(message, "z", "LOBBY") == "LOBBY";
    data.Message = Read::GetString(parts, 0, "");
    data.Locale = Read::GetString(parts, 1, "");
    data.RoomId = Read::GetInt(parts, 3, -1);
    data.SenderName = Read::GetString(sender, 1, "");
    data.SenderId = Read::GetLong(sender, 6, 0);
    data.Country = Read::GetString(sender, 7, "");
    data.ReceiverId = Read::GetLong(parts, 6, 0);
    data.TimeStamp = -1;
    data.ReceivedTime = TimeUtils::CurrentTimeMillis();
    ServerArray(Read::GetArray(parts, 5, nullptr)).Read(data.Benefits);
    data.Meta = ReadMeta(message);
    return MakeItem(std::move(data));
}

ChatMessageItems Create(const GameServerArray& history) {
    ChatMessageItems items;
    for (std::size_t i = 0; i < history.Size(); ++i) {
        const GameServerObject line = Read::GetObject(history, i, nullptr);
        if (!line) continue;
        ChatMessageItemData data;
        data.SenderId = Read::GetLong(line, "from", 0);
        data.TimeStamp = Read::GetLong(line, "timestamp", 0);
        data.Message = Read::GetString(line, "message", "");
        data.Meta = ReadMeta(line);
        if (ChatMessageItemPtr item = MakeItem(std::move(data))) items.push_back(std::move(item));
    }
    return items;
}

ChatMessageItemPtr Create(const Table& record) {
    return MakeItem(ChatMessageItemData::CreateOrNull<ChatMessageItemData>(record, true));
}

ChatMessageItemPtr CreateSystem(const GenericSystemMessage& message) {
    ChatMessageItemData data;
    data.SenderId = message.UserId;
    data.TimeStamp = data.ReceivedTime = TimeUtils::CurrentTimeMillis();
    data.Country = message.UserCountry;
    data.SenderName = "SYSTEM_CHAT_MESSAGE";
    data.Meta.MessageType = "System";
    return std::make_shared<ChatMessageItem>(std::move(data), message);
}

ChatMessageItemPtr CreateUser(std::int64_t userId, const std::string& userName, const std::string& message) {
    ChatMessageItemData data;
    data.SenderId = userId;
    data.TimeStamp = TimeUtils::CurrentTimeMillis();
    data.SenderName = userName;
    data.Message = message;
    data.Locale = ChatSettings::ChatLocale();
    return std::make_shared<ChatMessageItem>(std::move(data));
}

}  // namespace ChatMessageItemFactory
}  // namespace KestrowLib
