#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "client/core/neighbours/i_popups.h"
#include "client/game_client/room_requests.h"
#include "client/legacy_ui/popups/popup.h"
#include "client/rooms/room_modes.h"
#include "client/shell/neighbours/i_friends.h"

namespace KestrowLib {

class Button;
class CheckBox;
class DiscreteSlider;
class WebResponse;

/// A friend who can be invited: "LabelNickname", and "CheckBoxJoin" for those who are.
class CreateGameFriendWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<CreateGameFriendWidget>& type) { type.Base<Node>(); }
    /// One who was challenged is invited in any case.
    void Init(const std::string& nickname, bool isChallenged);
    bool IsInvited() const;
    const std::string& Nickname() const { return nickname_; }

private:
    std::string nickname_;
};

/// Makes a room as the player wants it: mode, number of players, options, stake, friends. Options that aren't free are
/// bought on the way. Opened by its name with what the game offers (rounds, pairs, fast, private) and whom the player
/// challenges, if anybody (friendId, nickname).
/// Children: "LabelTitle", "ButtonCreate" with "LabelCreate" and "LabelMode", "ButtonGameModePrev" and "…Next",
/// "CheckBoxPlayers2" to "4", the panels of the options ("ImagePrivateGame" …, with "CheckBox", "LabelPrice" and
/// "SpriteCurrency") and their places "GameConfigVirtualPosition0" …, "Slider" with "LabelBetPrice", "PanelRight" with
/// the places of the friends in "VirtualListFriends", "LabelNoFriends", "LabelDisconnectedFriends",
/// "ButtonInviteFriendsNative" and "ButtonClose".
class PopupCreateGame : public Popup, public IShowsData {
public:
    struct Offer {
        bool rounds = false, pairs = false, fast = false, isPrivate = false;
        std::int64_t leastStake = 0;
        std::int64_t challengedFriend = -1;  ///< below 0: nobody
        std::string nickname = {};
    };

    static void Describe(engine::ClassBuilder<PopupCreateGame>& type);

    void Init(const Offer& offer);
    void ShowData(const engine::Table& data) override;
    /// The friends have changed.
    void RefreshSocialUI();

private:
    /// In the order in which they are shown.
    enum OptionKind : std::size_t { PrivateGame, PairsGame, RoundsGame, FastGame };
    struct Option {
        const char* panel;
        const char* equipment;   ///< what its item is for; empty: it needs none
        const char* storedAs;    ///< the choice of the last time; empty: it isn't kept
        bool isOffered = false;  ///< and can be had
        bool isOwned = false;
        std::int32_t itemId = 0;
    };

    // The options

    engine::Task<> LoadOptions();
    engine::Task<bool> FindItem(std::size_t option);
    engine::Task<bool> IsInInventory(std::string equipment);
    engine::Task<bool> Buy(std::size_t option);
    void ShowOptions();
    CheckBox* BoxOf(std::size_t option) const;
    bool IsChosen(std::size_t option) const;
    void Choose(std::size_t option, bool isChosen);

    // Mode and players

    const GameMode& Mode() const { return modes_[std::size_t(currentGameModeIndex_)]; }
    void TurnMode(int step);
    void ApplyGameMode();
    bool IsAllowed(int players) const;
    int GetNumPlayers() const;
    void SelectPlayers(int players);
    void ResolveConflicts();
    void OnOptionTouched(std::size_t option);

    // The stake

    void DrawBet();
    void OnStakeChanged(float, float, float position);
    void ShowStake();
    std::int64_t Stake() const { return stakes_.empty() ? offer_.leastStake : stakes_[stake_]; }
    void CheckMinimumBetForRoundsGame();

    void LoadPrefsConfig();
    void StorePrefsConfig() const;
    engine::Task<> CreateGame();
    NewRoom DescribeRoom() const;
    void ShareLink();
    void OnLink(const WebResponse& response);

    Offer offer_;
    std::array<Option, 4> options_{{{"ImagePrivateGame", "lobby.private.game", ""},
                                    {"ImagePairsGame", "lobby.pair.game", "creategame.pairs"},
                                    {"ImageRoundsGame", "", "creategame.rounds"},
                                    {"ImageFastGame", "lobby.fast.game", "creategame.fast"}}};
    std::vector<GameMode> modes_;
    int currentGameModeIndex_ = 0;
    std::vector<std::int64_t> stakes_;
    std::size_t stake_ = 0;
    engine::Ref<DiscreteSlider> slider_;
    std::shared_ptr<const engine::SceneObject> friendTemplate_;
    std::vector<engine::Ref<CreateGameFriendWidget>> listFriends_;
    bool usingPrefs_ = false;
    bool isCreating_ = false;
};

}  // namespace KestrowLib
