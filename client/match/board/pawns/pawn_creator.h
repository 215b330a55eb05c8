#pragma once

#include <memory>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/board/input/board_input.h"
#include "client/match/board/pawns/pawn_instances_provider.h"
#include "client/match/board/pawns/players_equipped_items_provider.h"
#include "client/match/model/composition/game_mode_controller.h"
#include "client/match/model/model/game_signals.h"
#include "client/match/turn/signals/turn_signals.h"

namespace TandrelRudivirod::Presentation {

class PawnView;

/// Puts all pawns of the match on the board, below its own object, and offers those to the touch that may be chosen.
/// The player's others say why they can't be while a bridge has to be opened.
class PawnCreator : public Actor {
public:
    static void Describe(ClassBuilder<PawnCreator>& type);

protected:
    void OnStart() override;

private:
    void OnStartedGame(const Domain::Signals::Game::StartedGameSignal&) { CreatePawns(); }
    void OnSelectablePawns(const Domain::Signals::Game::SelectablePawnsSignal& signal);
    void OnMovement(const Domain::Signals::Game::EnteredMovementSignal&) { input_->SetRefusedObjects({}); }
    void OnAutoMove(const Domain::Signals::Game::AutoMoveStateStartedSignal&) { input_->SetRefusedObjects({}); }
    engine::Task<> CreatePawns();
    PawnView& Create(const Domain::Models::Pawn& pawn);

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<IBoardInput> input_;
    ServiceBridge<Domain::Providers::IPlayersProvider> players_;
    ServiceBridge<Domain::Providers::IPlayersEquippedItemsProvider> equipment_;
    ServiceBridge<Domain::GameFramework::IGameModeController> match_;
    ServiceBridge<Domain::StateMachines::Pawns::IPawnInstancesProvider> instances_;

    std::shared_ptr<const SceneObject> template_;
    Ref<SceneObject> board_;  ///< the pawns are as large as its squares ask
    float pawnScale_ = 1;     ///< where the board has its own size
    std::vector<Ref<PawnView>> allPawns_;
    IBoardInput::Items selectablePawns_;
};

}  // namespace TandrelRudivirod::Presentation
