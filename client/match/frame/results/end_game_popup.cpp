#include "client/match/frame/results/end_game_popup.h"

#include <algorithm>

#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/servers/net/facade/room_info.h"
#include "client/shell/currency_helper.h"
#include "client/shell/neighbours/i_cup.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

using KestrowLib::Extensions::MiscExt::SetActive;

namespace {

/// The way to the lobby begins sooner than that, unless something has gone wrong.
constexpr float LongestFarewell = 5;
constexpr float SecondsBeforeButtons = 0.25f;
constexpr char DoubleOrNothing[] = "PopupDoubleOrNothing";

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
        .Inject(&Self::petsDataBase_)
        .Inject(&Self::server_)
        .Field("winDecoration", &Self::winDecoration_)
        .Field("loseDecoration", &Self::loseDecoration_)
        .Field("popupTitle", &Self::popupTitle_)
        .Field("reason", &Self::reason_)
        .Field("note", &Self::note_)
        .Field("figures", &Self::figures_)
        .Field("laurels", &Self::laurels_)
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
        .Field("level", &Self::level_)
        .Field("rewardIcon", &Self::rewardIcon_)
        .Field("rewardIcons", &Self::rewardIcons_)
        .Field("petBoost", &Self::petBoost_)
        .Field("lobbyButton", &Self::lobbyButton_)
        .Field("lobbyButtonNonStatic", &Self::lobbyButtonNonStatic_)
        .Field("repeatButton", &Self::repeatButton_)
        .Field("repeatText", &Self::repeatText_)
        .Field("doubleButton", &Self::doubleButton_)
        .Operation("requestExit", &Self::RequestExit);
}

void EndGamePopup::OnAwake() {
    BaseUIView::OnAwake();
    exitGame_ = KestrowLib::IOC::ActiveContainer::CreateInstance<MatchExit>();
    for (const auto& button : {lobbyButton_, lobbyButtonNonStatic_})
        if (button) button->OnClick.AddListener<&EndGamePopup::Exit>(this);
    if (repeatButton_) repeatButton_->OnClick.AddListener<&EndGamePopup::PlayAgain>(this);
    if (doubleButton_) doubleButton_->OnClick.AddListener<&EndGamePopup::PlayForDouble>(this);
    server_->SubscribeToServerEvent(*this, "doubleOrNothing.execute",
                                    KestrowLib::ServerCommandHandler::Of<&EndGamePopup::OnStaked>(this));
    ToggleButtons(false);
}

/// The player's thumb may still be rolling the dice.
engine::Task<> EndGamePopup::ExecuteIntroAnimation() {
    co_await BaseUIView::ExecuteIntroAnimation();
    co_await engine::Delay(SecondsBeforeButtons);
    ToggleButtons(true);
    KestrowLib::ICup::Current().SayIfMatchWaits();  // another match of this kind may take longer than the cup waits
    if (hasBonus_ && !isPetComing_) FinishBoostAnimation();  // there is nobody to wait for
}

bool EndGamePopup::OnBackKey() {
    const auto leadsOn = [](const auto& button) { return button && button->IsActiveAndInteractable(); };
    if (leadsOn(lobbyButton_) || leadsOn(lobbyButtonNonStatic_)) Exit();
    return true;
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
    ShowTexts(outcome, parameters.Get<std::string>("reason"));
    ShowFigures(outcome);
    SetActive(repeatButton_, !KestrowLib::RoomInfo::Current().Rookie);
    isOfCup_ = KestrowLib::ICup::Current().IsPlaying();
    if (isOfCup_ && repeatText_) repeatText_->SetLabelText("EndGame.ToCup");
    SetActive(doubleButton_,
              CoinsOf(outcome.local).value_or(0) > 0 && KestrowLib::IPopups::Current().Exists(DoubleOrNothing));
    KestrowLib::ICampaigns::Current().KnockGameEndDecisionPoint(
        isWinner, pets_->GetCachedUserPetData().value_or(engine::Table()));
    DrawMatchResult(outcome);
    hasBonus_ = std::any_of(rewards.begin(), rewards.end(), [](const auto& reward) { return reward.HasBonuses(); });
    DrawRewards(rewards);
    const auto& pet = petsDataBase_->CurrentPet();
    isPetComing_ = pet && hasBonus_ && petBoost_;
    if (isPetComing_) petBoost_->Show(pet->Path + EndGameRewardIcon::FULL_BODY_PATH, rewardIcons_);
    return BaseUIView::Initialize(parameters);
}

void EndGamePopup::ShowTexts(const Outcome& outcome, const std::string& reason) {
    if (popupTitle_) popupTitle_->SetLabelText(outcome.local.IsWinner ? "EndGame.TitleWin" : "EndGame.TitleLose");
    if (reason_) reason_->SetPlainText(reason);
    NameWinners(outcome);
    const auto config = config_->Config();
    const auto players = seats_->Status();
    const bool arePairs = config && config->Pairs;
    if (arePairs && winnersLabel_) winnersLabel_->SetLabelText("Generic.Winners");
    if ((arePairs || (players && players->Players.size() > 2)) && losersLabel_)
        losersLabel_->SetLabelText("Generic.Losers");
}

void EndGamePopup::NameWinners(const Outcome& outcome) {
    engine::ValueList names;
    for (const MatchResult& result : outcome.all)
        if (const auto* const winner = result.IsWinner ? seats_->GetPlayerWithId(result.IdUser) : nullptr)
            names.push_back(winner->ShownName());
    const bool isBeaten = !outcome.local.IsWinner && !names.empty();
    SetActive(note_, isBeaten);
    if (note_ && isBeaten) note_->SetLabelText(names.size() > 1 ? "EndGame.BeatenByTwo" : "EndGame.BeatenBy", names);
}

/// Two who have won together cheer together.
void EndGamePopup::ShowFigures(const Outcome& outcome) {
    std::vector<std::int64_t> accounts{outcome.local.IdUser};
    if (outcome.partner && outcome.local.IsWinner) accounts.push_back(outcome.partner->IdUser);
    for (std::size_t i = 0; i < std::min(figures_.size(), accounts.size()); ++i) {
        const auto* const seat = seats_->GetPlayerWithId(accounts[i]);
        if (figures_[i] && seat) figures_[i]->Initialize(seat->Position, outcome.local.IsWinner);
    }
    for (const auto& laurel : laurels_) SetActive(laurel, outcome.local.IsWinner);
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
        if (result.IdUser == outcome.local.IdUser) ownAvatar_ = avatars[place];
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
    SetActive(level_, count <= REWARDS_IN_TOP_CONTAINER);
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

// The ways out

void EndGamePopup::ToggleButtons(bool enabled) {
    for (const auto& button : {lobbyButton_, lobbyButtonNonStatic_, repeatButton_})
        if (button) button->ToggleInteractable(enabled);
}

void EndGamePopup::Exit() { CountAndGo(&EndGamePopup::RequestExit); }

void EndGamePopup::PlayAgain() {
    if (isOfCup_) return void(CountAndGo(&EndGamePopup::ReturnToCup));
    if (Helpers::CurrencyHelper::CheckForCoins(KestrowLib::RoomInfo::Current().BetCoins, true))
        CountAndGo(&EndGamePopup::RequestRepeat);
}

/// Once a match: whoever has lost the winnings has nothing left to double.
void EndGamePopup::PlayForDouble() {
    SetActive(doubleButton_, false);
    KestrowLib::IPopups::Current().Open({.popup = DoubleOrNothing,
                                         .unique = true,
                                         .onClosed = engine::Delegate<void()>::Of<&EndGamePopup::ShowWinnings>(this)});
}

/// The wheel tells first, unless the answer was too late for it.
void EndGamePopup::OnStaked(const KestrowLib::ServerCommand& outcome) {
    const KestrowLib::ServerObject told(outcome.Params());
    if (!told.ContainsKey("winl")) return;
    winnings_ = told.GetLong("winl", 0);
    if (!KestrowLib::IPopups::Current().IsOpen(DoubleOrNothing)) ShowWinnings();
}

/// Else coins that are lost would stand below a balance without them.
void EndGamePopup::ShowWinnings() {
    if (!winnings_) return;
    for (const auto& icon : rewardIcons_)
        if (icon && icon->IsActive()) icon->ChangeCoins(*winnings_);
    if (ownAvatar_) ownAvatar_->ShowCoins(double(*winnings_));
}

void EndGamePopup::FinishBoostAnimation() {
    if (petBoost_) petBoost_->Finish(rewardIcons_);
}

/// At once when all has been counted before.
engine::Task<> EndGamePopup::CountAndGo(void (EndGamePopup::*on)()) {
    ToggleButtons(false);
    if (hasBonus_) {
        FinishBoostAnimation();
        for (const auto& icon : rewardIcons_)
            if (icon && icon->IsActive()) icon->StartCurrencyAnimation();
        const std::function<bool()> isCounted = [this] {
            return std::none_of(rewardIcons_.begin(), rewardIcons_.end(),
                                [](const auto& icon) { return icon && icon->IsCounting(); });
        };
        co_await engine::Until(isCounted);
    }
    (this->*on)();
}

void EndGamePopup::RequestExit() {
    if (!std::exchange(isLeaving_, true)) Go(exitGame_->Leave());
}
void EndGamePopup::ReturnToCup() {
    KestrowLib::ICup::Current().ShowInLobby();
    RequestExit();
}
void EndGamePopup::RequestRepeat() {
    if (!std::exchange(isLeaving_, true)) Go(KestrowLib::ILobbyClient::Current().RequestRepeat());
}

/// False: the player is still here.
engine::Task<> EndGamePopup::Go(engine::Task<bool> way) {
    const bool isGone = co_await way;
    if (isGone) co_await engine::Delay(LongestFarewell);
    isLeaving_ = false;
    ToggleButtons(true);
}

}  // namespace TandrelRudivirod::Presentation
