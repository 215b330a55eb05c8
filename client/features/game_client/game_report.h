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

}  // namespace KestrowLib
