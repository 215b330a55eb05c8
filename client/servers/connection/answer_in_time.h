#pragma once

#include "client/servers/connection/connection_data_provider.h"
#include "engine/tasks/patience.h"

namespace KestrowLib {

/// Seconds after which a new question is worth more than the answer to the old one.
constexpr double LongestAnswer = 10;

/// The answer, or a ConnectionException with this code when it takes too long. What comes later is nobody's.
template <class T>
engine::Task<T> InTime(engine::Task<T> answer, RequestErrorCode onLate = RequestErrorCode::ConnectionLost) {
    const bool isThere = co_await engine::EndsWithin(LongestAnswer, answer);
    if (!isThere) throw ConnectionException({"No answer in time", onLate});
    co_return answer.Result();
}

}  // namespace KestrowLib
