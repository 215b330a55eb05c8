#pragma once

#include <optional>
#include <vector>

#include "client/match/board/feedback/movement_indicator.h"
#include "client/match/board/input/board_input.h"
#include "client/match/board/pieces/pawn_elements_provider.h"
#include "client/match/board/positions/square_position_provider.h"
#include "client/match/model/providers/available_movements_provider.h"
#include "client/match/turn/dice/dice_index_provider.h"

namespace TandrelRudivirod::Presentation {

/// Shows where the chosen pawn can go: lights up the squares and puts a sign beside each. One sign for each combination
/// of dice.
class BoardFeedback : public Actor {
public:
    static void Describe(ClassBuilder<BoardFeedback>& type);

    /// The indicators that can be tapped now.
    std::vector<MovementIndicator*> ShownIndicators() const;

protected:
    void OnStart() override;

private:
    void OnSelectedPawn(const Domain::Signals::Game::SelectedPawnSignal& signal);
    void OnSelectablePawns(const Domain::Signals::Game::SelectablePawnsSignal& signal);
    void OnPrepareRoll(const Domain::Signals::Game::PrepareRollDiceSignal&) { Clear(); }
    void OnMovedPawn(const Domain::Signals::Game::EnterMovementSignal&) { Clear(); }
    void OnEndedTurn(const Domain::Signals::Game::EndedTurnSignal&) { Clear(); }
    void OnBridge(const Domain::Signals::Game::BoardBridgeHighlightSignal& signal);
    void OnCancelled() { Clear(); }

    /// What the signs leave free, in the world.
    std::optional<engine::Rect> SaveZoneOf(const Domain::Models::PawnId& pawn) const;
    void Offer(const std::vector<Domain::Models::Movement>& movements, const std::optional<engine::Rect>& saveZone);
    void PlaceIndicator(MovementIndicator& indicator, const BoardPiece& piece,
                        const std::optional<engine::Rect>& saveZone) const;
    MovementIndicator& Indicator(std::size_t index);
    void Clear();

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<IBoardInput> input_;
    ServiceBridge<Domain::Board::ISquarePositionProvider> positions_;
    ServiceBridge<Domain::Providers::IAvailableMovementsProvider> movements_;
    ServiceBridge<Domain::Providers::IDiceIndexProvider> diceIndex_;
    ServiceBridge<Domain::Providers::IPawnElementsProvider> pawns_;

    std::shared_ptr<const SceneObject> template_;
    std::vector<Ref<MovementIndicator>> pool_;
    IBoardInput::Items shown_;
    std::vector<Ref<BoardPiece>> lit_;
    std::shared_ptr<Domain::Models::DiceRollToMovement> offered_;
};

}  // namespace TandrelRudivirod::Presentation
