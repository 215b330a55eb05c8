#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/game_client/game_modes.h"
#include "client/features/game_client/room_requests.h"
#include "client/features/rooms/invited_friends.h"
#include "client/features/rooms/room_items.h"
#include "client/features/rooms/stake_slider.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/servers/net/requests/paid_once.h"

namespace KestrowLib {

class Button;
class CheckBox;

/// Makes a room as the player wants it: mode, number of players, options, stake, friends. Options that aren't free are
/// bought on the way, once the player has enough for all of it. Opened by its name with what the game offers (rounds,
/// pairs, fast, private) and whom the player challenges, if anybody (friendId, nickname, isFriend).
/// Children: "LabelTitle", "ButtonCreate" with "LabelCreate" and "LabelMode", "ButtonGameModePrev" and "…Next",
/// "CheckBoxPlayers2" to "4", the panels of the options ("ImagePrivateGame" …, with "CheckBox", "LabelPrice" and
/// "SpriteCurrency") and their places "GameConfigVirtualPosition0" …, a StakeSlider "Slider" with "LabelBetPrice",
/// "LabelTotal" with what all of it costs, InvitedFriends "Friends", "ButtonInviteFriendsNative" and "ButtonClose".
class PopupCreateGame : public Popup, public IShowsData {
public:
    struct Offer {
        bool rounds = false, pairs = false, fast = false, isPrivate = false;
        std::int64_t leastStake = 0;
        InvitedFriends::Challenge challenge = {};
    };

    static void Describe(engine::ClassBuilder<PopupCreateGame>& type);

    void Init(const Offer& offer);
    void ShowData(const engine::Table& data) override;

protected:
    void RegisterServerCommands() override;

private:
    /// In the order in which they are shown.
    enum OptionKind : std::size_t { PrivateGame, PairsGame, RoundsGame, FastGame };
    struct Option {
        const char* panel;
        const char* equipment;   ///< what its item is for; empty: it needs none
        const char* storedAs;    ///< the choice of the last time; empty: it isn't kept
        bool isOffered = false;  ///< and can be had
        bool isKnown = false;    ///< the server has told what it costs, and whether the player has it
        RoomItem item = {};
        PaidOnce purchase{};
    };

    // The options

    engine::Task<> LoadOptions();
    void ShowOptions();
    void ShowPrice(const Option& option, engine::SceneObject& panel) const;
    CheckBox* BoxOf(std::size_t option) const;
    bool IsChosen(std::size_t option) const;
    void Choose(std::size_t option, bool isChosen);
    void OnOptionTouched(std::size_t option);

    // Mode and players

    void TurnMode(int step);
    void ApplyGameMode();
    bool IsAllowed(int players) const;
    int FirstAllowed() const;
    int GetNumPlayers() const;
    void ShowPlayers() const;
    void SelectPlayers(int players);
    void ResolveConflicts();

    // The stake

    void OnStakeChanged();
    std::int64_t Stake() const { return slider_ ? slider_->Stake() : offer_.leastStake; }
    void CheckMinimumBetForRoundsGame();
    void BuyCoins(DialogResult result);

    void LoadPrefsConfig();
    void StorePrefsConfig() const;

    // The room

    engine::Task<> CreateGame();
    struct Cost {
        std::int64_t coins = 0, credits = 0;
    };
    /// Of the stake and of those options that the player has to buy.
    Cost TotalCost() const;
    void ShowTotal();
    engine::Task<> ClearDoubts();
    engine::Task<std::optional<bool>> BuyOptions();
    engine::Task<std::optional<bool>> Buy(std::size_t option);
    engine::Task<std::optional<bool>> LookUp(std::size_t option);
    void OnBought(const engine::GameServerObject& answer);
    bool IsPaidFor();
    NewRoom DescribeRoom() const;

    Offer offer_;
    std::array<Option, 4> options_{{{"ImagePrivateGame", "lobby.private.game", ""},
                                    {"ImagePairsGame", "lobby.pair.game", "creategame.pairs"},
                                    {"ImageRoundsGame", "", "creategame.rounds"},
                                    {"ImageFastGame", "lobby.fast.game", "creategame.fast"}}};
    GameModes::Mode mode_;
    engine::Ref<StakeSlider> slider_;
    engine::Ref<InvitedFriends> friends_;
    bool hasOwnChoices_ = false;      ///< of the last time, or made now: nothing is chosen for the player any more
    bool isPrivateForThree_ = false;  ///< not by the player's choice, who needn't pay for it with two or four
    bool isCreating_ = false;
    bool isRefused_ = false;  ///< by the store, since it was asked last
};

}  // namespace KestrowLib
