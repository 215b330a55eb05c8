#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/board/input/selectable_item.h"
#include "client/match/board/pawns/scale_signal.h"
#include "client/match/board/pieces/board_items_ordering_service.h"
#include "client/match/board/pieces/pawn_elements_provider.h"
#include "client/match/board/positions/square_position_provider.h"
#include "client/match/board/tint/tint_data.h"
#include "client/match/turn/signals/turn_signals.h"
#include "client/screens/fx/players/animation_player.h"
#include "engine/anim/skeleton_player.h"
#include "engine/anim/tween.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {
class PawnStatesController;
class PawnValues;
}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns

namespace TandrelRudivirod::Domain::Signals::Game {
struct RepositionedPawnsSignal;
}

namespace TandrelRudivirod::Presentation {

/// One pawn on the board: its figure in the colours of its seat, the rings that show that it can be or was chosen, and
/// its size and place among the others. What it does is its controller's matter.
class PawnView : public Actor, public ISelectableItem {
public:
    static void Describe(ClassBuilder<PawnView>& type);

    /// Once, after it was made: from now on it is this pawn.
    void BindController(const Domain::Models::Pawn& pawn);
    /// Dresses it as the item that the address of the player's equipment names; an unknown one gives the default skin.
    void SetSkin(const std::string& pawnUrl);

    Domain::StateMachines::Pawns::PawnStatesController& StatesController() const { return *controller_; }

    std::vector<TouchSpot> Spots() const override;
    std::vector<Ref<engine::Transform>> ClickCenters() const override { return {&clickCenter_->Transform()}; }
    int Priority() const override { return 2; }
    float FirstCenter() const override;
    std::string SelectionGroup() const override { return "PawnView"; }
    void Select() override;
    void Unselect(bool changeFlagOnly) override;
    void Refuse() override;
    bool IsSelected() const { return isSelected_; }
    /// What no sign may cover while the pawn is chosen.
    const engine::Renderer& IndicatorSaveZone() const { return *indicatorSaveZone_; }

protected:
    void OnDie() override;

private:
    using ScaleType = Domain::Signals::Game::ScaleSignal::ScaleType;

    void OnApplyScale(const Domain::Signals::Game::ScaleSignal& signal);
    void OnStartedNewTurn(const Domain::Signals::Game::StartedTurnSignal&);
    void OnPawnDie(const Domain::Signals::Game::DiePawnSignal& signal);
    void OnMovedPawn(const Domain::Signals::Game::EnterMovementSignal& signal);
    void OnFinishedMovement(const Domain::Signals::Game::FinishedMovementSignal& signal);
    void OnBridge(const Domain::Signals::Game::BridgeSignal& signal);
    void OnRepositionedPawns(const Domain::Signals::Game::RepositionedPawnsSignal&) { FitToSquare(); }
    void OnSyncPosition(const Domain::Models::SquareId& square);
    void OnBoardItemsReordered();
    void Place(const Domain::Models::SquareId& square);
    /// Pawns that share a square are smaller; at home there is room for all.
    void FitToSquare();

    const Domain::Models::Pawn& Pawn() const;
    void SetSkinColors(const std::string& skin);
    void Scale(ScaleType type);
    void SetCorrectLayer();
    void SetHomeLayer();
    void SetBoardLayer();
    void ShowSelectable(bool isSelectable);
    void ShowSelected(bool isSelected);

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<IBoardItemsOrderingService> order_;
    ServiceBridge<Domain::Board::ISquarePositionProvider> positions_;
    ServiceBridge<Domain::Providers::IPawnElementsProvider> elements_;

    Ref<engine::SkeletonPlayer> figure_;
    Ref<engine::SpriteRenderer> selectableCircle_, selectedCircle_;
    std::vector<Ref<engine::SpriteRenderer>> tintableCircles_;
    Ref<engine::SpriteRenderer> stack_;  ///< a plate, while it stands for several
    Ref<engine::TextRenderer> stackAmount_;
    Ref<SceneObject> clickCenter_;
    Ref<engine::Renderer> indicatorSaveZone_;
    std::shared_ptr<const Domain::TintData::PawnsColorsDefinition> colors_;
    std::shared_ptr<const Domain::StateMachines::Pawns::PawnValues> values_;
    std::string defaultSkin_ = "ludin";
    float scaleDuration_ = 0.5f;
    float clickRange_ = 0.5f;  ///< in heights of the figure

    std::shared_ptr<Domain::StateMachines::Pawns::PawnStatesController> controller_;
    engine::Tween scaling_;
    bool inHome_ = true;     ///< and not among the things on the board that are sorted
    bool justDied_ = false;  ///< in this turn: until the next one it keeps its size and stays where it is
    bool isSelected_ = false;
};

}  // namespace TandrelRudivirod::Presentation
