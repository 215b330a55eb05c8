#pragma once

#include <exception>
#include <optional>
#include <stdexcept>

#include "client/servers/net/rest/rest_client_response.h"
#include "engine/tasks/cancellation.h"

namespace Kestrow::SDK::Http::Exceptions {

/// Why an awaited call of the backend failed. Requests derive their own from it for what their callers tell apart.
class RestResponseException : public std::runtime_error {
public:
    /// Without a reason it says what the backend said.
    explicit RestResponseException(KestrowLib::IRESTClientResponse response, const std::string& reason = {})
        : runtime_error(reason.empty() ? response.GetError() : reason), Response(std::move(response)) {}

    const std::optional<KestrowLib::IRESTClientResponse> Response;

protected:
    explicit RestResponseException(const std::string& reason) : runtime_error(reason) {}
};

class RestResponseNotFoundException : public RestResponseException {
public:
    using RestResponseException::RestResponseException;
};

/// A success, but its body is something else than the caller awaits. The backend may have done what it was asked for.
class RestResponseUnreadableException : public RestResponseException {
public:
    using RestResponseException::RestResponseException;
};

class RestResponseInsufficientCurrencyException : public RestResponseException {
public:
    using RestResponseException::RestResponseException;
};

/// The player who asked has logged out, or somebody else plays by now: the answer is nobody's. As with any call that
/// was cancelled there is nothing to log and nobody to tell; who waited only tidies up.
class PlayerGoneException : public engine::OperationCanceledException {};

/// A success without the value that it should have brought.
class NullResponseException : public RestResponseException {
public:
    NullResponseException()
        : RestResponseException(
              "Result's Success has no value. It should always return a bool. Check with backend for "
              "a possible exception") {}
};

/// The backend has answered that it won't do it. After any other failure it may have done it all the same, as only the
/// answer got lost, or may do it later.
bool IsRefusal(const std::exception& error);

}  // namespace Kestrow::SDK::Http::Exceptions

namespace KestrowLib::RestClientErrorParser {

/// The exception that stands for the answer; none for a success.
std::exception_ptr ParseException(const IRESTClientResponse& response);

}  // namespace KestrowLib::RestClientErrorParser
