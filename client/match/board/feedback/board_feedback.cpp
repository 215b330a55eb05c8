#include "client/match/board/feedback/board_feedback.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/match/board/pawns/pawn_view.h"
#include "client/match/board/pieces/board_piece.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "engine/render/camera.h"

namespace TandrelRudivirod::Presentation {

namespace Game = Domain::Signals::Game;

namespace {

bool IsOnScreen(const engine::Rect& area) {
    const auto* camera = engine::Camera::Main();
    if (!camera) return true;
    const engine::Rect view = camera->WorldView();
    return view.Contains(area.Min()) && view.Contains(area.Max());
}

}  // namespace

void BoardFeedback::Describe(ClassBuilder<BoardFeedback>& type) {
    type.Base<Actor>()
        .Inject(&BoardFeedback::signals_)
        .Inject(&BoardFeedback::input_)
        .Inject(&BoardFeedback::positions_)
        .Inject(&BoardFeedback::movements_)
        .Inject(&BoardFeedback::diceIndex_)
        .Inject(&BoardFeedback::pawns_)
        .Field("indicator", &BoardFeedback::template_);
}

void BoardFeedback::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&BoardFeedback::OnSelectedPawn>(this);
    signals_->Subscribe<&BoardFeedback::OnSelectablePawns>(this);
    signals_->Subscribe<&BoardFeedback::OnPrepareRoll>(this);
    signals_->Subscribe<&BoardFeedback::OnMovedPawn>(this);
    signals_->Subscribe<&BoardFeedback::OnEndedTurn>(this);
    signals_->Subscribe<&BoardFeedback::OnBridge>(this);
    input_->CancelPerformed.AddListener<&BoardFeedback::OnCancelled>(this);
}

void BoardFeedback::OnSelectablePawns(const Game::SelectablePawnsSignal& signal) {
    offered_ = signal.DiceRollToMovement;
    Clear();
}

void BoardFeedback::OnSelectedPawn(const Game::SelectedPawnSignal& signal) {
    if (!signal.Selected || signal.Mandatory) return;
    const auto roll = offered_ ? offered_ : movements_->GetMovementsFromDiceIndex(diceIndex_->DiceIndex);
    const auto* movements = roll ? roll->GetPossibleMovementsForPawn(signal.PawnId) : nullptr;
    Clear();
    if (movements) Offer(*movements, SaveZoneOf(signal.PawnId));
}

std::optional<engine::Rect> BoardFeedback::SaveZoneOf(const Domain::Models::PawnId& pawn) const {
    const engine::Transform* place = pawns_->GetTransform(pawn);
    const auto* view = place ? place->Object().Get<PawnView>() : nullptr;
    if (!view) return {};
    const engine::Bounds zone = view->IndicatorSaveZone().WorldBounds();
    return engine::Rect::FromCenter(zone.center.Xy(), zone.size.Xy());
}

void BoardFeedback::Offer(const std::vector<Domain::Models::Movement>& movements,
                          const std::optional<engine::Rect>& saveZone) {
    std::vector<const Domain::Models::Movement*> displayed;
    for (const auto& movement : movements) {
        const bool isNew = std::none_of(displayed.begin(), displayed.end(),
                                        [&](const auto* other) { return other->RollValues == movement.RollValues; });
        if (isNew) displayed.push_back(&movement);
    }
    for (const auto* movement : displayed) {
        BoardPiece* piece = positions_->GetBoardPiece(movement->ToSquare.SquareId);
        if (!piece) continue;
        piece->StartHighlight();
        lit_.push_back(piece);
        MovementIndicator& indicator = Indicator(shown_.size());
        indicator.SetValues(movement->RollValues, movement->HasKill());
        PlaceIndicator(indicator, *piece, saveZone);
        indicator.Show();
        shown_.push_back(&indicator);
    }
    input_->AddSelectableObjects(shown_);
}

/// On the first side of the square where it covers neither another sign nor the pawn; else on the last. Beside the
/// outer squares not every side is on the screen.
void BoardFeedback::PlaceIndicator(MovementIndicator& indicator, const BoardPiece& piece,
                                   const std::optional<engine::Rect>& saveZone) const {
    const auto placed = ShownIndicators();
    const auto put = [&](auto direction) {
        indicator.PlaceAt(piece.Transform().Position(), direction, piece.Layout().angle);
        return indicator.GetBounds2D();
    };
    auto sides = piece.Layout().directions;
    std::erase_if(sides, [&](auto direction) { return !IsOnScreen(put(direction)); });
    for (const auto direction : sides) {
        const engine::Rect area = put(direction);
        const bool isFree = !(saveZone && area.Overlaps(*saveZone)) &&
                            std::none_of(placed.begin(), placed.end(),
                                         [&](const auto* other) { return other->GetBounds2D().Overlaps(area); });
        if (isFree) return;
    }
}

MovementIndicator& BoardFeedback::Indicator(std::size_t index) {
    while (pool_.size() <= index) {
        SceneObject& made = KestrowLib::IOC::ActiveContainer::Instantiate(template_, &Object());
        made.SetName("MovementIndicator" + std::to_string(pool_.size()));
        pool_.push_back(made.Get<MovementIndicator>());
    }
    return *pool_[index];
}

void BoardFeedback::Clear() {
    for (const auto& piece : std::exchange(lit_, {}))
        if (piece) piece->StopHighlight();
    const auto shown = std::exchange(shown_, {});
    if (!shown.empty()) input_->RemoveSelectableObjects(shown);
    for (const auto& indicator : pool_)
        if (indicator) indicator->Hide();
}

void BoardFeedback::OnBridge(const Game::BoardBridgeHighlightSignal& signal) {
    BoardPiece* piece = positions_->GetBoardPiece(signal.Square);
    if (!piece || piece->IsHighlighted() == signal.Enable) return;
    piece->DrawBridgeHighlight(signal.Enable);
    auto* const audio = KestrowLib::AudioManager::Instance();
    if (audio && !signal.Enable) audio->PlaySound("bridge_broken", false);  // one that is made sounds when it arrives
}

std::vector<MovementIndicator*> BoardFeedback::ShownIndicators() const {
    std::vector<MovementIndicator*> shown;
    for (const auto& indicator : pool_)
        if (indicator && !indicator->IsHidden()) shown.push_back(indicator.Get());
    return shown;
}

}  // namespace TandrelRudivirod::Presentation
