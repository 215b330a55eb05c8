/*
 * Declares the requests in three layers. CommonRequest holds the server connection and the calls
 * that are still open, and cancels these when it is disposed. StateMachineCommonRequest adds the
 * check whether the server waits for a command of the turn. The concrete classes on top only
 * choose the state to check and the call to send, apart from AcceptDiceRequest, which also
 * remembers its task, and MoveRequest, which also reacts to the answer.
 */
#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/model/neighbours/i_auto_move_data_transport.h"
#include "client/match/model/providers/config_provider.h"
#include "client/match/model/providers/status_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/model/requests/pending_calls.h"
#include "client/match/model/service/i_game_service_controller.h"
#include "engine/base/disposable.h"

// The requests of i_game_room_requests.h, for those who register them.

namespace KestrowLib::IOC {
class BucketBuilder;
}

namespace TandrelRudivirod::Domain::Requests {

template <class Service>
using Bridge = KestrowLib::IOC::ServiceBridge<Service>;

// TRequest is the interface under which the request is registered, so each instantiation is a base
// class of its own.
template <class TRequest>
class CommonRequest : public TRequest, public engine::IDisposable {
public:
    static void Describe(engine::ClassBuilder<CommonRequest>& type) { type.Inject(&CommonRequest::game_); }

    // Ends the waiting tasks as cancelled; the commands themselves have already gone out and may
    // still take effect on the server.
    void CancelAllPending() override { calls_.CancelAll(); }
    void Dispose() override { CancelAllPending(); }

protected:
    using Callback = PendingCalls::Callback;

    Bridge<GameFramework::IGameServiceController> game_;
    PendingCalls calls_;
};

/// For the commands of a turn, which make sense only while the server waits for them.
template <class TRequest>
class StateMachineCommonRequest : public CommonRequest<TRequest> {
public:
    // Base brings in the injection of game_; a derived class with a Describe of its own has to
    // name this class in the same way.
    static void Describe(engine::ClassBuilder<StateMachineCommonRequest>& type) {
        type.template Base<CommonRequest<TRequest>>()
            .Inject(&StateMachineCommonRequest::status_)
            .Inject(&StateMachineCommonRequest::autoMove_);
    }

protected:
    // Both have to hold: in MOVING, a move is still held back while an auto move runs.
    bool IsExpected(Models::GameStateType state) const {
        return !autoMove_->IsInAutoMove() && status_->IsInState(state);
    }

private:
    Bridge<Providers::IStatusProvider> status_;
    Bridge<StateMachines::Game::IAutoMoveDataTransport> autoMove_;
};

// Reset has to be called for each new roll, or the task of the former roll answers for it.
class AcceptDiceRequest : public StateMachineCommonRequest<IAcceptDiceRequest> {
public:
    engine::Task<bool> SendAsync(int diceIndex) override;
    void Reset() override { sent_.reset(); }
    void Dispose() override;

private:
    // Empty until the first request after a Reset.
    std::optional<engine::Task<bool>> sent_;  ///< for this roll
};

class RolledDiceRequest : public StateMachineCommonRequest<IRolledDiceRequest> {
public:
    static void Describe(engine::ClassBuilder<RolledDiceRequest>& type);
    engine::Task<bool> SendAsync() override;

private:
    // Tells whether re-rolls are enabled.
    Bridge<Providers::IConfigProvider> config_;
};

class MoveRequest : public StateMachineCommonRequest<IMoveRequest> {
public:
    static void Describe(engine::ClassBuilder<MoveRequest>& type);
    engine::Task<bool> SendAsync(MoveRequestData data) override;

private:
    void OnAnswered(bool isAccepted);

    // Gives the current game mode, which may be none by the time the answer comes.
    Bridge<GameFramework::IGameModeLoader> modes_;
};

class EndTurnRequest : public StateMachineCommonRequest<IEndTurnRequest> {
public:
    engine::Task<bool> SendAsync() override;
};

class ManualAbsentRequest : public CommonRequest<IManualAbsentRequest> {
public:
    engine::Task<bool> SendAsync(bool isAbsent) override;
};

class AcceptWinRequest : public CommonRequest<IAcceptWinRequest> {
public:
    engine::Task<bool> SendAsync(bool accept) override;
};

class PlayGameRequest : public CommonRequest<IPlayGameRequest> {
public:
    engine::Task<bool> SendAsync(PlayGameRequestData data) override;
};

class ExitGameRequest : public CommonRequest<IExitGameRequest> {
public:
    engine::Task<bool> SendAsync(bool notPlaying) override;
};

class DestroyRookieRequest : public CommonRequest<IDestroyRookieRequest> {
public:
    engine::Task<bool> SendAsync() override;
};

/// Adds the requests that live as long as one match; the others serve all matches.
void AddMatchRequests(KestrowLib::IOC::BucketBuilder& services);

}  // namespace TandrelRudivirod::Domain::Requests
