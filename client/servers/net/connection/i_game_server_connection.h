#pragma once

#include <optional>

#include "client/base/core/ioc/service.h"
#include "client/base/core/neighbours/request_error.h"
#include "client/base/core/react/event.h"

namespace KestrowLib {

/// The player's session with the game server, a step at a time. Each step answers once: with nothing when it worked,
/// else with what went wrong. A second call of the same step takes the place of the first.
class IGameServerConnection : public IOC::IService {
public:
    using OnCompleted = engine::Delegate<void(const std::optional<RequestError>&)>;
    template <class... Args>
    using Event = Kestrow::SDK::React::Event<Args...>;

    /// With the number of the game's version, which the server wants to know. Before the first login.
    virtual void Init(std::int32_t gameVersion) = 0;

    /// To the server that the backend chose.
    virtual void Connect(OnCompleted onCompleted) = 0;
    /// Ends with the player's variables: from then on the server serves the player.
    virtual void Login(OnCompleted onCompleted) = 0;
    virtual void Logout(OnCompleted onCompleted) = 0;
    virtual void Disconnect(OnCompleted onCompleted) = 0;

    /// Connected and not yet logged in.
    virtual bool IsConnected() = 0;
    virtual bool IsConnectedAndLoggedIn() = 0;

    /// With the outcome of every attempt to connect.
    Event<const std::optional<RequestError>&> OnConnectionEvent;
    Event<> OnConnectionLostEvent;
    /// The line broke, and the client tries to go on with the session.
    Event<> OnConnectionRetryEvent;
    Event<> OnConnectionResumeEvent;
    Event<> OnLogoutEvent;
    Event<> OnPingPongEvent;
};

}  // namespace KestrowLib
