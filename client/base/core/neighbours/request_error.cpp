/*
 * Turns a server's numeric status into a RequestError by looking it up in a small fixed table.
 */
#include "client/base/core/neighbours/request_error.h"

#include <utility>

namespace KestrowLib {

RequestError RequestError::FromStatus(int status, std::string message) {
    static constexpr std::pair<int, RequestErrorCode> Codes[] = {{400, RequestErrorCode::BadRequest},
                                                                 {401, RequestErrorCode::Unauthorized},
                                                                 {403, RequestErrorCode::Forbidden},
                                                                 {500, RequestErrorCode::ConnectionLost},
                                                                 {503, RequestErrorCode::Maintenance}};
    for (const auto& [known, code] : Codes) {
        if (known == status) return {std::move(message), code};
    }
    // No row matched: 503 ends in the loop as Maintenance, while 404 arrives here. In both cases
    // the message is kept and IsPlayersChoice stays false.
    return {std::move(message), RequestErrorCode::Native};
}

}  // namespace KestrowLib
