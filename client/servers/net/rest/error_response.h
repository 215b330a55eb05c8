#pragma once

#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

enum class ErrorResponseType { NotFound, Unauthorized, Unknown, InvalidArguments };

/// What the game server says of a wish that it refused.
struct ErrorResponse : ServerObjectWrapper<ErrorResponse> {
    std::int32_t ErrorCode = -1;
    ErrorResponseType Type = ErrorResponseType(-1);

    void UpdateObject(const ServerObject& source) {
        ErrorCode = source.GetInt("errorCode", -1);
        Type = ErrorResponseType(ErrorCode);
    }
};

}  // namespace KestrowLib
