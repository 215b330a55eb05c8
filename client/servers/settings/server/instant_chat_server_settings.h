#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// Something to say with one tap.
struct InstantChatItem : Record<InstantChatItem> {
    std::string Id;
    bool IsEmoji = false;  ///< the picture says it, not the text
    std::string Text;      ///< or its key in the string tables
    std::string Path;      ///< of the picture

    static void Describe(ClassBuilder<InstantChatItem>& type);
};

struct InstantChatPack : Record<InstantChatPack> {
    std::string Id;
    std::vector<InstantChatItem> ChatItems;

    static void Describe(ClassBuilder<InstantChatPack>& type);
};

struct InstantChatServerSettingsChangedEvent : BaseSettingsChangedEvent<class InstantChatServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class InstantChatServerSettings
    : public SettingsGroup<InstantChatServerSettings, InstantChatServerSettingsChangedEvent> {
public:
    /// Begins the text by which such an item is sent; its id follows.
    static constexpr const char* INSTANT_CHAT_PREFIX = "[ic]:";

    std::vector<InstantChatPack> Packs;  ///< in the order in which they are shown

    static void Describe(ClassBuilder<InstantChatServerSettings>& type);

    /// A text that stands for an item, or wants to.
    static bool IsItem(std::string_view text);
    /// The item that it stands for; none when there is no such.
    const InstantChatItem* Find(std::string_view text) const;
    const InstantChatItem* GetChatItemById(std::string_view id) const;
};

}  // namespace KestrowLib::Settings
