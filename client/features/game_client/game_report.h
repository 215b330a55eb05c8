#pragma once

#include <string>

namespace KestrowLib {

/// How the game stands, for administrators: lines that begin with a line break each. Nobody can log in with what they
/// say.
namespace GameReport {

/// `ofVersion` are lines that belong behind that of the version.
std::string General(const std::string& ofVersion);
std::string GameServer();

}  // namespace GameReport

/// This device's address as the world sees it; "0.0.0.0" until somebody has told. Nobody waits for that: the first call
/// asks, see AdminMenuSettings, and later ones have the answer.
std::string PublicAddress();

}  // namespace KestrowLib
