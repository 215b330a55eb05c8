#pragma once

#include <string>

#include "client/base/core/behaviour/localized_label.h"
#include "client/match/board/tint/skeleton_tintable_object.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/turn/dice/dice_roll_manager.h"
#include "client/match/ui/boxes/chat_bubble.h"
#include "client/match/ui/boxes/player_box_dice_stack.h"
#include "client/match/ui/boxes/player_box_parts.h"
#include "client/match/ui/timers/player_box_timer.h"
#include "client/screens/content/pictures/avatar_remote_image.h"
#include "client/screens/content/texts/locale_font_loader.h"
#include "client/servers/net/users/player_status.h"

namespace TandrelRudivirod::Presentation {

/// A player has a box now: pets and others may come.
struct PlayerBoxCreatedSignal : Signal {
    int PlayerZone = -1;
    std::int64_t PlayerId = 0;  ///< the account
};
/// The player has left before the match began: the seat is free again.
struct PlayerBoxClearedSignal : Signal {
    int PlayerZone = -1;
};

/// The panel of one seat beside the board: face, name, dice, time, and what its player says. Matchmaking seats somebody
/// in it, PlayerTurnManager drives its turns.
class PlayerBox : public Actor {
public:
    static constexpr const char* NICKNAME_COLOR_ID = "NicknameColor";
    static constexpr float DELAY_TIME_SECONDS = 0.5f;
    static constexpr int INVALID_ZONE = -1;

    static void Describe(ClassBuilder<PlayerBox>& type);

    /// INVALID_ZONE while nobody sits here.
    int PlayerZone() const { return playerZone_; }
    std::int64_t KestrowId() const { return kestrowId_; }

    /// The partner's zone is negative where there are no pairs; without an address the dice look as always.
    void SetPlayerInfo(const KestrowLib::PlayerStatusDataWrapper& player, int partnerZone,
                       const std::string& diceSkinUrl);
    /// Who this is for the player at this device, and whether the server plays on for somebody who left.
    void SetPresence(const KestrowLib::PlayerStatusDataWrapper& player, bool isPartner);
    virtual void DrawPlayerInfo();
    virtual void Enable();
    /// Its player has left the seat: the box is hidden until somebody else comes.
    void Disable();

    virtual void StartTurn();
    virtual void EndTurn();
    virtual void PrepareRollDices();
    /// The player has decided to roll: the time for that is over.
    virtual void StartRollingDice();
    /// In Ludo: shows the dice that are still to be played, below the name.
    engine::Task<> ActivateDiceStack();

    void StartTimer(float seconds) { timer_->StartTimer(seconds); }
    void StopTimer() { timer_->StopTimer(); }

protected:
    void OnStart() override;
    void OnDie() override;
    /// Tells it once for each player.
    void OnPlayerBoxCreated();

    ServiceBridge<ISignalBus> signals_;
    Ref<Dices::DiceRollManager> diceRollManager_;
    Ref<PlayerBoxTimer> timer_;

private:
    using ChatSignal = Domain::StateMachines::Game::Signals::InstantChatMessageReceivedSignal;

    void ConfigureTeam();
    engine::Task<> SendDelayedSignal();
    void SetNickNameColor() { DelayedSetColor(); }
    engine::Task<> DelayedSetColor();
    void ShowOnTurn(bool isOnTurn);
    void ShowDice(bool areShown);
    /// In Ludo a roll has its place beside those that wait to be played, and then joins them.
    void ShowNextDie();
    void OnRolled(const Domain::Signals::Game::RolledDiceResultReceivedSignal&) {
        if (isStackShown_) ShowNextDie();
    }
    void OnDiceFallen(const Domain::Signals::Game::FinishedDiceAnimationSignal&) {
        if (isStackShown_) ShowDice(false);
    }
    void OnChatMessageReceived(const ChatSignal& signal);
    void Say(const std::string& text);

    ServiceBridge<Domain::GameFramework::IGameModeLoader> modes_;

    Ref<engine::TextRenderer> textNickname_;
    Ref<Kestrow::SDK::Localization::LocaleFontLoader> nicknameFontLoader_;
    std::vector<Ref<Kestrow::Tintable::SkeletonTintableObject>> diceGlowTintableObjects_;
    std::shared_ptr<const Domain::TintData::PlayersColorsDefinition> playerColorsDefinition_;
    Ref<KestrowLib::AvatarRemoteImage> avatarRemoteImage_;
    Ref<Ui::Chat::ChatBubble> textBubble_, stickerBubble_;
    Ref<PlayerBoxAvatar> avatar_;
    Ref<PlayerColorAdder> playerColorAdder_;
    Ref<PlayerBoxDiceStack> diceStack_;
    // Seats differ by more than colour.
    Ref<engine::SpriteRenderer> panel_, emblem_, placeholder_;
    Ref<KestrowLib::LocalizedLabel> note_;  ///< below the name
    std::string noteKey_;
    Ref<SceneObject> frame_;  ///< around the box on turn
    Ref<SceneObject> diceArea_;

    int playerZone_ = INVALID_ZONE;
    std::int64_t kestrowId_ = 0;
    std::string nickname_;
    int partnerZone_ = -3;
    bool isLudoMode_ = false;
    bool isColorSet_ = false;
    bool isStackShown_ = false;
    bool areDiceShown_ = true;
    bool isPerson_ = false;  ///< or was one
    PlayerBoxCreatedSignal onPlayerBoxCreated_;
    engine::CancellationSource announcement_, stackWait_;
};

}  // namespace TandrelRudivirod::Presentation
