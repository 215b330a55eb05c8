#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/settings/server/chat_configuration.h"
#include "client/servers/settings/settings_group.h"
#include "engine/math/color.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

namespace UI {

/// How the player's words look to everybody.
struct ChatTextColorPreset {
    std::string name;  ///< "default", or that of a bought colour
    engine::Color textColor, backgroundColor;
    std::int64_t idInventoryItem = 0;  ///< 0 for the one that everybody has
};

/// How large all words are on this device.
struct ChatTextSizePreset {
    std::string longName, shortName;
    float size = 0;
};

/// Where people of one language meet.
struct ChatRoomPreset {
    std::string roomName;  ///< its key in the string tables, and what messages say of their room
    std::string icon, lang;
};

}  // namespace UI

/// A room that there is without a word of the server.
struct ChatRoomFactory {
    enum class Language : std::int32_t { ES, EN };
    /// Nothing for other languages.
    static std::optional<UI::ChatRoomPreset> CreateNewRoom(Language language);
};

struct ChatUserSettingsChangedEvent : BaseSettingsChangedEvent<class ChatSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// What the player has chosen for all chats, and what there is to choose from.
class ChatSettings : public SettingsGroup<ChatSettings, ChatUserSettingsChangedEvent> {
public:
    enum class SettingOption : std::int32_t { TextColor, TextSize, Language, Room, Fullscreen };

    static void Describe(ClassBuilder<ChatSettings>& type);
    /// What the server says about all chats.
    static const Settings::ChatConfiguration& Configuration();

    // What a chat shows: its filters are the same for everybody.
    static constexpr bool FilterByLanguage = true;
    static constexpr bool FilterByRoom = false;  ///< counts without the other one
    static constexpr bool ShowFullscreen = true;

    /// One of the chat's languages, whatever was chosen; that of the game until then.
    static std::string ChatLocale();
    static void SetChatLocale(const std::string& code);
    /// The name of the chosen room; empty until one was.
    static const std::string& Room() { return Current().room_; }
    static void SetRoom(const std::string& name);
    static bool FullScreen() { return Current().fullScreen_; }
    static void SetFullScreen(bool isFull);

    static UI::ChatTextColorPreset CurrentTextColorPreset();
    static void SetCurrentTextColorPreset(const UI::ChatTextColorPreset& preset);
    static UI::ChatTextColorPreset DefaultTextColorPreset();
    /// The one in use first. Empty until somebody has asked for them.
    static const std::vector<UI::ChatTextColorPreset>& ChatColorPresets();
    /// From the things that the player owns. False when the store doesn't answer: what was known of them stays.
    static engine::Task<bool> LoadColorPresets();

    static const UI::ChatTextSizePreset& CurrentTextSizePreset();
    static void SetCurrentTextSizePreset(const UI::ChatTextSizePreset& preset);
    static const std::vector<UI::ChatTextSizePreset>& ChatTextSizePresets();

    static const UI::ChatRoomPreset& CurrentRoomPreset();
    static void SetCurrentRoomPreset(const UI::ChatRoomPreset& preset) { SetRoom(preset.roomName); }
    /// The room of the game's language.
    static const UI::ChatRoomPreset& DefaultRoomPreset();
    static const std::vector<UI::ChatRoomPreset>& ChatRoomPresets();

private:
    struct Presets;
    static Presets& All();
    static void UseTextColor(const std::string& name);

    std::string chatLocale_, room_, textColor_;
    bool fullScreen_ = false;
    float textSize_ = NotChosen;
    static constexpr float NotChosen = -1;
};

}  // namespace KestrowLib
