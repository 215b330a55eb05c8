#pragma once

#include <memory>
#include <optional>
#include <string>

#include "client/features/minigames/play/minigame_client.h"
#include "client/features/minigames/play/minigame_ui.h"
#include "client/features/minigames/play/placed_bet.h"

namespace KestrowLib::Minigames {

/// Runs a minigame between the backend and the screen that is found beside it or below it. A play goes from the touch
/// until the player has seen what it brought, or that it failed; meanwhile there is no second one.
///   slots->Init("minislots_v2");
///   slots->SetRoomName(room);
class Minigame : public Node {
public:
    /// Seconds until the screen is free again after a play that the player can't pay.
    static constexpr float UnlockDelay = 0.3f;

    static void Describe(engine::ClassBuilder<Minigame>& type);

    /// Another one than its template says.
    void Init(const std::string& uid);
    virtual void SetRoomName(const std::string& roomName) { roomName_ = roomName; }
    const std::string& MinigameUid() const { return uid_; }
    /// What can be staked is known.
    bool IsInitialized() const { return isInitialized_; }
    bool IsPlaying() const { return bet_.has_value(); }
    /// The counters go on: whoever shows the prize has done so.
    void FreeNotificationsMuted() { bet_.reset(); }

protected:
    void OnAwake() override;
    void OnActiveChanged(bool enabled) override;

    /// Ends in OnClientInitialized.
    virtual void InitClient();
    void StartClient(std::shared_ptr<MinigameClient> client);
    /// Has what it needs already.
    void TakeClient(std::shared_ptr<MinigameClient> client);
    virtual void OnClientInitialized(bool success);
    virtual void ShowMinigame() {}

    // What the player does.
    virtual void OnUserSelectedBet(int betIndex, bool shuffle);
    virtual void OnUserStartAction();
    virtual void OnRewardShown();

    virtual void PlayBet(const std::string& roomName);
    /// Nothing when it failed: Error says how.
    virtual void OnPlayWithBetResponse(const std::optional<MinigameReward>& reward);
    /// After a play without an answer: whether it was played all the same. Nobody is told that nothing is lost before.
    virtual engine::Task<MinigameErrors> FindOut();
    MinigameErrors Error() const { return error_; }
    virtual void ResetState();

    /// Looks for its screen, and listens to it.
    void FindScreen();
    /// False while there is another one. Takes the bet, and the counters stand still.
    bool BeginPlay(const MinigameClient::Bet& bet = {});
    engine::Task<> Play(engine::Task<std::optional<MinigameReward>> play);

    MinigameClient* Client() const { return client_.get(); }
    MinigameUi* Screen() const { return screen_.Get(); }
    void SetInitialized() { isInitialized_ = true; }

private:
    engine::Task<> LoadClient(std::shared_ptr<MinigameClient> client);
    engine::Task<> UnlockLater();

    std::string uid_;
    bool initializeOnAwake_ = true;
    std::string roomName_;
    int selectedBet_ = 0;
    bool isInitialized_ = false;
    MinigameErrors error_ = MinigameErrors::NO_ERROR;  ///< of the last play
    std::shared_ptr<MinigameClient> client_;
    engine::Ref<MinigameUi> screen_;
    std::optional<PlacedBet> bet_;  ///< of the play that is on
};

}  // namespace KestrowLib::Minigames
