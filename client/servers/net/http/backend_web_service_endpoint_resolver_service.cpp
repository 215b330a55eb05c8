#include "client/servers/net/http/backend_web_service_endpoint_resolver_service.h"

#include "client/base/core/neighbours/i_backend_endpoints.h"
#include "engine/web/web_address.h"

namespace KestrowLib {
namespace {

const BackendWebServiceData Services[] = {
    {BackendWebService::WebApi, "web"},         {BackendWebService::McMiniGames, "mc-minigames"},
    {BackendWebService::McPets, "mc-pets"},     {BackendWebService::McTandrelRudivirod, "mc-tandrelrudivirod"},
    {BackendWebService::VeZavera, "mc-avatar"},
};

}  // namespace

const BackendWebServiceData* BackendWebServiceData::Get(BackendWebService type) {
    for (const auto& service : Services)
        if (service.Type == type) return &service;
    return nullptr;
}

const BackendWebServiceData* BackendWebServiceData::Get(std::string_view name) {
    for (const auto& service : Services)
        if (service.Name == name) return &service;
    return nullptr;
}

void IBackendWebServiceEndpointResolverService::Describe(
    engine::ClassBuilder<IBackendWebServiceEndpointResolverService>& type) {
    // Requests are sent before the application has registered anything.
    type.With(IOC::ServiceAttribute().Null<BackendWebServiceEndpointResolverService>());
}

std::string BackendWebServiceEndpointResolverService::ResolveEndpoint(BackendWebService service) const {
    const auto* data = BackendWebServiceData::Get(service);
    const std::string name = data ? data->Name : "";
    const engine::Table endpoints = IBackendEndpoints::Current().Endpoints();
    if (const auto* url = endpoints[name].If<std::string>()) return *url;
    throw engine::MissingReferenceException("The endpoint for the service " + name +
                                            " is not defined in the Global Properties");
}

const BackendWebServiceData* BackendWebServiceEndpointResolverService::FindServiceFromUrl(
    const std::string& url) const {
    const auto address = engine::WebAddress::Parse(url);
    if (!address) return nullptr;
    for (const auto& [name, base] : IBackendEndpoints::Current().Endpoints()) {
        const auto* text = base.If<std::string>();
        const auto endpoint = text ? engine::WebAddress::Parse(*text) : std::nullopt;
        if (endpoint && endpoint->Holds(*address)) return BackendWebServiceData::Get(name);
    }
    return nullptr;
}

}  // namespace KestrowLib
