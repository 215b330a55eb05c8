#pragma once

#include <string>

#include "client/servers/net/rest/rest_client.h"
#include "engine/culture/date_time.h"

/// The time on the backend's clocks. One of the two callbacks is called.
namespace KestrowLib::TimeNowApiRequests {

using OnTable = engine::Delegate<void(const engine::Table&)>;
using OnTimes = engine::Delegate<void(engine::DateTime utc, engine::DateTime cet, engine::DateTime backend)>;
using OnOffset = engine::Delegate<void(engine::DateTime utc, int cetOffsetHours)>;

/// As the server writes it: "utc", "cet" and "backend". An empty format leaves the form of the dates to the server.
void GetTimeNow(const std::string& format, OnTable onSuccess, RESTClient::OnError onError);
void GetTimeNow(const std::string& format, OnTimes onSuccess, RESTClient::OnError onError);
/// How far Central European Time is ahead, in whole hours.
void GetUtcNowAndCETOffset(const std::string& format, OnOffset onSuccess, RESTClient::OnError onError);
inline void GetUtcNowAndCETOffset(OnOffset onSuccess, RESTClient::OnError onError) {
    GetUtcNowAndCETOffset({}, std::move(onSuccess), std::move(onError));
}

}  // namespace KestrowLib::TimeNowApiRequests
