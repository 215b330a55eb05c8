/*
 * Counts the pawns that have reached the goal, by zone, and calls the match over when one zone has
 * them all. Arrivals during play come in through OnGoalReached. Those from before are added once,
 * when the game starts, by looking at the square each pawn stands on. Both ways end in CountPawn,
 * which waits for the board.
 */
#include "client/match/model/rules/end_game_rule.h"

#include <algorithm>

#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::Systems::Rulesets::Common {

void AllPawnsInGoalEndGameRule::Describe(engine::ClassBuilder<AllPawnsInGoalEndGameRule>& type) {
    type.Inject(&AllPawnsInGoalEndGameRule::signals_)
        .Inject(&AllPawnsInGoalEndGameRule::board_)
        .Inject(&AllPawnsInGoalEndGameRule::players_);
}

bool AllPawnsInGoalEndGameRule::HasGameEnded() const {
    // Before the first arrival the map is empty and the answer is false.
    return std::any_of(pawnsInGoal_.begin(), pawnsInGoal_.end(),
                       [this](const auto& zone) { return AreAllPawnsInGoal(zone.first); });
}

bool AllPawnsInGoalEndGameRule::AreAllPawnsInGoal(int zone) const {
    const auto pawns = pawnsInGoal_.find(zone);
    // A pawn that arrives while this client joins is counted twice.
    return pawns != pawnsInGoal_.end() && pawns->second >= board_->Board()->PawnsPerZone;
}

void AllPawnsInGoalEndGameRule::PostInjection() {
    // Subscribing needs the injected signal bus, so it can't happen in the constructor.
    started_ = signals_->Subscribe<&AllPawnsInGoalEndGameRule::OnGameStarted>(this);
    goalReached_ = signals_->Subscribe<&AllPawnsInGoalEndGameRule::OnGoalReached>(this);
}

void AllPawnsInGoalEndGameRule::Dispose() {
    signals_->Unsubscribe(started_);
    signals_->Unsubscribe(goalReached_);
}

void AllPawnsInGoalEndGameRule::OnGameStarted(const Signals::Game::StartedGameSignal&) {
    // A second start signal would count the same pawns again.
    signals_->Unsubscribe(started_);
    CountPawnsInGoal();
}

/// Those that had arrived before this client joined.
engine::Task<> AllPawnsInGoalEndGameRule::CountPawnsInGoal() {
    co_await engine::Until([this] { return board_->Board() != nullptr; });
    for (const Models::Player& player : players_->Players()) {
        for (const Models::Pawn& pawn : player.Pawns) {
            const Models::Square* square = board_->Board()->Find(pawn.SquareId);
            // A pawn whose square isn't on the board is passed over.
            if (square && square->Type == Models::SquareType::END) CountPawn(pawn.PawnId.Zone);
        }
    }
}

engine::Task<> AllPawnsInGoalEndGameRule::CountPawn(int zone) {
    // An arrival can be told before the board is there, so this waits for itself.
    co_await engine::Until([this] { return board_->Board() != nullptr; });
    const auto board = board_->Board();
    // With four zones, 0 to 3 are valid. Checked before counting, because the map would make an
    // entry for any number.
    if (zone < 0 || zone >= board->Zones) throw MissingPlayerZoneException(zone);
    ++pawnsInGoal_[zone];
}

}  // namespace TandrelRudivirod::Domain::Systems::Rulesets::Common
