#pragma once

#include <map>
#include <string>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/servers/net/rest/i_server_request.h"
#include "client/servers/net/rest/rest_client_service.h"
#include "client/servers/net/rest/server_response_handler.h"
#include "engine/base/disposable.h"

namespace KestrowLib {

/// Base of the requests whose answer is awaited as a T, see FromJson:
///   class BuyItemRequest : public IBuyItemRequest, public ServerRequest<Purchase> {
///       engine::Task<Purchase> SendAsync(BuyItemData item) override {
///           return PostRequest(RESTClient::MakePath("/items/{0}/buy", {item.id}), {{"currency", item.currency}});
///       }
///   };
/// The task fails with a RestResponseException, and with a PlayerGoneException once its player has gone. Pending ones
/// are cancelled when the request object ends.
template <class T>
class ServerRequest : public engine::IDisposable {
public:
    void CancelAllPending() {
        for (auto& [id, source] : std::exchange(pending_, {})) source.Cancel();
    }
    void Dispose() override { CancelAllPending(); }

protected:
    ServerRequest(IOC::ServiceBridge<IRestClientService> restClientService,
                  IOC::ServiceBridge<IServerResponseHandler> serverResponseHandler,
                  BackendWebService webService = BackendWebService::WebApi)
        : restClientService_(std::move(restClientService)),
          serverResponseHandler_(std::move(serverResponseHandler)),
          webService_(webService) {}

    // The parameters go into the query of both: texts, or lists of texts. They throw for any others, and when the
    // service has no address.

    engine::Task<T> GetRequest(const std::string& urlPath, const engine::Table& extraParams = {}) {
        return DoAsyncRequest([&](OnRESTRequestCompleted onCompleted) {
            restClientService_->Get(urlPath, extraParams, {}, webService_, std::move(onCompleted));
        });
    }
    engine::Task<T> PostRequest(const std::string& urlPath, const engine::Table& extraParams = {}) {
        return DoAsyncRequest([&](OnRESTRequestCompleted onCompleted) {
            restClientService_->Post(urlPath, extraParams, {}, {}, webService_, std::move(onCompleted));
        });
    }

    /// None for a success. Override it to tell more failures apart.
    virtual std::exception_ptr EvalResponseException(const IRESTClientResponse& response) const {
        return RestClientErrorParser::ParseException(response);
    }

private:
    template <class Start>
    engine::Task<T> DoAsyncRequest(Start start) {
        const int id = ++lastId_;
        const engine::Task<T> task = pending_[id].Task();
        const int player = ILoginState::Current().PlayerNumber();
        try {
            start({*this, [=, this](const IRESTClientResponse& response) { ProcessResponse(id, player, response); }});
        } catch (...) {
            pending_.erase(id);
            throw;
        }
        return task;
    }
    void ProcessResponse(int id, int player, const IRESTClientResponse& response) {
        auto pending = pending_.extract(id);  // whoever awaits it may end this object
        if (!pending) return;
        if (player != ILoginState::Current().PlayerNumber()) {
            pending.mapped().Fail(std::make_exception_ptr(Kestrow::SDK::Http::Exceptions::PlayerGoneException()));
            return;
        }
        const auto evaluate = [this](const IRESTClientResponse& answer) { return EvalResponseException(answer); };
        serverResponseHandler_->ParseResponse(pending.mapped(), response, evaluate);
    }

    IOC::ServiceBridge<IRestClientService> restClientService_;
    IOC::ServiceBridge<IServerResponseHandler> serverResponseHandler_;
    BackendWebService webService_;
    std::map<int, engine::CompletionSource<T>> pending_;
    int lastId_ = 0;
};

}  // namespace KestrowLib
