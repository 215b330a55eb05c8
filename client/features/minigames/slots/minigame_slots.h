#pragma once

#include "client/features/minigames/play/minigame.h"

namespace KestrowLib::Minigames {

class MinigameSlotsUi;

/// A slot machine whose bets are parts of what the player has.
class MinigameSlotsClient : public MinigameClient {
public:
    using MinigameClient::MinigameClient;

    /// So many hundredths of it, within the bounds that there are.
    static Bet GetBetWrapper(double percentage, const Response& config);

protected:
    void InitializeBets(const Response& config) override;
};

/// Reels for coins or credits, see MinigameSlotsUi.
class MinigameSlots : public Minigame {
public:
    static void Describe(engine::ClassBuilder<MinigameSlots>& type);

protected:
    void OnActiveChanged(bool enabled) override;
    void InitClient() override;
    void OnClientInitialized(bool success) override;
    void PlayBet(const std::string& roomName) override;
    void OnRewardShown() override;
};

}  // namespace KestrowLib::Minigames
