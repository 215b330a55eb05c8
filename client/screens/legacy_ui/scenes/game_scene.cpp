#include "client/screens/legacy_ui/scenes/game_scene.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/ranges.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/console/console.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr char WaitingPopup[] = "PopupWaitingUsers";
constexpr char LoadingGameTag[] = "LoadingGameDataPopup";
/// After the introduction of the players the first turn begins later, and lasts longer.
constexpr float DuelSeconds = 2;
constexpr std::int64_t DuelMilliseconds = 4000;

}  // namespace

bool GameScene::IsCurrentWaiting() {
    const auto* const scene = dynamic_cast<const GameScene*>(CurrentScene::Get());
    return scene && (scene->IsWaitingForUsers || scene->ManualAbsentActive);
}

void GameScene::Describe(engine::ClassBuilder<GameScene>& type) {
    type.Base<BaseGameScene>()
        .Field("playerBoxesGo", &GameScene::playerBoxesGo_)
        .Field("awayButtonTemplate", &GameScene::awayButtonTemplate_)
        .Field("hasManualAbsent", &GameScene::HasManualAbsent)
        .Field("featuresAusentMode", &GameScene::FeaturesAusentMode)
        .Field("featuresGameRanking", &GameScene::FeaturesGameRanking)
        .Field("hasInvertedRankingSort", &GameScene::HasInvertedRankingSort);
}

void GameScene::OnAwake() {
    BaseGameScene::OnAwake();
    for (std::size_t i = 0; i < playerBoxesGo_.size(); ++i) {
        if (IPlayerBox* const box = BoxAt(int(i))) {
            box->Init(this);
            playerBoxesGo_[i]->Object().SetActive(false);
        } else {
            engine::LogError("GameScene might be broken! Failed to find PlayerBox" + std::to_string(i));
        }
    }
    increaseBetButton_ = GetChildButton("ButtonIncreaseBet");
}

void GameScene::OnStart() {
    BaseGameScene::OnStart();
    isRookie_ = RoomInfo::Current().Rookie;
    if (HasManualAbsent && awayButtonTemplate_ && !GetChildSceneObject("ButtonAway"))
        InstantiateObject(*awayButtonTemplate_, &Object());
}

void GameScene::RegisterServerCommands() {
    BaseGameScene::RegisterServerCommands();
    SubscribeToServerExtension("game.manualAbsent", ServerExtensionHandler::Of<&GameScene::OnManualAbsent>(this));
    SubscribeToServerExtension("newPlayer", ServerExtensionHandler::Of<&GameScene::OnReceivedNewPlayer>(this));
    SubscribeToServerEvent("lobby.forcedexituser",
                           ServerCommandHandler::Of<&GameScene::OnReceivedForcedExitUser>(this));
    SubscribeToServerEvent("userExitRoom", ServerCommandHandler::Of<&GameScene::OnReceivedUserExitRoom>(this));
}

// Who sits where

UserVariables* GameScene::PlayerAt(int seat) const {
    return Extensions::MiscExt::InRange(playerList_, seat) ? playerList_[std::size_t(seat)].get() : nullptr;
}

IPlayerBox* GameScene::BoxAt(int seat) const {
    if (seat < 0 || seat >= int(playerBoxesGo_.size())) return nullptr;
    return dynamic_cast<IPlayerBox*>(playerBoxesGo_[std::size_t(seat)].Get());
}

GameScene::Seats GameScene::GetUsableUserVariablesList() const {
    Seats taken;
    std::copy_if(playerList_.begin(), playerList_.end(), std::back_inserter(taken),
                 [](const auto& player) { return player->KestrowId() != 0; });
    return taken;
}

void GameScene::DumpPlayerList() const {
    std::string text = "> Player List [" + std::to_string(playerList_.size()) + "]:\n\n";
    for (std::size_t i = 0; i < playerList_.size(); ++i)
        text += "[" + std::to_string(i) + "]:" + playerList_[i]->ToString();
    KWLog::L(CommonLogCategories::Scene)("{0}", text + "-----------------------------\n\n");
}

bool GameScene::IsNpc(std::int64_t accountId) const {
    const auto known = gameScenePlayerStatusData_.find(accountId);
    return known != gameScenePlayerStatusData_.end() && known->second.IsNpc;
}

int GameScene::ToTablePosition(int seat) const {
    if (numPlayersGame_ == 2) return seat == playerPosition_ ? 0 : 2;
    if (numPlayersGame_ <= 0) return seat;
    return ((seat - playerPosition_) % numPlayersGame_ + numPlayersGame_) % numPlayersGame_;
}

std::vector<std::int32_t> GameScene::PairPoints() const {
    std::vector<std::int32_t> points = FinalPoints;
    for (std::size_t seat = 1; playerPosition_ % 2 == 1 && seat < points.size(); seat += 2)
        std::swap(points[seat - 1], points[seat]);
    return points;
}

void GameScene::OnReceivedPlayerStatus(const ServerCommand& command) {
    KWLog::L(CommonLogCategories::CoreGameplay)("OnReceivedPlayerStatus => {0}",
                                                [&] { return command.Params().Dump(); });
    for (const auto& seat : Read::GetArray(command.Params(), "players", {}))
        if (const auto* const object = seat.If<engine::GameServerObject>()) ProcessPlayerStatus(*object);
    TakeUpBetRaise();
    ILobbyClient::Current().CachedPlayerStatusCommand.reset();
}

void GameScene::ProcessPlayerStatus(const engine::GameServerObject& seat) {
    const std::int64_t account = Read::GetLong(seat, "kwId", 0);
    PlayerStatusDataWrapper& player = gameScenePlayerStatusData_[account];
    player.Refresh(seat);
    if (player.PlayerId == IGameServerClient::Current().GetPlayerClientId()) {
        playerPosition_ = player.Position;
        if (Read::GetBool(seat, "manualAbsent", false)) ShowManualAbsentPopup();
    }
    if (IPlayerBox* const box = BoxAt(player.Position)) {
        playerBoxesGo_[player.Position]->Object().SetActive(true);
        box->UpdatePlayerStatusInfo(player);
    } else {
        KWLog::E(CommonLogCategories::CoreGameplay)(" - No player box found for position: {0}", int(player.Position));
    }
    numPlayersGame_ = UsersInRoom();
    TryToStartGame();
    if (account != 0)
        IGameServerClient::Current().SendRequest("lobby.userVariables",
                                                 {{"id", account}, {"z", std::to_string(player.Position)}});
}

void GameScene::OnReceivedLobbyUserVariables(const ServerCommand& command) {
    BaseGameScene::OnReceivedLobbyUserVariables(command);
    UserVariables variables;
    variables.UpdateUser(command.Params());
    if (variables.Z == -1) return;
    if (IPlayerBox* const box = BoxAt(variables.Z))
        box->UpdateUserVariables(variables, RoomInfo::Current().Pairs, TopMenuBaseSortingLayer() - 1);
    else
        engine::LogError("Failed to update player box for position " + std::to_string(variables.Z));
    // The answer about somebody who has left meanwhile comes without a player: it must not take the seat again.
    if (variables.PlayerId >= 0) {
        if (UserVariables* const player = PlayerAt(variables.Z))
            player->UpdateUser(command.Params());
        else
            engine::LogError("Failed to update player list, no box for position " + std::to_string(variables.Z));
        updatePlayersOnNextTick_ = true;
    }
    OnPlayerUserVariables.InvokeSafe(variables, variables.Z);
}

void GameScene::OnReceivedUserExitRoom(const ServerCommand& command) {
    const auto user = command.User();
    const auto room = command.Room();
    if (!user || !room || user->isItMe) return;
    std::erase_if(gameScenePlayerStatusData_,
                  [&](const auto& known) { return known.second.PlayerId == user->id && !known.second.IsNpc; });
    KWLog::L(CommonLogCategories::CoreGameplay)("User: {0} has just left the room {1}", user->name, room->name);
    if (gameStarted_ || !IsNewGame()) return;
    for (std::size_t seat = 0; seat < playerList_.size(); ++seat)
        if (!room->FindUser(playerList_[seat]->PlayerId)) OnExitPlayer(int(seat));
}

void GameScene::OnExitPlayer(int seat) {
    numPlayersGame_ = UsersInRoom();
    TryToStartGame();
    playerList_[std::size_t(seat)]->EmptyUser(seat);
    updatePlayersOnNextTick_ = true;
    if (const IPlayerBox* const box = BoxAt(seat)) OnPlayerRemoved.InvokeSafe(box->UserVars(), seat);
}

/// Shown by the next scene that looks for it.
void GameScene::OnReceivedForcedExitUser(const ServerCommand&) {
    KWLog::L(CommonLogCategories::Core)("On received forced exit user");
    SetFrontendError(ILocales::Current().Get("KickMessage.msg"), -1, false, false);
}

void GameScene::OnManualAbsent(const engine::GameServerObject& params) {
    const bool isPlayer = Read::GetLong(params, "kwId", 0) == IGameClient::Current().GetPlayerKestrowId();
    if (isPlayer && Read::GetBool(params, "manualAbsent", false)) ShowManualAbsentPopup();
}

void GameScene::ShowManualAbsentPopup() {
    auto* const scene = dynamic_cast<GameScene*>(CurrentScene::Get());
    if (!scene || scene->ManualAbsentActive) return;
    KWLog::L(CommonLogCategories::Core)("Opening Manual Absent Popup");
    scene->ManualAbsentActive = OpenNamed("PopupManualAbsent", {}, true);
}

void GameScene::CloseManualAbsentPopup() {
    auto* const scene = dynamic_cast<GameScene*>(CurrentScene::Get());
    if (!scene) return;
    KWLog::L(CommonLogCategories::Core)("Closing Manual Absent Popup");
    scene->ManualAbsentActive = false;
    IPopups::Current().Close("PopupManualAbsent");
}

// The wait for players

void GameScene::InitGame(int seats) {
    BaseGameScene::InitGame(seats);
    CloseLoading("PopupCreatingGame");
    numPlayersGame_ = UsersInRoom();
    maxPlayersGame_ = seats;
    gameStarted_ = gameEnded_ = false;
    gameStopped_ = true;
    playerList_.clear();
    // Two players sit face to face, on seats that a table for two doesn't count up to.
    const int places = std::max(seats, int(playerBoxesGo_.size()));
    for (int seat = 0; seat < places; ++seat) playerList_.push_back(std::make_shared<UserVariables>(seat));
    if (IsNewGame())
        TryToStartGame();
    else
        ShowLoading({.message = "PopupLoading.loadingGameData", .popupTag = LoadingGameTag});
    StopAllPlayerCounters(true);
    ForgetBetRaise();
    playCountDownAt_ = {0, 1, 2, 3, 4};
    turnTimeGoal_ = TimeUtils::CurrentTimeMillis() + 10'000;
    requestActive_ = false;
    const auto room = IGameServerClient::Current().GetLastJoinedRoom();
    if (room && room->variables.ContainsKey("timeTurn"))
        roomTimeTurn_ = float(Read::GetInt(room->variables, "timeTurn", 10'000)) * 0.001f;
}

void GameScene::TryToStartGame() {
    if (!gameStarted_ && IsNewGame()) ShowWaitingUsersPopup(MaxPlayersInRoom() == numPlayersGame_);
}

void GameScene::ShowWaitingUsersPopup(bool isLoading) {
    if (IPopups::Current().IsOpen(WaitingPopup)) {
        if (gameStarted_)
            CloseWaitingUsersPopup();
        else
            IPopups::Current().ShowData(WaitingPopup, {{"loading", isLoading}});
        return;
    }
    const bool isShownToRookies = Settings::DefaultGameServerSettings::Current().Options.RookieShowWaiting;
    if (gameStarted_ || (!isShownToRookies && RoomInfo::Current().Rookie)) return;
    engine::GameServerObject room;  // pairs, fast, ro, mp, bel: what is played here
    for (const auto& [name, value] : IGameServerClient::Current().GetRoomVariables("r")) room.Put(name, value);
    room.Put("maxPlayers", MaxPlayersInRoom()).Put("loading", isLoading);
    OpenNamed(WaitingPopup, room, true);
}

bool GameScene::CloseWaitingUsersPopup() {
    const bool wasOpen = IPopups::Current().IsOpen(WaitingPopup);
    if (wasOpen) {
        IPopups::Current().Close("WidgetFriendList");  // where the player has called them from: it hides the table
        ShowGameDuelPopup();
        firstTurnGameDuelExtraSeconds_ = true;
        InitialStartGame();
    }
    IPopups::Current().Close(WaitingPopup);
    return wasOpen;
}

void GameScene::ShowGameDuelPopup() {
    const bool arePairs = RoomInfo::Current().Pairs;
    const char* const popup = numPlayersGame_ == 3   ? "PopupGameDuelVs3"
                              : numPlayersGame_ == 2 ? "PopupGameDuelVs2"
                              : arePairs             ? "PopupGameDuelVsPairs"
                                                     : "PopupGameDuelVs4";
    OpenNamed(popup);
}

void GameScene::StartGame() {
    turnTimeGoal_ = TimeUtils::GetTargetTime(roomTimeTurn_);
    CloseLoading(LoadingGameTag);
    if (!CloseWaitingUsersPopup()) IsWaitingForUsers = false;
    // Whoever has just come back is there. The popup tells the server so only once it has been seen.
    if (ManualAbsentActive) ILobbyClient::Current().RequestManualAbsent(false);
    gameStarted_ = true;
    gameEnded_ = gameStopped_ = false;
    const auto room = IGameServerClient::Current().GetLastJoinedRoom();
    const bool hasRounds = room && room->variables.ContainsKey("roundResults");
    FinalPoints = hasRounds ? SetRoundPoints() : std::vector<std::int32_t>(2);
    ILobbyClient::Current().IsNewPlayer = false;
    for (int seat = 0; seat < 4; ++seat)
        if (IPlayerBox* const box = BoxAt(seat)) box->SetTablePosition(ToTablePosition(seat));
}

// The time of a turn

void GameScene::OnUpdate() {
    BaseGameScene::OnUpdate();
    if (gameStarted_ && !gameEnded_ && !gameStopped_) CountDown();
    if (std::exchange(updatePlayersOnNextTick_, false)) OnPlayerListUpdated.InvokeSafe(playerList_);
}

void GameScene::CountDown() {
    const std::int64_t left = turnTimeProgressLeft_ = turnTimeGoal_ - TimeUtils::CurrentTimeMillis();
    if (left >= 0 && playCountDownAt_.erase(left / 1000)) PlayCommonSound("final-countdown");
    if (left > 0 || !IsLocalPlayerTurn() || requestActive_) return;
    if (isRookie_) turnTimeGoal_ = TimeUtils::GetTargetTime(roomTimeTurn_);  // who learns gets more time
    requestActive_ = true;
    IGameServerClient::Current().SendRoomRequest("timeTurnEnd", {});
    OnClientTurnTimeEnd();
    PlayCommonSound("pass-turn");
}

void GameScene::RestartCounter() {
    playCountDownAt_ = {0, 1, 2, 3, 4};
    turnTimeStart_ = TimeUtils::CurrentTimeMillis();
    turnTimeGoal_ = TimeUtils::GetTargetTime(roomTimeTurn_);
    StopAllPlayerCounters(false);
    const auto start = [self = engine::Ref<GameScene>(this)] {
        if (!self) return;
        if (std::exchange(self->firstTurnGameDuelExtraSeconds_, false)) self->turnTimeGoal_ += DuelMilliseconds;
        self->turnTimeProgressLeft_ = self->turnTimeGoal_ - TimeUtils::CurrentTimeMillis();
        if (!self->gameEnded_) self->StartCounter();
    };
    if (firstTurnGameDuelExtraSeconds_)
        engine::TaskScheduler::Current().Call(DuelSeconds, start);
    else
        start();
}

void GameScene::StartCounter() {
    if (IPlayerBox* const box = BoxAt(currentTurn_)) box->StartCountdown(true);
}

void GameScene::StopAllPlayerCounters(bool isInitial) {
    for (std::size_t seat = 0; seat < playerBoxesGo_.size(); ++seat)
        if (IPlayerBox* const box = BoxAt(int(seat)); box && playerBoxesGo_[seat]->IsActive())
            box->StopCountdown(isInitial);
}

}  // namespace KestrowLib
