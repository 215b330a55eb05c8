#pragma once

#include <memory>
#include <optional>
#include <string>

#include "client/servers/net/http/backend_web_service.h"
#include "client/servers/net/http/http_method.h"
#include "client/servers/net/rest/rest_client_response.h"

namespace KestrowLib {

/// One call of the backend. Use RESTClient to make it.
class RESTClientRequest : public std::enable_shared_from_this<RESTClientRequest> {
public:
    /// For a FORM `extraParams` are its fields, else they go into the query. Throws when the service has no address.
    RESTClientRequest(std::string path, HTTPMethod method, BackendWebService webService, engine::Table extraParams,
                      std::optional<std::string> data, engine::Table headers, OnRESTRequestCompleted onCompleted);

    /// Calls back once, whatever happens.
    void Send();

    const std::string Path;
    const BackendWebService WebService;
    const HTTPMethod Method;
    const engine::Table ExtraParams;
    const std::optional<std::string> Data;  ///< JSON
    engine::Table Headers;

private:
    void ProcessResponse(const WebResponse& response);

    std::string url_;
    OnRESTRequestCompleted onCompleted_;
};

}  // namespace KestrowLib
