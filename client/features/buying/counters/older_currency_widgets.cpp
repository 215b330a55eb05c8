#include "client/features/buying/counters/older_currency_widgets.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

void CurrencyIndicator::Describe(engine::ClassBuilder<CurrencyIndicator>& type) {
    type.Base<GridLayout>()
        .Field("LabelValue", &CurrencyIndicator::labelValue_)
        .Field("SpriteCoins", &CurrencyIndicator::spriteCoins_)
        .Field("SpriteCredits", &CurrencyIndicator::spriteCredits_);
}

void CurrencyIndicator::SetValue(std::int64_t value) {
    labelValue_->SetText(Extensions::MiscExt::ToStringLocale(value));
}

CurrencyType CurrencyIndicator::Currency() const {
    return spriteCoins_->IsActive() ? CurrencyType::Coins : CurrencyType::Credits;
}

void CurrencyIndicator::SetCurrency(CurrencyType currency) {
    spriteCoins_->SetActive(currency == CurrencyType::Coins);
    spriteCredits_->SetActive(currency == CurrencyType::Credits);
    if (currency != CurrencyType::Coins && currency != CurrencyType::Credits)
        KWLog::W(CommonLogCategories::Store)("Unsupported CurrencyType: {0}",
                                             Kestrow::SDK::Extensions::EnumExtensions::ToString(currency));
}

void CurrencyIndicator::Assign(std::int64_t value, CurrencyType currency) {
    SetValue(value);
    SetCurrency(currency);
    LayoutLater();
}

void WidgetLifeHeart::HeartLayout::Describe(engine::ClassBuilder<HeartLayout>& type) {
    type.Field("container", &HeartLayout::container)
        .Field("full", &HeartLayout::full)
        .Field("pieces", &HeartLayout::pieces);
}

void WidgetLifeHeart::Describe(engine::ClassBuilder<WidgetLifeHeart>& type) {
    type.Base<Node>()
        .Field("regularLayout", &WidgetLifeHeart::regularLayout_)
        .Field("tempLayout", &WidgetLifeHeart::tempLayout_)
        .Field("labelAmount", &WidgetLifeHeart::labelAmount_);
}

void WidgetLifeHeart::UpdateState(int pieces, bool isTemporary) {
    constexpr int OfOneHeart = 4;
    const HeartLayout& layout = isTemporary ? tempLayout_ : regularLayout_;
    for (const HeartLayout* const each : {&regularLayout_, &tempLayout_})
        each->container->SetActive(each == &layout && pieces > 0);
    layout.full->SetActive(pieces >= OfOneHeart);
    for (std::size_t i = 0; i < layout.pieces.size(); ++i)
        layout.pieces[i]->SetActive(pieces < OfOneHeart && int(i) < pieces);
    labelAmount_->Object().SetActive(pieces > OfOneHeart);
    labelAmount_->SetText(std::to_string(pieces / OfOneHeart));
}

void ParticlesCurrencyAdded::Describe(engine::ClassBuilder<ParticlesCurrencyAdded>& type) {
    type.Base<Node>()
        .Inject(&ParticlesCurrencyAdded::constants_)
        .Field("particlesRenderer", &ParticlesCurrencyAdded::particlesRenderer_);
}

void ParticlesCurrencyAdded::OnAwake() {
    Node::OnAwake();
    particlesRenderer_->SetSortingLayer(constants_->GetSystemPopupsSortingLayer());
}

void ParticlesCurrencyAdded::OnStart() {
    Node::OnStart();
    isStarted_ = true;
    Sound();
}

void ParticlesCurrencyAdded::OnActiveChanged(bool active) {
    Node::OnActiveChanged(active);
    if (active && isStarted_) Sound();
}

void ParticlesCurrencyAdded::Sound() {
    if (IShouter::HasCurrent())
        IShouter::Current().Shout(shout_, {}, -1, true);
    else
        AudioManager::Instance()->PlaySoundFadeIn(sound_, true, 1);
}

void ParticlesCoins::Describe(engine::ClassBuilder<ParticlesCoins>& type) { type.Base<ParticlesCurrencyAdded>(); }

void ParticlesCredits::Describe(engine::ClassBuilder<ParticlesCredits>& type) { type.Base<ParticlesCurrencyAdded>(); }

void ParticlesExperience::Describe(engine::ClassBuilder<ParticlesExperience>& type) {
    type.Base<ParticlesCurrencyAdded>();
}

}  // namespace KestrowLib
