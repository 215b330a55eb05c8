#pragma once

#include <string>

#include "client/screens/legacy_ui/scenes/lobby_scene.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/users/player_follower.h"

namespace KestrowLib {

/// What an older lobby offers besides its tables: quick matches, games of one's own, the shop, friends, and two
/// presents with the time until they can be taken again. Its scene has it as "NewLobbyWidget"; each of its children may
/// be missing: "ButtonPlayNow", "ButtonPlayNowClassicGame", "ButtonPlayNowFastGame", "ButtonCreateGame" (with
/// "LockedLayer", "UnlockedLayer" and "LockLabel"), "ButtonMatchList", "ButtonBuyCoins", "ButtonFriendList",
/// "ButtonDailyOffer", "ButtonMiniGame2" with "LabelQuizzTime" while the quiz costs something, and for each present its
/// button, "…CollectedLabel", "…Image" and "…ImageDisabled".
class NewLobbyWidget : public Node, public ILobbyWidget, public PlayerFollower {
public:
    static constexpr double CHECK_DAILY_GIFT_PERIOD = 60;  ///< seconds

    static void Describe(engine::ClassBuilder<NewLobbyWidget>& type);

    /// From the scene: {"lockCreateButton": …} once, {"collectDailyGift": true} when a campaign wants it.
    void Configure(const engine::Table& content, engine::SceneObject*) override;

    void InitButtons(bool lockCreateButton);
    void CollectDailyGift();
    /// Asks the backend whether the daily gift is there. Also when the gift's popup closes.
    void CheckForDailyGift();
    /// Below its button: what the next question costs.
    void ShowQuizPrice();
    /// The questions of the day, at their price if today's free attempt is used up.
    void OnButtonMiniGame2Touched();

protected:
    void OnAwake() override;
    void RegisterServerCommands() override;
    void OnPlayerChanged(const UserVariables& player, bool animate) override;

    virtual void ManageCreateGameButton(bool lockCreateButton);
    virtual void ManageDailyOfferButton();

private:
    /// One of the two presents. It can be taken, or shows when.
    struct Present {
        const char* name;       ///< of its children: "DailyBonus"
        const char* timeLabel;  ///< on its button
        engine::RoutineHandle countdown;
    };

    void ShowPresent(const Present& present, bool isReady);
    /// Until that moment of the server's clock.
    void CountDown(Present& present, std::int64_t until, engine::Delegate<void()> onOver);
    engine::Routine RunCountdown(const char* label, std::int64_t until, engine::Delegate<void()> onOver);

    void ShowDailyBonus();
    engine::Routine CheckRepeatedly();
    engine::Task<> AskForDailyGift();

    Present bonus_{"DailyBonus", "NextDailyBonusLabel", {}};
    Present gift_{"DailyGift", "NextDailyGiftLabel", {}};
    engine::RoutineHandle giftCheck_;
    bool isCreateLocked_ = false;
};

}  // namespace KestrowLib
