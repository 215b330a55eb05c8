#include "client/servers/net/rest/rest_client.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/util/text/uri_utils.h"
#include "client/servers/net/rest/rest_client_request.h"
#include "engine/culture/composite_format.h"

namespace KestrowLib::RESTClient {
namespace {

using engine::Table;
using Kestrow::SDK::Extensions::SafeInvoke;

void Send(HTTPMethod method, const std::string& path, BackendWebService webService, const Table& extraParams,
          std::optional<std::string> data, const Table& headers, OnRESTRequestCompleted onCompleted) {
    std::make_shared<RESTClientRequest>(path, method, webService, extraParams, std::move(data), headers,
                                        std::move(onCompleted))
        ->Send();
}

}  // namespace

void Get(const std::string& path, const Table& extraParams, const Table& headers, BackendWebService webService,
         OnRESTRequestCompleted onCompleted) {
    Send(HTTPMethod::GET, path, webService, extraParams, {}, headers, std::move(onCompleted));
}

void Post(const std::string& path, const Table& extraParams, std::optional<std::string> data, const Table& headers,
          BackendWebService webService, OnRESTRequestCompleted onCompleted) {
    Send(HTTPMethod::POST, path, webService, extraParams, std::move(data), headers, std::move(onCompleted));
}

void Form(const std::string& path, const Table& formData, const Table& headers, BackendWebService webService,
          OnRESTRequestCompleted onCompleted) {
    Send(HTTPMethod::FORM, path, webService, formData, {}, headers, std::move(onCompleted));
}

void Put(const std::string& path, const Table& extraParams, const Table& headers, BackendWebService webService,
         OnRESTRequestCompleted onCompleted) {
    Send(HTTPMethod::PUT, path, webService, extraParams, {}, headers, std::move(onCompleted));
}

void Delete(const std::string& path, const Table& extraParams, const Table& headers, BackendWebService webService,
            OnRESTRequestCompleted onCompleted) {
    Send(HTTPMethod::DELETE, path, webService, extraParams, {}, headers, std::move(onCompleted));
}

std::string MakePath(std::string_view format, std::initializer_list<std::string_view> segments) {
    std::vector<engine::Value> escaped;
    for (const std::string_view segment : segments) {
        if (segment.empty() || segment == "." || segment == "..")
            throw engine::EngineException("'" + std::string(segment) + "' can't be a piece of the path " +
                                          std::string(format));
        escaped.push_back(Kestrow::SDK::UriExtensions::UriUtils::EscapeDataString(segment));
    }
    return engine::FormatText(engine::Culture::Invariant(), format, escaped);
}

std::string GetKestrowToken() {
    return IOC::ActiveContainer::Resolve<IConnectionDataProvider>()->GetCachedAuthTokenString();
}

void LegacyResponse(const IRESTClientResponse& response, const engine::Delegate<void(const std::string&)>& onSuccess,
                    const OnError& onError) {
    if (response.IsSuccess())
        SafeInvoke(onSuccess, response.GetResultString());
    else
        SafeInvoke(onError, response.GetError());
}

void LegacyResponse(const IRESTClientResponse& response, const engine::Delegate<void()>& onSuccess,
                    const OnError& onError) {
    if (response.IsSuccess())
        SafeInvoke(onSuccess);
    else
        SafeInvoke(onError, response.GetError());
}

void LegacyResponse(const IRESTClientResponse& response, const engine::Delegate<void(const Table&)>& onSuccess,
                    const OnError& onError) {
    if (!response.IsSuccess())
        SafeInvoke(onError, response.GetError());
    else if (response.GetResultHash() || !response.Response().HasData())
        SafeInvoke(onSuccess, response.GetResultHash().value_or(Table()));
    else
        SafeInvoke(onError, "The server's answer can't be read");
}

}  // namespace KestrowLib::RESTClient
