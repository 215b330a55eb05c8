#pragma once

#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/loading_cover.h"

/// Calls of the backend that the player waits for: the loading popup is there until the answer has come.
namespace KestrowLib::APIRequestsUtils {

template <class T>
engine::Task<T> WhileLoading(engine::Task<T> answer) {
    const LoadingCover cover;
    co_return co_await answer;
}

template <class T>
engine::Task<T> Get(const std::string& extraUrl, BackendWebService webService, const engine::Table& extraParams = {}) {
    return WhileLoading(Backend::Get<T>(extraUrl, extraParams, webService));
}

template <class T>
engine::Task<T> Post(const std::string& extraUrl, BackendWebService webService, const engine::Table& extraParams = {}) {
    return WhileLoading(Backend::Post<T>(extraUrl, extraParams, webService));
}

}  // namespace KestrowLib::APIRequestsUtils
