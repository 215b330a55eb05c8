#pragma once

#include <string>

#include "client/board/tint/tint_data.h"
#include "client/content/pictures/avatar_remote_image.h"
#include "client/core/behaviour/localized_label.h"
#include "client/core/game_names.h"
#include "client/match_ui/player_box_dice_stack.h"
#include "client/match_ui/turn_timer_ring.h"
#include "client/net/records/server_object_wrapper.h"
#include "client/turn/dice/dice_roll_manager.h"

namespace KestrowLib {
struct PlayerStatusDataWrapper;
}

namespace TandrelRudivirod::Presentation {

/// One player at the table: name, portrait, time and dice.
class PlayerBox : public Actor {
public:
    static void Describe(ClassBuilder<PlayerBox>& type);

    void Fill(const KestrowLib::PlayerStatusDataWrapper& player, bool isLocal, bool isLudo);
    /// The zone that sits here; -1 while nobody does.
    int Zone() const { return zone_; }

    void StartTurn();
    void EndTurn();
    void PrepareRollDices();
    TurnTimerRing* Timer() const { return timer_.Get(); }
    Dices::DiceRollManager* Dice() const { return dice_.Get(); }
    /// The server plays for this seat.
    void ShowAutoMove(bool on);

private:
    void Tint(const Ref<engine::SpriteRenderer>& part, const char* variantName);
    /// The player has decided to roll: the time for that is over.
    void StartRollingDice();

    Ref<engine::SpriteRenderer> panel_, portrait_, avatar_, emblem_;
    std::shared_ptr<const Domain::TintData::PlayersColorsDefinition> colors_;
    Ref<KestrowLib::AvatarRemoteImage> face_;
    Ref<KestrowLib::LocalizedLabel> name_;
    Ref<SceneObject> frame_, sleep_;
    Ref<TurnTimerRing> timer_;
    Ref<Dices::DiceRollManager> dice_;
    Ref<SceneObject> diceArea_;
    Ref<PlayerBoxDiceStack> diceStack_;
    bool isLudoMode_ = false;  ///< rolls of one die that pile up
    int zone_ = -1;
};

}  // namespace TandrelRudivirod::Presentation
