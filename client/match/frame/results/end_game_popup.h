#pragma once

#include <optional>

#include "client/base/core/behaviour/localized_label.h"
#include "client/match/board/pets/user_pet_data_provider.h"
#include "client/match/frame/results/end_game_popup_handler.h"
#include "client/match/frame/results/match_result_avatar.h"
#include "client/match/frame/results/match_result_figure.h"
#include "client/match/frame/results/pet_boost.h"
#include "client/match/model/providers/config_provider.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/layout_groups.h"

namespace TandrelRudivirod::Presentation {

/// The end of a match: who has won, who has played along, what it has brought the player, and the ways to another one
/// and to the lobby. The handler opens it, with all that it shows.
class EndGamePopup : public Kestrow::SDK::Views::BaseUIView {
public:
    static constexpr int REWARDS_IN_TOP_CONTAINER = 3;
    static constexpr int REWARD_PER_LINE_IN_BOTTOM_CONTAINER = 5;

    static void Describe(ClassBuilder<EndGamePopup>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;
    engine::Task<> ExecuteIntroAnimation() override;
    /// There is nothing else to do at this table: only the buttons lead on, and the back key.
    void OnInputOutOfView() override {}
    bool OnBackKey() override;

    /// To the lobby, when what the pet has added has been counted. A refused exit can be tried again.
    void Exit();
    void RequestExit();
    /// Asks for another match like this one, or leads back to the cup that it belongs to. Who is short of coins is
    /// shown where they can be had.
    void PlayAgain();
    /// The server has been asked to let the player go.
    bool IsLeaving() const { return isLeaving_; }

protected:
    void OnAwake() override;

private:
    using MatchResult = Domain::Models::MatchResult;
    using Teams = EndGamePopUpHandler::Teams;
    using KitButton = Kestrow::SDK::UI::Button;
    using Rewards = std::vector<EndGameReward>;
    using Avatars = std::vector<Ref<MatchResultAvatar>>;

    struct Outcome {
        MatchResult local;
        std::optional<MatchResult> partner;
        std::vector<MatchResult> all;
        Teams team = Teams::None;
    };

    void ShowTexts(const Outcome& outcome, const std::string& reason);
    /// Whoever has beaten the player.
    void NameWinners(const Outcome& outcome);
    void ShowFigures(const Outcome& outcome);
    void DrawMatchResult(const Outcome& outcome);
    void DrawRewards(Rewards rewards);
    void AddBottomRewards(const Ref<SceneObject>& parent, const Rewards& rewards);
    void PlayForDouble();
    void OnStaked(const KestrowLib::ServerCommand& outcome);
    void ShowWinnings();
    void FinishBoostAnimation();
    engine::Task<> CountAndGo(void (EndGamePopup::*on)());
    void RequestRepeat();
    void ReturnToCup();
    engine::Task<> Go(engine::Task<bool> way);
    void ToggleButtons(bool enabled);

    ServiceBridge<Domain::Providers::IConfigProvider> config_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    ServiceBridge<Domain::Providers::IUserPetDataProvider> pets_;
    ServiceBridge<Domain::Pets::IPetsRxDataBase> petsDataBase_;
    ServiceBridge<KestrowLib::IGameServerClient> server_;
    std::shared_ptr<MatchExit> exitGame_;

    Ref<SceneObject> winDecoration_, loseDecoration_;
    Ref<KestrowLib::LocalizedLabel> popupTitle_, reason_, note_, winnersLabel_, losersLabel_;
    std::vector<Ref<MatchResultFigure>> figures_;  ///< the player's own, and that of the partner who has won, too
    std::vector<Ref<SceneObject>> laurels_;        ///< on both sides of winners
    Avatars winnerAvatars_, loserAvatars_;
    Ref<MatchResultAvatar> ownAvatar_;
    // Up to eight rewards stand still, more of them can be scrolled.
    Ref<SceneObject> rewardsPanelStatic_, rewardsPanelScroll_, bottomRewardsContainerOneLine_, bottomRewardsGrid_;
    Ref<SceneObject> level_;  ///< where no more rewards are
    Ref<TopRewardsContainer> topRewardsContainerStatic_, topRewardsContainerScroll_;
    Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> layoutGroupTopContainerStatic_;
    std::shared_ptr<const SceneObject> rewardIcon_;  ///< what those of the lower lines are copied from
    PetBoost::Icons rewardIcons_;
    Ref<PetBoost> petBoost_;
    Ref<KitButton> lobbyButton_, lobbyButtonNonStatic_, repeatButton_;
    Ref<KestrowLib::LocalizedLabel> repeatText_;
    Ref<KitButton> doubleButton_;           ///< or nothing: of the coins that were won
    std::optional<std::int64_t> winnings_;  ///< what has become of them

    bool hasBonus_ = false;
    bool isPetComing_ = false;  ///< to the rewards that it has raised
    bool isOfCup_ = false;
    bool isLeaving_ = false;
};

}  // namespace TandrelRudivirod::Presentation
