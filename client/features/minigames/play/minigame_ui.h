#pragma once

#include <string>
#include <vector>

#include "client/features/minigames/records/minigame_records.h"
#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib::Model::Store {
struct CurrencyPack;
}

namespace KestrowLib::Minigames {

/// Why a play shows nothing: it wasn't played, it was but the answer got lost, or nobody knows yet.
enum class MinigameErrors { NO_ERROR, NO_RESPONSE, ANSWER_LOST, NOT_KNOWN };
std::vector<engine::EnumValue> EnumNames(MinigameErrors*);

/// What a minigame looks like. It says what the player does, and shows what its Minigame tells it to; it stands on the
/// same object, or below it.
class MinigameUi : public Node {
public:
    using Bet = REST::Minigames::AvailableBetWrapper;
    using Paytable = std::vector<REST::Minigames::PaytableCombinationWrapper>;

    static void Describe(engine::ClassBuilder<MinigameUi>& type);

    engine::Delegate<void(int betIndex, bool shuffle)> OnBetSelected;
    engine::Delegate<void()> OnAction;       ///< the player wants to play
    engine::Delegate<void()> OnRewardShown;  ///< the player has seen what a play has brought

    virtual void InitializeAvailableBets(const std::optional<Bet>& defaultBet, const std::vector<Bet>& bets) = 0;
    virtual void SetReward(const MinigameReward& reward) = 0;
    virtual void SetRewardVisible(bool visible) = 0;
    /// Tells the player that there was none.
    virtual void SetError(MinigameErrors error);
    virtual void SetErrorVisible(bool /*visible*/) {}
    virtual void SetInteractable(bool interactable) = 0;

    /// Ready for another play.
    virtual void ResetState();
    virtual void SetButtonsActive(bool /*active*/) {}
    virtual void InitializePaytable(const Paytable& /*paytable*/) {}
    virtual void SetBenefits(const BetBenefits* /*benefits*/) {}
    virtual void InitializePaymentMinigame(const Model::Store::CurrencyPack& /*pack*/) {}
    virtual void StopAutoPlay() {}
};

}  // namespace KestrowLib::Minigames
