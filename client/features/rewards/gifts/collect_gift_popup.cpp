#include "client/features/rewards/gifts/collect_gift_popup.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/product.h"
#include "client/base/core/neighbours/i_locales.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {
namespace {

using Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;
using Kestrow::SDK::ApiRest::Common::Models::BenefitTypeEnum;
using KestrowLib::CurrencyType;
using KestrowLib::EquipmentTypeApiRest;
using KestrowLib::Extensions::MiscExt::Product;
namespace RarityUtils = Kestrow::SDK::ApiRest::Common::Models::RarityUtils;

struct CurrencyLook {
    CurrencyType currency;
    engine::Color color;
    const char* picture;
    const char* name;
};
constexpr CurrencyLook Currencies[] = {
    {CurrencyType::Coins, {0.77f, 0.51f, 0.03f, 1}, "gold_big", "CollectGiftPopup.Coins"},
    {CurrencyType::Credits, {0.14f, 0.32f, 0.72f, 1}, "gem_big", "CollectGiftPopup.Gems"},
    {CurrencyType::Generic1, {0.11f, 0.52f, 0.32f, 1}, "energy_big", "CollectGiftPopup.Energy"},
    {CurrencyType::Generic2, {0.42f, 0.29f, 0.71f, 1}, "protector_xp_big", "CollectGiftPopup.ProtectorXP"},
    {CurrencyType::Points, {0.71f, 0.14f, 0.17f, 1}, "user_xp_big", "CollectGiftPopup.UserXP"},
};
constexpr const char* CURRENCY_PATH = "graphicsResources/mobile/crossvane/inventory/currency/";

constexpr std::pair<EquipmentTypeApiRest::TypeEnum, const char*> ItemTitles[] = {
    {EquipmentTypeApiRest::TypeEnum::Avatar, "CollectGiftPopup.Avatar"},
    {EquipmentTypeApiRest::TypeEnum::Fragment, "CollectGiftPopup.Fragment"},
    {EquipmentTypeApiRest::TypeEnum::Pawn, "CollectGiftPopup.Pawn"},
    {EquipmentTypeApiRest::TypeEnum::Dice, "CollectGiftPopup.Dice"},
};

/// What sort of thing it is, by the first of its tags that tells one.
const std::pair<EquipmentTypeApiRest::TypeEnum, const char*>* FindTitle(const std::vector<std::string>& tags) {
    for (const std::string& tag : tags) {
        EquipmentTypeApiRest type;
        type.Id = tag;
        const auto title = std::ranges::find(ItemTitles, type.Type(), [](const auto& entry) { return entry.first; });
        if (title != std::end(ItemTitles)) return title;
    }
    return nullptr;
}

/// A server may announce a number and send something else: that counts as none.
std::int64_t NumberOf(const KestrowLib::Core::IGive& give) {
    try {
        return give.CastedValue<std::int64_t>();
    } catch (const engine::InvalidCastException&) {
        return 0;
    }
}

}  // namespace

void CollectGiftPopup::Describe(ClassBuilder<CollectGiftPopup>& type) {
    type.Base<BaseUIView>()
        .Inject(&CollectGiftPopup::pets_)
        .Inject(&CollectGiftPopup::items_)
        .Field("title", &CollectGiftPopup::title_)
        .Field("itemName", &CollectGiftPopup::name_)
        .Field("amount", &CollectGiftPopup::amount_)
        .Field("giftImage", &CollectGiftPopup::picture_)
        .Field("giftSpinner", &CollectGiftPopup::spinner_)
        .Field("puzzle", &CollectGiftPopup::puzzle_)
        .Field("giftBackground", &CollectGiftPopup::ground_)
        .Field("backgrounds", &CollectGiftPopup::grounds_)
        .Field("collectButton", &CollectGiftPopup::collectButton_);
}

engine::Task<> CollectGiftPopup::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    gift_ = parameters.Get<KestrowLib::GiftPtr>(GIFT_KEY);
    collect_ = parameters.Get<KestrowLib::IShowGiftService::Collect>(COLLECT_KEY);
    collectButton_->OnClick.AddListener<&CollectGiftPopup::Collect>(this);
    const auto benefit = parameters.Get<KestrowLib::BenefitPtr>(BENEFIT_KEY);
    if (benefit)
        Layout(*benefit, benefit);
    else if (gift_)
        Layout(gift_->Give(), nullptr);
    if (gift_ && gift_->Sender && gift_->Reason == KestrowLib::GiftModel::ReasonEnum::GIVE_FRIEND_GIFT)
        title_->SetLabelText("CollectGiftPopup.FromFriend", {gift_->Sender->Nickname});
    return BaseUIView::Initialize(parameters);
}

void CollectGiftPopup::Layout(const IGive& give, const KestrowLib::BenefitPtr& benefit) {
    isPet_ = give.GiveDesc() == BenefitDesc::PetUnlock;
    if (isPet_) {
        LayoutPet(give.GiveTypeEnum() == BenefitTypeEnum::String ? give.CastedValue<std::string>() : std::string());
    } else if (give.IsCurrency() || give.IsInfiniteEnergy()) {
        LayoutCurrency(give);
    } else if (give.GiveTypeEnum() == BenefitTypeEnum::Item && benefit) {
        LayoutApiItem(benefit);
    } else if (give.GiveTypeEnum() == BenefitTypeEnum::Item) {
        const auto inside = give.CastedValue<std::shared_ptr<KestrowLib::Item>>();
        const auto item = inside ? inside : gift_->Item;
        if (item) LayoutItem(Product(gift_->Aggregation, give.Amount()), LookOf(*item));
    }
}

void CollectGiftPopup::LayoutCurrency(const IGive& give) {
    const auto currency = give.IsInfiniteEnergy() ? CurrencyType::Generic1 : give.CurrencyType();
    const auto look = std::ranges::find(Currencies, currency, &CurrencyLook::currency);
    amount_->SetText(give.IsInfiniteEnergy() ? KestrowLib::ILocales::Current().Get("Generic.Infinite")
                                             : KestrowLib::Extensions::MiscExt::ToStringLocaleShortened(
                                                   Product(NumberOf(give), gift_ ? gift_->Aggregation : 1)));
    if (look == std::end(Currencies)) return;
    amount_->SetColor(look->color);
    name_->SetText(KestrowLib::ILocales::Current().Get(look->name));
    PlaceName();
    ShowPicture(std::string(CURRENCY_PATH) + look->picture);
}

engine::Task<> CollectGiftPopup::LayoutApiItem(KestrowLib::BenefitPtr benefit) {
    if (!benefit->Item) co_return;
    try {
        const auto item = co_await items_->GetItemById(benefit->Item);
        if (item) LayoutItem(benefit->Amount(), LookOf(*item));
    } catch (const std::exception& error) {  // it is a present, whatever is inside
        RudivirodLogger::Rudivirod().Warning()("The present {0} isn't known: {1}", benefit->Item->Id, error.what());
    }
}

void CollectGiftPopup::LayoutItem(std::int64_t amount, const ItemLook& look) {
    const auto* const title = FindTitle(look.tags);
    const bool isFragment = title && title->first == EquipmentTypeApiRest::TypeEnum::Fragment;
    const std::int64_t count = Product(amount, std::max(1, look.maxUses));
    title_->SetLabelText(title ? title->second : "CollectGiftPopup.Gift");
    name_->SetText(look.name);
    puzzle_->SetActive(isFragment);
    if (count > 1 || isFragment)
        amount_->SetText("×" + KestrowLib::Extensions::MiscExt::ToStringLocaleShortened(count));
    PlaceName();
    SetRarity(look.rarity);
    ShowPicture(look.path);
}

CollectGiftPopup::ItemLook CollectGiftPopup::LookOf(const KestrowLib::Item& item) {
    return {.path = item.StoreGraphicApiRest ? item.StoreGraphicApiRest->Path : item.StoreGraphic,
            .name = item.Translated ? item.Translated->ShortDescription : item.Title,
            .rarity = item.GetRarity(),
            .maxUses = item.MaxUses,
            .tags = item.GetEquipmentTypes()};
}

CollectGiftPopup::ItemLook CollectGiftPopup::LookOf(const Kestrow::SDK::ApiRest::Common::Models::Item& item) {
    ItemLook look{.path = item.StoreGraphic ? item.StoreGraphic->Path : std::string(),
                  .name = item.Translated.ShortDescription,
                  .rarity = item.GetRarity(),
                  .maxUses = item.MaxUses,
                  .tags = {}};
    for (const auto& tag : item.EquipmentTypes) look.tags.push_back(tag.Id);
    return look;
}

/// Also one that the player doesn't have yet is among the pets.
engine::Task<> CollectGiftPopup::LayoutPet(std::string petUid) {
    title_->SetLabelText("CollectGiftPopup.Pet");
    co_await pets_->TryBuild();
    const auto& pets = pets_->Pets();
    const auto found = std::ranges::find_if(pets, [&](const auto& pet) { return pet->UserSummary.Pet.Uid == petUid; });
    if (found == pets.end()) co_return;
    const Domain::Pets::Pet& pet = (*found)->UserSummary.Pet;
    name_->SetText(pet.Translated.Name);
    PlaceName();
    SetRarity(RarityUtils::GetRarityFromUid(pet.Rarity.Uid));
    ShowPicture(pet.Path + "/big_reward");
}

void CollectGiftPopup::PlaceName() {
    if (!amount_->Text().empty()) return;
    auto& place = *name_->Transform().AsRect();
    const auto& below = *amount_->Transform().AsRect();
    place.SetAnchoredPosition((place.AnchoredPosition() + below.AnchoredPosition()) / 2);
}

void CollectGiftPopup::ShowPicture(const std::string& path) {
    spinner_->SetActive(true);
    picture_->ChangeTo(path, {*this, [this](bool success) { spinner_->SetActive(!success); }});
}

void CollectGiftPopup::SetRarity(Rarity rarity) {
    const auto index = std::size_t(rarity);
    if (rarity != Rarity::None && index < grounds_.size()) ground_->SetSprite(grounds_[index]);
}

bool CollectGiftPopup::OnBackKey() {
    Collect();
    return true;
}

void CollectGiftPopup::Collect() {
    if (std::exchange(isCollected_, true)) return;
    collect_(gift_);
    Quit();
}

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
