#include "client/features/pets/tab/pet_detail_view.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/pets/looks/pet_upgrader.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "client/servers/net/requests/paid_once.h"
#include "client/shell/neighbours/i_toasts.h"

namespace TandrelRudivirod::Presentation {

using Domain::Pets::ParsedCurrency;
using KestrowLib::CurrencyType;
using KestrowLib::Extensions::MiscExt::SetActive;
using KestrowLib::Extensions::MiscExt::ToStringLocaleShortened;

namespace {

std::int64_t BalanceOf(CurrencyType currency) {
    const auto* const player = KestrowLib::IGameClient::Current().PlayerVariables();
    return player ? player->GetCurrencyAmount(currency) : 0;
}

}  // namespace

void PetDetailView::Describe(ClassBuilder<PetDetailView>& type) {
    using Self = PetDetailView;
    type.Base<Actor>()
        .Inject(&Self::signals_)
        .Inject(&Self::pets_)
        .Inject(&Self::petData_)
        .Inject(&Self::sounds_)
        .Field("nameText", &Self::nameText_)
        .Field("petImage", &Self::petImage_)
        .Field("archetype", &Self::archetype_)
        .Field("levelText", &Self::levelText_)
        .Field("energyText", &Self::energyText_)
        .Field("equipped", &Self::equipped_)
        .Field("maxLevelNotice", &Self::maxLevelNotice_)
        .Field("upgradeCost", &Self::upgradeCost_)
        .Field("coinCostText", &Self::coinCostText_)
        .Field("experienceCostText", &Self::experienceCostText_)
        .Field("priceColor", &Self::priceColor_)
        .Field("shortColor", &Self::shortColor_)
        .Field("experienceBar", &Self::experienceBar_)
        .Field("upgradeButton", &Self::upgradeButton_)
        .Field("equipButton", &Self::equipButton_)
        .Field("upgradeGold", &Self::upgradeGold_)
        .Field("buttons", &Self::buttons_)
        .Field("abilitiesContainer", &Self::abilitiesContainer_)
        .Field("abilityTemplate", &Self::abilityTemplate_)
        .Field("arrival", &Self::arrival_)
        .Field("rise", &Self::rise_);
}

void PetDetailView::OnAwake() {
    Actor::OnAwake();
    if (upgradeButton_) upgradeButton_->OnClick.AddListener<&PetDetailView::OnUpgradeTapped>(this);
    if (equipButton_) equipButton_->OnClick.AddListener<&PetDetailView::OnEquipTapped>(this);
    FollowPlayer(Patience::None);
}

// What is seen

void PetDetailView::LoadPet(Domain::Pets::PetStatusPtr pet) {
    if (std::exchange(pet_, pet) != pet && arrival_) arrival_->Execute();
    Domain::Pets::PetUserSummary& summary = pet_->UserSummary;
    if (nameText_) nameText_->SetText(summary.Pet.Translated.Name);
    if (petImage_) petImage_->Show(*pet_, PetPicture::FULL_BODY);
    if (archetype_) archetype_->Show(summary.Pet.Archetype);
    if (energyText_) energyText_->Bind(summary.Pet.EnergyCost);
    LoadAbilities();
    watch_ = std::make_unique<engine::Tracked>();
    summary.Level.Level.Subscribe({*watch_, [this](std::int64_t) { ShowLevel(); }});
    summary.Pet.MaxLevel.Subscribe({*watch_, [this](std::int64_t) { ShowLevel(); }});
    summary.Active.Subscribe({*watch_, [this](bool) { ShowButtons(); }});
    pet_->Available.Subscribe({*watch_, [this](bool) { ShowButtons(); }});
    ShowLevel();
}

void PetDetailView::LoadAbilities() {
    for (const auto& ability : abilities_)
        if (ability) ability->Object().DestroyNow();
    abilities_.clear();
    if (!abilityTemplate_ || !abilitiesContainer_) return;
    for (Domain::Pets::PetPassiveSkill& skill : pet_->UserSummary.Pet.Passives) {
        auto& made =
            KestrowLib::IOC::ActiveContainer::Instantiate(abilityTemplate_, abilitiesContainer_.Get(), {}, true, false);
        auto* const view = made.Get<PetAbilityView>();
        if (!view) throw engine::EngineException("Missing PetAbilityView component on " + abilityTemplate_->Name());
        view->Bind(skill);
        abilities_.emplace_back(view);
    }
    if (auto* const row = abilitiesContainer_->Get<Kestrow::SDK::UI::Layouts::LayoutGroup>()) row->Rebuild();
}

void PetDetailView::UpdateAbilities() {
    for (const auto& ability : abilities_)
        for (const auto& skill : pet_->UserSummary.Pet.Passives)
            if (ability && ability->Uid() == skill.Uid)
                ability->UpdateEffects(skill.Translated.Description, skill.Type, skill.CurrentBoost.Value(),
                                       skill.NextLevelBoost.Value());
}

bool PetDetailView::IsAtMaxLevel() const {
    return pet_->UserSummary.Level.Level.Value() >= pet_->UserSummary.Pet.MaxLevel.Value();
}

void PetDetailView::ShowLevel() {
    const Domain::Pets::PetUserSummary& pet = pet_->UserSummary;
    if (levelText_) levelText_->SetLabelText("Pets.LevelOf", {pet.Level.Level.Value(), pet.Pet.MaxLevel.Value()});
    SetActive(maxLevelNotice_, IsAtMaxLevel());
    SetActive(upgradeCost_, !IsAtMaxLevel());
    for (const auto& ability : abilities_)
        if (ability) ability->SetHasNextLevel(!IsAtMaxLevel());
    ShowButtons();
}

void PetDetailView::ShowButtons() {
    const bool isOwn = pet_->Available.Value(), isActive = pet_->UserSummary.Active.Value();
    SetActive(equipped_, isActive);
    SetActive(equipButton_, isOwn && !isActive);
    SetActive(upgradeButton_, isOwn && !IsAtMaxLevel());
    if (equipButton_) equipButton_->ToggleInteractable(isOwn && !isActive && !isAsking_);
    if (buttons_) buttons_->Rebuild();
    RefreshUpgrade();
}

void PetDetailView::RefreshUpgrade() {
    if (!pet_) return;
    const bool canRise = PetUpgrader::IsValidUpgrade(*pet_, false);
    if (upgradeButton_) upgradeButton_->ToggleInteractable(!isAsking_ && canRise);
    SetActive(upgradeGold_, canRise && pet_->UserSummary.Active.Value());
    ShowCosts();
}

void PetDetailView::ShowCosts() {
    const Domain::Pets::PetLevel& level = pet_->UserSummary.Level;
    const std::int64_t coins = level.PriceIn(ParsedCurrency::Coins);
    if (coinCostText_) {
        coinCostText_->SetText(ToStringLocaleShortened(coins));
        coinCostText_->SetColor(BalanceOf(CurrencyType::Coins) < coins ? shortColor_ : priceColor_);
    }
    const std::int64_t experience = level.PriceIn(ParsedCurrency::PetExperience);
    const std::int64_t owned = std::min(BalanceOf(CurrencyType::Generic2), experience);
    if (experienceCostText_)
        experienceCostText_->SetText(ToStringLocaleShortened(owned) + "/" + ToStringLocaleShortened(experience));
    if (experienceBar_) experienceBar_->SetProgress(experience > 0 ? float(owned) / float(experience) : 1);
}

// What can be done

engine::Task<> PetDetailView::Upgrade() {
    if (!pet_ || isAsking_ || !PetUpgrader::IsValidUpgrade(*pet_, true)) co_return;
    isAsking_ = true;
    ShowButtons();
    const Domain::Pets::PetStatusPtr pet = pet_;
    const std::string uid = pet->UserSummary.Pet.Uid;
    const std::int64_t level = pet->UserSummary.Level.Level.Value();
    const KestrowLib::PaidOnce payment(true);  // it may have risen elsewhere, and the next level costs more
    const KestrowLib::PaidOnce::Step rise = [this, uid] { return Rise(uid); };
    const KestrowLib::PaidOnce::Step look = [this, pet, level] { return IsAbove(pet, level); };
    const std::optional<bool> hasRisen = co_await payment.Try(rise, look);
    isAsking_ = false;
    ShowButtons();
    if (hasRisen != true) co_return KestrowLib::IToasts::Current().SayWhatBecameOfIt(hasRisen);
    using namespace Domain::Signals;
    sounds_->PlaySound(Application::Shouter::ZuruvevShouterKeys::PetLevelUp);
    if (rise_ && pet == pet_) rise_->Execute();
    signals_->Publish(TriggerAtomSignal{.Atom = AtomTypes::UpgradePet});
    signals_->Publish(PetUpgradeSignal{.Uid = uid});
    UpdateAbilities();
    const std::int64_t player = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    std::optional<engine::Table> data;
    try {
        data = co_await petData_->GetUserPetData(player);
    } catch (const std::exception& error) {  // the campaign comes without it
        RudivirodLogger::Rudivirod().Warning()("The player's pet isn't known: {0}", error.what());
    }
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("PROTECTOR_LEVEL_UP", data.value_or(engine::Table()));
}

engine::Task<std::optional<bool>> PetDetailView::Rise(std::string uid) {
    try {
        const bool hasRisen = co_await pets_->LevelUpPet(uid);
        co_return hasRisen;
    } catch (const std::exception& error) {
        RudivirodLogger::Rudivirod().Warning()("The pet can't rise: {0}", error.what());
    }
    co_return std::nullopt;
}

/// By what the backend says now.
engine::Task<std::optional<bool>> PetDetailView::IsAbove(Domain::Pets::PetStatusPtr pet, std::int64_t level) {
    try {
        co_await pets_->Build(false);
    } catch (const std::exception&) {  // the call has been logged
        co_return std::nullopt;
    }
    co_return pet->UserSummary.Level.Level.Value() > level;
}

engine::Task<> PetDetailView::EquipSelectedPet() {
    if (!pet_ || isAsking_) co_return;
    isAsking_ = true;
    ShowButtons();
    const Domain::Pets::PetStatusPtr pet = pet_;
    const std::optional<bool> comesAlong = co_await pets_->TryActivate(pet);
    if (!comesAlong.value_or(false)) KestrowLib::IToasts::Current().SayWhatBecameOfIt(comesAlong);
    isAsking_ = false;
    ShowButtons();
    signals_->Publish(PetEquippedSignal());
}

}  // namespace TandrelRudivirod::Presentation
