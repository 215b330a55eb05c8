/*
 * Creates one view for each pawn of each player once the game has started, and registers it under
 * its pawn id for the others to find. From then on each announcement of selectable pawns is
 * translated from pawn ids into views, which go to the board input as either selectable or
 * refused. Until the views exist, such an announcement finds nothing to offer.
 */
#include "client/match/board/pawns/pawn_creator.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/match/board/pawns/pawn_states_controller.h"
#include "client/match/board/pawns/pawn_view.h"
#include "client/match/board/pawns/pawns_position_sync.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

void PawnCreator::Describe(ClassBuilder<PawnCreator>& type) {
    type.Base<Actor>()
        .Inject(&PawnCreator::signals_)
        .Inject(&PawnCreator::input_)
        .Inject(&PawnCreator::players_)
        .Inject(&PawnCreator::equipment_)
        .Inject(&PawnCreator::match_)
        .Inject(&PawnCreator::instances_)
        .Field("pawn", &PawnCreator::template_)
        .Field("board", &PawnCreator::board_)
        .Field("pawnScale", &PawnCreator::pawnScale_);
}

void PawnCreator::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&PawnCreator::OnStartedGame>(this);
    signals_->Subscribe<&PawnCreator::OnSelectablePawns>(this);
    signals_->Subscribe<&PawnCreator::OnMovement>(this);
    signals_->Subscribe<&PawnCreator::OnAutoMove>(this);
}

engine::Task<> PawnCreator::CreatePawns() {
    co_await engine::Until([this] { return !players_->Players().empty(); });
    // Checked after the wait, not before: if the start is announced twice while there are no
    // players, both calls wait here, and the second must find the pawns of the first. Nothing
    // suspends between this check and the end of the loop.
    if (!allPawns_.empty()) co_return;
    // A pawnScale of 1.2 on a board with a world scale of 0.5 gives 0.6; without a board it is 1.2
    // itself.
    const float scale = pawnScale_ * (board_ ? board_->Transform().WorldScale().x : 1);
    Transform().SetLocalScale({scale, scale, 1});
    const auto players = players_->Players();
    for (const auto& player : players)
        for (const auto& pawn : player.Pawns) allPawns_.push_back(&Create(pawn));
    // Only now does each know who shares its square.
    signals_->Publish(Domain::Signals::Game::RepositionedPawnsSignal());
    // Completed last, so that whoever waits for it finds all views and instances in place.
    match_->PawnsCreatedCompletionSource.Complete();
}

PawnView& PawnCreator::Create(const Domain::Models::Pawn& pawn) {
    SceneObject& object =
        KestrowLib::IOC::ActiveContainer::Instantiate(template_, &Object(), engine::Vec3{}, true, false);
    auto* view = object.Get<PawnView>();
    if (!view) throw engine::EngineException("Missing PawnView component on " + template_->Name());
    // The controller is bound before its reference is handed to the instances below.
    view->BindController(pawn);
    view->SetSkin(equipment_->GetPawnUrlForPlayer(pawn.PawnId.Zone));
    instances_->Add(pawn.PawnId, {.Object = &object,
                                  .Renderer = object.GetAllInTree<engine::SkeletonPlayer>(true).front(),
                                  .Controller = &view->StatesController()});
    return *view;
}

void PawnCreator::OnSelectablePawns(const Domain::Signals::Game::SelectablePawnsSignal& signal) {
    input_->RemoveSelectableObjects(std::exchange(selectablePawns_, {}));
    // Holds the unlisted pawns of the zone that is choosing, and only while a bridge has to be
    // opened. If that zone has four pawns and one is listed, the other three come here; pawns of
    // other zones are in neither list.
    IBoardInput::Items refused;
    for (const auto& view : allPawns_) {
        if (!view) continue;
        const Domain::Models::PawnId pawn = view->StatesController().Pawn().PawnId;
        const bool isListed = std::ranges::count(signal.SelectablePawns, pawn, &Domain::Models::Pawn::PawnId) > 0;
        if (isListed)
            selectablePawns_.push_back(view.Get());
        else if (signal.HasToOpenBridge && pawn.Zone == signal.SelectablePawns.front().PawnId.Zone)
            refused.push_back(view.Get());
    }
    input_->ResetSelectedObject();
    input_->AddSelectableObjects(selectablePawns_);
    input_->SetRefusedObjects(refused);
}

}  // namespace TandrelRudivirod::Presentation
