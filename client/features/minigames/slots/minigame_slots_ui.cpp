#include "client/features/minigames/slots/minigame_slots_ui.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/anim/particles.h"
#include "engine/app/application.h"
#include "engine/audio/audio_source.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::Minigames {

using Extensions::MiscExt::SetActive;
using Extensions::MiscExt::ToStringLocale;

namespace {

engine::AudioSource* PlaySound(const std::string& sound) {
    auto* const audio = AudioManager::Instance();
    return audio ? audio->PlaySound(sound, true) : nullptr;
}

void TellReward(const MinigameReward& reward) {
    const auto& result = reward.SpinResult;
    if (result && result->size() == 3)
        KWLog::L(CommonLogCategories::Minigames)("REWARD: {0} --> {1},{2},{3}", reward.Amount, (*result)[0],
                                                 (*result)[1], (*result)[2]);
    else
        KWLog::L(CommonLogCategories::Minigames)("REWARD: {0}", reward.Amount);
}

}  // namespace

// The machine

void MinigameSlotsUi::Describe(engine::ClassBuilder<MinigameSlotsUi>& type) {
    type.Base<MinigameUi>()
        .Field("minRandomIdleTime", &MinigameSlotsUi::minRandomIdleTime_)
        .Field("maxRandomIdleTime", &MinigameSlotsUi::maxRandomIdleTime_);
}

void MinigameSlotsUi::OnAwake() {
    MinigameUi::OnAwake();
    for (auto* const reel : Object().GetAllInTree<MinigameSlotsColumnWidget>(true)) {
        reel->OnCarrouselStopped = {*this, [this] { OnReelStopped(); }};
        reels_.emplace_back(reel);
    }
    labelJackpot_ = GetChildLabel("LabelJackpotAmount");
    labelBet_ = GetChildLabel("LabelBetAmount");
    labelPrize_ = GetChildLabel("LabelPrizeAmount");
    helpBox_ = GetChildSceneObject("BoxHelp");
    prizeMessage_ = GetChildSceneObject("MiniGamePrizeMessage");
    light_ = GetChildSceneObject("MSMachineLightPoligon");
    coins_ = GetChildWidget<engine::ParticleEmitter>("PrizeCoins");
    buttonMinus_ = OnChildTouched("ButtonMinus", [this] { ChooseBet(bet_ - 1); });
    buttonMore_ = OnChildTouched("ButtonMore", [this] { ChooseBet(bet_ + 1); });
    lever_ = OnChildTouched("SpriteLeverBall", [this] { TouchLever(); });
    buttonSpinStop_ = OnChildTouched("ButtonSpinStop", [this] { TouchLever(); });
    buttonAutoSpin_ = OnChildTouched("ButtonAutoSpin", [this] { SetAutoPlay(!isAutoPlaying_); });
    OnChildTouched("ButtonHelp", [this] { ShowHelp(!isHelpShown_); });
    OnChildTouched("BoxHelp", [this] { ShowHelp(false); });
    if (labelJackpot_) labelJackpot_->SetText("");
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void MinigameSlotsUi::OnStart() {
    MinigameUi::OnStart();
    SetActive(helpBox_, false);
    ResetState();
    SetRewardVisible(false);
}

void MinigameSlotsUi::OnDie() {
    AudioManager::Discard(reelSound_.Get());
    MinigameUi::OnDie();
}

void MinigameSlotsUi::ResetState() {
    MinigameUi::ResetState();
    QuietReels();
    ShowLight(false);
    ShowSpinButton();
    rest_ = 0;
    idle_ = engine::Application::Current().Random().Between(minRandomIdleTime_, maxRandomIdleTime_);
}

/// Between spins something moves now and then.
void MinigameSlotsUi::Idle() {
    auto& random = engine::Application::Current().Random();
    idle_ = random.Between(minRandomIdleTime_, maxRandomIdleTime_);
    if (random.Below(2) == 0)
        return reels_.empty() ? void() : reels_[std::size_t(random.Below(int(reels_.size())))]->Hop();
    ShowLight(true);
}

void MinigameSlotsUi::OnUpdate() {
    constexpr float AutoPlayRest = 1.2f, LightTime = 0.5f;
    MinigameUi::OnUpdate();
    const float seconds = engine::Application::Current().Clock().Delta();
    if (leverBack_ > 0 && (leverBack_ -= seconds) <= 0 && lever_) lever_->SetSprite("slot_lever");
    if (isSpinning_) return;
    rest_ += seconds;
    idle_ -= seconds;
    if (idle_ <= 0) Idle();
    if (idle_ > 0 && idle_ < minRandomIdleTime_ - LightTime) ShowLight(false);
    if (!isAutoPlaying_ || !isInteractable_ || isHelpShown_ || rest_ < AutoPlayRest) return;
    IsInFront() ? LaunchSpin() : StopAutoPlay();
}

/// Nothing else takes the touches at the button that ends the automatic play: nobody pays for what they can't see.
bool MinigameSlotsUi::IsInFront() const {
    const auto* const popup = Object().GetInAncestors<Popup>();
    const engine::Camera* const camera = engine::Camera::Main();
    if (!popup || popup->IsOpening() || !camera || !buttonAutoSpin_) return true;
    const engine::Vec2 place = camera->WorldToScreen(buttonAutoSpin_->Transform().Position());
    const auto* const touched = engine::Application::Current().Get<engine::TouchSystem>().FindUnder(place);
    return !touched || touched->Object().GetInAncestors<Popup>() == popup;
}

// Bets and what they can bring

/// The cheapest bet is offered first, unless the server names one: nobody stakes a tenth of the purse by a first tap.
void MinigameSlotsUi::InitializeAvailableBets(const std::optional<Bet>& defaultBet, const std::vector<Bet>& bets) {
    bets_ = bets;
    const auto named = defaultBet ? std::ranges::find(bets_, defaultBet->Bet, &Bet::Bet) : bets_.end();
    ChooseBet(named == bets_.end() ? 0 : int(named - bets_.begin()));
    SetButtonsActive(isInteractable_);
    ShowJackpot();
}

void MinigameSlotsUi::ChooseBet(int position) {
    if (position < 0 || position >= int(bets_.size()) || isSpinning_) return;
    bet_ = position;
    ShowBet();
    SetButtonsActive(isInteractable_);
    OnBetSelected(position, true);
}

void MinigameSlotsUi::ShowBet() {
    const Bet& bet = bets_[std::size_t(bet_)];
    if (labelBet_) labelBet_->SetText(ToStringLocale(bet.Bet));
    const bool isCredits = bet.CurrencyType == REST::Minigames::CurrencyType::CREDITS;
    for (const char* const name : {"SpriteBetCurrency", "SpritePrizeCurrency"})
        if (auto* const sprite = GetChildSprite(name))
            SpriteUtils::SetSpriteCurrency(*sprite, isCredits ? "iconCredits" : "iconCoin");
}

void MinigameSlotsUi::InitializePaytable(const Paytable& paytable) {
    const auto rows = Object().GetAllInTree<MinigameSlotsCombinationWidget>(true);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        rows[i]->Object().SetActive(i < paytable.size());
        if (i < paytable.size()) rows[i]->Init(paytable[i]);
    }
    for (const auto& combination : paytable) bestMultiplier_ = std::max(bestMultiplier_, combination.Multiplier);
    ShowJackpot();
}

/// The most that there is to win.
void MinigameSlotsUi::ShowJackpot() {
    if (!labelJackpot_ || bets_.empty() || bestMultiplier_ <= 0) return;
    const auto jackpot = std::int64_t(std::llround(bestMultiplier_ * double(bets_.back().Bet)));
    labelJackpot_->SetText(ILocales::Current().Get("Minislots.Jackpot", {ToStringLocale(jackpot)}));
}

void MinigameSlotsUi::ShowHelp(bool show) {
    isHelpShown_ = show;
    if (auto* const box = helpBox_ ? helpBox_->Get<Node>() : nullptr) box->ShowNode(show, 0.25f);
}

void MinigameSlotsUi::ShowLight(bool show) { SetActive(light_, show); }

// Buttons

void MinigameSlotsUi::SetInteractable(bool interactable) {
    isInteractable_ = interactable;
    SetButtonsActive(interactable);
}

/// While it spins the lever stops it. What would do nothing is off.
void MinigameSlotsUi::SetButtonsActive(bool active) {
    const bool canChoose = active && !isAutoPlaying_ && !isSpinning_;
    if (buttonMinus_) buttonMinus_->Enable(canChoose && bet_ > 0);
    if (buttonMore_) buttonMore_->Enable(canChoose && bet_ + 1 < int(bets_.size()));
    for (const auto& button : {lever_, buttonSpinStop_})
        if (button) button->Enable(!bets_.empty() && !isAutoPlaying_ && (active || isSpinning_));
    if (buttonAutoSpin_) buttonAutoSpin_->Enable(!bets_.empty());
}

void MinigameSlotsUi::ShowSpinButton() {
    if (buttonSpinStop_)
        buttonSpinStop_->SetLabel(ILocales::Current().Get(isSpinning_ ? "Minislots.Stop" : "Minislots.Spin"));
    SetButtonsActive(isInteractable_);
}

/// One spin after the other, as long as the player can pay and wants it.
void MinigameSlotsUi::SetAutoPlay(bool plays) {
    if (isAutoPlaying_ == plays) return;
    isAutoPlaying_ = plays;
    if (buttonAutoSpin_) buttonAutoSpin_->UpdateSprite(plays ? "button_gold" : "button_violet");
    if (plays) ShowHelp(false);
    rest_ = plays ? maxRandomIdleTime_ : 0;  // the first one begins at once
    SetButtonsActive(isInteractable_);
}

// A spin

void MinigameSlotsUi::Hurry() {
    isHurried_ = true;
    if (reward_) StopOnReward();
}

void MinigameSlotsUi::TouchLever() {
    if (isSpinning_) {
        Hurry();
    } else if (isHelpShown_) {
        ShowHelp(false);
    } else {
        LaunchSpin();
    }
}

void MinigameSlotsUi::LaunchSpin() {
    SetRewardVisible(false);
    OnAction();
}

void MinigameSlotsUi::StartReels() {
    constexpr float LeverTime = 0.2f;
    isSpinning_ = true;
    isHurried_ = false;
    reward_.reset();
    for (const auto& reel : reels_) reel->RunCarrousel();
    reelSound_ = PlaySound("wheelSlots");
    if (reelSound_) reelSound_->SetLooping(true);
    ShowLight(true);
    ShowSpinButton();
    if (lever_) lever_->SetSprite("slot_lever_down");
    leverBack_ = LeverTime;
}

/// From left to right, each as long after the one before. The last one takes half as long again where all of them can
/// still be alike.
void MinigameSlotsUi::SetReward(const MinigameReward& reward) {
    constexpr float Each = 0.5f, Thrill = 1.5f;
    reward_ = reward;
    TellReward(reward);
    isSpinning_ = true;
    if (labelPrize_) labelPrize_->SetText(ToStringLocale(reward.Amount));
    const auto& result = reward.SpinResult;
    if (reels_.empty() || !result || result->size() != reels_.size()) {
        QuietReels();
        return SetRewardVisible(true);
    }
    const bool isThrilling = result->size() == 3 && (*result)[0] == (*result)[1];
    for (std::size_t i = 0; i < reels_.size(); ++i)
        reels_[i]->StopOn((*result)[i], Each * float(i + 1) * (i == 2 && isThrilling ? Thrill : 1));
    if (isHurried_) StopOnReward();
}

void MinigameSlotsUi::SetError(MinigameErrors error) {
    KWLog::W(CommonLogCategories::Minigames)("ERROR: {0}", error);
    MinigameUi::SetError(error);
}

void MinigameSlotsUi::StopOnReward() {
    for (const auto& reel : reels_) reel->QuickStop();
}

bool MinigameSlotsUi::AreReelsRunning() const {
    return std::ranges::any_of(reels_, [](const auto& reel) { return reel->IsRunning(); });
}

void MinigameSlotsUi::OnReelStopped() {
    if (!isSpinning_ || !reward_) return;
    PlaySound("stopSlot");
    if (!AreReelsRunning()) SetRewardVisible(true);
}

/// A spin that brought no answer ends, too.
void MinigameSlotsUi::QuietReels() {
    isSpinning_ = false;
    AudioManager::Discard(reelSound_.Get());
    if (AreReelsRunning()) PlaySound("stopSlot");
    for (const auto& reel : reels_)
        if (reel->IsRunning()) {
            reel->StopOn(reel->Symbol(), 0);
            reel->QuickStop();
        }
}

/// Who has won nothing reads a 0.
void MinigameSlotsUi::SetRewardVisible(bool visible) {
    SetActive(prizeMessage_, visible);
    if (!visible) return;
    if (reward_ && reward_->Amount > 0) {
        for (const auto& reel : reels_) reel->Hop();
        if (coins_) coins_->Play();
        PlaySound("winMiniSlots");
    }
    isSpinning_ = false;
    OnRewardShown();
}

void MiniGameSlotAutoPush::Describe(engine::ClassBuilder<MiniGameSlotAutoPush>& type) {
    type.Base<Actor>()
        .Field("slots", &MiniGameSlotAutoPush::slots_)
        .Operation("autoPush", &MiniGameSlotAutoPush::AutoPush);
}

}  // namespace KestrowLib::Minigames
