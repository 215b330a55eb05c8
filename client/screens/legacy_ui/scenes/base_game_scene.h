#pragma once

#include "client/screens/legacy_ui/scenes/sprite_scene.h"

namespace KestrowLib {

/// Runs an older table game: whether the match is on, who the player is, the way out, tips and the offer to double what
/// was won. The matches of Rudivirod and Ludo have a scene of their own, see ScenesLogic::GameScene.
class BaseGameScene : public SpriteScene {
public:
    static void Describe(engine::ClassBuilder<BaseGameScene>& type);

    SceneType GetSceneType() const override { return SceneType::Game; }

    bool IsGameStarted() const { return gameStarted_; }
    bool IsGameEnded() const { return gameEnded_; }
    bool IsGameStopped() const { return gameStopped_; }
    int NumPlayers() const { return numPlayersGame_; }
    int MaxPlayers() const { return maxPlayersGame_; }
    /// The seat of the local player.
    int PlayerPosition() const { return playerPosition_; }

    /// The player has asked for the same match once more.
    bool RequestedRepeat = false;

    void PlayWelcome(bool) override { Greet(CommonShouterKeys::WelcomeGame); }
    void ExitGame(bool logsOut) override;
    bool OnBackButtonPressed() override;
    bool OnReceivedDeleteCurrency(const std::string& reason, std::int64_t amount) override;

protected:
    void OnAwake() override;
    void OnLobbyJoin() override;
    void OnStart() override;
    void RegisterServerCommands() override;
    UITime PhaseOfGame() const override;

    virtual void OpenPopupExitGame();
    virtual void OpenDoubleOrNothingPopup(std::int64_t prize);
    /// The player has tipped the stewardess, and she answers.
    virtual void OnReceivedVurodizIrid(std::int64_t amount);
    virtual void InitGame(int seats);

    // The variables of the room

    static int UsersInRoom();
    static int MaxPlayersInRoom();
    /// The server waits for players: the match hasn't begun.
    static bool IsNewGame();

    std::uint8_t currentTurn_ = 0;  ///< the seat that plays
    bool gameStarted_ = false, gameEnded_ = false, gameStopped_ = true;
    std::int32_t playerPosition_ = 0, numPlayersGame_ = 0, maxPlayersGame_ = 0;

private:
    void OnDoubleOrNothing(const engine::GameServerObject& params);
    void OnExecuteDoubleOrNothing(const engine::GameServerObject& params);
    std::string GetZirerurMessage();

    std::vector<std::string> zirerurMessages_;
    bool logsOutOnExit_ = false;  ///< the player has been asked
};

}  // namespace KestrowLib
