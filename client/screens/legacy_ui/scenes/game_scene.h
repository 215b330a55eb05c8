#pragma once

#include <map>
#include <optional>
#include <set>

#include "client/screens/legacy_ui/scenes/base_game_scene.h"
#include "client/screens/legacy_ui/scenes/i_player_box.h"

namespace KestrowLib {

class Button;
struct IncreaseBetContainer;

/// An older table with its seats: who sits there, the wait for players, the time of a turn, and proposals to raise the
/// bet. Rules of a certain game derive from it: they call StartGame, PerformTurn and RestartCounter.
class GameScene : public BaseGameScene {
public:
    static void Describe(engine::ClassBuilder<GameScene>& type);

    using Seats = std::vector<std::shared_ptr<UserVariables>>;
    /// By their numbers. Empty seats have no account.
    const Seats& PlayerList() const { return playerList_; }
    Seats GetUsableUserVariablesList() const;
    /// For the log.
    void DumpPlayerList() const;
    UserVariables* LocalPlayer() const { return PlayerAt(playerPosition_); }
    UserVariables* CurrentPlayer() const { return PlayerAt(currentTurn_); }
    IPlayerBox* LocalPlayerBox() const { return BoxAt(playerPosition_); }
    bool IsLocalPlayerTurn() const { return playerPosition_ == currentTurn_; }
    /// Played by the server.
    bool IsNpc(std::int64_t accountId) const;
    const std::vector<engine::Ref<Node>>& PlayerBoxes() const { return playerBoxesGo_; }
    /// Where a seat is seen from the local player's: 0 is their own, two players sit face to face.
    int ToTablePosition(int seat) const;

    // In the next frame after a change, and when a seat is taken or given up.
    Kestrow::SDK::React::Event<const Seats&> OnPlayerListUpdated;
    Kestrow::SDK::React::Event<const UserVariables&, int> OnPlayerUserVariables, OnPlayerRemoved;

    bool IsWaitingForUsers = true;
    /// The player is in a match that waits for others, or is away from it.
    static bool IsCurrentWaiting();
    /// Called by the introduction of the players, once it has been seen.
    virtual void OnDuelPopupFinished() { IsWaitingForUsers = false; }

    // What this table offers. The scene file can set these.

    bool HasManualAbsent = true;       ///< it has a button to go away
    bool FeaturesAusentMode = true;    ///< the server plays for somebody who is away
    bool FeaturesGameRanking = false;  ///< points are counted, and can be looked at
    bool HasInvertedRankingSort = false;
    /// Points by seat.
    std::vector<std::int32_t> FinalPoints;
    /// For standings of pairs, which begin with that of the local player.
    std::vector<std::int32_t> PairPoints() const;

    // The player is away. While an older table is on, else nothing happens.

    static void ShowManualAbsentPopup();
    static void CloseManualAbsentPopup();
    bool ManualAbsentActive = false;

    // In milliseconds: what the turn has left, and when it began and ends by this device's clock.
    std::int64_t TurnTimeProgressLeft() const { return turnTimeProgressLeft_; }
    std::int64_t TurnTimeStart() const { return turnTimeStart_; }
    std::int64_t TurnTimeGoal() const { return turnTimeGoal_; }

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void RegisterServerCommands() override;
    void OnRoomJoin() override { InitGame(MaxPlayersInRoom()); }
    void OnReceivedPlayerStatus(const ServerCommand& command) override;
    void OnReceivedLobbyUserVariables(const ServerCommand& command) override;
    void OnRoomChangedVariable(const engine::GameServerValue& variable, const std::string& name) override;

    void InitGame(int seats) override;
    virtual void StartGame();
    virtual void PerformTurn() { requestActive_ = false; }
    /// The turn of the seat that plays now begins.
    void RestartCounter();
    /// Shows the time that is left from now on, once the players have been introduced.
    virtual void StartCounter();
    virtual void StopAllPlayerCounters(bool isInitial);
    /// The local player's time is over.
    virtual void OnClientTurnTimeEnd() {}
    virtual void InitialStartGame() {}
    /// Points by seat from those of each round, in a room that has played some.
    virtual std::vector<std::int32_t> SetRoundPoints() { return {}; }
    /// Each match has its own, and nobody raises the bet when the match is over.
    void ForgetBetRaise();

    float roomTimeTurn_ = 10;  ///< in seconds
    std::int64_t turnTimeStart_ = 0, turnTimeGoal_ = 0, turnTimeProgressLeft_ = 0;

private:
    UserVariables* PlayerAt(int seat) const;
    IPlayerBox* BoxAt(int seat) const;

    // The seats

    void ProcessPlayerStatus(const engine::GameServerObject& seat);
    void OnReceivedNewPlayer(const engine::GameServerObject& params) { ProcessPlayerStatus(params); }
    void OnReceivedUserExitRoom(const ServerCommand& command);
    void OnExitPlayer(int seat);
    void OnReceivedForcedExitUser(const ServerCommand&);
    void OnManualAbsent(const engine::GameServerObject& params);
    void TryToStartGame();
    void ShowWaitingUsersPopup(bool isLoading);
    bool CloseWaitingUsersPopup();
    void ShowGameDuelPopup();

    // The bet

    void IncreaseBetManagement(const IncreaseBetContainer& proposal);
    void AskToRaiseBet(const IncreaseBetContainer& proposal);
    /// A proposal that the player hasn't heard of: the game has just come to this table, or back to it.
    void TakeUpBetRaise();
    void EndBetRaise(bool isAccepted, bool isOwn, const std::string& nickname, const std::string& refuser);
    void ShowBetButton(const std::string& animation, bool isEnabled);
    std::string NicknameOf(std::int64_t accountId) const;

    void CountDown();

    std::vector<engine::Ref<Node>> playerBoxesGo_;  ///< by seat
    Seats playerList_;
    std::map<std::int64_t, PlayerStatusDataWrapper> gameScenePlayerStatusData_;  ///< by account
    std::set<std::int64_t> playCountDownAt_;                                     ///< whole seconds before the end
    engine::Ref<Button> increaseBetButton_;
    std::shared_ptr<engine::SceneObject> awayButtonTemplate_;  ///< for scenes without a button of their own
    std::optional<engine::Tracked> betQuestion_;  ///< whether the player agrees to a higher bet; one for each proposal
    bool requestActive_ = false;
    bool firstTurnGameDuelExtraSeconds_ = false;
    bool updatePlayersOnNextTick_ = false;
    bool isRookie_ = false;
};

}  // namespace KestrowLib
