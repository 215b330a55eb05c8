#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "client/base/core/extensions/value_conversion.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/servers/net/users/currency_type.h"

// A benefit is one thing that a player gets: coins, an item, a pet's energy. Whatever pays something out sends a list
// of them. These are the words that all of their forms share.

namespace Kestrow::SDK::ApiRest::Common::Models {

/// What the player gets.
enum class BenefitDesc : std::int32_t {
    Unkown = -1,
    LobbyBadge,
    LobbyMultiplicator,
    LobbyMultiplicatorCoins,
    LobbyMultiplicatorCredits,
    LobbyItem,
    LobbyChatPrivate,
    LobbyChatEmoticons,
    LobbyChatColor,
    LobbyChatCountry,
    LobbyCoins,
    LobbyCredits,
    LobbyPoints,
    GenericCurrency1,
    GenericCurrency2,
    GenericCurrency3,
    GenericCurrency4,
    GenericCurrency5,
    ZuruvevPawnColor,
    ZuruvevPawnType,
    ZuruvevKillType,
    ZuruvevDiceType,
    PetUnlock,
    PetInfiniteEnergy,
    PetMaxEnergy,
    PetMaxEnergyUpAndRefill,
    PetEnergyRefill,
    LobbyAvatar,
    LobbyDauber,
    LobbyLives,
    LobbyMaxLives,
    Chest,
    PlayerStat,
    BingoDauber,
    BingoAvatarFrame,
    BingoCardboardSkin,
    BingoWinAnimation
};
std::vector<engine::EnumValue> EnumNames(BenefitDesc*);

/// In which form a benefit's value comes.
enum class BenefitTypeEnum : std::int32_t { Unknown = -1, Graphic, Action, Int, String, Item, Double };

namespace BenefitUtils {

/// By its name on the wire, such as "INTEGER".
BenefitTypeEnum GetBenefitTypeEnum(std::string_view type);
/// By its key on the wire, such as "lobby.maxLives", in any case.
BenefitDesc GetBenefitDesc(std::string_view key);
/// None for what is no money. Lives and energy are none.
KestrowLib::CurrencyType GetCurrencyType(BenefitDesc benefit);

}  // namespace BenefitUtils

/// A benefit of any form, for screens that show what a player gets.
class IGive {
public:
    virtual ~IGive() = default;

    virtual BenefitTypeEnum GiveTypeEnum() const = 0;
    virtual BenefitDesc GiveDesc() const = 0;
    /// None when it is no money.
    KestrowLib::CurrencyType CurrencyType() const { return BenefitUtils::GetCurrencyType(GiveDesc()); }
    /// How often it is given.
    virtual std::int32_t Amount() const = 0;
    bool IsCurrency() const { return CurrencyType() != KestrowLib::CurrencyType::None; }
    bool IsInfiniteEnergy() const { return GiveDesc() == BenefitDesc::PetInfiniteEnergy; }

    /// The value as a number or text, or as a shared pointer to the item or picture that it is; nothing where there is
    /// none. Throws an engine::InvalidCastException for a value that is no such thing: GiveTypeEnum tells what it is.
    template <class T>
    T CastedValue() const {
        const engine::Value value = HeldValue();
        if constexpr (requires { typename T::element_type; }) {
            const auto* object = value.If<std::shared_ptr<engine::Tracked>>();
            return object ? std::dynamic_pointer_cast<typename T::element_type>(*object) : nullptr;
        } else {
            return value.IsNothing() ? T() : Extensions::ConvertValue<T>(value);
        }
    }

protected:
    virtual engine::Value HeldValue() const = 0;
};

}  // namespace Kestrow::SDK::ApiRest::Common::Models

namespace Kestrow::SDK::ApiRest::Common::Signals {

/// The player has just been handed this.
struct BenefitReceived : React::Signal {
    Models::BenefitDesc BenefitDesc = Models::BenefitDesc::Unkown;
};

}  // namespace Kestrow::SDK::ApiRest::Common::Signals
