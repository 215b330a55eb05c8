#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/net/records/server_object_wrapper.h"
#include "client/servers/net/transport/i_game_server_transport.h"
#include "engine/math/color.h"

namespace KestrowLib {

/// A mode that the game can be played in, as the server's settings offer it; see GameModes. (The rules that a match
/// follows are its GameFramework::GameMode, and how many sit at a table is a mode of the backend.)
struct GameMode : ServerObjectWrapper<GameMode, IGameMode> {
    std::int32_t Id = 0;
    std::string Name;
    bool Enabled = true;
    engine::Color ModeColor = engine::Color::White();
    std::vector<std::int32_t> AllowedNumPlayers = {2, 4};
    bool ThreePlayersOnlyInPrivate = true;
    bool ForcePairs = false;
    std::string LocaleKey;                      ///< of its title
    std::vector<std::string> AvailableLocales;  ///< in which its picture exists
    std::string AspectRatio4x3GameSceneName, TabletGameSceneName, DefaultGameSceneName;
    std::string ResourceName;  ///< of its picture, in the player's language if there is one

    void UpdateObject(const ServerObject& source);

    /// As players read it.
    std::string GetTitle() const;
    /// Where matches of this mode are played on this device.
    std::string GetGameSceneName() const;
    /// Empty when the mode has no scene of its own.
    std::string GetOwnSceneName() const;
    std::string ToString() const;
};

}  // namespace KestrowLib
