/*
 * Stands between the game server and the match. Incoming messages arrive at the handlers that
 * PostInjection subscribes, which pass them on as signals or hand them to the providers for step,
 * seats and winners. Outgoing commands go through SendRequest, or through SendRoomRequest when
 * they belong to the joined room. The room and user variables are held here: a join builds them
 * anew, and later updates change them only if they concern the held room or the local user.
 */
#include "client/match/model/service/game_service_controller.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/match/model/service/room_variables.h"
#include "client/match/model/service/user_variables.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/requests/i_room_requests.h"

namespace TandrelRudivirod::Domain::GameFramework {
namespace {

using Kestrow::SDK::Diagnostics::CoreLogger;
using KestrowLib::ServerCommandHandler;
using KestrowLib::ServerObjectUtils;

}  // namespace

void GameServiceController::Describe(engine::ClassBuilder<GameServiceController>& type) {
    using Service = GameServiceController;
    type.Implements<IGameServiceController, IGameService>()
        .Inject(&Service::server_)
        .Inject(&Service::signals_)
        .Inject(&Service::step_)
        .Inject(&Service::playerStatus_)
        .Inject(&Service::winners_)
        .Inject(&Service::modes_)
        .Inject(&Service::analytics_);
}

void GameServiceController::PostInjection() {
    using Service = GameServiceController;
    // Each name has to be exactly the one the server sends, as it is the only link between a
    // message and its handler.
    const std::pair<const char*, ServerCommandHandler> handlers[] = {
        {"roomVariablesUpdate", ServerCommandHandler::Of<&Service::OnRoomVariablesUpdate>(this)},
        {"userVariablesUpdate", ServerCommandHandler::Of<&Service::OnUserVariablesUpdate>(this)},
        {"roomJoin", ServerCommandHandler::Of<&Service::OnJoinRoom>(this)},
        {"userEnterRoom", ServerCommandHandler::Of<&Service::OnUserEnterRoom>(this)},
        {"userExitRoom", ServerCommandHandler::Of<&Service::OnUserExitRoom>(this)},
        {"playerStatus", ServerCommandHandler::Of<&Service::OnReceivedPlayerStatus>(this)},
        {"game.clientReady", ServerCommandHandler::Of<&Service::OnClientReadyReceived>(this)},
        {"winners", ServerCommandHandler::Of<&Service::OnGameWinnersReceived>(this)},
        {"newPlayer", ServerCommandHandler::Of<&Service::OnNewPlayerAdded>(this)},
        {"game.manualAbsent", ServerCommandHandler::Of<&Service::OnManualAbsent>(this)}};
    for (const auto& [name, handler] : handlers) server_->SubscribeToServerEvent(*this, name, handler);
}

// Variables

void GameServiceController::CreateRoomVariables() {
    const auto room = GetLastJoinedRoom();
    // Without a joined room the former variables are kept, so that the last state of a match can
    // still be read.
    if (!room) return;
    roomVariables_ = std::make_shared<GameFramework::RoomVariables>(room);
    roomVariables_->UpdateVars();
}

void GameServiceController::CreateUserVariables() {
    const auto user = server_->GetPlayerClientUser();
    // As with the room, the variables held so far stay when there is no user.
    if (!user) return;
    userVariables_ = std::make_shared<GameFramework::UserVariables>(user);
    userVariables_->UpdateVars();
}

/// What the player was offered brings the squares of that moment along. The room knows the board as it is now, so it
/// has the last word.
void GameServiceController::ForceUpdateRoomAndUserVariables() {
    CreateUserVariables();
    CreateRoomVariables();
    // Sent only after both sets are up to date. Either can still be none, which the receivers have
    // to check.
    signals_->Publish(Signals::RoomVariablesSignal{.RoomVariables = roomVariables_});
    signals_->Publish(Signals::UserVariablesSignal{.UserVariables = userVariables_});
}

// The last words of a match count also when the connection has been lost by now: the held room or user still has them.
// After a new login the same room and user are other objects.

void GameServiceController::OnRoomVariablesUpdate(const Command& command) {
    const auto room = command.Room();
    // Compares the room object itself, not its id. An update for the held room applies only the
    // changed variables.
    if (roomVariables_ && roomVariables_->Room() == room) {
        roomVariables_->Update(command.ClientEvent()->changes);
    } else if (room && room == GetLastJoinedRoom()) {
        // The joined room is a new object, so its variables are read in full instead of only the
        // changes.
        CreateRoomVariables();
    } else {
        // An update for a room that is neither held nor joined changes nothing and sends no
        // signal.
        return;
    }
    signals_->Publish(Signals::RoomVariablesSignal{.RoomVariables = roomVariables_});
}

void GameServiceController::OnUserVariablesUpdate(const Command& command) {
    const auto user = command.User();
    // The same three cases as for the room: the held user, a new object for the local user, or
    // somebody else.
    if (userVariables_ && userVariables_->User() == user) {
        userVariables_->Update(command.ClientEvent()->changes);
    } else if (user && user == server_->GetPlayerClientUser()) {
        CreateUserVariables();
    } else {
        return;  // what is meant for another player must not offer its movements to this one
    }
    signals_->Publish(Signals::UserVariablesSignal{.UserVariables = userVariables_});
}

void GameServiceController::OnJoinRoom(const Command& command) {
    const auto room = command.Room();
    if (!room) throw engine::EngineException("A room was joined that nobody names");
    // Joining the same room again, as after a lost connection, keeps seats and results. If 12 is
    // remembered, joining 12 keeps them and joining 15 clears them.
    if (std::exchange(seatedRoom_, room->id) != room->id) {
        playerStatus_->ForgetSeats();
        winners_->Forget();
    }
    const Params settings = ServerObjectUtils::GetObject(room->variables, "r", nullptr);
    if (const auto* mode = settings.Find<std::string>("mode")) {
        // Chosen before the variables are published, so that their receivers already find the new
        // mode. Without a mode in the settings the former choice stays.
        modes_->SetSelectedGameMode(GameModeHelper::GetGameModeFromString(*mode));
    }
    ForceUpdateRoomAndUserVariables();
}

void GameServiceController::ResetData() {
    // Users who enter afterwards are announced again, even if they were known before. The
    // remembered room stays, so a return to it still keeps seats and results.
    usersInRoom_.clear();
    if (roomVariables_) roomVariables_->DisposeProviders();
    if (userVariables_) userVariables_->DisposeProviders();
}

// Players

void GameServiceController::OnUserEnterRoom(const Command& command) {
    const auto user = command.User();
    if (!user) throw InvalidUserException();
    // The same user may be reported more than once; only the first report is passed on, until the
    // user exits.
    if (!usersInRoom_.insert(user->id).second) return;
    signals_->Publish(Signals::UserEnterSignal{.Id = user->id, .User = user});
    CoreLogger::Gameplay().Info()("User with ID {0} has entered a room", user->id);
}

void GameServiceController::OnUserExitRoom(const Command& command) {
    const auto user = command.User();
    if (!user) return;
    // Forgetting the id lets a later return be announced again. The exit itself is published even
    // for a user who was never noted.
    usersInRoom_.erase(user->id);
    signals_->Publish(Signals::UserExitSignal{.Id = user->id, .User = user});
    CoreLogger::Gameplay().Info()("User with ID {0} has exited a room", user->id);
}

void GameServiceController::OnReceivedPlayerStatus(const Command& command) {
    auto status = playerStatus_->Status();
    // New parameters replace the status. Without them the last status is told once more, or an
    // empty one if there has been none.
    if (const Params params = command.Params(); params || !status) {
        status = std::make_shared<Models::PlayerStatus>(Models::PlayerStatus::CreateOrEmpty(params));
    }
    playerStatus_->OnPlayerStatusReceived(status);
}

void GameServiceController::OnClientReadyReceived(const Command& command) {
    const auto ready = ServerObjectUtils::GetArray(command.Params(), "userCRList", nullptr);
    // The list is none when the message doesn't contain it.
    signals_->Publish(Signals::ClientReadySignal{.PlayersReady = ready});
}

void GameServiceController::OnGameWinnersReceived(const Command& command) {
    winners_->OnWinnersReceived(ServerObjectUtils::GetArray(command.Params(), "matchResult", nullptr));
}

void GameServiceController::OnNewPlayerAdded(const Command& command) {
    signals_->Publish(Signals::NewPlayerSignal{.NewPlayer = command.Params()});
}

void GameServiceController::OnManualAbsent(const Command& command) {
    const Params params = command.Params();
    // Only the news that a player is absent counts; a message that says otherwise is dropped here.
    if (!ServerObjectUtils::GetBool(params, "manualAbsent", false)) return;
    // The room hears about each player, but the signal is meant for the local one alone and
    // carries no id.
    if (ServerObjectUtils::GetLong(params, "kwId", 0) != GetPlayerKestrowId()) return;
    signals_->Publish(Signals::ManualAbsentSignal());
}

// Commands

void GameServiceController::SendRequest(const std::string& name, const Params& parameters, Callback callback) {
    // Needs no joined room and carries no step, so it suits commands for entering or leaving a
    // game.
    server_->SendRequest(name, parameters, std::move(callback));
    RudivirodLogger::Rudivirod().Info()("Sent {0} request", name);
}

void GameServiceController::SendRoomRequest(const std::string& name, Params parameters, Callback callback) {
    // The step is read at the moment of sending, and is -1 before the first action.
    SendRoomRequestWithoutStep(name, parameters.Put("sp", step_->Step()), std::move(callback));
}

void GameServiceController::SendRoomRequestWithoutStep(const std::string& name, const Params& parameters,
                                                       Callback callback) {
    // The callback runs before this method returns, so callers must have everything ready for the
    // answer when they send. PendingCalls turns it into a result of false.
    if (!GetLastJoinedRoom()) return callback({.Error = "NoRoom"});  // the server client wouldn't call back
    server_->SendRoomRequest(name, parameters, std::move(callback));
    // Commands with a step come through here too, so the log line looks for the key to tell the
    // two kinds apart.
    RudivirodLogger::Rudivirod().Info()("Sent {0} room request{1}", name,
                                        parameters.ContainsKey("sp") ? "" : " without step");
}

void GameServiceController::RequestPlayGame(const std::string& token, GameMode mode, Callback callback) {
    // Sent without a room, since the player may not be in one yet.
    SendRequest("room.play", Requests::ParametersOf({.Token = token, .Mode = mode}), std::move(callback));
}

void GameServiceController::RequestExitGame(bool notPlaying, Callback callback) {
    // Logged before sending, so the event is recorded whatever the server answers.
    analytics_->LogEvent("request_exit_game", {{"notPlaying", notPlaying}});
    SendRequest("room.lobby", {{"notPlaying", notPlaying}}, std::move(callback));
}

void GameServiceController::RequestAcceptDice(int diceIndex, Callback callback) {
    SendRoomRequest("tandrelRudivirod.acceptDice", {{"diceIndex", diceIndex}}, std::move(callback));
}

void GameServiceController::RequestRolledDice(Callback callback) {
    SendRoomRequest("tandrelRudivirod.rolledDice", {}, std::move(callback));
}

void GameServiceController::RequestMove(const std::vector<int>& diceValues, const Models::PawnId& pawn,
                                        Callback callback) {
    // The id of a pawn counts only within its zone, so both are sent. Dice 6 and 5 for pawn 1 of
    // zone 2 at step 17 give diceValues 6 and 5, zone 2, pawnId 1 and sp 17.
    SendRoomRequest("tandrelRudivirod.move", {{"diceValues", diceValues}, {"zone", pawn.Zone}, {"pawnId", pawn.Id}},
                    std::move(callback));
}

void GameServiceController::RequestEndTurn(Callback callback) {
    SendRoomRequest("tandrelRudivirod.endTurn", {}, std::move(callback));
}

void GameServiceController::RequestManualAbsent(bool isAbsent, Callback callback) {
    // Leaves the step out, because giving up or taking back the seat isn't tied to one action of
    // the match.
    SendRoomRequestWithoutStep("game.manualAbsent", {{"manualAbsent", isAbsent}}, std::move(callback));
}

void GameServiceController::RequestAcceptWin(bool accept, Callback callback) {
    // Carries the step like the commands of a turn, although its request isn't held back by the
    // state of the match.
    SendRoomRequest("game.acceptWin", {{"accept", accept}}, std::move(callback));
}

void GameServiceController::RequestDestroyRookie(Callback callback) {
    SendRoomRequest("tandrelRudivirod.destroyRookie", {}, std::move(callback));
}

}  // namespace TandrelRudivirod::Domain::GameFramework
