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
        IShouter::Current().Shout(shout_);
    else
        AudioManager::Instance()->PlaySoundFadeIn(sound_, true, 1);
}

void ParticlesCoins::Describe(engine::ClassBuilder<ParticlesCoins>& type) { type.Base<ParticlesCurrencyAdded>(); }

void ParticlesCredits::Describe(engine::ClassBuilder<ParticlesCredits>& type) { type.Base<ParticlesCurrencyAdded>(); }

void ParticlesExperience::Describe(engine::ClassBuilder<ParticlesExperience>& type) {
    type.Base<ParticlesCurrencyAdded>();
}

}  // namespace KestrowLib
