#include "client/features/buying/shop/popup_purchase_feedback.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/views/named_screens.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

using Core::BenefitTypeEnum;

/// Seconds: in, and quicker away.
constexpr float ComingTime = 0.25f, LeavingTime = 0.12f;
/// Of a life, in hundredths: so many fill the player up.
constexpr double AllLives = 1'000;

std::string Amount(const char* key, double amount) { return ILocales::Current().Get(key, {std::llround(amount)}); }

PopupPurchaseFeedback::Shown Show(const Core::Benefit& benefit, double multiplier) {
    using Kind = PopupPurchaseFeedback::Kind;
    const double amount = benefit.IntValue() * multiplier;
    if (benefit.IsItem())
        return {benefit.GetTranslation().empty() ? benefit.GetLocalText() : benefit.GetTranslation(), "present_box",
                benefit.ItemValue() ? benefit.ItemValue()->StoreGraphic : ""};
    if (benefit.IsCoins()) return {Amount("PopupPurchaseFeedback.Coins", amount), "pack_coins_3", "", Kind::Coins};
    if (benefit.IsCredits())
        return {Amount("PopupPurchaseFeedback.Credits", amount), "pack_credits_3", "", Kind::Credits};
    if (benefit.IsLives() && amount == AllLives)
        return {ILocales::Current().Get("PopupPurchaseFeedback.AllLives"), "pack_lives"};
    if (benefit.IsLives()) return {Amount("PopupPurchaseFeedback.Lives", amount), "pack_lives"};
    return {Amount("PopupPurchaseFeedback.Exp", amount), "pack_experience"};
}

}  // namespace

std::deque<PopupPurchaseFeedback::Shown> PopupPurchaseFeedback::BenefitsOf(const Model::Store::CurrencyPack& pack) {
    std::deque<Shown> shown;
    for (const Core::Benefit& benefit : pack.Benefits) {
        const bool isNumber = benefit.BenefitType == BenefitTypeEnum::Int;
        if (!isNumber && benefit.BenefitType != BenefitTypeEnum::Item) continue;
        shown.push_back(Show(benefit, isNumber ? pack.Promotion() : 1));
    }
    return shown;
}

void PopupPurchaseFeedback::Describe(engine::ClassBuilder<PopupPurchaseFeedback>& type) {
    using Self = PopupPurchaseFeedback;
    type.Base<BaseUIView>()
        .Field("labelDescription", &Self::labelDescription_)
        .Field("sprite", &Self::sprite_)
        .Field("remoteSprite", &Self::remoteSprite_)
        .Field("decorations", &Self::decorations_)
        .Field("buttonCollect", &Self::buttonCollect_)
        .Field("widget", &Self::widget_);
}

engine::Task<> PopupPurchaseFeedback::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    const auto data = parameters.Get<engine::Table>(Kestrow::SDK::Views::NamedScreens::DATA_KEY);
    benefits_ = BenefitsOf(Model::Store::Payment::CreateOrEmpty(data).Pack);
    buttonCollect_->OnClick.AddListener<&PopupPurchaseFeedback::Collect>(this);
    if (auto* const audio = AudioManager::Instance()) audio->PlaySound("increaseBet", true);
    ShowBenefit();
    return BaseUIView::Initialize(parameters);
}

void PopupPurchaseFeedback::ShowBenefit() {
    if (benefits_.empty()) {
        widget_->SetActive(false);
        Quit();
        return;
    }
    const Shown next = benefits_.front();
    benefits_.pop_front();
    labelDescription_->SetText(next.text);
    sprite_->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(next.sprite));
    remoteSprite_->SwitchTo(next.remotePicture);
    for (const auto& decoration : decorations_) decoration->SetActive(false);  // also the same one bursts anew
    if (const auto kind = std::size_t(next.kind); kind < decorations_.size()) decorations_[kind]->SetActive(true);
    buttonCollect_->ToggleInteractable(true);
    age_ = 0;
    isLeaving_ = false;
}

void PopupPurchaseFeedback::Collect() {
    buttonCollect_->ToggleInteractable(false);
    isLeaving_ = true;
    age_ = 0;
}

bool PopupPurchaseFeedback::OnBackKey() {
    if (!isLeaving_) Collect();
    return true;
}

void PopupPurchaseFeedback::Frame() {
    age_ += engine::Application::Current().Clock().Delta();
    const float part = std::min(age_ / (isLeaving_ ? LeavingTime : ComingTime), 1.f);
    const float scale = isLeaving_ ? 1 - part : 0.6f + 0.4f * part;
    widget_->Transform().SetLocalScale({scale, scale, 1});
    if (isLeaving_ && part == 1) ShowBenefit();
}

}  // namespace KestrowLib
