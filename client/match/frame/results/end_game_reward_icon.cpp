/*
 * Fills one reward icon of the results, counts its number up from the base amount to the total,
 * and picks which rewards go to the three top icons. Initialize has to come first: it stores the
 * reward that StartCurrencyAnimation and ChangeCoins work on, and hooks the end of the count,
 * which lowers isCounting_ again. TopRewardsContainer calls Initialize itself on the icons it uses
 * and erases what it has handled from the caller's list, so the caller is left with the rest.
 */
#include "client/match/frame/results/end_game_reward_icon.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// A picture that has just been switched on isn't laid out yet.
constexpr float SecondsBeforePet = 0.5f;

/// By the numbers of the currencies, which begin with that of an unknown one.
constexpr const char* SpritesOfCurrencies[] = {"unknown",          "coins",         "credits",  "points",   "itempack",
                                               "subscriptionpack", "trophies",      "string",   "lives",    "maxlives",
                                               "energy",           "petexperience", "generic3", "generic4", "generic5"};

std::string SpriteOf(EndGameReward::ParsedCurrency currency) {
    // The number -1 gives index 0, "unknown", and 0 gives 1, "coins". Anything below -1 wraps to a
    // huge unsigned index, so the one check against the size catches both ends.
    const auto index = std::size_t(int(currency) + 1);
    return SpritesOfCurrencies[index < std::size(SpritesOfCurrencies) ? index : 0];
}

}  // namespace

void EndGameRewardIcon::Describe(ClassBuilder<EndGameRewardIcon>& type) {
    using Self = EndGameRewardIcon;
    type.Base<Actor>()
        .Inject(&Self::signals_)
        .Inject(&Self::pets_)
        .Field("rewardImageBinding", &Self::rewardImageBinding_)
        .Field("petRemoteImage", &Self::petRemoteImage_)
        .Field("baseAmount", &Self::baseAmount_)
        .Field("totalAmount", &Self::totalAmount_)
        .Field("petTween", &Self::petTween_);
}

void EndGameRewardIcon::Initialize(const EndGameReward& reward) {
    Object().SetActive(true);
    cacheReward_ = reward;
    // The amount last given to the number. StartCurrencyAnimation compares against it to see
    // whether there is anything left to count.
    shownAmount_ = reward.BaseAmount;
    if (baseAmount_) baseAmount_->ForceValue(reward.BaseAmount);
    if (rewardImageBinding_) rewardImageBinding_->Refresh(SpriteOf(reward.CurrencyType));
    // Not awaited: the rest of Initialize goes on while the picture waits for its object. The path
    // is passed by value because the coroutine outlives this expression.
    if (const auto& pet = pets_->CurrentPet()) SetPetSprite(pet->Path + FULL_BODY_PATH);

    // The letters may stand anywhere in the id, so "MY_PET_2" counts as well, but "pet" in small
    // letters doesn't.
    const auto isOfPet = [](const Domain::Models::MatchBonus& bonus) {
        return bonus.Id.find(PET_REWARD_TYPE) != std::string::npos;
    };
    hasBonus_ = reward.HasBonuses() && std::any_of(reward.Bonuses->begin(), reward.Bonuses->end(), isOfPet);
    if (!baseAmount_) return;
    // Initialize can run again on the same icon. Without this, each run would add one more
    // listener.
    baseAmount_->OnNextValueFinished.Clear();
    baseAmount_->OnNextValueFinished += {*this, [this] { EndTextAnimation(); }};
}

/// Tells the tutorial whether the picture came or not.
engine::Task<> EndGameRewardIcon::SetPetSprite(std::string path) {
    if (!petRemoteImage_) co_return;
    petRemoteImage_->Initialize();
    while (!petRemoteImage_ || !petRemoteImage_->IsActive()) co_await engine::AfterLatePass();
    co_await engine::Delay(SecondsBeforePet);
    petRemoteImage_->SetSprite(path, engine::Delegate<void(bool)>::Of<&EndGameRewardIcon::OnPetShown>(this), true);
}

// The flag is ignored on purpose of the signal: a picture that failed to load publishes the same
// atom as one that came.
void EndGameRewardIcon::OnPetShown(bool) {
    Domain::Signals::TriggerAtomSignal atom;
    atom.Atom = Domain::Signals::AtomTypes::ShowEndGame;
    signals_->Publish(atom);
}

void EndGameRewardIcon::ShowPetBonus() {
    if (hasBonus_ && petTween_) petTween_->Execute();
}

void EndGameRewardIcon::StartCurrencyAnimation() {
    using KestrowLib::Extensions::MiscExt::SetActive;
    // The cast drops the fraction: 12.9 becomes 12.
    const auto total = std::int64_t(cacheReward_.TotalAmount);
    // With a base of 100 and a total of 150, the first call moves shownAmount_ from 100 to 150 and
    // counts, with "+50" beside it if a pet has a part in it. A second call finds 150 already
    // there and returns. Where the number is missing, shownAmount_ isn't touched.
    if (!baseAmount_ || std::exchange(shownAmount_, total) == total) return;
    const std::int64_t added = total - cacheReward_.BaseAmount;
    if (hasBonus_ && totalAmount_ && added > 0) {
        SetActive(totalAmount_, true);
        // It stands still: counted down, it would end as a "0".
        totalAmount_->SetText("+" + KestrowLib::Extensions::MiscExt::ToStringLocale(added));
    }
    // Raised before the number starts, so that an end reported from within SetNextValue would
    // still lower it.
    isCounting_ = true;
    baseAmount_->SetNextValue(total);
}

void EndGameRewardIcon::ChangeCoins(std::int64_t amount) {
    if (cacheReward_.CurrencyType != EndGameReward::ParsedCurrency::Coins) return;
    // Base and total become the same, so the added part is 0 and no "+" appears: from 150 to 180
    // the number just counts on.
    cacheReward_.BaseAmount = amount;
    cacheReward_.TotalAmount = double(amount);
    StartCurrencyAnimation();
}

void EndGameRewardIcon::EndTextAnimation() {
    isCounting_ = false;
    KestrowLib::Extensions::MiscExt::SetActive(totalAmount_, false);
}

// The three

void TopRewardsContainer::Describe(ClassBuilder<TopRewardsContainer>& type) {
    type.Base<Actor>()
        .Field("leftRewardIcon", &TopRewardsContainer::leftRewardIcon_)
        .Field("centerRewardIcon", &TopRewardsContainer::centerRewardIcon_)
        .Field("rightRewardIcon", &TopRewardsContainer::rightRewardIcon_);
}

// From points 5, coins 0, trophies 3 and coins 40, the center shows coins 40, the right icon
// points 5, and the left one stays off because coins 0 falls to it. Only trophies 3 is left in the
// list.
void TopRewardsContainer::AddTopRewards(std::vector<EndGameReward>& rewards) {
    Object().SetActive(true);
    for (const auto& icon : {leftRewardIcon_, centerRewardIcon_, rightRewardIcon_})
        if (icon) icon->Object().SetActive(false);
    // The end has to be ruled out first, since erasing it is undefined. Initialize copies the
    // reward, so erasing it afterwards is fine. A reward of 0, or one whose icon is missing, is
    // erased without being shown.
    const auto show = [&rewards](const Ref<EndGameRewardIcon>& icon, std::vector<EndGameReward>::iterator reward) {
        if (reward == rewards.end()) return;
        if (icon && reward->TotalAmount != 0) icon->Initialize(*reward);
        rewards.erase(reward);
    };
    // The last ones, if there are several; those of which there is something first.
    const auto isCoins = [](const EndGameReward& reward) {
        return reward.CurrencyType == EndGameReward::ParsedCurrency::Coins;
    };
    // A later entry replaces the held one if it isn't 0 or if the held one is 0: of 40 and 60 it
    // keeps 60, of 40 and 0 it keeps 40.
    auto coins = rewards.end();
    for (auto reward = rewards.begin(); reward != rewards.end(); ++reward)
        if (isCoins(*reward) && (coins == rewards.end() || reward->TotalAmount != 0 || coins->TotalAmount == 0))
            coins = reward;
    // Has to be read before the first show, whose erase invalidates the iterator.
    const bool hasCoins = coins != rewards.end();
    show(centerRewardIcon_, coins);
    // Each show erases the front of the list, so the next begin() is the following reward. A
    // single reward besides the coins goes to the right.
    show(rightRewardIcon_, rewards.begin());
    show(leftRewardIcon_, rewards.begin());
    if (!hasCoins) show(centerRewardIcon_, rewards.begin());  // no reward goes missing where there are no coins
}

}  // namespace TandrelRudivirod::Presentation
