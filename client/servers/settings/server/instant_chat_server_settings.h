#pragma once

#include <string>
#include <vector>

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// Something to say with one tap.
struct InstantChatItem : Record<InstantChatItem> {
    std::string Id;
    bool IsEmoji = false;  ///< the picture says it, not the text
    std::string Text;
    std::string Path;  ///< of the picture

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
};

}  // namespace KestrowLib::Settings
