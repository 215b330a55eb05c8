#pragma once

#include <functional>
#include <initializer_list>
#include <string>

#include "client/servers/net/http/backend_web_service.h"
#include "client/servers/net/rest/rest_client_response.h"

namespace KestrowLib {

/// Calls the backend. A call is a path on one of its services, and answers once:
///   RESTClient::Get("/user/config", {{"property", name}}, {}, BackendWebService::WebApi,
///                   OnRESTRequestCompleted::Of<&UserConfig::OnLoaded>(this));
/// A service whose address isn't known yet throws here, and nobody is called. Newer code makes a ServerRequest.
namespace RESTClient {

void Get(const std::string& path, const engine::Table& extraParams = {}, const engine::Table& headers = {},
         BackendWebService webService = BackendWebService::WebApi, OnRESTRequestCompleted onCompleted = {});
/// `data` is JSON; without it nothing is sent but the query.
void Post(const std::string& path, const engine::Table& extraParams = {}, std::optional<std::string> data = {},
          const engine::Table& headers = {}, BackendWebService webService = BackendWebService::WebApi,
          OnRESTRequestCompleted onCompleted = {});
void Form(const std::string& path, const engine::Table& formData = {}, const engine::Table& headers = {},
          BackendWebService webService = BackendWebService::WebApi, OnRESTRequestCompleted onCompleted = {});
void Put(const std::string& path, const engine::Table& extraParams = {}, const engine::Table& headers = {},
         BackendWebService webService = BackendWebService::WebApi, OnRESTRequestCompleted onCompleted = {});
void Delete(const std::string& path, const engine::Table& extraParams = {}, const engine::Table& headers = {},
            BackendWebService webService = BackendWebService::WebApi, OnRESTRequestCompleted onCompleted = {});

/// The path with texts from outside in its numbered places: "/items/{0}/buy". Each stays one piece of the path,
/// whatever it holds. Throws an engine::EngineException for an empty one and for "." and "..", which would change the
/// call.
std::string MakePath(std::string_view format, std::initializer_list<std::string_view> segments);

/// The login that the backend gave this player; empty without one.
std::string GetKestrowToken();

// For completions in two halves. What a callback throws is logged.

using OnError = engine::Delegate<void(const std::string& error)>;

void LegacyResponse(const IRESTClientResponse& response, const engine::Delegate<void(const std::string&)>& onSuccess,
                    const OnError& onError);
void LegacyResponse(const IRESTClientResponse& response, const engine::Delegate<void()>& onSuccess,
                    const OnError& onError);
/// An answer that holds no JSON object, though it isn't empty, is an error.
void LegacyResponse(const IRESTClientResponse& response, const engine::Delegate<void(const engine::Table&)>& onSuccess,
                    const OnError& onError);

}  // namespace RESTClient
}  // namespace KestrowLib
