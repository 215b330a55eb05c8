/*
 * Recognises chat texts that stand for a ready-made item and finds that item in the packs. IsItem
 * only looks for the prefix, while Find takes the prefix out, trims the rest and passes it to
 * GetChatItemById.
 */
#include "client/servers/settings/server/instant_chat_server_settings.h"

#include <algorithm>

#include "client/base/util/text/string_extensions.h"
#include "engine/culture/unicode.h"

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

bool InstantChatServerSettings::IsItem(std::string_view text) {
    // The prefix is in small letters, so the folded text can be compared with it: "[IC]:wave"
    // counts as well. It may stand anywhere in the text.
    return engine::FoldCase(text).find(INSTANT_CHAT_PREFIX) != std::string::npos;
}

const InstantChatItem* InstantChatServerSettings::Find(std::string_view text) const {
    using Kestrow::SDK::Extensions::StringExtensions::ReplaceAll;
    // "[ic]: wave " becomes "wave". A text without the prefix is looked up as an id as it is.
    return GetChatItemById(engine::Trim(ReplaceAll(std::string(text), INSTANT_CHAT_PREFIX)));
}

const InstantChatItem* InstantChatServerSettings::GetChatItemById(std::string_view id) const {
    for (const InstantChatPack& pack : Packs) {
        // Ids are compared exactly, and if two packs share one, the earlier pack wins. The pointer
        // leads into Packs and lasts until they change.
        const auto item = std::ranges::find(pack.ChatItems, id, &InstantChatItem::Id);
        if (item != pack.ChatItems.end()) return &*item;
    }
    return nullptr;
}

}  // namespace KestrowLib::Settings
