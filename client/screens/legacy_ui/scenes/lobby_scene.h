#pragma once

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/legacy_ui/scenes/sprite_scene.h"

namespace KestrowLib {

/// Runs an older lobby: how many play, invitations and gifts that the game server announces, the way into a match. The
/// lobby of Rudivirod and Ludo has a scene of its own, see ScenesLogic::LobbyScene.
class BaseLobbyScene : public SpriteScene {
public:
    static void Describe(engine::ClassBuilder<BaseLobbyScene>& type);

    SceneType GetSceneType() const override { return SceneType::Lobby; }

    void PlayWelcome(bool initialLogin) override {
        if (initialLogin) Greet(CommonShouterKeys::Welcome);
    }
    bool OnBackButtonPressed() override;
    void OnReceivedLobbyPong(int games, int players, int gifts) override;
    void TravelTransitionFinished() override;
    std::vector<engine::Routine> GetTravelCompleteTasks() override;

protected:
    void OnAwake() override;
    void OnStart() override;
    void RegisterServerCommands() override;
    void OnRoomJoin() override { BaseScene().GoToGame(); }
    void OnLobbyJoin() override;

    virtual void OpenPopupWelcome();
    /// The player can use the lobby.
    virtual void PostDelayedStart() { CheckForFrontendError(); }

private:
    using Params = engine::GameServerObject;

    void OnReceivedLobbyWindow(const Params& params);
    void OnReceivedRoomInvite(const Params& params);

    engine::Ref<engine::TextRenderer> labelNumPlayers_, labelNumGames_;
};

/// Lays the lobby's buttons out as the server's campaigns say, and opens what can be reached from there.
class LobbyScene : public BaseLobbyScene {
public:
    static void Describe(engine::ClassBuilder<LobbyScene>& type);

    // For the campaigns. The table is what the server wrote.

    void ConfigureLobbyButtons(const engine::Table& content);
    void ConfigureSpecialOffer(const engine::Table& content);
    void CollectDailyBonus();

    /// Newcomers play what others have made first.
    bool CanCreateGame() const { return !lockCreateButton_; }
    /// To challenge a friend, or for anybody who comes.
    void OpenPopupCreateGame(std::int64_t friendId = -1, const std::string& nickname = {}, bool isFriend = false);
    void OnReceivedCurrencyPack(const engine::GameServerArray& packs);

protected:
    void OnAwake() override;
    void OnStart() override;
    void NotifyTravelOutroCompleted(const Events::AppLifeCycleTravelOutroCompletedEvent& event) override;

private:
    void ShareLink();
    void PlaceButtons(const engine::ValueList& buttons);
    void AddExtraButton(const engine::Table& entry);

    // What the create-game popup offers.
    bool gameNeedsMinimumLevelToCreateGame_ = true;
    bool gameHasRoundsMode_ = false, gameHasFastMode_ = true, gameHasPairsMode_ = true, gameHasPrivateMode_ = true;
    bool lockCreateButton_ = false;
    std::shared_ptr<engine::SceneObject> genericLobbyButtonTemplate_;
};

/// A part of the lobby that is set up by what the server wrote: buttons, the special offer, the row of games.
class ILobbyWidget : public virtual engine::Tracked {
public:
    virtual void Configure(const engine::Table& content, engine::SceneObject* overlapped) = 0;
};

}  // namespace KestrowLib
