#pragma once

#include <array>
#include <optional>
#include <string>
#include <tuple>
#include <type_traits>
#include <utility>

#include "client/base/core/ioc/active_container.h"
#include "client/servers/net/facade/i_game_server_client.h"

namespace KestrowLib {

/// What a parameter of a request is called.
struct RequestKey {
    constexpr RequestKey(const char* key) : name(key) {}
    constexpr RequestKey(const char* key, bool isLeftOut) : name(key), isLeftOutWhenEmpty(isLeftOut) {}

    const char* name;
    bool isLeftOutWhenEmpty = false;
};

/// A parameter that is left out when it says nothing: an empty text, or a number that isn't above 0.
constexpr RequestKey IfAny(const char* key) { return {key, true}; }

/// Whom a request concerns.
enum class RequestTarget {
    Zone,
    Room  ///< the room joined last; without one nothing is sent
};

/// The one way out for requests that wait for no answer. False when it didn't leave: there is no line, or no room.
bool SendGameRequest(const std::string& command, const engine::GameServerObject& parameters = {},
                     RequestTarget target = RequestTarget::Zone);

/// A request to the game server as data: its command, and the names and exact types of its parameters.
///   inline constexpr GameRequest<std::int64_t, std::string> RequestBasicVariables{
///       "lobby.basicVariables", {"id", IfAny("z")}};
///   if (!RequestBasicVariables(account)) …            // didn't leave
///   const auto answer = co_await RequestBasicVariables.Ask(account);
/// Values at the end that aren't given are empty; an empty std::optional is left out.
template <class... Values>
struct GameRequest {
    const char* command;
    std::array<RequestKey, sizeof...(Values)> keys;
    RequestTarget target = RequestTarget::Zone;

    template <class... Given>
    bool operator()(const Given&... given) const {
        return SendGameRequest(command, Params(given...), target);
    }

    /// For who needs the answer to this very request.
    template <class... Given>
    engine::Task<AsyncExtensionRequestResult> Ask(const Given&... given) const {
        auto& server = IGameServerClient::Current();
        return target == RequestTarget::Zone ? server.Ask(command, Params(given...))
                                             : server.AskRoom(command, Params(given...));
    }

    template <class... Given>
    requires(sizeof...(Given) <= sizeof...(Values)) engine::GameServerObject Params(const Given&... given)
    const {
        std::tuple<Values...> values{};
        SetFirst(values, std::index_sequence_for<Given...>(), given...);
        engine::GameServerObject parameters;
        [[maybe_unused]] std::size_t place = 0;
        std::apply([&](const Values&... value) { (Put(parameters, keys[place++], value), ...); }, values);
        return parameters;
    }

private:
    template <std::size_t... Places, class... Given>
    static void SetFirst([[maybe_unused]] std::tuple<Values...>& values, std::index_sequence<Places...>,
                         const Given&... given) {
        ((std::get<Places>(values) = given), ...);
    }
    template <class T>
    static void Put(engine::GameServerObject& parameters, RequestKey key, const T& value) {
        if (!key.isLeftOutWhenEmpty || SaysSomething(value)) parameters.Put(key.name, value);
    }
    template <class T>
    static void Put(engine::GameServerObject& parameters, RequestKey key, const std::optional<T>& value) {
        if (value) parameters.Put(key.name, *value);
    }
    template <class T>
    static bool SaysSomething(const T& value) {
        if constexpr (std::is_arithmetic_v<T>)
            return value > T();
        else
            return !value.empty();
    }
};

}  // namespace KestrowLib
