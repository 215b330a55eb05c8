#pragma once

#include "client/base/core/serialization/hashable.h"

// What the backend says of logins.

namespace KestrowLib {

/// Proves to the backend who the player is.
struct KestrowToken : Kestrow::SDK::Serialization::Record<KestrowToken> {
    std::string AuthToken;
    std::int64_t ValidUntil = 0;  ///< milliseconds since 1970, UTC
    std::int64_t ExpiresIn = 0;
    std::string TokenType;

    static void Describe(ClassBuilder<KestrowToken>& type);
};

/// What becomes of two accounts when a player logs in with the second.
enum class UserMergeResponse {
    NOTHING_TO_MERGE,
    NEW_USER,
    EXIST_USER,
    EXIST_USER_VIDEOGAME,
    EXIST_USER_MERGED,
};
inline std::vector<engine::EnumValue> EnumNames(UserMergeResponse*) {
    return {{"NOTHING_TO_MERGE", 0},
            {"NEW_USER", 1},
            {"EXIST_USER", 2},
            {"EXIST_USER_VIDEOGAME", 3},
            {"EXIST_USER_MERGED", 4}};
}

}  // namespace KestrowLib
