#include "client/match/board/pawns/kill_states.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/match/board/pawns/pawn_states_controller.h"
#include "client/match/board/pawns/scale_signal.h"
#include "client/match/turn/signals/turn_signals.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

using Application::Shouter::ZuruvevShouterKeys;
using KestrowLib::IOC::ActiveContainer;

void KillEnemyState::Describe(engine::ClassBuilder<KillEnemyState>& type) {
    type.Inject(&KillEnemyState::signals_)
        .Inject(&KillEnemyState::seats_)
        .Inject(&KillEnemyState::lastMovement_)
        .Inject(&KillEnemyState::modes_)
        .Inject(&KillEnemyState::pawns_)
        .Inject(&KillEnemyState::positions_)
        .Inject(&KillEnemyState::sequences_);
}

void KillEnemyState::Enter() {
    if (!message_) message_ = ActiveContainer::CreateInstance<BonusMoveMessage>();
    message_->Cancel();
    if (seats_->IsLocalTurn(Controller().TurnZone()))
        KestrowLib::ICampaigns::Current().KnockGameEventDecisionPoint("KILL");
    run_ = engine::CancellationSource();
    PlaySequence(run_.Token());
}

std::optional<Models::KilledPawn> KillEnemyState::FindKilled() const {
    if (Controller().KilledPawn) return Controller().KilledPawn;
    const auto last = lastMovement_->LastMovement();
    const Models::Movement* movement = last ? last->GetLastMovementByPawn() : nullptr;
    const bool isThis = movement && last->Pawn.PawnId == Controller().Pawn().PawnId &&
                        movement->ToSquare == Controller().LastMovement->ToSquare;
    return isThis ? last->KilledPawn : std::nullopt;
}

void KillEnemyState::Enlarge(const Models::PawnId& pawn) const {
    Signals::Game::ScaleSignal larger;
    larger.Pawn = pawn;
    larger.Scale = Signals::Game::ScaleSignal::ScaleType::POSITIVE;
    signals_->Publish(larger);
}

engine::Task<> KillEnemyState::PlaySequence(engine::CancellationToken run) {
    co_await engine::NextFrame(run);  // the arrival that led here is still being told
    std::optional<Models::KilledPawn> killed;
    co_await engine::Until([&] { return (killed = FindKilled()).has_value(); }, run);

    const Models::PawnId killer = Controller().Pawn().PawnId;
    Enlarge(killed->Pawn);
    Enlarge(killer);
    co_await Strike(killer, killed->Pawn, run);

    Signals::Game::DiePawnSignal die;
    die.Pawn = killed->Pawn;
    die.To = killed->To;
    signals_->Publish(die);
    if (modes_->SelectedGameMode() == GameFramework::GameMode::Rudivirod) {
        message_->Show(Controller().TurnZone(), BonusMoveMessage::Type::Kill, BonusMoveMessage::Type::CantMove20, 15);
    }
    if (Controller().LastMovement->FromSquare.SquareId.ZonePosition == 0) positions_->SetTeleportKillData();
    Signals::Game::KillAnimationCompletedSignal completed;
    completed.PawnIdKiller = killer;
    signals_->Publish(completed);
}

engine::Task<> KillEnemyState::Strike(Models::PawnId killer, Models::PawnId victim, engine::CancellationToken run) {
    using Kestrow::SDK::Animation::AnimationSequenceEndActions;
    const auto isDrawn = [this](const Models::PawnId& pawn) {
        const auto& all = pawns_->GetInstances();
        return std::any_of(all.begin(), all.end(), [&](const auto& drawn) {
            return drawn.Controller && drawn.Controller->Pawn().PawnId == pawn;
        });
    };
    if (!isDrawn(victim)) {
        RudivirodLogger::Rudivirod().Error()("[KillEnemyState] {0} is not on the board", victim.ToString());
        co_return;
    }
    const auto target = pawns_->GetInstance(victim).Object;
    sequences_->SetActors({{"Killer", pawns_->GetInstance(killer).Object}, {"Victim", target}});
    engine::CompletionSource<> ended;
    // The blow is drawn to its end even when the kill was called off. Then nobody dies, and both have to rise again.
    const auto end = [=, this]() mutable {
        if (run.IsCancelled())
            for (const Models::PawnId& pawn : {killer, victim})
                if (isDrawn(pawn)) pawns_->GetInstance(pawn).Controller->ShowPose();
        ended.Complete();
    };
    sequences_->PlaySequence("DeathLightning", AnimationSequenceEndActions::Deactivate, target->Transform().Position(),
                             {*this, end});
    co_await engine::WithCancellation(ended.Task(), run);
}

void DieState::Describe(engine::ClassBuilder<DieState>& type) { type.Inject(&DieState::sounds_); }

void DieState::Enter() {
    Controller().SyncPosition(SquareId);
    sounds_->PlaySound(ZuruvevShouterKeys::PawnDeath);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
