#include "client/features/minigames/play/minigame.h"

#include "client/shell/neighbours/i_toasts.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib::Minigames {

// The screen

std::vector<engine::EnumValue> EnumNames(MinigameErrors*) {
    return {{"NO_ERROR", 0}, {"NO_RESPONSE", 1}, {"ANSWER_LOST", 2}, {"NOT_KNOWN", 3}};
}

void MinigameUi::Describe(engine::ClassBuilder<MinigameUi>& type) { type.Base<Node>(); }

void MinigameUi::SetError(MinigameErrors error) {
    if (error == MinigameErrors::NO_ERROR) return;
    const bool isKnown = error != MinigameErrors::NOT_KNOWN;
    IToasts::Current().SayWhatBecameOfIt(isKnown ? std::optional(error == MinigameErrors::ANSWER_LOST) : std::nullopt);
}

void MinigameUi::ResetState() {
    SetErrorVisible(false);
    SetInteractable(true);
}

// The way to a play

void Minigame::Describe(engine::ClassBuilder<Minigame>& type) {
    type.Base<Node>().Field("minigameUid", &Minigame::uid_).Field("initializeOnAwake", &Minigame::initializeOnAwake_);
}

void Minigame::OnAwake() {
    Node::OnAwake();
    FindScreen();
    if (initializeOnAwake_) InitClient();
}

void Minigame::FindScreen() {
    const auto screens = Object().GetAllInTree<MinigameUi>(true);
    if (screens.empty()) return;
    screen_ = screens.front();
    screen_->OnBetSelected = {*this, [this](int index, bool shuffle) { OnUserSelectedBet(index, shuffle); }};
    screen_->OnAction = {*this, [this] { OnUserStartAction(); }};
    screen_->OnRewardShown = {*this, [this] { OnRewardShown(); }};
}

void Minigame::OnActiveChanged(bool enabled) {
    Node::OnActiveChanged(enabled);
    if (!enabled) bet_.reset();
}

void Minigame::Init(const std::string& uid) {
    if (!uid.empty()) uid_ = uid;
    InitClient();
}

void Minigame::InitClient() { StartClient(std::make_shared<MinigameClient>(uid_)); }

void Minigame::StartClient(std::shared_ptr<MinigameClient> client) {
    client_ = client;
    LoadClient(std::move(client));
}

void Minigame::TakeClient(std::shared_ptr<MinigameClient> client) {
    client_ = std::move(client);
    OnClientInitialized(true);
}

/// One that has been replaced meanwhile says nothing any more.
engine::Task<> Minigame::LoadClient(std::shared_ptr<MinigameClient> client) {
    const bool success = co_await client->Load();
    if (client == client_) OnClientInitialized(success);
}

void Minigame::OnClientInitialized(bool success) {
    if (!success || !screen_) return;
    screen_->InitializeAvailableBets(client_->DefaultBet(), client_->GetAvailableBets());
    screen_->InitializePaytable(client_->Config().PaytableData.value_or(MinigameUi::Paytable()));
    isInitialized_ = true;
    ShowMinigame();
}

void Minigame::OnUserSelectedBet(int betIndex, bool) {
    selectedBet_ = betIndex;
    if (screen_) screen_->SetBenefits(client_->GetBenefitsForBetIndex(betIndex));
}

// A play

void Minigame::OnUserStartAction() {
    if (IsPlaying() || !isInitialized_) return;
    if (client_->UserHasEnoughCurrencyForBetWithIndex(selectedBet_, true)) {
        if (screen_) screen_->SetInteractable(false);
        BeginPlay(*client_->GetBet(selectedBet_));
        return PlayBet(roomName_);
    }
    if (screen_) screen_->StopAutoPlay();
    UnlockLater();
}

engine::Task<> Minigame::UnlockLater() {
    co_await engine::Delay(UnlockDelay);
    if (!IsPlaying()) ResetState();
}

bool Minigame::BeginPlay(const MinigameClient::Bet& bet) {
    if (IsPlaying()) return false;
    const bool isCredits = bet.CurrencyType == REST::Minigames::CurrencyType::CREDITS;
    bet_.emplace(isCredits ? CurrencyType::Credits : CurrencyType::Coins, bet.Bet);
    return true;
}

void Minigame::PlayBet(const std::string& roomName) { Play(client_->PlayWithBetIndex(selectedBet_, roomName)); }

engine::Task<> Minigame::Play(engine::Task<std::optional<MinigameReward>> play) {
    const std::optional<MinigameReward> reward = co_await play;
    const auto& answer = client_->PlayLastBetResponse();
    if (reward && answer && bet_) bet_->Settle(answer->Extract);
    error_ = reward ? MinigameErrors::NO_ERROR : MinigameErrors::NO_RESPONSE;
    if (!reward && !client_->IsLastPlayRefused()) error_ = co_await FindOut();
    OnPlayWithBetResponse(reward);
}

engine::Task<MinigameErrors> Minigame::FindOut() {
    const auto balances = co_await client_->AskBalances();
    if (!balances || !bet_) co_return MinigameErrors::NOT_KNOWN;
    const bool isPlayed = bet_->HasChanged(*balances);
    bet_->Settle(*balances);
    co_return isPlayed ? MinigameErrors::ANSWER_LOST : MinigameErrors::NO_RESPONSE;
}

/// The player has the bet back, unless the server knows better, and hears of it.
void Minigame::OnPlayWithBetResponse(const std::optional<MinigameReward>& reward) {
    if (reward && screen_) return screen_->SetReward(*reward);
    bet_.reset();
    if (!screen_) return;
    screen_->StopAutoPlay();
    screen_->SetError(error_);
    ResetState();
}

void Minigame::OnRewardShown() { bet_.reset(); }

void Minigame::ResetState() {
    if (screen_) screen_->ResetState();
}

}  // namespace KestrowLib::Minigames
