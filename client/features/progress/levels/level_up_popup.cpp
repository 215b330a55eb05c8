#include "client/features/progress/levels/level_up_popup.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/features/pets/pet_signals.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "client/screens/views/generic_popup.h"

namespace TandrelRudivirod::Presentation {

using Domain::Signals::AtomTypes;
using Domain::Signals::TriggerAtomSignal;
using Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;
using Kestrow::SDK::ApiRest::Common::Models::BenefitTypeEnum;
using KestrowLib::Extensions::MiscExt::SetActive;
using KestrowLib::Extensions::MiscExt::ToStringLocale;
using KestrowLib::Extensions::MiscExt::ToStringLocaleShortened;

namespace {

constexpr const char* FULL_BODY_PATH = "/full_body";

std::string TextOf(const KestrowLib::Core::Benefit& benefit) {
    switch (benefit.BenefitType) {
        case BenefitTypeEnum::Graphic:
            return benefit.GraphicValue();
        case BenefitTypeEnum::Int:
            return ToStringLocaleShortened(benefit.IntValue());
        case BenefitTypeEnum::String:
            return benefit.StringValue();
        case BenefitTypeEnum::Double:
            return ToStringLocale(benefit.DoubleValue());
        default:
            return {};
    }
}

bool IsEnergyMaximum(const std::shared_ptr<KestrowLib::Core::Benefit>& benefit) {
    return benefit->IsMaxEnergy() || benefit->IsMaxEnergyUpAndRefill();
}

Domain::Pets::PetStatusPtr FindPet(const Domain::Pets::IPetsRxDataBase& pets, const std::string& uid) {
    const auto pet = std::ranges::find_if(pets.Pets(), [&](const auto& known) {
        return uid.empty() ? known->UserSummary.Active.Value() : known->UserSummary.Pet.Uid == uid;
    });
    return pet == pets.Pets().end() ? nullptr : *pet;
}

}  // namespace

// One reward

void BenefitItem::Describe(ClassBuilder<BenefitItem>& type) {
    using Self = BenefitItem;
    type.Base<Actor>()
        .Inject(&Self::signals_)
        .Inject(&Self::pets_)
        .Field("amountText", &Self::amountText_)
        .Field("coinsIcon", &Self::coinsIcon_)
        .Field("creditsIcon", &Self::creditsIcon_)
        .Field("energyIcon", &Self::energyIcon_)
        .Field("petXpIcon", &Self::petXpIcon_)
        .Field("petRemoteImage", &Self::petRemoteImage_)
        .Field("refillLabel", &Self::refillLabel_)
        .Field("infiniteLabel", &Self::infiniteLabel_)
        .Field("unlockLabel", &Self::unlockLabel_);
}

engine::Task<> BenefitItem::Draw(BenefitDesc description, std::string value) {
    for (const auto& icon : {coinsIcon_, creditsIcon_, energyIcon_, petXpIcon_}) SetActive(icon, false);
    SetActive(petRemoteImage_, false);
    const struct {
        BenefitDesc benefit;
        const Ref<SceneObject>& icon;
        std::string key;  ///< in place of the amount
    } looks[] = {{BenefitDesc::LobbyCoins, coinsIcon_, {}},
                 {BenefitDesc::LobbyCredits, creditsIcon_, {}},
                 {BenefitDesc::LobbyPoints, petXpIcon_, {}},
                 {BenefitDesc::GenericCurrency2, petXpIcon_, {}},
                 {BenefitDesc::GenericCurrency1, energyIcon_, refillLabel_},
                 {BenefitDesc::PetMaxEnergyUpAndRefill, energyIcon_, refillLabel_},
                 {BenefitDesc::PetEnergyRefill, energyIcon_, refillLabel_},
                 {BenefitDesc::PetInfiniteEnergy, energyIcon_, infiniteLabel_}};
    if (description == BenefitDesc::PetUnlock) co_return co_await DrawPet(value);
    if (description == BenefitDesc::PetInfiniteEnergy)
        signals_->Publish(Ui::Popups::Signals::ReceiveInfiniteEnergySignal());
    const auto look = std::ranges::find(looks, description, [](const auto& known) { return known.benefit; });
    if (look == std::end(looks)) {
        using Kestrow::SDK::Extensions::EnumExtensions::ToString;
        RudivirodLogger::Rudivirod().Warning()("Benefit icon not found for -> {0}", ToString(description));
        co_return;
    }
    SetActive(look->icon, true);
    if (amountText_) look->key.empty() ? amountText_->SetPlainText(value) : amountText_->SetLabelText(look->key);
}

engine::Task<> BenefitItem::DrawPet(std::string uid) {
    co_await pets_->TryBuild();
    const auto pet = uid.empty() ? nullptr : FindPet(pets_.Service(), uid);
    if (!pet || pet->UserSummary.Pet.Path.empty()) co_return;
    if (amountText_) amountText_->SetLabelText(unlockLabel_);
    SetActive(petRemoteImage_, true);
    if (!petRemoteImage_) co_return;
    petRemoteImage_->Initialize();
    petRemoteImage_->SetSprite(pet->UserSummary.Pet.Path + FULL_BODY_PATH,
                               engine::Delegate<void(bool)>::Of<&BenefitItem::OnPetShown>(this), true);
}

void BenefitItem::OnPetShown(bool) { signals_->Publish(TriggerAtomSignal{.Atom = AtomTypes::ShowLevelUp}); }

// All of them

void BenefitsPanel::Describe(ClassBuilder<BenefitsPanel>& type) {
    type.Base<Actor>()
        .Inject(&BenefitsPanel::signals_)
        .Field("itemTemplate", &BenefitsPanel::itemTemplate_)
        .Field("benefitsContainer", &BenefitsPanel::benefitsContainer_);
}

void BenefitsPanel::DrawRewards(const Benefits& benefits) {
    for (std::size_t i = 0; i < benefits.size() && itemTemplate_ && benefitsContainer_; ++i) {
        const KestrowLib::Core::Benefit& benefit = *benefits[i];
        SceneObject& made =
            KestrowLib::IOC::ActiveContainer::Instantiate(itemTemplate_, benefitsContainer_.Get(), {}, true, false);
        made.SetName("Benefit" + std::to_string(i));
        signals_->Publish(Kestrow::SDK::ApiRest::Common::Signals::BenefitReceived{.BenefitDesc = benefit.Description});
        if (auto* const item = made.Get<BenefitItem>()) item->Draw(benefit.Description, TextOf(benefit));
    }
}

// The view

void LevelUpPopup::Describe(ClassBuilder<LevelUpPopup>& type) {
    using Self = LevelUpPopup;
    type.Base<BaseUIView>()
        .Inject(&Self::signals_)
        .Inject(&Self::pets_)
        .Inject(&Self::sounds_)
        .Field("levelText", &Self::levelText_)
        .Field("note", &Self::note_)
        .Field("currentMaxEnergyText", &Self::currentMaxEnergyText_)
        .Field("newMaxEnergyText", &Self::newMaxEnergyText_)
        .Field("maxEnergyPanel", &Self::maxEnergyPanel_)
        .Field("claimButton", &Self::claimButton_)
        .Field("benefitsPanel", &Self::benefitsPanel_)
        .Field("benefitsGrid", &Self::benefitsGrid_)
        .Field("petImage", &Self::petImage_);
}

void LevelUpPopup::OnAwake() {
    BaseUIView::OnAwake();
    if (claimButton_) claimButton_->OnClick.AddListener<&LevelUpPopup::OnClaim>(this);
}

engine::Task<> LevelUpPopup::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    sounds_->PlaySound(Application::Shouter::ZuruvevShouterKeys::PlayerLevelUp);
    closed_ = parameters.Get<engine::CompletionSource<>>(CLOSE_COMPLETION_SOURCE);
    const auto levelUp = parameters.Get<Domain::Models::Lobby::LevelUp>(LEVEL_UP_MODEL);
    if (levelText_)
        levelText_->SetLabelText("LevelUp.Title", {ToStringLocaleShortened(parameters.Get<std::int64_t>(LEVEL))});
    ShowEnergy(levelUp.Benefits, parameters.Get<std::int64_t>(LAST_MAX_ENERGY),
               parameters.Get<std::int64_t>(CURRENT_MAX_ENERGY));

    BenefitsPanel::Benefits rewards;
    std::ranges::remove_copy_if(levelUp.Benefits, std::back_inserter(rewards), IsEnergyMaximum);
    SetActive(benefitsPanel_, !rewards.empty());
    if (benefitsPanel_) benefitsPanel_->DrawRewards(rewards);
    if (benefitsGrid_) benefitsGrid_->SetPaddingTop(int(rewards.size()) > NUMBER_OF_ITEMS_PER_ROW ? TOP_PADDING : 0);
    const auto pet = std::ranges::find_if(rewards, [](const auto& benefit) { return benefit->IsPetUnlock(); });
    ShowPet(pet == rewards.end() ? "" : (*pet)->StringValue());
    return BaseUIView::Initialize(parameters);
}

void LevelUpPopup::ShowEnergy(const BenefitsPanel::Benefits& benefits, std::int64_t last, std::int64_t current) {
    const bool isRaised = std::ranges::any_of(benefits, IsEnergyMaximum);
    SetActive(maxEnergyPanel_, isRaised && last != current);
    if (!isRaised) return;
    if (currentMaxEnergyText_) currentMaxEnergyText_->SetText(ToStringLocaleShortened(last));
    if (newMaxEnergyText_) newMaxEnergyText_->SetText(ToStringLocaleShortened(current));
}

engine::Task<> LevelUpPopup::ShowPet(std::string newPet) {
    if (note_) note_->SetLabelText(newPet.empty() ? "LevelUp.Note" : "LevelUp.NewPet");
    co_await pets_->TryBuild();
    const auto pet = FindPet(pets_.Service(), newPet);
    if (!pet || !petImage_) co_return;
    petImage_->Initialize();
    petImage_->SetSprite(pet->UserSummary.Pet.Path + FULL_BODY_PATH);
}

void LevelUpPopup::ConfirmOnce() {
    if (!std::exchange(isConfirmed_, true)) signals_->Publish(Kestrow::SDK::Views::ViewConfirmSignal());
}

engine::Task<> LevelUpPopup::Close() {
    ConfirmOnce();
    isClaimed_ = true;
    co_await Quit();
}

/// A travel ends it, too.
void LevelUpPopup::OnDie() {
    ConfirmOnce();
    if (isClaimed_) signals_->Publish(TriggerAtomSignal{.Atom = AtomTypes::SelectClaimRewards});
    if (!closed_.Task().IsDone()) closed_.Complete();
    BaseUIView::OnDie();
}

}  // namespace TandrelRudivirod::Presentation
