#include "client/features/battle_pass/screen/benefit_view.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"

namespace TandrelRudivirod::Presentation::Ui {
namespace {

using Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;
using KestrowLib::Extensions::MiscExt::ToStringLocale;

constexpr const char* PicturePath = "graphicsResources/mobile/crossvane/inventory/currency/";
constexpr std::pair<BenefitDesc, const char*> Pictures[] = {{BenefitDesc::LobbyCoins, "gold"},
                                                            {BenefitDesc::LobbyCredits, "gem"},
                                                            {BenefitDesc::GenericCurrency2, "protector_xp_big"},
                                                            {BenefitDesc::PetInfiniteEnergy, "energy_big"}};

}  // namespace

void BenefitView::Describe(ClassBuilder<BenefitView>& type) {
    type.Base<Actor>()
        .Inject(&BenefitView::pets_)
        .Inject(&BenefitView::items_)
        .Field("picture", &BenefitView::picture_)
        .Field("amount", &BenefitView::amount_)
        .Field("puzzle", &BenefitView::puzzle_);
}

void BenefitView::Show(const Benefit* benefit) {
    picture_->Object().SetActive(benefit != nullptr);
    puzzle_->SetActive(false);
    amount_->SetText("");
    pet_.clear();
    item_.reset();
    if (!benefit) return;
    if (benefit->GiveDesc() == BenefitDesc::PetUnlock) {
        picture_->ShowParent();
        if (const auto* const uid = benefit->Value.If<std::string>()) ShowPet(*uid);
        return;
    }
    if (benefit->GiveDesc() == BenefitDesc::LobbyItem && benefit->Item) return void(ShowItem(*benefit));
    const auto* const picture =
        std::ranges::find(Pictures, benefit->GiveDesc(), &std::pair<BenefitDesc, const char*>::first);
    if (picture == std::end(Pictures)) return picture_->ShowParent();
    picture_->SwitchTo(std::string(PicturePath) + picture->second);
    amount_->SetText(benefit->IsInfiniteEnergy() ? KestrowLib::ILocales::Current().Get("Generic.Infinite")
                                                 : ToStringLocale(benefit->CastedValue<std::int64_t>()));
}

/// The season may tell no more than which item it is. Then the rest is asked for, and the view may show something else
/// by the time when it comes.
engine::Task<> BenefitView::ShowItem(Benefit benefit) {
    auto item = item_ = benefit.Item;
    if (!item->StoreGraphic) {
        picture_->ShowParent();
        try {
            item = co_await items_->GetItemById(item);
        } catch (const std::exception& error) {  // it is shown by what there is
            RudivirodLogger::Rudivirod().Warning()("The reward {0} isn't known: {1}", benefit.Item->Id, error.what());
        }
        if (item_ != benefit.Item) co_return;
    }
    const bool isPart = item->HasEquipmentType("item.part");
    puzzle_->SetActive(isPart);
    amount_->SetText(isPart ? ToStringLocale(std::int64_t(benefit.Amount()) * std::max(1, item->MaxUses))
                            : item->Translated.ShortDescription);
    picture_->SwitchTo(item->StoreGraphic ? item->StoreGraphic->Path : std::string());
}

/// The same with pets.
engine::Task<> BenefitView::ShowPet(std::string uid) {
    pet_ = uid;
    co_await pets_->TryBuild();
    const auto& pets = pets_->Pets();
    const auto found = std::ranges::find_if(pets, [&](const auto& pet) { return pet->UserSummary.Pet.Uid == uid; });
    if (pet_ != uid || found == pets.end()) co_return;
    const Domain::Pets::Pet& pet = (*found)->UserSummary.Pet;
    amount_->SetText(pet.Translated.Name);
    picture_->SetSprite(pet.Path + "/full_body");
}

}  // namespace TandrelRudivirod::Presentation::Ui
