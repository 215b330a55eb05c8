#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "client/features/goods/records/older_item.h"
#include "client/screens/content/pictures/graphic_resources_data.h"
#include "client/servers/net/users/benefit_kinds.h"

// Benefits as the game server and the older calls of the backend tell them; see IGive.

namespace KestrowLib::Core {

using Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;
using Kestrow::SDK::ApiRest::Common::Models::BenefitTypeEnum;
using Kestrow::SDK::ApiRest::Common::Models::IGive;

/// The short form, inside other records of the game server: "ben" of a level that was reached, "be" of a pack, "prize"
/// of a tournament.
struct Benefit : ServerObjectWrapper<Benefit, IGive> {
    BenefitTypeEnum BenefitType = BenefitTypeEnum::Unknown;
    BenefitDesc Description = BenefitDesc::Unkown;
    std::string DescriptionRaw;
    std::int64_t IdInventoryItem = 0;  ///< the entry of the inventory that it has made

    /// A text, a number, an older item, or nothing.
    engine::Value GetValue() const { return value_; }
    // The value as such a thing; 0 or nothing when it is none.
    std::int32_t IntValue() const;
    double DoubleValue() const;
    std::string StringValue() const;
    std::string GraphicValue() const { return StringValue(); }
    std::shared_ptr<Item> ItemValue() const;
    engine::Color GetColorValue(const engine::Color& defaultColor) const;
    /// -1 for a benefit without a value.
    std::int32_t GetId() const;

    bool IsCoins() const { return Description == BenefitDesc::LobbyCoins; }
    bool IsCredits() const { return Description == BenefitDesc::LobbyCredits; }
    bool IsChatColor() const { return Description == BenefitDesc::LobbyChatColor; }
    bool IsLives() const { return Description == BenefitDesc::LobbyLives; }
    bool IsMaxEnergy() const { return Description == BenefitDesc::PetMaxEnergy; }
    bool IsMaxEnergyUpAndRefill() const { return Description == BenefitDesc::PetMaxEnergyUpAndRefill; }
    bool IsPetUnlock() const { return Description == BenefitDesc::PetUnlock; }
    bool IsItem() const { return Description == BenefitDesc::LobbyItem && ItemValue(); }

    /// What the server says of the benefit itself; may be empty.
    const std::string& GetTranslation() const { return text_; }
    /// The translation, but for items their own description.
    std::string GetLocalText() const;
    /// Of an item; empty for others.
    std::string GetLocalTitleText() const;
    std::int32_t GetItemAmount() const { return itemAmount_; }

    BenefitTypeEnum GiveTypeEnum() const override { return BenefitType; }
    BenefitDesc GiveDesc() const override { return Description; }
    std::int32_t Amount() const override { return amount_; }

    void UpdateObject(const ServerObject& source);
    std::string ToString() const;

protected:
    engine::Value HeldValue() const override { return value_; }

private:
    engine::Value value_;
    std::int32_t id_ = 0, amount_ = 1, itemAmount_ = 0;
    std::string text_;
};

}  // namespace KestrowLib::Core

namespace KestrowLib {

/// The long form: prizes of roulettes and minigames, offers, rewards for a video, gifts.
struct BenefitWrapper : ServerObjectWrapper<BenefitWrapper, Core::IGive> {
    using BenefitValueType = Core::BenefitTypeEnum;
    enum class BenefitTypes : std::int32_t { UNSUPPORTED = -1, COINS, CREDITS, POINTS, ITEM, LIVES, MAX_LIVES };

    std::int32_t Id = -1;
    std::string Name, Description;
    BenefitValueType BenefitValue = BenefitValueType::Int;  ///< a number unless the server says otherwise
    std::shared_ptr<KestrowLib::Item> Item;

    /// As a number, whatever it is.
    std::int64_t Value() const { return source_.GetLong("value", 0); }
    /// 0 when it is no whole number.
    std::int32_t IntValue() const;
    /// Empty when it is no text.
    std::string StringValue() const;
    BenefitTypes BenefitType() const;

    BenefitValueType GiveTypeEnum() const override { return BenefitValue; }
    Core::BenefitDesc GiveDesc() const override;
    std::int32_t Amount() const override { return amount_; }

    void UpdateObject(const ServerObject& source);

protected:
    engine::Value HeldValue() const override;

private:
    ServerObject source_;
    std::int32_t amount_ = 1;
};

/// The shortest form, for packs.
struct BenefitSummary : ServerObjectWrapper<BenefitSummary> {
    Core::BenefitTypeEnum Type = Core::BenefitTypeEnum::Unknown;
    std::int32_t IntVal = 0;
    ServerObject Item;  ///< as it came

    void UpdateObject(const ServerObject& source);
};

/// One of the benefits of an offer.
struct BenefitQuantity : ServerObjectWrapper<BenefitQuantity> {
    std::optional<BenefitWrapper> Benefit;

    void UpdateObject(const ServerObject& source) { source.Read("benefit", Benefit); }
};

/// One of the "filterBenefits" of a pack, in both forms that its readers want.
struct FilterBenefitsModel : ServerObjectWrapper<FilterBenefitsModel> {
    std::optional<BenefitWrapper> Benefit;
    KestrowLib::BenefitSummary BenefitSummary;

    void UpdateObject(const ServerObject& source) {
        source.Read("benefit", Benefit);
        source.Read("benefit", BenefitSummary);
    }
};

}  // namespace KestrowLib
