/*
 * Collapses the reasons to look at a match again into at most one state change per late pass.
 * UpdateState only raises isCheckDue_; OnLateUpdate then asks the derived class through FindState
 * and hands the answer to GoTo, which logs the change and calls the hooks. PostInjection and Reset
 * must stay mirror images, since each listener added in one is removed in the other.
 */
#include "client/match/model/composition/base_game_mode.h"

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/util/collections/enum_extensions.h"

namespace Kestrow::SDK::Gameplay {

using KestrowLib::ConnectionEvents;

void BaseGameMode::Describe(engine::ClassBuilder<BaseGameMode>& type) {
    type.Inject(&BaseGameMode::update_).Inject(&BaseGameMode::analytics_);
}

void BaseGameMode::PostInjection() {
    ConnectionEvents::OnLoginComplete.AddListener<&BaseGameMode::UpdateState>(this);
    ConnectionEvents::OnRecoveredConnection.AddListener<&BaseGameMode::UpdateState>(this);
    ConnectionEvents::OnLostConnection.AddListener<&BaseGameMode::OnLostConnection>(this);
    update_->AddLateListener<&BaseGameMode::OnLateUpdate>(this);
}

void BaseGameMode::Reset() {
    ConnectionEvents::OnLoginComplete.RemoveListener<&BaseGameMode::UpdateState>(this);
    ConnectionEvents::OnRecoveredConnection.RemoveListener<&BaseGameMode::UpdateState>(this);
    ConnectionEvents::OnLostConnection.RemoveListener<&BaseGameMode::OnLostConnection>(this);
    update_->RemoveListener<&BaseGameMode::OnLateUpdate>(this);
}

void BaseGameMode::OnLateUpdate(float) {
    if (!isCheckDue_) return;
    const auto state = FindState();
    // The flag stays up here, so the question is put again each frame until there is a state.
    if (!state) return;
    // Lowered before GoTo, which may throw or call a hook that asks for another check; lowering it
    // afterwards would lose that request.
    isCheckDue_ = false;
    GoTo(*state);
}

void BaseGameMode::ForgetState() {
    currentState_ = MatchState::Invalid;
    isCheckDue_ = false;
}

void BaseGameMode::GoTo(MatchState state) {
    if (state == currentState_) return;
    const std::string name = Extensions::EnumExtensions::ToString(state);
    analytics_->LogEvent(
        "game_mode_match_state_changed",
        {{"current_match_state", Extensions::EnumExtensions::ToString(currentState_)}, {"next_match_state", name}});
    analytics_->LogEvent("game_mode_match_state_changed_" + name);
    // Set before the hooks run, because a hook may end in ForgetState, and a later assignment
    // would undo that.
    currentState_ = state;
    if (state == MatchState::Invalid) throw InvalidMatchStateException(state);
    if (state == MatchState::InProgress) OnStartMatch();
    if (state == MatchState::PostMatch) OnPostMatch();
}

}  // namespace Kestrow::SDK::Gameplay
