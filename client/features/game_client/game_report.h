#pragma once

#include <string>

namespace KestrowLib {

/// How the game stands with its servers, in several lines, for administrators. Nobody can log in with what it says.
std::string GameReport();

/// This device's address as the world sees it; "0.0.0.0" until somebody has told. Nobody waits for that: the first call
/// asks, see AdminMenuSettings, and later ones have the answer.
std::string PublicAddress();

}  // namespace KestrowLib
