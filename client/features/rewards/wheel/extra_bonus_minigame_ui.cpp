#include "client/features/rewards/wheel/extra_bonus_minigame_ui.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/features/buying/shop/packs_manager.h"
#include "client/features/rewards/wheel/extra_bonus_minigame.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib::Minigames {

using BenefitTypes = BenefitWrapper::BenefitTypes;
using Extensions::MiscExt::SetActive;
using Extensions::MiscExt::ToStringLocale;

// Sounds

/// From SFX_001 on.
static void PlayEffect(int number) { IShouter::Current().Shout(CommonSFXKeys(number - 1)); }

void ExtraBonusMinigameSFX::PlayStartSpin() { PlayEffect(1); }
void ExtraBonusMinigameSFX::PlayStopSpin() { PlayEffect(2); }

void ExtraBonusMinigameSFX::PlayPrizeWon(const MinigameReward& reward) {
    if (reward.BenefitType == BenefitTypes::COINS) PlayEffect(3);
    if (reward.BenefitType == BenefitTypes::ITEM) PlayEffect(4);
}

void ExtraBonusMinigameSFX::SetMinigameBackgroundMusic() {
    IShouter::Current().EnableMusic(true);
    IShouter::Current().ShoutMusic(CommonShouterKeys::BackgroundDoubleOrNothing);
}

void ExtraBonusMinigameSFX::RestoreBackgroundMusic() {
    if (auto* const scene = CurrentScene::Get()) scene->BaseScene().CheckForBackgroundMusic();
}

// The screen

void ExtraBonusMinigameUi::Describe(engine::ClassBuilder<ExtraBonusMinigameUi>& type) {
    using Self = ExtraBonusMinigameUi;
    type.Base<MinigameUi>()
        .Field("roulette", &Self::roulette_)
        .Field("minigame", &Self::minigame_)
        .Field("sfx", &Self::sfx_)
        .Field("rewardObject", &Self::rewardObject_)
        .Field("spinButtonParticles", &Self::spinButtonParticles_)
        .Field("buttonClose", &Self::buttonClose_)
        .Field("buttonVideo", &Self::buttonVideo_)
        .Field("labelSpin", &Self::labelSpin_)
        .Field("labelPrice", &Self::labelPrice_)
        .Field("labelVipAmount", &Self::labelVipAmount_)
        .Field("spriteCoinVip", &Self::spriteCoinVip_)
        .Field("flipperSprite", &Self::flipperSprite_)
        .Field("spriteBounds", &Self::spriteBounds_)
        .Field("separationSprites", &Self::separationSprites_)
        .Field("knobShineSprites", &Self::knobShineSprites_)
        .Field("paymentSliceColors", &Self::paymentSliceColors_)
        .Field("colorSeparation", &Self::colorSeparation_)
        .Field("colorShine", &Self::colorShine_)
        .Field("vipGroup", &Self::vipGroup_);
}

void ExtraBonusMinigameUi::OnAwake() {
    MinigameUi::OnAwake();
    if (labelPrice_) labelPrice_->Object().SetActive(false);
}

void ExtraBonusMinigameUi::OnStart() {
    MinigameUi::OnStart();
    if (roulette_ && roulette_->SpinButton())
        roulette_->SpinButton()->OnTouched += Button::Callback(*this, [this](Button&) { OnAction(); });
    if (roulette_) roulette_->OnEndedSpinning.AddListener<&ExtraBonusMinigameUi::OnRouletteEndedSpinning>(this);
    SetActive(rewardObject_, false);
    SetActive(spinButtonParticles_, false);
}

void ExtraBonusMinigameUi::OnDie() {
    if (sfx_ && minigame_ && minigame_->IsPaymentRoulette()) sfx_->RestoreBackgroundMusic();
    MinigameUi::OnDie();
}

void ExtraBonusMinigameUi::SetBackgroundMusic() {
    if (sfx_ && minigame_ && minigame_->IsPaymentRoulette()) sfx_->SetMinigameBackgroundMusic();
}

void ExtraBonusMinigameUi::InitializeAvailableBets(const std::optional<Bet>&, const std::vector<Bet>&) {
    OnBetSelected(0, false);
}

// Prizes

void ExtraBonusMinigameUi::SetBenefits(const BetBenefits* benefits) {
    if (!benefits || !roulette_) return;
    prizes_ = roulette_->SetBenefits(benefits->Benefits, minigame_ && minigame_->IsPaymentRoulette());
    ShowBestPrize();
}

/// The most coins on the wheel.
void ExtraBonusMinigameUi::ShowBestPrize() {
    std::int64_t amount = 0;
    std::string sprite = GetVipCurrencySprite(BenefitTypes::COINS);
    for (const BenefitWrapper& prize : prizes_) {
        if (prize.BenefitType() != BenefitTypes::COINS || prize.Value() <= amount) continue;
        amount = prize.Value();
        sprite = GetVipCurrencySprite(prize.BenefitType());
    }
    if (labelVipAmount_) labelVipAmount_->SetText(ToStringLocale(amount));
    ShowSprite(spriteCoinVip_.Get(), sprite);
    if (vipGroup_) vipGroup_->LayoutLater();
}

std::string ExtraBonusMinigameUi::GetVipCurrencySprite(BenefitTypes type) const {
    return type == BenefitTypes::COINS ? "IconBenefit_Coin_1" : "IconBenefit_Credit_1";
}

void ExtraBonusMinigameUi::ShowPrice() {
    const bool isSold = minigame_ && minigame_->IsPaymentRoulette() && !minigame_->HasTicket();
    if (labelPrice_) labelPrice_->Object().SetActive(isSold);
    if (labelSpin_) labelSpin_->Object().SetActive(!isSold);
    SetActive(buttonVideo_, isSold);
}

void ExtraBonusMinigameUi::InitializePaymentMinigame(const Model::Store::CurrencyPack& pack) {
    if (labelPrice_) labelPrice_->SetText(PacksManager::GetExternalPrice(pack));
    ShowPrice();
    for (const auto& bounds : spriteBounds_) ShowSprite(bounds.Get(), "boundsB");
    for (int i = 0; roulette_ && i < roulette_->Slices(); ++i) {
        DailyBonusRouletteSlice* const slice = roulette_->Slice(i);
        if (!slice) continue;
        if (i == DailyBonusRoulette::BestSlice || i == DailyBonusRoulette::SecondBestSlice) {
            slice->SetBestSlice(i == DailyBonusRoulette::BestSlice ? 1 : 2);
        } else {
            slice->SetVipTextPreset(false);
            slice->SetColors(paymentSliceColors_);
        }
        slice->ResetSlice();
    }
    for (const auto& sprite : separationSprites_) sprite->SetColor(colorSeparation_);
    for (const auto& sprite : knobShineSprites_) sprite->SetColor(colorShine_);
    if (flipperSprite_) flipperSprite_->SetColor({1, 183 / 255.f, 0, 1});
}

// A spin

void ExtraBonusMinigameUi::StartSpinning() {
    constexpr int LeastPower = 5, MostPower = 10;
    reward_.reset();
    ShowButtonClose(false);
    ShowPrice();  // nobody is asked for what is paid
    SetActive(buttonVideo_, false);
    SetActive(spinButtonParticles_, true);
    if (roulette_) roulette_->SpinRandom(LeastPower, MostPower);
    if (sfx_) sfx_->PlayStartSpin();
    LetOutInTime();
}

/// Nobody is kept by a server that doesn't say where it stops: the prize is the player's all the same.
engine::Task<> ExtraBonusMinigameUi::LetOutInTime() {
    constexpr float Patience = 10;
    const int spin = ++spins_;
    co_await engine::Delay(Patience);
    if (spin == spins_ && !reward_) ShowButtonClose(true);
}

int ExtraBonusMinigameUi::GetIndexOfReward(const MinigameReward& reward) const {
    if (!reward.Prize) return -1;
    const auto found = std::ranges::find(prizes_, reward.Prize->Id, &BenefitWrapper::Id);
    return found == prizes_.end() ? -1 : int(found - prizes_.begin());
}

void ExtraBonusMinigameUi::SetReward(const MinigameReward& reward) {
    reward_ = reward;
    ShowButtonClose(false);
    ShowSpinButton(false);
    const int index = GetIndexOfReward(reward);
    if (index < 0)
        ShowSprite(GetChildSprite("SpriteIconPrize"), "Benefit_item_generic");
    else
        SetRewardVisualFeedback(prizes_[std::size_t(index)]);
    if (roulette_) roulette_->StopAtPrize(index);
}

void ExtraBonusMinigameUi::SetRewardVisualFeedback(const BenefitWrapper& benefit) {
    ShowSprite(GetChildSprite("SpriteIconPrize"), BenefitSpriteName(benefit));
    std::string text = ToStringLocale(benefit.Value());
    if (benefit.BenefitType() == BenefitTypes::ITEM && benefit.Item) {
        const auto& translated = benefit.Item->Translated;
        text = Extensions::MiscExt::Fmt("{0} x{1}", translated ? translated->ShortDescription : std::string(),
                                        CountOfItems(benefit));
    }
    SetChildText("LabelPrizeValor", text);
}

void ExtraBonusMinigameUi::SetError(MinigameErrors error) {
    KWLog::L(CommonLogCategories::Minigames)("Extra Bonus Minigame failure due to: {0}", error);
    MinigameUi::SetError(error);
    reward_.reset();
    if (roulette_) roulette_->StopAtRandom();
}

void ExtraBonusMinigameUi::OnRouletteEndedSpinning() {
    SetActive(spinButtonParticles_, false);
    if (sfx_) sfx_->PlayStopSpin();
    if (!reward_) return ResetState();
    ShowButtonClose(true);
    SetActive(rewardObject_, true);
    if (sfx_) sfx_->PlayPrizeWon(*reward_);
    OnRewardShown();
}

void ExtraBonusMinigameUi::SetInteractable(bool interactable) {
    if (roulette_ && roulette_->SpinButton()) roulette_->SpinButton()->Enable(interactable);
}

void ExtraBonusMinigameUi::ResetState() {
    MinigameUi::ResetState();
    ShowButtonClose(true);
    SetActive(rewardObject_, false);
    ShowSpinButton(true);
    ShowPrice();
    if (roulette_) roulette_->ResetState();
}

/// With what it says.
void ExtraBonusMinigameUi::ShowSpinButton(bool show) {
    if (roulette_) SetActive(roulette_->SpinButton(), show);
}

/// While the wheel turns nobody leaves before its time, by the back key either.
void ExtraBonusMinigameUi::ShowButtonClose(bool show) {
    SetActive(buttonClose_, show && !(minigame_ && minigame_->IsAdRoulette()));
    if (auto* const popup = Object().GetInAncestors<Popup>())
        popup->Closable = show && !(minigame_ && minigame_->IsPaymentRoulette());
}

}  // namespace KestrowLib::Minigames
