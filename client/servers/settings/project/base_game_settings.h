#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/settings/project/easing_function.h"
#include "client/servers/settings/project/project_settings_group.h"

namespace KestrowLib::Settings {

class BaseGameSettings;
struct BaseGameSettingsChangedEvent : BaseSettingsChangedEvent<BaseGameSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// What sort of game this is: its rules, its sound and the features that it was built with.
class BaseGameSettings : public ProjectSettingsGroup<BaseGameSettings, BaseGameSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<BaseGameSettings>& type);

    std::int32_t MaxRounds = 0;
    std::int32_t MaxPointsRounds = 0;
    std::int32_t MinCoinsGame = 5000;
    float PopupsDimAmount = 0.8f;
    engine::Color LetterBoxColor{0, 0, 0, 1};
    float AutoMoveDuration = 1;
    Tweener::EasingFunction AutoMoveFunction = Tweener::EasingFunction::Circ;

    std::string BackgroundMusicPath = "Common/Audio/background";
    std::string GameBackgroundMusicPath = "Common/Audio/background";
    float DefaultBackgroundVolume = 0.3f;
    float DefaultSFXVolume = 0.5f;

    bool IsHorizontal = false;
    bool GameFeaturesDoubleOrNothing = false;
    bool GameHasMissionSystem = false;
    bool GameHasGenericCurrencies = false;
    bool HasLobbyChat = true;
    bool UseCustomCurrencies = false;
    bool AutoSubscribeToGiftCheck = true;
    bool UsesLetterBox = true;
    bool UseCustomLoading = false;
    bool UseCustomLobbyButtons = false;
    bool UseHackyAABB = false;
    bool UseVersusMatchList = true;

    /// What the player can set in the chat, unless the server says it.
    std::vector<std::string> DefaultSettings;

    std::string CountryEndPoint;
    // In seconds, until the server says it.
    std::int32_t DefaultSessionInactivityTime = 600;
    std::int32_t DefaultServerReconnectTime = 30;

private:
    // Kept for the tools that write the file.
    std::int64_t requiredDiskSpace_ = 5;
    bool showPubli_ = false;
};

}  // namespace KestrowLib::Settings
