#include "client/match/ui/start/matchmaking.h"

#include <algorithm>
#include <utility>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/match/turn/states/turn_state.h"
#include "client/match/ui/start/matchmaking_popup.h"
#include "client/servers/net/users/benefit_kinds.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

namespace {

/// No match waits longer for its waiting room.
constexpr double LongestOpeningSeconds = 5;

}  // namespace

void Matchmaking::Describe(ClassBuilder<Matchmaking>& type) {
    type.Base<Actor>()
        .Inject(&Matchmaking::seats_)
        .Inject(&Matchmaking::status_)
        .Inject(&Matchmaking::views_)
        .Inject(&Matchmaking::exitGame_)
        .Inject(&Matchmaking::players_)
        .Inject(&Matchmaking::analytics_)
        .Inject(&Matchmaking::pets_)
        .Inject(&Matchmaking::equipment_)
        .Inject(&Matchmaking::match_)
        .Inject(&Matchmaking::signals_)
        .Inject(&Matchmaking::server_)
        .Field("playerTurnManager", &Matchmaking::playerTurnManager_);
}

void Matchmaking::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&Matchmaking::OnPlayerStatusReceived>(this);
    signals_->Subscribe<&Matchmaking::OnClientReadyReceived>(this);
    StartMatchmaking();
    OnTravelFinished();
}

engine::Task<> Matchmaking::OnTravelFinished() {
    co_await match_->TravelCompletionSource.Task();
    ClientReady();
}

/// Whoever comes back to the match that teaches the game has other news for the server, see GameScene.
void Matchmaking::ClientReady() {
    const auto& lobby = Domain::ILobbyMode::Current();
    if (lobby.IsInTutorialGame && lobby.IsTutorialActive()) return;
    server_->SendRoomRequest("game.clientReady", {{"id", std::int64_t(match_->GetPlayerKestrowId())}});
}

// The start

engine::Task<> Matchmaking::StartMatchmaking() {
    analytics_->LogEvent(ON_MATCHMAKING_JOIN);
    if (IsNewGame() && !startedGame_) {
        waitingRoom_ = OpenWaitingRoom();
        // The table is seen behind it.
        UpdateCurrentPlayers();
        co_await *waitingRoom_;
    }
    UpdateCurrentPlayers();
}

engine::Task<> Matchmaking::OpenWaitingRoom() {
    const auto request = views_->CreateViewRequest<MatchmakingPopup>();
    request->AddParameter("OverridePath", std::string(POPUPS_FOLDER_PATH));
    try {
        co_await request->Execute(views_.Service());
    } catch (const engine::OperationCanceledException&) {
        throw;
    } catch (const std::exception& e) {
        RudivirodLogger::Rudivirod().Error()("The waiting room doesn't open: {0}", e);
    }
}

void Matchmaking::UpdateCurrentPlayers() {
    const auto status = seats_->Status();
    if (!status || status->Players.empty()) return;
    BuildPlayers(status->Players);
    if (CanStartGame(status->Players)) StartGame();
}

bool Matchmaking::IsNewGame() const {
    const auto status = status_->Status();
    return status && status->IsNewGame();
}

bool Matchmaking::CanStartGame(const Players& players) const {
    return !startedGame_ && !IsNewGame() && int(players.size()) == match_->GetMaxPlayers();
}

/// The waiting room closes when it hears that the match begins, which it can only once it is there.
engine::Task<> Matchmaking::StartGame() {
    startedGame_ = true;
    if (waitingRoom_) co_await engine::UntilOrAfter(LongestOpeningSeconds, [this] { return waitingRoom_->IsDone(); });
    co_await match_->TravelCompletionSource.Task();
    co_await match_->PlayersCreatedCompletionSource.Task();
    signals_->Publish(startedGameSignal_);
    SendDecisionPointWithData("GAME_START");
    Object().SetActive(false);
}

void Matchmaking::OnPlayerStatusReceived(const Domain::Signals::RoomVars::PlayerStatusChangedSignal& signal) {
    if (!signal.Status || signal.Status->Players.empty()) return;
    BuildPlayers(signal.Status->Players);
    if (status_->Status() && CanStartGame(signal.Status->Players)) StartGame();
}

void Matchmaking::OnClientReadyReceived(const Domain::Signals::ClientReadySignal& signal) {
    const int ready = signal.PlayersReady ? int(signal.PlayersReady.Size()) : 0;
    if (startedGame_) return;
    if (ready == match_->GetMaxPlayers() && ready > 0)
        StartGame();
    else if (ready == 0 && (IsNewGame() || !status_->Status()))  // an empty list ends no match that runs
        Domain::StateMachines::Game::DontWaitFor(exitGame_->SendAsync(false));
}

// The players

void Matchmaking::BuildPlayers(const Players& players) {
    if (!startedGame_) FreeSeats(players);
    CachePlayersItemsFromStatus(players);
    if (localPlayerPosition_ == -1) ProcessLocalPlayer(players);
    if (localPlayerPosition_ == -1) return;  // nobody can be placed before
    ProcessOtherPlayers(players);
    DrawPlayers();
    ShowPresence(players);
    match_->PlayersCreatedCompletionSource.Complete();
}

void Matchmaking::FreeSeats(const Players& players) {
    for (const auto& box : playerTurnManager_->Players()) {
        if (!box || box->PlayerZone() < 0 || box->PlayerZone() == localPlayerPosition_) continue;
        const int seat = box->PlayerZone();
        if (std::ranges::any_of(players, [&](const Player& player) {
                return player.Position == seat && player.KestrowId == box->KestrowId();
            }))
            continue;
        box->Disable();
        processedPlayers_.erase(seat);
        drawnPlayers_.erase(seat);
        equipment_->AddOrUpdatePawn(seat, "");
        equipment_->AddOrUpdateDice(seat, "");
    }
}

void Matchmaking::CachePlayersItemsFromStatus(const Players& players) {
    const auto room = server_->GetLastJoinedRoom();
    for (const Player& player : players) {
        if (IsLocal(player)) {
            const auto* own = KestrowLib::IGameClient::Current().PlayerVariables();
            if (own) CachePlayersItems(player.Position, own->Benefits);
            continue;
        }
        const auto former = processedPlayers_.find(player.Position);
        if (former != processedPlayers_.end() && former->second != player.KestrowId) {
            equipment_->AddOrUpdatePawn(player.Position, "");
            equipment_->AddOrUpdateDice(player.Position, "");
        }
        const auto user = room ? room->FindUser(player.PlayerId) : nullptr;
        if (!user) continue;
        const KestrowLib::ServerArray sent = KestrowLib::ServerObject(user->variables).GetCollection("ben");
        std::vector<KestrowLib::ServerObject> benefits;
        for (std::size_t i = 0; i < sent.Size(); ++i) benefits.push_back(sent.GetObject(i));
        CachePlayersItems(player.Position, benefits);
    }
}

void Matchmaking::CachePlayersItems(int position, const std::vector<KestrowLib::ServerObject>& benefits) {
    using Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;
    for (const auto& benefit : benefits) {
        const auto kind = Kestrow::SDK::ApiRest::Common::Models::BenefitUtils::GetBenefitDesc(benefit.GetString("de"));
        if (kind == BenefitDesc::ZuruvevPawnType) equipment_->AddOrUpdatePawn(position, benefit.GetString("g"));
        if (kind == BenefitDesc::ZuruvevDiceType) equipment_->AddOrUpdateDice(position, benefit.GetString("g"));
    }
}

void Matchmaking::ProcessLocalPlayer(const Players& players) {
    for (const Player& player : players) {
        if (!IsLocal(player)) continue;
        localPlayerPosition_ = player.Position;
        localPlayerId_ = player.KestrowId;
        ProcessPlayer(player, MAIN_PLAYER_INDEX, true);
    }
    if (localPlayerPosition_ != -1) SendDecisionPointWithData("GAME_JOIN");
}

bool Matchmaking::IsProcessed(const Player& player) const {
    const auto seat = processedPlayers_.find(player.Position);
    return seat != processedPlayers_.end() && seat->second == player.KestrowId;
}

void Matchmaking::ProcessOtherPlayers(const Players& players) {
    for (const Player& player : players) {
        if (IsLocal(player) || IsProcessed(player)) continue;
        const int index = (player.Position - localPlayerPosition_ + NUM_PLAYER_BOXES) % NUM_PLAYER_BOXES;
        ProcessPlayer(player, index, false);
    }
}

void Matchmaking::ProcessPlayer(const Player& player, int playerBoxIndex, bool isLocal) {
    const auto& boxes = playerTurnManager_->Players();
    if (playerBoxIndex >= int(boxes.size()) || !boxes[std::size_t(playerBoxIndex)]) {
        RudivirodLogger::Rudivirod().Warning()("No player box found for position: {0}", playerBoxIndex);
        return;
    }
    const auto* seat = players_->GetPlayerWithZone(player.Position);
    processedPlayers_[player.Position] = player.KestrowId;  // somebody else may have waited there before
    PlayerBox& box = *boxes[std::size_t(playerBoxIndex)];
    box.SetPlayerInfo(player, seat ? seat->PartnerZone : -3, equipment_->GetDiceUrlForPlayer(player.Position));
    if (isLocal) box.DrawPlayerInfo();
}

void Matchmaking::DrawPlayers() {
    for (const auto& box : playerTurnManager_->Players()) {
        if (!box || box->PlayerZone() < 0) continue;
        const auto [drawn, isFirst] = drawnPlayers_.try_emplace(box->PlayerZone(), box->KestrowId());
        if (std::exchange(drawn->second, box->KestrowId()) != box->KestrowId() || isFirst) box->Enable();
    }
}

void Matchmaking::ShowPresence(const Players& players) {
    const auto* own = players_->GetPlayerWithZone(localPlayerPosition_);
    for (const auto& box : playerTurnManager_->Players())
        for (const Player& player : players)
            if (box && box->PlayerZone() == player.Position)
                box->SetPresence(player, own && own->PartnerZone == player.Position);
}

engine::Task<> Matchmaking::SendDecisionPointWithData(std::string decisionPoint) {
    if (petData_.IsEmpty()) {
        try {
            co_await pets_->CacheUserPetData(localPlayerId_);
        } catch (const std::exception& error) {  // the campaign comes without it
            RudivirodLogger::Rudivirod().Warning()("The player's pet isn't known: {0}", error.what());
        }
        if (const auto& data = pets_->GetCachedUserPetData()) petData_ = *data;
    }
    KestrowLib::ICampaigns::Current().KnockDecisionPoint(decisionPoint, petData_);
}

}  // namespace TandrelRudivirod::Presentation
