#include "client/match/board/pawns/pawn_view.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/match/board/pawns/pawn_states_controller.h"
#include "client/match/board/pawns/pawns_position_sync.h"
#include "client/match/board/pieces/board_piece.h"
#include "client/match/board/tint/skeleton_tintable_object.h"
#include "client/match/ui/seat_look.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"

namespace TandrelRudivirod::Presentation {

using Domain::StateMachines::Pawns::PawnStatesController;
namespace Game = Domain::Signals::Game;

namespace {

constexpr int HomePosition = 0;
constexpr const char* EffectsLayer = "FrontFX";
constexpr const char* CirclesColor = "PawnPrimaryLight";
constexpr int InFront = 1000;  ///< of all that stand on the board

engine::Vec3 SizeOf(Game::ScaleSignal::ScaleType type) {
    constexpr float Sizes[] = {0.8f, 1, 1.2f, 1.04f};
    const float size = Sizes[std::size_t(type)];
    return {size, size, 1};
}

}  // namespace

void PawnView::Describe(ClassBuilder<PawnView>& type) {
    type.Base<Actor>()
        .Inject(&PawnView::signals_)
        .Inject(&PawnView::order_)
        .Inject(&PawnView::positions_)
        .Inject(&PawnView::elements_)
        .Field("figure", &PawnView::figure_)
        .Field("selectableCircle", &PawnView::selectableCircle_)
        .Field("selectedCircle", &PawnView::selectedCircle_)
        .Field("tintableCircles", &PawnView::tintableCircles_)
        .Field("stack", &PawnView::stack_)
        .Field("stackAmount", &PawnView::stackAmount_)
        .Field("clickCenter", &PawnView::clickCenter_)
        .Field("indicatorSaveZone", &PawnView::indicatorSaveZone_)
        .Field("pawnsColorsDefinition", &PawnView::colors_)
        .Field("pawnValues", &PawnView::values_)
        .Field("defaultSkin", &PawnView::defaultSkin_)
        .Field("scaleDuration", &PawnView::scaleDuration_)
        .Field("clickRange", &PawnView::clickRange_);
}

void PawnView::BindController(const Domain::Models::Pawn& pawn) {
    Object().SetName(pawn.PawnId.ToString());
    elements_->Add(pawn.PawnId, {.PawnTransform = &Transform(),
                                 .PawnRenderer = figure_,
                                 .SelectedCircle = selectedCircle_.Get(),
                                 .SelectableCircle = selectableCircle_.Get(),
                                 .PlayerIndex = pawn.PawnId.Zone,
                                 .StackAmountTmp = stackAmount_});

    controller_ = KestrowLib::IOC::ActiveContainer::CreateInstance<PawnStatesController>();
    controller_->Initialize(
        pawn, {.SkeletonAnimation = figure_,
               .AnimationPlayer = figure_->Get<Kestrow::SDK::Animation::SkeletonAnimationPlayer>(),
               .StepMovement = Get<StepByStepMovement>(),
               .DirectMovement = Get<DirectMovement>(),
               .TeleportMovement = Get<TeleportMovement>(),
               .Feedback = Get<SideEffectsFeedback>(),
               .PawnValues = values_ ? values_ : std::make_shared<Domain::StateMachines::Pawns::PawnValues>(),
               .OnSelectionStateChanged = engine::Delegate<void(bool)>::Of<&PawnView::ShowSelectable>(this),
               .OnSelectedEvent = engine::Delegate<void(bool)>::Of<&PawnView::ShowSelected>(this)});
    controller_->PositionSynced.AddListener<&PawnView::OnSyncPosition>(this);

    order_->OnReordered.AddListener<&PawnView::OnBoardItemsReordered>(this);
    signals_->Subscribe<&PawnView::OnApplyScale>(this);
    signals_->Subscribe<&PawnView::OnStartedNewTurn>(this);
    signals_->Subscribe<&PawnView::OnMovedPawn>(this);
    signals_->Subscribe<&PawnView::OnFinishedMovement>(this);
    signals_->Subscribe<&PawnView::OnBridge>(this);
    signals_->Subscribe<&PawnView::OnPawnDie>(this);
    signals_->Subscribe<&PawnView::OnRepositionedPawns>(this);
    Place(pawn.SquareId);
}

void PawnView::OnDie() {
    controller_.reset();
    if (order_.HasService()) order_->RemoveItem(Transform());
    Actor::OnDie();
}

const Domain::Models::Pawn& PawnView::Pawn() const { return controller_->Pawn(); }

// Look

void PawnView::SetSkin(const std::string& pawnUrl) {
    const auto culture = engine::Culture::Invariant();
    const std::string url = culture.ToLower(pawnUrl);
    const auto& skins = figure_->GetSkeleton()->Skins();
    const auto skin = std::find_if(skins.begin(), skins.end(), [&](const auto& known) {
        return url.find(culture.ToLower(known.name)) != std::string::npos;
    });
    if (skin == skins.end() && !pawnUrl.empty()) {
        RudivirodLogger::Rudivirod().Warning()("Not found skin for url {0}, using default skin ({1}) instead", pawnUrl,
                                               defaultSkin_);
    }
    const std::string& name = skin == skins.end() ? defaultSkin_ : skin->name;
    figure_->SetSkin(name);
    SetSkinColors(name);
}

void PawnView::SetSkinColors(const std::string& skin) {
    const int zone = Pawn().PawnId.Zone;
    figure_->SetPartSprite("emblem", engine::Application::Current().Assets().Load<const engine::Sprite>(
                                         "pawn_emblem_" + SeatLook::Of(zone).name));
    const auto* colors = colors_ ? colors_->GetSkinColors(skin) : nullptr;
    if (!colors) return RudivirodLogger::Rudivirod().Error()("There is no colors for skin {0}", skin);
    if (auto* tintable = figure_->Get<Kestrow::Tintable::SkeletonTintableObject>())
        tintable->SetPlayerColor(zone, colors->tintColors);
    const auto* light = Domain::TintData::TintableUtils::FindColor(colors, zone, CirclesColor);
    if (!light) return RudivirodLogger::Rudivirod().Error()("There is no {0} color defined", CirclesColor);
    for (const auto& circle : tintableCircles_) circle->SetColor(*light);
}

void PawnView::ShowSelectable(bool isSelectable) {
    engine::Transform& circle = selectableCircle_->Transform();
    selectableCircle_->Object().SetActive(isSelectable);
    engine::KillTweensOf(circle);
    circle.SetLocalScale({0.9f, 0.9f, 1});
    if (!isSelectable) return;
    engine::ScaleTo(circle, {1.12f, 1.12f, 1}, 0.45f)
        .SetEase(engine::Ease::InOutSine)
        .SetLoops(-1, engine::LoopKind::Yoyo);
}

/// The chosen one stands on gold and steps forward.
void PawnView::ShowSelected(bool isSelected) {
    selectedCircle_->Object().SetActive(isSelected);
    engine::KillTweensOf(figure_->Transform());
    const float size = isSelected ? 1.3f : 1;
    engine::ScaleTo(figure_->Transform(), {size, size, 1}, 0.15f).SetEase(engine::Ease::OutBack);
}

void PawnView::OnApplyScale(const Game::ScaleSignal& signal) {
    if (signal.Pawn == Pawn().PawnId && !justDied_) Scale(signal.Scale);
}

void PawnView::Scale(ScaleType type) {
    scaling_.Kill();
    scaling_ = engine::ScaleTo(Transform(), SizeOf(type), scaleDuration_);
}

void PawnView::FitToSquare() {
    auto* piece = positions_->GetBoardPiece(Pawn().SquareId);
    const bool isCrowded = Pawn().SquareId.ZonePosition != HomePosition && piece && piece->Pawns().Count() > 1;
    Scale(isCrowded ? ScaleType::NEGATIVE : ScaleType::NEUTRAL);
}

void PawnView::SetCorrectLayer() {
    if (justDied_) return;
    const bool isAtHome = Pawn().SquareId.ZonePosition == HomePosition;
    if (isAtHome && !inHome_) SetHomeLayer();
    if (!isAtHome && inHome_) SetBoardLayer();
}

void PawnView::SetHomeLayer() {
    inHome_ = true;
    order_->RemoveItem(Transform());
    Scale(ScaleType::NEUTRAL);
}

void PawnView::SetBoardLayer() {
    if (figure_->SortingLayer() == EffectsLayer) return;
    inHome_ = false;
    order_->AddItem(Transform());
}

/// The lower on the screen, the nearer. Whoever moves is in front of everybody; an effect may have lifted a pawn even
/// higher. A home sorts its pawns itself.
void PawnView::OnBoardItemsReordered() {
    stack_->Object().SetActive(!stackAmount_->Text().empty());
    SetCorrectLayer();
    const bool isMoving = controller_->IsIn(controller_->States().Move);
    if ((inHome_ && !isMoving) || figure_->SortingLayer() == EffectsLayer) return;
    const int order = isMoving ? InFront : std::max(0, order_->GetSortingOrder(Transform()));
    figure_->SetSortingOrder(order);
    selectableCircle_->SetSortingOrder(order);
    selectedCircle_->SetSortingOrder(order);
    stack_->SetSortingOrder(order);
    stackAmount_->SetSortingOrder(order);
}

// Movements

void PawnView::OnMovedPawn(const Game::EnterMovementSignal& signal) {
    if (signal.Pawn != Pawn().PawnId) return;
    justDied_ = false;
    Scale(ScaleType::POSITIVE_LIGHT);
    OnBoardItemsReordered();
}

void PawnView::OnFinishedMovement(const Game::FinishedMovementSignal& signal) {
    if (signal.Pawn.PawnId == Pawn().PawnId) {
        controller_->ForgetSelection();
        order_->Reorder();
    }
    FitToSquare();
}

void PawnView::OnBridge(const Game::BridgeSignal& signal) {
    const bool isMover = signal.MovedPawn == Pawn().PawnId;
    const bool isPart = std::any_of(signal.PawnsInBridge.begin(), signal.PawnsInBridge.end(),
                                    [this](const auto& pawn) { return pawn.PawnId == Pawn().PawnId; });
    if (!isPart && (!isMover || signal.Killing)) return;
    if (signal.Entered && Pawn().SquareId != signal.BridgeSquare) return;  // it was struck there
    Scale(signal.Entered ? ScaleType::NEGATIVE : ScaleType::NEUTRAL);
    Game::BoardBridgeHighlightSignal highlight;
    highlight.Enable = signal.Entered;
    highlight.Square = signal.BridgeSquare;
    signals_->Publish(highlight);
}

void PawnView::Place(const Domain::Models::SquareId& square) {
    Game::PlacePawnSignal place;
    place.PawnId = Pawn().PawnId;
    place.SquareId = square;
    signals_->Publish(place);
}

void PawnView::OnSyncPosition(const Domain::Models::SquareId& square) {
    Place(square);
    if (square.ZonePosition != HomePosition) return FitToSquare();
    justDied_ = true;
    SetHomeLayer();
}

void PawnView::OnStartedNewTurn(const Game::StartedTurnSignal&) {
    justDied_ = false;
    FitToSquare();
}

void PawnView::OnPawnDie(const Game::DiePawnSignal& signal) {
    if (signal.Pawn != Pawn().PawnId) return;
    justDied_ = true;
    SetHomeLayer();
}

// Touch

std::vector<TouchSpot> PawnView::Spots() const {
    constexpr float Body = 20;
    return {{clickCenter_->Transform().Position(), Body}};
}

float PawnView::FirstCenter() const {
    return clickRange_ * figure_->GetSkeleton()->Height() * figure_->Transform().WorldScale().y;
}

void PawnView::Select() { isSelected_ = controller_->Select(); }

void PawnView::Unselect(bool changeFlagOnly) {
    isSelected_ = false;
    if (!changeFlagOnly) controller_->Unselect();
}

void PawnView::Refuse() {
    controller_->Figure().Feedback->Play(Domain::Models::MovementSideEffect::BLOCKED_SQUARE);
    signals_->Publish(Game::BridgeHasToOpenSignal());
}

}  // namespace TandrelRudivirod::Presentation
