/*
 * Binds the keys of the chat's configuration to members, from the whole record down to its sticker
 * packs, instant messages, rooms and two switchable parts. Each nested record describes itself,
 * and the outer description only names the member that holds it. Unlike the settings groups, the
 * record gives itself no group name, so it is meant to be a field of something else.
 */
#include "client/servers/settings/server/chat_configuration.h"

namespace KestrowLib::Settings {

void ChatConfiguration::ChatStickerPack::Describe(ClassBuilder<ChatStickerPack>& type) {
    type.Field("pack_name", &ChatStickerPack::PackName).Field("sprites", &ChatStickerPack::Sprites);
}

void ChatConfiguration::InstantMessage::Describe(ClassBuilder<InstantMessage>& type) {
    type.Field("message", &InstantMessage::Message).Field("in_lobby", &InstantMessage::InLobby);
}

void ChatConfiguration::RoomPack::Describe(ClassBuilder<RoomPack>& type) {
    // The key "name" fills RoomName, so the member can't be found by searching for its key.
    type.Field("name", &RoomPack::RoomName).Field("icon", &RoomPack::Icon).Field("lang", &RoomPack::Lang);
}

void ChatConfiguration::ChatTwitterConfiguration::Describe(ClassBuilder<ChatTwitterConfiguration>& type) {
    type.Field("enabled", &ChatTwitterConfiguration::Enabled).Field("accounts", &ChatTwitterConfiguration::Accounts);
}

void ChatConfiguration::ChatPeriodicConfiguration::Describe(ClassBuilder<ChatPeriodicConfiguration>& type) {
    type.Field("enabled", &ChatPeriodicConfiguration::Enabled).Field("interval", &ChatPeriodicConfiguration::Interval);
}

void ChatConfiguration::Describe(ClassBuilder<ChatConfiguration>& type) {
    using Self = ChatConfiguration;
    // The strings are the names in the data: a member can be renamed freely, but a key only
    // together with whatever writes it. The key "settings" fills ShownSettings.
    type.Field("default_sticker_pack", &Self::DefaultStickerPack)
        .Field("sticker_packs", &Self::StickerPacks)
        .Field("instant_message_keys", &Self::InstantMessageKeys)
        .Field("rooms", &Self::Rooms)
        .Field("settings", &Self::ShownSettings)
        .Field("stickers_refresh_time", &Self::StickersRefreshTime)
        .Field("max_messages_public_chat", &Self::MaxMessagesPublicChat)
        .Field("color_factor_text", &Self::ColorFactorText)
        .Field("color_factor_background", &Self::ColorFactorBackground)
        .Field("shown_message_time", &Self::ShownMessageTime)
        .Field("last_lifetime", &Self::LastLifetime)
        .Field("twitter", &Self::Twitter)
        .Field("periodic", &Self::Periodic)
        .Field("queue_rate", &Self::QueueRate);
}

}  // namespace KestrowLib::Settings
