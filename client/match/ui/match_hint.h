#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/game_names.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/model/providers/available_movements_provider.h"
#include "client/match/model/providers/pawns_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/rules/double_dice_rule.h"
#include "client/match/turn/dice/dice_index_provider.h"
#include "client/match/turn/dice/dice_roll_manager.h"
#include "client/match/turn/signals/turn_signals.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// Says what happens next: whose turn it is, what the player at this device can do, and what is done for them. "Roll
/// the dice" is a button, which rolls them. While other dice are for sale and nothing is to be chosen, a tap on what
/// these ones lead to keeps them, so that nobody has to wait for the end of the offer. Nothing else looks like a
/// button.
class MatchHint : public Actor {
public:
    static void Describe(ClassBuilder<MatchHint>& type);

protected:
    void OnStart() override;

private:
    enum class Look { Wait, Choose, Button, Keep };
    /// Nothing without a key. True for news.
    bool Say(const std::string& textKey, Look look = Look::Wait, const engine::ValueList& arguments = {});
    void Wear(Look look);
    void Bounce();
    /// What the roll leads to without a choice.
    bool SayOutcome(const std::string& textKey, const engine::ValueList& arguments = {});
    /// Also says why, where that is easily said.
    void SayThatNoPawnMoves();
    bool DoDoublesEndTurn() const;
    bool AreAllAtHome() const;
    /// There is one thing to do, which needs no tap.
    void SayWhatIsForced(const Domain::Models::PawnId& pawn);
    /// The plate is a button.
    void OnTap();

    void OnStartedTurn(const Domain::Signals::Game::StartedTurnSignal& signal);
    void OnPrepareRollDice(const Domain::Signals::Game::PrepareRollDiceSignal&);
    void OnDiceClicked(const Domain::Signals::Game::DiceClickedSignal&) { Say(""); }
    void OnFinishedDiceAnimation(const Domain::Signals::Game::FinishedDiceAnimationSignal& signal);
    void OnSelectablePawns(const Domain::Signals::Game::SelectablePawnsSignal& signal);
    void OnSelectedPawn(const Domain::Signals::Game::SelectedPawnSignal& signal);
    void OnNoPawns(const Domain::Signals::Game::NoSelectablePawnsSignal&) { SayThatNoPawnMoves(); }
    void OnBridgeHasToOpen(const Domain::Signals::Game::BridgeHasToOpenSignal&);
    void OnReRoll(const Domain::StateMachines::Game::Signals::RejectedDiceSignal&) { Say(""); }
    void OnReRollDecision(const Domain::Signals::Game::ReRollDecisionTakenSignal&) { EndOffer(); }
    void OnInterrupted(const Domain::Signals::Game::ChangeDiceActivationStateSignal&) { EndOffer(); }
    void EndOffer();
    void OnMovement(const Domain::Signals::Game::EnteredMovementSignal&);
    /// A button in the same place says the rest.
    void OnAutoMove(const Domain::Signals::Game::AutoMoveStateStartedSignal&) { Say(""); }

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    ServiceBridge<Domain::Providers::IAvailableMovementsProvider> movements_;
    ServiceBridge<Domain::Providers::IDiceIndexProvider> diceIndex_;
    ServiceBridge<Domain::Providers::IReRollStateProvider> reRoll_;
    ServiceBridge<Domain::Providers::IPawnsProvider> pawns_;
    ServiceBridge<Domain::Providers::IBoardProvider> board_;
    ServiceBridge<Domain::GameFramework::IGameModeLoader> rules_;
    ServiceBridge<Domain::Providers::IStatusProvider> status_;
    ServiceBridge<Domain::Systems::Rulesets::Common::IDoubleDiceRule> doubles_;
    Ref<engine::SpriteRenderer> plate_;
    Ref<KestrowLib::LocalizedLabel> text_;
    Ref<engine::TapButton> button_;
    Ref<Dices::DiceRollManager> dice_;  ///< of the player at this device
    Ref<SceneObject> tick_;             ///< beside the text, while a tap keeps them
    std::shared_ptr<const engine::Sprite> act_, wait_;
    Look look_ = Look::Wait;
    bool isLocalTurn_ = false;
    bool isForced_ = false;
};

}  // namespace TandrelRudivirod::Presentation
