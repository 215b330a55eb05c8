#include "client/servers/net/rest/rest_client_request.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/text/path_utils.h"
#include "client/servers/net/http/backend_web_service_endpoint_resolver_service.h"
#include "client/servers/net/http/http_client.h"

namespace KestrowLib {
namespace {

constexpr int Timeout = 60;

std::string GetUrl(const std::string& path, BackendWebService service) {
    const auto resolver = IOC::ActiveContainer::Resolve<IBackendWebServiceEndpointResolverService>();
    return Utils::CombineURL({resolver->ResolveEndpoint(service), path});
}

}  // namespace

RESTClientRequest::RESTClientRequest(std::string path, HTTPMethod method, BackendWebService webService,
                                     engine::Table extraParams, std::optional<std::string> data, engine::Table headers,
                                     OnRESTRequestCompleted onCompleted)
    : Path(std::move(path)),
      WebService(webService),
      Method(method),
      ExtraParams(std::move(extraParams)),
      Data(std::move(data)),
      Headers(std::move(headers)),
      url_(GetUrl(Path, webService)),
      onCompleted_(std::move(onCompleted)) {
    Headers.Set("Accept", "application/json;charset=utf-8");
    if (method == HTTPMethod::GET || method == HTTPMethod::FORM) return;
    Headers.Set("Content-Type", "application/json");
    if (method == HTTPMethod::PUT) Headers.Set("X-HTTP-Method-Override", "PUT");
    if (method == HTTPMethod::DELETE) Headers.Set("X-HTTP-Method-Override", "DELETE");
}

void RESTClientRequest::Send() {
    const auto processed = HTTPClient::Completion::Free(
        [self = shared_from_this()](const WebResponse& response) { self->ProcessResponse(response); });
    switch (Method) {
        case HTTPMethod::GET:
            return HTTPClient::GetStatic(url_, ExtraParams, processed, Timeout, Headers);
        case HTTPMethod::FORM:
            return HTTPClient::SendFormStatic(url_, ExtraParams, processed, Headers, Timeout);
        case HTTPMethod::POST:
        case HTTPMethod::PUT:
        case HTTPMethod::DELETE:
            // The backend takes one NUL for "no body".
            return HTTPClient::PostStatic(url_, processed, Data.value_or(std::string(1, '\0')), Headers, ExtraParams,
                                          Timeout);
        default:
            return;
    }
}

void RESTClientRequest::ProcessResponse(const WebResponse& response) {
    const auto onCompleted = engine::Take(onCompleted_);
    try {
        onCompleted(RESTClientResponse(shared_from_this(), response));
    } catch (...) {
        KWLog::F(CommonLogCategories::RESTClient, std::current_exception())("Failed to complete REST call {0}", Path);
    }
}

}  // namespace KestrowLib
