#include "client/features/pets/looks/pet_selector_box.h"

#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/features/pets/looks/pet_upgrader.h"
#include "client/match/turn/signals/trigger_atom_signal.h"

namespace TandrelRudivirod::Presentation {
namespace {

using KestrowLib::Extensions::MiscExt::SetActive;

constexpr float ArrowTravel = 27, ArrowHalfPeriod = 0.5f;

/// "Level 4 brings Olga" → "4"; empty for a shorter text.
std::string SecondWord(const std::string& text) {
    const std::size_t start = text.find(' ');
    return start == text.npos ? "" : text.substr(start + 1, text.find(' ', start + 1) - start - 1);
}

}  // namespace

void PetSelectorBox::Describe(ClassBuilder<PetSelectorBox>& type) {
    using Self = PetSelectorBox;
    type.Base<Actor>()
        .Inject(&Self::signals_)
        .Field("selectorButton", &Self::selectorButton_)
        .Field("petImage", &Self::petImage_)
        .Field("archetype", &Self::archetype_)
        .Field("nameText", &Self::nameText_)
        .Field("energyText", &Self::energyText_)
        .Field("levelText", &Self::levelText_)
        .Field("unlockLevelText", &Self::unlockLevelText_)
        .Field("gradient", &Self::gradient_)
        .Field("defaultFrameColor", &Self::defaultFrameColor_)
        .Field("levelUpColor", &Self::levelUpColor_)
        .Field("highlight", &Self::highlight_)
        .Field("locked", &Self::locked_)
        .Field("equipped", &Self::equipped_)
        .Field("levelContainer", &Self::levelContainer_)
        .Field("upgradeArrow", &Self::upgradeArrow_)
        .Field("scaleUp", &Self::scaleUp_)
        .Field("scaleDown", &Self::scaleDown_);
}

void PetSelectorBox::OnAwake() {
    Actor::OnAwake();
    if (selectorButton_) selectorButton_->OnClick.AddListener<&PetSelectorBox::OnTapped>(this);
    if (upgradeArrow_) arrowRest_ = upgradeArrow_->AnchoredPosition().y;
}

void PetSelectorBox::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&PetSelectorBox::OnUpgraded>(this);
    signals_->Subscribe<&PetSelectorBox::OnEquipped>(this);
    FollowPlayer(Patience::None);
}

void PetSelectorBox::Initialize(Domain::Pets::PetStatusPtr petInfo) {
    if (!petInfo) return;
    petInfo_ = std::move(petInfo);
    Domain::Pets::PetUserSummary& pet = petInfo_->UserSummary;
    const bool isLocked = !petInfo_->Available.Value();
    if (petImage_) petImage_->Show(*petInfo_, isLocked ? PetPicture::LOCKED : PetPicture::AVATAR_THUMBNAIL);
    if (archetype_) archetype_->Show(pet.Pet.Archetype);
    if (nameText_) nameText_->SetText(pet.Pet.Translated.Name);
    if (energyText_) energyText_->Bind(pet.Pet.EnergyCost);
    const std::string level = SecondWord(pet.Pet.Translated.UnlockDescription);
    if (unlockLevelText_ && !level.empty()) unlockLevelText_->SetLabelText("Pets.OpensAt", {level});
    SetActive(locked_, isLocked);
    SetActive(levelContainer_, !isLocked);
    if (selectorButton_) selectorButton_->ToggleInteractable(!isLocked);

    watch_ = std::make_unique<engine::Tracked>();
    pet.Level.Level.Subscribe({*watch_, [this](std::int64_t) { ShowLevel(); }});
    pet.Pet.MaxLevel.Subscribe({*watch_, [this](std::int64_t) { ShowLevel(); }});
    ShowLevel();
    ShowActive();
}

void PetSelectorBox::ShowLevel() {
    const Domain::Pets::PetUserSummary& pet = petInfo_->UserSummary;
    if (levelText_) levelText_->SetLabelText("Pets.LevelOf", {pet.Level.Level.Value(), pet.Pet.MaxLevel.Value()});
    ShowUpgrade();
}

void PetSelectorBox::ShowActive() { SetActive(equipped_, petInfo_ && petInfo_->UserSummary.Active.Value()); }

void PetSelectorBox::ShowUpgrade() {
    if (!petInfo_) return;
    const bool canRise = petInfo_->Available.Value() && PetUpgrader::IsValidUpgrade(*petInfo_, false);
    if (gradient_) gradient_->SetColor(canRise ? levelUpColor_ : defaultFrameColor_);
    SetArrow(canRise);
}

void PetSelectorBox::SetArrow(bool isOn) {
    if (!upgradeArrow_ || upgradeArrow_->Object().IsActive() == isOn) return;
    upgradeArrow_->Object().SetActive(isOn);
    bounce_.Kill();
    upgradeArrow_->SetAnchoredPosition({upgradeArrow_->AnchoredPosition().x, arrowRest_});
    if (!isOn) return;
    const engine::Vec2 top{upgradeArrow_->AnchoredPosition().x, arrowRest_ + ArrowTravel};
    bounce_ = engine::MoveAnchoredTo(*upgradeArrow_, top, ArrowHalfPeriod);
    bounce_.SetEase(engine::Ease::InOutSine).SetLoops(-1, engine::LoopKind::Yoyo);
}

void PetSelectorBox::Select(bool triggerSignal) {
    if (std::exchange(isSelected_, true)) return;
    SetActive(highlight_, true);
    if (scaleUp_) scaleUp_->Execute();
    if (!triggerSignal) return;
    using namespace Domain::Signals;
    signals_->Publish(TriggerAtomSignal{.Atom = AtomTypes::SelectNewPet});
    signals_->Publish(PetBoxSelectedSignal{.SelectedPet = this});
}

void PetSelectorBox::Deselect() {
    if (std::exchange(isSelected_, false) && scaleDown_) scaleDown_->Execute();
    SetActive(highlight_, false);
}

}  // namespace TandrelRudivirod::Presentation
