#pragma once

namespace KestrowLib {

/// Before the first scene: the project's settings, then what the player and the server left on this device.
void StartSettings();

}  // namespace KestrowLib
