#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/types/type.h"

namespace KestrowLib {

enum class AvatarType : std::int32_t { SmallAvatar, MediumAvatar, BigAvatar };
inline auto EnumNames(AvatarType*) {
    return std::vector<engine::EnumValue>{{"SmallAvatar", 0}, {"MediumAvatar", 1}, {"BigAvatar", 2}};
}

/// Where the pictures of players are.
namespace AvatarAddress {

/// In pixels, on both sides.
constexpr int SizeOf(AvatarType type) {
    return type == AvatarType::SmallAvatar ? 64 : type == AvatarType::BigAvatar ? 300 : 180;
}
std::string Of(std::int64_t userId, const std::string& avatarUrl, AvatarType type);
/// At the avatar service. Empty as long as the servers haven't told where that is, and for nobody (below 1).
std::string Of(std::int64_t userId, AvatarType type);
/// The faces that one game has for its players, in any size.
std::string OfGame(std::int64_t userId, const std::string& host, int pixels);
/// All under which the player's face may have come since the program began.
std::vector<std::string> All(std::int64_t userId, const std::string& avatarUrl);

}  // namespace AvatarAddress

}  // namespace KestrowLib
