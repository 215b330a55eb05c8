#pragma once

#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

/// The other one in a private conversation.
struct BasicUserVariables : ServerObjectWrapper<BasicUserVariables> {
    std::int64_t Id = -1;
    std::string Nickname;

    void UpdateObject(const ServerObject& source) {
        Id = source.GetLong("id", -1);
        Nickname = source.GetString("nickname");
    }
};

/// Who sent a gift, or got it.
struct User : ServerObjectWrapper<User> {
    std::string Nickname;

    void UpdateObject(const ServerObject& source) { Nickname = source.GetString("nickname"); }
};

/// Kept as it came: what collecting the daily bonus brings.
struct RecollectionInfoModel : ServerObjectWrapper<RecollectionInfoModel> {
    ServerObject Source;

    void UpdateObject(const ServerObject& source) { Source = source; }
};

/// Kept as it came.
struct UserFilterModel : ServerObjectWrapper<UserFilterModel> {
    ServerObject Source;

    void UpdateObject(const ServerObject& source) { Source = source; }
};

}  // namespace KestrowLib
