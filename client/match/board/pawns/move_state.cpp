#include "client/match/board/pawns/move_state.h"

#include "client/base/core/extensions/ranges.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/match/board/pawns/pawn_states_controller.h"
#include "client/match/board/pawns/scale_signal.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

using Application::Shouter::ZuruvevShouterKeys;
using Kestrow::Game::Animation::AnimationId;
using Presentation::MovementType;
using Signals::Game::FinishedMovementSignal;
using Signals::Game::FinishedPreKillMovementSignal;

namespace {

constexpr float PortalSeconds = 0.9f;  ///< into it, and out of it

MovementType TypeOf(const Models::Movement& movement, int mostSteps) {
    const bool leavesHome = movement.FromSquare.SquareId.ZonePosition == 0;
    if (leavesHome || movement.HasSideEffect(Models::MovementSideEffect::HALL)) return MovementType::Teleport;
    const int steps = KestrowLib::Extensions::MiscExt::Sum(movement.RollValues);
    return steps <= mostSteps ? MovementType::StepByStep : MovementType::Direct;
}

}  // namespace

void MoveState::Describe(engine::ClassBuilder<MoveState>& type) {
    type.Inject(&MoveState::signals_)
        .Inject(&MoveState::sounds_)
        .Inject(&MoveState::positions_)
        .Inject(&MoveState::pawns_)
        .Inject(&MoveState::seats_);
}

void MoveState::Enter() {
    movement_ = Controller().LastMovement;
    type_ = TypeOf(*movement_, Figure().PawnValues->ShortMovementSteps);
    run_ = engine::CancellationSource();

    Signals::Game::EnterMovementSignal entered;
    entered.Pawn = Controller().Pawn().PawnId;
    entered.ToSquare = movement_->ToSquare.SquareId;
    entered.FromSquare = movement_->FromSquare.SquareId;
    entered.HasKill = movement_->HasKill();
    entered.Teleport = type_ == MovementType::Teleport;

    Figure().SkeletonAnimation->Rest(0.1f);
    if (type_ != MovementType::Teleport) {
        const PawnValues& values = *Figure().PawnValues;
        Figure().DirectMovement->SetCellDuration(values.DirectMovementSpeed);
        Figure().StepMovement->SetCellDuration(values.StepByStepMovementSpeed);
        Move(type_ == MovementType::Direct ? static_cast<Presentation::BaseMovement&>(*Figure().DirectMovement)
                                           : *Figure().StepMovement,
             positions_->ProcessPath(*movement_, entered.Pawn));
    } else if (entered.HasKill) {
        Announce<FinishedMovementSignal>(true);  // it strikes from home, and comes out afterwards
    } else {
        EnterPortal(run_.Token());
    }
    if (entered.FromSquare.ZonePosition == 0 && seats_->IsLocalTurn(Controller().TurnZone())) {
        KestrowLib::ICampaigns::Current().KnockGameEventDecisionPoint("OUT_HOME");
    }
    signals_->Publish(entered);
}

void MoveState::Exit() {
    run_.Cancel();
    StopMoving();
}

// On the way

void MoveState::Move(Presentation::BaseMovement& way, const std::vector<engine::Vec3>& path) {
    way_ = &way;
    way.OnStart.AddListener<&MoveState::OnStarted>(this);
    way.OnWayPoint.AddListener<&MoveState::OnWayPoint>(this);
    way.OnArrive.AddListener<&MoveState::OnArrived>(this);
    way.DoMove(path);
}

void MoveState::StopMoving() {
    const auto way = std::exchange(way_, nullptr);
    if (!way) return;
    way->Abandon();
    way->OnStart.Clear();
    way->OnWayPoint.Clear();
    way->OnArrive.Clear();
    if (isSliding_) Figure().AnimationPlayer->Stop();
    StopSliding();
}

void MoveState::StopSliding() {
    if (std::exchange(isSliding_, false)) sounds_->StopSoundLoop(ZuruvevShouterKeys::PawnMovement02);
}

void MoveState::OnStarted() {
    if (type_ == MovementType::StepByStep) return OnWayPoint();
    if (type_ == MovementType::Teleport) return;
    if (!movement_->DoesConsumeDice) sounds_->PlaySound(ZuruvevShouterKeys::PawnLongMovement);
    isSliding_ = true;
    sounds_->PlaySoundLoop(ZuruvevShouterKeys::PawnMovement02);
    Figure().AnimationPlayer->Play(AnimationId::MOVELONGDISTANCESTATE, true);
}

void MoveState::OnWayPoint() {
    if (type_ != MovementType::StepByStep) return;
    sounds_->PlaySound(ZuruvevShouterKeys::PawnMovement01);
    Figure().AnimationPlayer->Play(AnimationId::MOVESTATE, false);
}

void MoveState::OnArrived() {
    StopMoving();
    if (type_ == MovementType::Teleport) {
        LeavePortal(run_.Token());
    } else if (movement_->HasKill()) {
        Announce<FinishedPreKillMovementSignal>(true);
    } else {
        Announce<FinishedMovementSignal>(false);
    }
}

template <class TSignal>
void MoveState::Announce(bool hasKill) {
    TSignal finished;
    finished.Movement = movement_;
    finished.Pawn = Controller().Pawn();
    finished.HasKill = hasKill;
    signals_->Publish(finished);
}

// Out of home

engine::Task<> MoveState::EnterPortal(engine::CancellationToken run) {
    Figure().AnimationPlayer->Play(AnimationId::ENTERPORTALSTATE, false);
    sounds_->PlaySound(ZuruvevShouterKeys::PawnPortalIn);
    co_await engine::Delay(PortalSeconds, run);
    Move(*Figure().TeleportMovement, {positions_->GetPosition(movement_->ToSquare.SquareId)});
}

engine::Task<> MoveState::LeavePortal(engine::CancellationToken run) {
    const Models::PawnId pawn = Controller().Pawn().PawnId;
    if (pawns_->AreMorePawnsInSameSquare(pawn, movement_->ToSquare.SquareId)) {
        Signals::Game::ScaleSignal smaller;
        smaller.Pawn = pawn;
        smaller.Scale = Signals::Game::ScaleSignal::ScaleType::NEGATIVE;
        signals_->Publish(smaller);
    }
    co_await engine::EndOfFrame(run);
    Figure().AnimationPlayer->Play(AnimationId::EXITPORTALSTATE, false);
    sounds_->PlaySound(ZuruvevShouterKeys::PawnPortalOut);
    co_await engine::Delay(PortalSeconds, run);
    Announce<FinishedMovementSignal>(false);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
