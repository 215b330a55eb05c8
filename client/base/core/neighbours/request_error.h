#pragma once

#include <string>

namespace KestrowLib {

enum class RequestErrorCode {
    Native = -1,
    None,
    SpecifiedInMessage,
    InitializationError,
    ConnectionLost,
    Maintenance,
    LoginError,
    GameServerConnectError,
    GameServerDisconnectError,
    MergeError,
    Unauthorized,
    Forbidden,
    DeleteAccountError,
    CancelDeleteAccountError,
    BadRequest
};

/// Why a step of the connection or of the login failed.
struct RequestError {
    std::string ErrorMessage;
    RequestErrorCode ErrorCode = RequestErrorCode::None;
    /// The players have said no themselves: nobody has to tell them.
    bool IsPlayersChoice = false;

    /// From a code of the servers, which mean those of HTTP. One that says nothing to the client is Native.
    static RequestError FromStatus(int status, std::string message);
};

}  // namespace KestrowLib
