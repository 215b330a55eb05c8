#include "client/features/pets/tab/pet_ability_view.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/neighbours/i_locales.h"

namespace TandrelRudivirod::Presentation {
namespace {

using KestrowLib::Extensions::MiscExt::SetActive;

/// "+25%" for a factor of 1.25, "+3" for an amount of 3, as the player's language writes them.
std::string EffectText(const std::string& type, double boost) {
    constexpr const char* Short = "0.###";
    if (type != Domain::Pets::PetPassiveSkill::CURRENCY_MULTIPLIER)
        return "+" + KestrowLib::ILocales::Current().CI().Format(boost, Short);
    const std::string number = engine::Culture::Invariant().Format(boost * 100 - 100, Short);
    const auto point = number.find('.');
    const int decimals = point == number.npos ? 0 : int(number.size() - point) - 1;
    return "+" + KestrowLib::Extensions::MiscExt::Percentage(float(boost - 1), decimals);
}

}  // namespace

void UnlockAbilityView::Describe(engine::ClassBuilder<UnlockAbilityView>& type) {
    using Self = UnlockAbilityView;
    type.Base<Actor>()
        .Field("disabledImage", &Self::disabledImage_)
        .Field("locked", &Self::locked_)
        .Field("unlocked", &Self::unlocked_)
        .Field("arrow", &Self::arrow_)
        .Field("nextLevelEffect", &Self::nextLevelEffect_);
}

void UnlockAbilityView::OnValueChanged(const bool& isLocked) {
    for (const auto& object : {disabledImage_, locked_}) SetActive(object, isLocked);
    SetActive(unlocked_, !isLocked);
    isLocked_ = isLocked;
    ShowNextLevel();
}

void UnlockAbilityView::SetHasNextLevel(bool hasNextLevel) {
    hasNextLevel_ = hasNextLevel;
    ShowNextLevel();
}

void UnlockAbilityView::ShowNextLevel() {
    for (const auto& object : {arrow_, nextLevelEffect_}) SetActive(object, !isLocked_ && hasNextLevel_);
}

void PetSelectorSkillBox::Describe(engine::ClassBuilder<PetSelectorSkillBox>& type) {
    type.Base<Actor>().Field("picture", &PetSelectorSkillBox::picture_);
}

void PetSelectorSkillBox::Initialize(const Domain::Pets::PetPassiveSkill& skill) {
    if (!skill.Path.empty()) picture_->SetSprite(skill.Path);
}

void PetAbilityView::Describe(engine::ClassBuilder<PetAbilityView>& type) {
    using Self = PetAbilityView;
    type.Base<Actor>()
        .Field("picture", &Self::picture_)
        .Field("nameText", &Self::nameText_)
        .Field("currentEffectText", &Self::currentEffectText_)
        .Field("nextEffectText", &Self::nextEffectText_)
        .Field("unlockLevelText", &Self::unlockLevelText_)
        .Field("unlockView", &Self::unlockView_);
}

void PetAbilityView::Bind(Domain::Pets::PetPassiveSkill& skill) {
    uid_ = skill.Uid;
    if (picture_) {
        picture_->Initialize();
        picture_->ChangeTo(skill.Path);
    }
    if (unlockLevelText_) unlockLevelText_->SetLabelText("Pets.SkillLevel", {skill.UnlockLevel});
    UpdateEffects(skill.Translated.Description, skill.Type, skill.CurrentBoost.Value(), skill.NextLevelBoost.Value());
    if (unlockView_) unlockView_->Bind(skill.Locked);
}

void PetAbilityView::UpdateEffects(const std::string& name, const std::string& type, double currentBoost,
                                   double nextBoost) {
    if (nameText_) nameText_->SetText(name);
    if (currentEffectText_) currentEffectText_->SetText(EffectText(type, currentBoost));
    if (nextEffectText_) nextEffectText_->SetText(EffectText(type, nextBoost));
}

void PetAbilityView::SetHasNextLevel(bool hasNextLevel) {
    if (unlockView_) unlockView_->SetHasNextLevel(hasNextLevel);
}

}  // namespace TandrelRudivirod::Presentation
