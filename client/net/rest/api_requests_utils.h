#pragma once

#include <string>

#include "client/core/neighbours/i_loading_popup.h"
#include "client/net/rest/rest_client.h"
#include "client/net/rest/server_response_handler.h"

/// Calls of the backend that the player waits for: the loading popup is there until the answer has come. See FromJson
/// for the results.
namespace KestrowLib::APIRequestsUtils {

/// Hides the popup, then ends the task.
template <class T>
OnRESTRequestCompleted Finish(const engine::CompletionSource<T>& source) {
    return OnRESTRequestCompleted::Free([source](const IRESTClientResponse& response) {
        ILoadingPopup::Current().HideLoadingPopup();
        ServerResponseHandler().ParseResponse(source, response);
    });
}

template <class T>
engine::Task<T> Get(const std::string& extraUrl, BackendWebService webService, const engine::Table& extraParams = {}) {
    const engine::CompletionSource<T> source;
    RESTClient::Get(extraUrl, extraParams, {}, webService, Finish(source));
    ILoadingPopup::Current().ShowLoadingPopup();
    return source.Task();
}

template <class T>
engine::Task<T> Post(const std::string& extraUrl, BackendWebService webService, const engine::Table& extraParams = {}) {
    const engine::CompletionSource<T> source;
    RESTClient::Post(extraUrl, extraParams, {}, {}, webService, Finish(source));
    ILoadingPopup::Current().ShowLoadingPopup();
    return source.Task();
}

}  // namespace KestrowLib::APIRequestsUtils
