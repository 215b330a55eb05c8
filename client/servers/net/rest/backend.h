#pragma once

#include <string>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/servers/net/rest/rest_client_service.h"
#include "client/servers/net/rest/server_response_handler.h"
#include "engine/data/json.h"
#include "engine/web/web_request.h"

/// Calls of the backend that are awaited, the way to reach it from new code:
///   engine::Task<> PetScreen::Load() {
///       try {
///           Show(co_await Backend::Get<std::vector<Pet>>("/pets", {}, BackendWebService::McPets));
///       } catch (const RestResponseException& error) {
///           ShowProblem(error.what());
///       }
///   }
/// What T may be, FromJson tells; leave it out when only success counts. A method's coroutine ends with its object, so
/// an answer never reaches a dead screen. Texts from outside go into a path by RESTClient::MakePath. A call fails with
/// a RestResponseException (which can tell "not found" and "too little money"), also when the answer is no T. Once its
/// player has gone it fails with a PlayerGoneException, whatever the answer: nobody compares accounts by hand.
namespace KestrowLib::Backend {

/// Whose the answer is.
enum class Asker {
    Player,  ///< of whoever plays when the call is made
    Game,    ///< of the game itself, which logs players in and joins their accounts
};

/// Awaits what `start` gets to hand on as its completion.
template <class T, class Start>
engine::Task<T> Await(Start start, Asker asker = Asker::Player) {
    const engine::CompletionSource<T> source;
    const int player = ILoginState::Current().PlayerNumber();
    const auto completed = OnRESTRequestCompleted::Free([=](const IRESTClientResponse& response) {
        const bool isThere = asker == Asker::Game || player == ILoginState::Current().PlayerNumber();
        auto answer = source;
        if (isThere)
            ServerResponseHandler().ParseResponse(answer, response);
        else
            answer.Fail(std::make_exception_ptr(Kestrow::SDK::Http::Exceptions::PlayerGoneException()));
    });
    try {
        start(IOC::ActiveContainer::Resolve<IRestClientService>().Service(), completed);
    } catch (...) {
        auto failed = source;
        failed.Fail(std::current_exception());  // such as a service whose address isn't known yet
    }
    return source.Task();
}

template <class T = VoidResponse>
engine::Task<T> Get(const std::string& path, const engine::Table& query = {},
                    BackendWebService service = BackendWebService::WebApi) {
    return Await<T>([&](auto& client, const auto& completed) { client.Get(path, query, {}, service, completed); });
}
/// For the calls with which the backend gives or begins something, though they are a Get: this one arrives once at
/// most.
template <class T>
engine::Task<T> GetOnce(const std::string& path, const engine::Table& query = {}) {
    return Await<T>([&](auto& client, const auto& completed) {
        client.Get(path, query, {{engine::ArrivesOnceHeader, ""}}, BackendWebService::WebApi, completed);
    });
}
/// For what brings the player something. The backend knows the key again: however often the call is sent with the same
/// one, it is carried out once, and has the same answer.
template <class T>
engine::Task<T> GetByKey(const std::string& key, const std::string& path, const engine::Table& query) {
    return Await<T>([&](auto& client, const auto& completed) {
        client.Get(path, query, {{"Idempotency-Key", key}}, BackendWebService::WebApi, completed);
    });
}
template <class T>
engine::Task<T> PostByKey(const std::string& key, const std::string& path, const engine::Table& query) {
    return Await<T>([&](auto& client, const auto& completed) {
        client.Post(path, query, {}, {{"Idempotency-Key", key}}, BackendWebService::WebApi, completed);
    });
}
template <class T = VoidResponse>
engine::Task<T> Post(const std::string& path, const engine::Table& query = {},
                     BackendWebService service = BackendWebService::WebApi) {
    return Await<T>([&](auto& client, const auto& completed) { client.Post(path, query, {}, {}, service, completed); });
}
template <class T = VoidResponse>
engine::Task<T> PostJson(const std::string& path, const engine::Value& body,
                         BackendWebService service = BackendWebService::WebApi) {
    return Await<T>([&](auto& client, const auto& completed) {
        client.Post(path, {}, engine::WriteJson(body).value(), {}, service, completed);
    });
}
/// For the game itself: a Post that changes nothing, or nothing more when it arrives twice. Others wait for a line of
/// their own, which costs a phone a moment; this one takes a line that is open already.
template <class T>
engine::Task<T> Ask(const std::string& path, const std::optional<engine::Table>& body = {}) {
    const auto start = [&](auto& client, const auto& completed) {
        const auto data = body ? engine::WriteJson(*body) : std::nullopt;
        client.Post(path, {}, data, {{"Idempotency-Key", ""}}, BackendWebService::WebApi, completed);
    };
    return Await<T>(start, Asker::Game);
}
template <class T = VoidResponse>
engine::Task<T> Form(const std::string& path, const engine::Table& fields, Asker asker = Asker::Player) {
    return Await<T>([&](auto& client,
                        const auto& completed) { client.Form(path, fields, {}, BackendWebService::WebApi, completed); },
                    asker);
}
template <class T = VoidResponse>
engine::Task<T> Put(const std::string& path, const engine::Table& query = {},
                    BackendWebService service = BackendWebService::WebApi) {
    return Await<T>([&](auto& client, const auto& completed) { client.Put(path, query, {}, service, completed); });
}
template <class T = VoidResponse>
engine::Task<T> Delete(const std::string& path, const engine::Table& query = {},
                       BackendWebService service = BackendWebService::WebApi) {
    return Await<T>([&](auto& client, const auto& completed) { client.Delete(path, query, {}, service, completed); });
}

}  // namespace KestrowLib::Backend
