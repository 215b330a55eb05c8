#include "client/servers/net/rest/time_now_api_requests.h"

#include "engine/culture/culture.h"

namespace KestrowLib::TimeNowApiRequests {
namespace {

std::optional<engine::DateTime> ReadDate(const engine::Table& answer, const char* key) {
    const auto* text = answer[key].If<std::string>();
    return text ? engine::Culture::Invariant().ParseDate(*text) : std::nullopt;
}

}  // namespace

void GetTimeNow(const std::string& format, OnTable onSuccess, RESTClient::OnError onError) {
    RESTClient::Get("/now", {{"format", format}}, {}, BackendWebService::WebApi,
                    OnRESTRequestCompleted::Free([=](const IRESTClientResponse& response) {
                        RESTClient::LegacyResponse(response, onSuccess, onError);
                    }));
}

void GetTimeNow(const std::string& format, OnTimes onSuccess, RESTClient::OnError onError) {
    const auto read = [=](const engine::Table& answer) {
        const auto utc = ReadDate(answer, "utc"), cet = ReadDate(answer, "cet"), backend = ReadDate(answer, "backend");
        if (utc && cet && backend)
            onSuccess(*utc, *cet, *backend);
        else
            onError("The server doesn't know the time");
    };
    GetTimeNow(format, OnTable::Free(read), onError);
}

void GetUtcNowAndCETOffset(const std::string& format, OnOffset onSuccess, RESTClient::OnError onError) {
    const auto read = [=](engine::DateTime utc, engine::DateTime cet, engine::DateTime) {
        onSuccess(utc, std::chrono::duration_cast<std::chrono::hours>(cet - utc).count());
    };
    GetTimeNow(format, OnTimes::Free(read), std::move(onError));
}

}  // namespace KestrowLib::TimeNowApiRequests
