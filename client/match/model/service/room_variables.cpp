/*
 * Turns the variables of the game room into typed values, remembers them and passes them to their
 * providers. MatchVariables::Update calls RefreshVars for one variable at a time, which picks the
 * handler by a word in the name. Objects become new records; step and auto move are plain values.
 * A status alone feeds up to four providers.
 */
#include "client/match/model/service/room_variables.h"

#include "client/servers/net/objects/server_object_utils.h"

namespace TandrelRudivirod::Domain::GameFramework {

using KestrowLib::ServerObjectUtils;

void RoomVariables::RefreshVars(std::string_view name, const Value& value) {
    // The first entry whose word occurs in the name wins, and case counts: "status_step" would go
    // to OnStatus, because "status" stands before "step". Check a new word against those already
    // here.
    static constexpr std::pair<std::string_view, void (RoomVariables::*)(const Value&)> Handlers[] = {
        {"config", &RoomVariables::OnConfig}, {"status", &RoomVariables::OnStatus},
        {"board", &RoomVariables::OnBoard},   {"lastTurnTimer", &RoomVariables::OnLastTurnTimer},
        {"step", &RoomVariables::OnStep},     {"autoMove", &RoomVariables::OnAutoMove}};
    if (const auto handler = FindHandler(Handlers, name)) (this->*handler)(value);
}

void RoomVariables::OnConfig(const Value& value) {
    // Assigned only after the record has been read: if Refresh throws, lastConfig_ and the
    // provider both stay as they were.
    lastConfig_ = ReadRecord<Models::GameConfig>(value);
    config_->OnConfigReceived(lastConfig_);
}

void RoomVariables::OnStatus(const Value& value) {
    const auto status = ReadRecord<Models::GameStatus>(value);
    lastStatus_ = status;
    status_->OnStatusReceived(status);
    if (status->LastMovement) lastMovement_->OnLastMovementReceived(status->LastMovement);
    // This pointer leads to the list inside the status but shares ownership of the whole record.
    // Whoever keeps it keeps the status alive, and no player is copied.
    const std::shared_ptr<std::vector<Models::Player>> players(status, &status->Players);
    players_->OnPlayersReceived(players, status->PlayerTurnZone, status->CurrentAction);
    pawns_->OnPawnsReceived(players);
}

void RoomVariables::OnBoard(const Value& value) {
    const auto board = ReadRecord<Models::Board>(value);
    lastBoard_ = board;
    board_->OnBoardReceived(board);
}

void RoomVariables::OnLastTurnTimer(const Value& value) {
    lastTimeTurn_ = ReadRecord<Models::TurnTimer>(value);
    lastTimer_->OnTimeTurnReceived(lastTimeTurn_);
}

void RoomVariables::OnStep(const Value& value) {
    const auto step = ServerObjectUtils::TryGetInt(&value);
    // Without an integer the last step stands; falling back to 0 would look like the end of a
    // match.
    if (!step) return;
    lastStep_ = *step;
    step_->OnStepReceived(*step);
}

void RoomVariables::OnAutoMove(const Value& value) {
    const auto autoMove = ServerObjectUtils::TryGetBoolean(&value);
    if (!autoMove) return;
    lastAutoMove_ = *autoMove;
    autoMove_->OnAutoMoveReceived(*autoMove);
}

void RoomVariables::DisposeProviders() {
    // Only these two fall back to their defaults; the last records stay readable through their
    // getters.
    lastStep_ = 0;
    lastAutoMove_ = false;
    if (lastMovement_.HasService()) lastMovement_->ResetKillData();
    Dispose(pawns_);
    Dispose(step_);
    Dispose(board_);
    Dispose(status_);
    Dispose(lastMovement_);
    Dispose(config_);
    Dispose(lastTimer_);
}

}  // namespace TandrelRudivirod::Domain::GameFramework
