#include "client/servers/net/rest/rest_exceptions.h"

namespace Kestrow::SDK::Http::Exceptions {

bool IsRefusal(const std::exception& error) {
    constexpr std::int64_t Unauthorized = 401, TimedOut = 408, TooMany = 429;
    const auto* const answered = dynamic_cast<const RestResponseException*>(&error);
    if (!answered || !answered->Response) return false;
    const std::int64_t status = answered->Response->Response().ResponseCode();
    return status >= 400 && status < 500 && status != Unauthorized && status != TimedOut && status != TooMany;
}

}  // namespace Kestrow::SDK::Http::Exceptions

namespace KestrowLib::RestClientErrorParser {

std::exception_ptr ParseException(const IRESTClientResponse& response) {
    using namespace Kestrow::SDK::Http::Exceptions;
    if (response.IsNotFound()) return std::make_exception_ptr(RestResponseNotFoundException(response));
    if (response.IsInsufficientCurrency())
        return std::make_exception_ptr(RestResponseInsufficientCurrencyException(response));
    if (response.IsSuccess()) return nullptr;
    return std::make_exception_ptr(RestResponseException(response));
}

}  // namespace KestrowLib::RestClientErrorParser
