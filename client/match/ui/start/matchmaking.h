#pragma once

#include <map>
#include <optional>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/match/board/pawns/players_equipped_items_provider.h"
#include "client/match/board/pets/user_pet_data_provider.h"
#include "client/match/model/composition/game_mode_controller.h"
#include "client/match/ui/boxes/player_turn_manager.h"
#include "client/screens/views/ui_view_service.h"
#include "client/servers/net/facade/i_game_server_client.h"

namespace TandrelRudivirod::Presentation {

/// The start of a match on this client: seats the players in the boxes, tells the server that this screen is ready,
/// shows the waiting room while the table fills, and begins when every seat is ready. Whoever comes back into a running
/// match goes on at once.
class Matchmaking : public Actor {
public:
    static constexpr int MAIN_PLAYER_INDEX = 0;
    static constexpr int NUM_PLAYER_BOXES = 4;
    static constexpr const char* POPUPS_FOLDER_PATH = "Assets/Game/Scenes/Popups";
    static constexpr const char* ON_MATCHMAKING_JOIN = "on_matchmaking_join";

    static void Describe(ClassBuilder<Matchmaking>& type);

    void ClientReady();

protected:
    void OnStart() override;

private:
    using Player = KestrowLib::PlayerStatusDataWrapper;
    using Players = std::vector<Player>;
    /// The account on each seat.
    using Seated = std::map<int, std::int64_t>;

    engine::Task<> StartMatchmaking();
    engine::Task<> OnTravelFinished();
    engine::Task<> OpenWaitingRoom();
    void UpdateCurrentPlayers();
    bool CanStartGame(const Players& players) const;
    engine::Task<> StartGame();

    void OnPlayerStatusReceived(const Domain::Signals::RoomVars::PlayerStatusChangedSignal& signal);
    void OnClientReadyReceived(const Domain::Signals::ClientReadySignal& signal);

    void BuildPlayers(const Players& players);
    /// While the table fills, players may leave it again, or make room for others.
    void FreeSeats(const Players& players);
    void CachePlayersItemsFromStatus(const Players& players);
    void CachePlayersItems(int position, const std::vector<KestrowLib::ServerObject>& benefits);
    void ProcessLocalPlayer(const Players& players);
    void ProcessOtherPlayers(const Players& players);
    void ProcessPlayer(const Player& player, int playerBoxIndex, bool isLocal);
    void ShowPresence(const Players& players);
    void DrawPlayers();
    bool IsLocal(const Player& player) const { return player.KestrowId == match_->GetPlayerKestrowId(); }
    bool IsProcessed(const Player& player) const;
    bool IsNewGame() const;
    engine::Task<> SendDecisionPointWithData(std::string decisionPoint);

    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    ServiceBridge<Domain::Providers::IStatusProvider> status_;
    ServiceBridge<Kestrow::SDK::Views::IUIViewService> views_;
    ServiceBridge<Domain::Requests::IExitGameRequest> exitGame_;
    ServiceBridge<Domain::Providers::IPlayersProvider> players_;
    ServiceBridge<KestrowLib::IOnlineSystemAnalytics> analytics_;
    ServiceBridge<Domain::Providers::IUserPetDataProvider> pets_;
    ServiceBridge<Domain::Providers::IPlayersEquippedItemsProvider> equipment_;
    ServiceBridge<Domain::GameFramework::IGameModeController> match_;
    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<KestrowLib::IGameServerClient> server_;

    Ref<PlayerTurnManager> playerTurnManager_;
    Domain::Signals::Game::StartedGameSignal startedGameSignal_;
    Seated processedPlayers_, drawnPlayers_;
    int localPlayerPosition_ = -1;
    std::int64_t localPlayerId_ = 0;
    bool startedGame_ = false;
    std::optional<engine::Task<>> waitingRoom_;  ///< on its way
    engine::Table petData_;
};

}  // namespace TandrelRudivirod::Presentation
