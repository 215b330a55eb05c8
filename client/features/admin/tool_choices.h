#pragma once

#include <string>

/// What testers have changed on this device by any of the tools: others would take it for faults of the game.
namespace KestrowLib::ToolChoices {

/// "Not as delivered: theme, pictures".
std::string Describe();
/// Everything as it was delivered, but for who is logged in.
void Reset();

}  // namespace KestrowLib::ToolChoices
