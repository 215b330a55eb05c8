/*
 * Gives two services of the turn flow a null implementation, named in the service attribute that
 * their interfaces describe themselves with. Both keep no state.
 */
#include "client/match/model/neighbours/i_auto_move_data_transport.h"
#include "client/match/model/neighbours/i_game_state_machine.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {
namespace {

class NullGameStateMachine : public IGameStateMachine {
public:
    void StartMatch() override {}
};

class NullAutoMoveDataTransport : public IAutoMoveDataTransport {
public:
    bool IsInAutoMove() const override { return false; }
    // The flag is dropped: IsInAutoMove still answers false after SetIsInAutoMove(true).
    void SetIsInAutoMove(bool) override {}
};

}  // namespace

void IGameStateMachine::Describe(engine::ClassBuilder<IGameStateMachine>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<NullGameStateMachine>());
}

void IAutoMoveDataTransport::Describe(engine::ClassBuilder<IAutoMoveDataTransport>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<NullAutoMoveDataTransport>());
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
