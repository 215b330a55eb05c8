#include "client/servers/net/http/web_request_factory.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/servers/net/http/backend_web_service_endpoint_resolver_service.h"
#include "client/servers/net/http/engine_web_request_impl.h"
#include "client/servers/net/http/http_utils.h"
#include "client/servers/net/http/web_client_request_impl.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::ToPostBody;
using IOC::ActiveContainer;
using RequestPtr = std::shared_ptr<IWebRequest>;

constexpr std::size_t LongestLoggedBody = 1000;

/// Headers that tell nothing of the player. Any other may be a secret, whatever its server calls it.
constexpr std::string_view HarmlessHeaders =
    " accept accept-encoding accept-language accept-ranges age cache-control connection content-encoding "
    "content-language content-length content-type date etag expires last-modified retry-after server "
    "transfer-encoding user-agent vary kw-agent kw-country kw-device kw-environment kw-gamename kw-gameversion ";

std::string HeadersForLog(const engine::Table& headers) {
    engine::Table shown;
    for (const auto& [name, value] : headers) {
        const bool isHarmless = HarmlessHeaders.find(" " + engine::FoldCase(name) + " ") != std::string_view::npos;
        shown.Set(name, isHarmless ? value : engine::Value("hidden"));
    }
    return ToPostBody(shown);
}

bool IsBackend(const std::string& url) {
    return ActiveContainer::HasContainers() &&
           ActiveContainer::Resolve<IBackendWebServiceEndpointResolverService>()->IsSecureUrl(url);
}

void LogStart(const IWebRequest& request) {
    KWLog::L(CommonLogCategories::HTTPVerbose)("[{0}:{1}] ==> {2} (Headers;{3})", request.Method, request.Uuid,
                                               HttpUtils::HidePrivateQuery(request.Url),
                                               [&] { return HeadersForLog(request.Headers); });
}

void LogEnd(const IWebRequest& request, const WebResponse& response) {
    if (!KWLog::IsEnabled(CommonLogCategories::HTTPVerbose)) return;
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - request.StartTime).count();
    const double shown = std::floor(seconds * 1000) / 1000;
    const bool isFile = request.Method == HTTPMethod::DOWNLOAD;
    const std::string headers = HeadersForLog(response.Headers()), url = HttpUtils::HidePrivateQuery(request.Url);
    if (response.HasError())
        KWLog::E(CommonLogCategories::HTTPVerbose)(
            "[{0}:{1}] ({2}s) <== {3}, {4} | {5} (Headers;{6})", request.Method, request.Uuid, shown, url,
            response.Error(), isFile ? "<file>" : response.Data().substr(0, LongestLoggedBody), headers);
    else
        KWLog::L(CommonLogCategories::HTTPVerbose)("[{0}:{1}] ({2}s) <== {3} | {4} (Headers;{5})", request.Method,
                                                   request.Uuid, shown, url, isFile ? "<file>" : "<hidden>", headers);
}

RequestPtr Create(HTTPMethod method, const std::string& url, const engine::Table& headers = {}) {
    static std::int32_t nextUUID = 0;
    const bool hasHeaders = method != HTTPMethod::HEAD && method != HTTPMethod::DOWNLOAD;
    engine::Table sent = hasHeaders ? WebRequestFactory::GenerateHeaders(url, headers) : engine::Table();
    RequestPtr request;
    if (engine::Application::IsPlaying())
        request = std::make_shared<EngineWebRequestImpl>(nextUUID++, method, url, std::move(sent));
    else
        request = std::make_shared<WebClientRequestImpl>(nextUUID++, method, url, std::move(sent));
    LogStart(*request);
    return request;
}

IWebRequest::Completion Finish(const RequestPtr& request, IWebRequest::Completion onCompleted) {
    return [request, onCompleted = std::move(onCompleted)](const WebResponse& response) {
        using namespace Kestrow::SDK::Profiling;
        ScriptProfiler::Create<HTTPStat>().Add(StatHandle::Clock::now() - request->StartTime);
        LogEnd(*request, response);
        if (request->Method == HTTPMethod::GET && response.HasError())
            KWLog::E(CommonLogCategories::HTTP)("Error on GET request, result:{0}",
                                                response.Data().substr(0, LongestLoggedBody));
        onCompleted(response);
    };
}

/// Those that are known by the time something fails stay.
void AddConnectionHeaders(engine::Table& headers) {
    const auto add = [&headers](const char* name, const std::string& value) {
        if (!value.empty()) headers.Set(name, value);
    };
    const auto connection = ActiveContainer::Resolve<IConnectionDataProvider>();
    add("kw-session", connection->SessionId());
    add("kw-country", connection->CountryCode());
    add("kw-deviceid", connection->KestrowDeviceId());
    const std::string token = connection->GetCachedAuthTokenString();
    if (!token.empty()) add("Authorization", "Bearer " + token);
}

}  // namespace

void WebRequestFactory::Get(const std::string& url, Completion onCompleted, const engine::Table& headers, int timeout) {
    const RequestPtr request = Create(HTTPMethod::GET, url, headers);
    request->Get(Finish(request, std::move(onCompleted)), timeout);
}

void WebRequestFactory::Post(const std::string& url, Completion onCompleted, const std::string& data,
                             const engine::Table& headers, int timeout) {
    const RequestPtr request = Create(HTTPMethod::POST, url, headers);
    request->Post(Finish(request, std::move(onCompleted)), data, timeout);
}

void WebRequestFactory::Form(const std::string& url, Completion onCompleted, const engine::Table& fields,
                             const engine::Table& headers, int timeout) {
    const RequestPtr request = Create(HTTPMethod::FORM, url, headers);
    request->Form(Finish(request, std::move(onCompleted)), fields, timeout);
}

void WebRequestFactory::Head(const std::string& url, Completion onCompleted) {
    const RequestPtr request = Create(HTTPMethod::HEAD, url);
    request->Head(Finish(request, std::move(onCompleted)));
}

void WebRequestFactory::Download(const std::string& url, const engine::WebFile& file, Completion onCompleted,
                                 IWebRequest::Progress onProgress) {
    const RequestPtr request = Create(HTTPMethod::DOWNLOAD, url);
    request->Download(file, Finish(request, std::move(onCompleted)), std::move(onProgress));
}

engine::Table WebRequestFactory::GenerateHeaders(const std::string& url, const engine::Table& headers) {
    if (!engine::Application::IsPlaying()) return {};
    engine::Table all = IsBackend(url) ? GenerateDefaultHeaders() : engine::Table();
    for (const auto& [name, value] : headers)
        all.Set(name, value.IsNothing() ? "" : Kestrow::SDK::Extensions::ConvertToText(value));
    return all;
}

engine::Table WebRequestFactory::GenerateDefaultHeaders() {
    const IProjectSettings& settings = IProjectSettings::Current();
    engine::Table headers{
        {"kw-gameversion", std::to_string(settings.GetGameVersion())},
        {"kw-gamename", settings.GetGameName()},
        {"kw-environment", settings.GetEnvironmentLabel()},
        {"kw-agent", "NATIVE"},
        {"kw-device", settings.GetDeviceLabel()},
        {"Accept-Language", ILocales::Current().CI().Name()},
        {"kw-tzoffset", TimeUtils::GetUtcOffset()},
    };
    try {
        AddConnectionHeaders(headers);
    } catch (...) {
        KWLog::F(CommonLogCategories::Connection, std::current_exception())(
            "Failed to set connection headers for HTTP call. Call will proceed without them.");
    }
    return headers;
}

}  // namespace KestrowLib
