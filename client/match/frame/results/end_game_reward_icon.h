#pragma once

#include "client/base/core/game_names.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "client/match/frame/results/end_game_reward.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/content/pictures/sprite_binding.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/legacy_ui/texts/rich_text_widget.h"

namespace TandrelRudivirod::Presentation {

/// One reward of the results: its currency and how much. What the player's pet has added to it is shown apart, until
/// both become one number.
class EndGameRewardIcon : public Actor {
public:
    static constexpr const char* PET_REWARD_TYPE = "PET";
    static constexpr const char* FULL_BODY_PATH = "/full_body";

    static void Describe(ClassBuilder<EndGameRewardIcon>& type);

    void Initialize(const EndGameReward& reward);
    bool HasBonus() const { return hasBonus_; }
    /// The pet brings its part.
    void ShowPetBonus();
    /// Counts up to all of it, for about a second.
    void StartCurrencyAnimation();
    /// They have become more or less since. Other rewards stay as they are.
    void ChangeCoins(std::int64_t amount);
    bool IsCounting() const { return isCounting_ && IsActive(); }

private:
    using Number = KestrowLib::RichTextWidgets::TextNumberAnimated;

    engine::Task<> SetPetSprite(std::string path);
    void OnPetShown(bool);
    void EndTextAnimation();

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    Ref<Kestrow::SDK::Sprites::SpriteBinding> rewardImageBinding_;
    Ref<Kestrow::SDK::UI::RemoteImage> petRemoteImage_;
    Ref<Number> baseAmount_, totalAmount_;
    Ref<Kestrow::SDK::Tweening::Sequencer::TweenSequencer> petTween_;

    EndGameReward cacheReward_;
    std::int64_t shownAmount_ = 0;
    bool hasBonus_ = false;  ///< of a pet
    bool isCounting_ = false;
};

/// The rewards that matter most, side by side: coins in the middle.
class TopRewardsContainer : public Actor {
public:
    static void Describe(ClassBuilder<TopRewardsContainer>& type);

    /// Shows up to three of them and takes them out of the list, also those of which there is nothing.
    void AddTopRewards(std::vector<EndGameReward>& rewards);

private:
    Ref<EndGameRewardIcon> leftRewardIcon_, centerRewardIcon_, rightRewardIcon_;
};

}  // namespace TandrelRudivirod::Presentation
