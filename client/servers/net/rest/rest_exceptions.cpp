#include "client/servers/net/rest/rest_exceptions.h"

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
