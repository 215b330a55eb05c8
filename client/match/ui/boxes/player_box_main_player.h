#pragma once

#include "client/match/model/providers/config_provider.h"
#include "client/match/ui/boxes/player_box.h"
#include "client/match/ui/boxes/player_box_auto_move.h"

namespace TandrelRudivirod::Presentation {

/// The box of the player at this device: shows when to roll, sells other dice, and lets the player take back the seat
/// that the server plays.
class PlayerBoxMainPlayer : public PlayerBox {
public:
    static void Describe(ClassBuilder<PlayerBoxMainPlayer>& type);

    void DrawPlayerInfo() override;
    /// The box is on the screen from the start, so this is only about the offer of other dice.
    void Enable() override;
    void StartTurn() override;
    void EndTurn() override;
    void PrepareRollDices() override;
    void StartRollingDice() override;
    /// Nothing to roll now.
    void HideArrow();

protected:
    void OnStart() override;

private:
    /// The box may be there before the room has told whether it sells other dice.
    void OnConfig(const Domain::Signals::RoomVars::ConfigChangeSignal&) { Enable(); }

    ServiceBridge<Domain::Providers::IConfigProvider> config_;
    Ref<PlayerBoxAutoMove> autoMove_;
    Ref<SceneObject> arrowIndicator_;
    Ref<Kestrow::SDK::Tweening::Sequencer::TweenSequencer> arrowIndicatorTween_;
    Ref<SceneObject> reRollObject_;
};

}  // namespace TandrelRudivirod::Presentation
