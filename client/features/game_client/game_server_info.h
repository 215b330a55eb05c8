#pragma once

#include <cstdint>
#include <string>

#include "engine/net/game_server_object.h"

/// What the tools of administrators tell of the line to the game server, and what it writes to the log. By which
/// password the player logs in there is nobody's business.
namespace KestrowLib::GameServerInfo {

// The server that the backend has chosen for the player; empty or 0 until it has.

std::string Host();
std::int32_t Port();
std::string Zone();
std::string LoginUsername();

// The line as it is.

std::string GetGameServerVersion();
std::string GetGameServerIP();
std::int32_t GetGameServerPort();
std::string GetGameServerZone();
/// This device's clock and the server's, a line each; each begins with a line break.
std::string GetGameServerTimes();
/// "Socket", or nothing while there is no line.
std::string GetGameServerConnectionMode();

/// All that arrives is written to the log.
bool IsGameServerLogEnabled();
void ToggleGameServerLog();
/// The multiplayer client's own lines are.
bool IsGameServerDebug();
void ToggleGameServerDebug();
/// "INVALID DATA" for none.
std::string GameServerParamToString(const engine::GameServerValue* value);

}  // namespace KestrowLib::GameServerInfo
