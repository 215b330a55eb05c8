#include "client/match/board/pawns/resting_states.h"

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/util/text/string_extensions.h"
#include "client/match/board/pawns/pawn_states_controller.h"
#include "client/match/model/model/game_signals.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

using Application::Shouter::ZuruvevShouterKeys;
using Kestrow::Game::Animation::AnimationId;

namespace {

constexpr float Mix = 0.1f;  ///< seconds in which a pose gives way

bool IsPlaying(const engine::SkeletonPlayer& skeleton, AnimationId id) {
    return Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(skeleton.Current(), NameOf(id));
}

}  // namespace

const PawnStatesControllerData& PawnState::Figure() const { return Controller().Figure(); }

void IdleState::Enter() {
    const auto& figure = Figure();
    const bool isAtRest = IsPlaying(*figure.SkeletonAnimation, AnimationId::IDLESTATE) ||
                          IsPlaying(*figure.SkeletonAnimation, AnimationId::SAFESTATEON);
    if (isAtRest) return;
    if (IsPlaying(*figure.SkeletonAnimation, AnimationId::GOALREACHEDSTATE)) {
        return figure.AnimationPlayer->PlayQueued(AnimationId::IDLESTATE, true, 0);
    }
    figure.SkeletonAnimation->Rest(Mix);
    figure.AnimationPlayer->Play(AnimationId::IDLESTATE, true);
}

void SelectionReadyState::Enter() {
    Figure().AnimationPlayer->Play(AnimationId::SELECTIONREADYSTATE, true);
    Figure().OnSelectionStateChanged(true);
}
void SelectionReadyState::Exit() { Figure().OnSelectionStateChanged(false); }

void SelectedState::Describe(engine::ClassBuilder<SelectedState>& type) { type.Inject(&SelectedState::sounds_); }

void SelectedState::Enter() {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap02);
    Figure().AnimationPlayer->Play(AnimationId::SELECTEDSTATE, false);
    Figure().OnSelectedEvent(true);
}
void SelectedState::Exit() { Figure().OnSelectedEvent(false); }

void ArrivalState::Enter() {
    Figure().Feedback->Play(effect_);
    if (effect_ != Models::MovementSideEffect::MOVE_TO_SAFE) return;
    Figure().AnimationPlayer->Play(AnimationId::SAFESTATEON, false);
    Figure().AnimationPlayer->PlayQueued(AnimationId::IDLESTATE, true, 0);
}

void GoalReachedState::Describe(engine::ClassBuilder<GoalReachedState>& type) {
    type.Inject(&GoalReachedState::signals_).Inject(&GoalReachedState::seats_).Inject(&GoalReachedState::sounds_);
}

void GoalReachedState::Enter() {
    const bool isLocal = seats_->IsLocalTurn(Controller().Pawn().PawnId.Zone);
    if (isLocal) KestrowLib::ICampaigns::Current().KnockGameEventDecisionPoint("GOAL");
    sounds_->PlaySound(isLocal ? ZuruvevShouterKeys::PawnGoal : ZuruvevShouterKeys::EnemyGoal);
    ArrivalState::Enter();
    Figure().SkeletonAnimation->Rest(Mix);
    Figure().AnimationPlayer->Play(AnimationId::GOALREACHEDSTATE, false);
}

void GoalReachedState::Exit() {
    Signals::Game::GoalReachedSignal reached;
    reached.PawnZone = Controller().Pawn().PawnId.Zone;
    signals_->Publish(reached);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
