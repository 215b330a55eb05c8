#include "client/match/frame/results/end_game_popup.h"

#include <algorithm>

#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

using KestrowLib::Extensions::MiscExt::SetActive;

namespace {

/// The way to the lobby begins sooner than that, unless something has gone wrong.
constexpr float LongestFarewell = 5;

std::optional<double> CoinsOf(const Domain::Models::MatchResult& result) {
    for (const auto& reward : result.Rewards)
        if (reward.ParsedCurrency == EndGameReward::ParsedCurrency::Coins) return reward.Total;
    return {};
}

}  // namespace

void EndGamePopup::Describe(ClassBuilder<EndGamePopup>& type) {
    using Self = EndGamePopup;
    type.Base<BaseUIView>()
        .Inject(&Self::config_)
        .Inject(&Self::seats_)
        .Inject(&Self::pets_)
        .Field("winDecoration", &Self::winDecoration_)
        .Field("loseDecoration", &Self::loseDecoration_)
        .Field("popupTitle", &Self::popupTitle_)
        .Field("reason", &Self::reason_)
        .Field("winnersLabel", &Self::winnersLabel_)
        .Field("losersLabel", &Self::losersLabel_)
        .Field("winnerAvatars", &Self::winnerAvatars_)
        .Field("loserAvatars", &Self::loserAvatars_)
        .Field("rewardsPanelStatic", &Self::rewardsPanelStatic_)
        .Field("rewardsPanelScroll", &Self::rewardsPanelScroll_)
        .Field("bottomRewardsContainerOneLine", &Self::bottomRewardsContainerOneLine_)
        .Field("bottomRewardsGrid", &Self::bottomRewardsGrid_)
        .Field("topRewardsContainerStatic", &Self::topRewardsContainerStatic_)
        .Field("topRewardsContainerScroll", &Self::topRewardsContainerScroll_)
        .Field("layoutGroupTopContainerStatic", &Self::layoutGroupTopContainerStatic_)
        .Field("rewardIcon", &Self::rewardIcon_)
        .Field("rewardIcons", &Self::rewardIcons_)
        .Field("petBoost", &Self::petBoost_)
        .Field("lobbyButton", &Self::lobbyButton_)
        .Field("lobbyButtonNonStatic", &Self::lobbyButtonNonStatic_)
        .Operation("requestExit", &Self::RequestExit);
}

void EndGamePopup::OnAwake() {
    BaseUIView::OnAwake();
    exitGame_ = KestrowLib::IOC::ActiveContainer::CreateInstance<MatchExit>();
    for (const auto& button : {lobbyButton_, lobbyButtonNonStatic_})
        if (button) button->OnClick.AddListener<&EndGamePopup::Exit>(this);
}

void EndGamePopup::Frame() {
    auto& application = engine::Application::Current();
    const bool isInFront = application.Scenes().Scenes().back().get() == Object().Scene();
    if (isInFront && application.Get<engine::Input>().WentDown(engine::Key::Escape) && lobbyButton_ &&
        lobbyButton_->IsActiveAndInteractable())
        Exit();
}

engine::Task<> EndGamePopup::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    const Outcome outcome{.local = parameters.Get<MatchResult>("localResult"),
                          .partner = parameters.Get<std::optional<MatchResult>>("partnerResult"),
                          .all = parameters.Get<std::vector<MatchResult>>("matchResults"),
                          .team = parameters.Get<Teams>("team")};
    const auto rewards = parameters.Get<Rewards>("rewards");
    const bool isWinner = outcome.local.IsWinner;
    SetActive(winDecoration_, isWinner);
    SetActive(loseDecoration_, !isWinner);
    ShowTexts(isWinner, parameters.Get<std::string>("reason"));
    KestrowLib::ICampaigns::Current().KnockGameEndDecisionPoint(
        isWinner, pets_->GetCachedUserPetData().value_or(engine::Table()));
    DrawMatchResult(outcome);
    hasBonus_ = std::any_of(rewards.begin(), rewards.end(), [](const auto& reward) { return reward.HasBonuses(); });
    DrawRewards(rewards);
    const auto pet = Domain::Pets::IPetsRxDataBase::Current().CurrentPet();
    if (pet && hasBonus_ && petBoost_) petBoost_->Show(pet->Path + EndGameRewardIcon::FULL_BODY_PATH, rewardIcons_);
    return BaseUIView::Initialize(parameters);
}

void EndGamePopup::ShowTexts(bool isWinner, const std::string& reason) {
    if (popupTitle_) popupTitle_->SetLabelText(isWinner ? "EndGame.TitleWin" : "EndGame.TitleLose");
    if (reason_) reason_->SetPlainText(reason);
    const auto config = config_->Config();
    const auto players = seats_->Status();
    const bool arePairs = config && config->Pairs;
    if (arePairs && winnersLabel_) winnersLabel_->SetLabelText("Generic.Winners");
    if ((arePairs || (players && players->Players.size() > 2)) && losersLabel_)
        losersLabel_->SetLabelText("Generic.Losers");
}

// Who has played

void EndGamePopup::DrawMatchResult(const Outcome& outcome) {
    for (const auto* avatars : {&winnerAvatars_, &loserAvatars_})
        for (const auto& avatar : *avatars) SetActive(avatar, false);
    std::size_t winners = 0, losers = 0;
    for (const MatchResult& result : outcome.all) {
        const bool isOwn =
            result.IdUser == outcome.local.IdUser || (outcome.partner && result.IdUser == outcome.partner->IdUser);
        const bool isWinner = result.IsWinner || (isOwn && outcome.local.IsWinner);
        const bool isInTeamA = isOwn == (outcome.team == Teams::A);
        const Avatars& avatars = isWinner ? winnerAvatars_ : loserAvatars_;
        std::size_t& place = isWinner ? winners : losers;
        if (place >= avatars.size() || !avatars[place]) continue;
        avatars[place++]->Initialize({.account = result.IdUser,
                                      .isWinner = isWinner,
                                      .teamA = outcome.partner && isInTeamA,
                                      .teamB = outcome.partner && !isInTeamA,
                                      .coins = isWinner ? CoinsOf(result) : std::nullopt});
    }
    for (const auto* avatars : {&winnerAvatars_, &loserAvatars_}) {
        auto* const row = avatars->empty() || !avatars->front() ? nullptr : avatars->front()->Object().Parent();
        if (auto* const layout = row ? row->Get<Kestrow::SDK::UI::Layouts::LayoutGroup>() : nullptr) layout->Rebuild();
    }
}

// What it has brought

void EndGamePopup::DrawRewards(Rewards rewards) {
    const int count = int(rewards.size());
    const bool scrolls = count > REWARDS_IN_TOP_CONTAINER + REWARD_PER_LINE_IN_BOTTOM_CONTAINER;
    SetActive(rewardsPanelStatic_, !scrolls);
    SetActive(rewardsPanelScroll_, scrolls);
    SetActive(bottomRewardsContainerOneLine_, false);
    const auto& top = scrolls ? topRewardsContainerScroll_ : topRewardsContainerStatic_;
    if (top) top->AddTopRewards(rewards);
    if (scrolls) return AddBottomRewards(bottomRewardsGrid_, rewards);
    if (count <= REWARDS_IN_TOP_CONTAINER) return;
    if (layoutGroupTopContainerStatic_) layoutGroupTopContainerStatic_->SetPaddingTop(0);
    AddBottomRewards(bottomRewardsContainerOneLine_, rewards);
}

void EndGamePopup::AddBottomRewards(const Ref<SceneObject>& parent, const Rewards& rewards) {
    if (!parent || !rewardIcon_) return;
    parent->SetActive(true);
    for (const EndGameReward& reward : rewards) {
        auto& made = KestrowLib::IOC::ActiveContainer::Instantiate(rewardIcon_, parent.Get());
        made.Transform().SetLocalScale({1, 1, 1});
        auto* const icon = made.Get<EndGameRewardIcon>();
        if (!icon) continue;
        icon->Initialize(reward);
        rewardIcons_.emplace_back(icon);
    }
    if (auto* const layout = parent->Get<Kestrow::SDK::UI::Layouts::LayoutGroup>()) layout->Rebuild();
}

// The way out

void EndGamePopup::ToggleButtons(bool enabled) {
    for (const auto& button : {lobbyButton_, lobbyButtonNonStatic_})
        if (button) button->ToggleInteractable(enabled);
}

void EndGamePopup::Exit() {
    ToggleButtons(false);
    if (!hasBonus_) return RequestExit();
    FinishBoostAnimation();
    for (const auto& icon : rewardIcons_)
        if (icon && icon->IsActive()) icon->StartCurrencyAnimation();
    CountAndExit();
}

void EndGamePopup::FinishBoostAnimation() {
    if (petBoost_) petBoost_->Finish(rewardIcons_);
}

/// At once when all has been counted before.
engine::Task<> EndGamePopup::CountAndExit() {
    const std::function<bool()> isCounted = [this] {
        return std::none_of(rewardIcons_.begin(), rewardIcons_.end(),
                            [](const auto& icon) { return icon && icon->IsCounting(); });
    };
    co_await engine::Until(isCounted);
    RequestExit();
}

void EndGamePopup::RequestExit() {
    if (!std::exchange(isLeaving_, true)) Leave();
}

engine::Task<> EndGamePopup::Leave() {
    const bool isOut = co_await exitGame_->Leave();
    if (isOut) co_await engine::Delay(LongestFarewell);
    isLeaving_ = false;
    ToggleButtons(true);
}

}  // namespace TandrelRudivirod::Presentation
