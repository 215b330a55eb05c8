#include "client/servers/settings/server/instant_chat_server_settings.h"

namespace KestrowLib::Settings {

void InstantChatItem::Describe(ClassBuilder<InstantChatItem>& type) {
    type.Field("id", &InstantChatItem::Id)
        .Field("is_emoji", &InstantChatItem::IsEmoji)
        .Field("text", &InstantChatItem::Text)
        .Field("graphic_esource_path", &InstantChatItem::Path);
}

void InstantChatPack::Describe(ClassBuilder<InstantChatPack>& type) {
    type.Field("id", &InstantChatPack::Id).Field("chat_items", &InstantChatPack::ChatItems);
}

void InstantChatServerSettings::Describe(ClassBuilder<InstantChatServerSettings>& type) {
    type.With(NameAttribute("instant_chat")).With(SettingAttribute()).Field("packs", &InstantChatServerSettings::Packs);
}

}  // namespace KestrowLib::Settings
