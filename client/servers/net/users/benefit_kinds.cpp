/*
 * Translates what servers say about benefits into enum values. One table holds the name, wire key
 * and currency of each kind, and the lookups walk it from the top: a key gives a kind, and the
 * kind gives its currency, which IGive builds on to tell money from other things. The form of a
 * value is looked up apart from that, in a short list of its own.
 */
#include "client/servers/net/users/benefit_kinds.h"

#include "client/base/util/text/string_extensions.h"

namespace Kestrow::SDK::ApiRest::Common::Models {
namespace {

using Currency = KestrowLib::CurrencyType;

struct BenefitKind {
    BenefitDesc kind;
    const char* name;
    std::string_view key;
    // Rows that leave this out are no money. LobbyLives does so although CurrencyType has Lives,
    // so IsCurrency is false for it.
    Currency currency = Currency::None;
};
// A new BenefitDesc needs a row here, or its key is not recognised, its name is not listed and its
// currency is None. Keys are compared whole, so "lobby.multiplicator" doesn't catch
// "lobby.multiplicator.coins" and the order of the rows is free for lookups. Two keys must differ
// in more than case, since the first match wins.
constexpr BenefitKind BenefitKinds[] = {
    {BenefitDesc::LobbyBadge, "LobbyBadge", "lobby.badge"},
    {BenefitDesc::LobbyMultiplicator, "LobbyMultiplicator", "lobby.multiplicator"},
    {BenefitDesc::LobbyMultiplicatorCoins, "LobbyMultiplicatorCoins", "lobby.multiplicator.coins"},
    {BenefitDesc::LobbyMultiplicatorCredits, "LobbyMultiplicatorCredits", "lobby.multiplicator.credits"},
    {BenefitDesc::LobbyItem, "LobbyItem", "lobby.item"},
    {BenefitDesc::LobbyChatPrivate, "LobbyChatPrivate", "lobby.chat.private"},
    {BenefitDesc::LobbyChatEmoticons, "LobbyChatEmoticons", "lobby.chat.emoticons"},
    {BenefitDesc::LobbyChatColor, "LobbyChatColor", "lobby.chat.color"},
    {BenefitDesc::LobbyChatCountry, "LobbyChatCountry", "lobby.chat.country"},
    {BenefitDesc::LobbyCoins, "LobbyCoins", "lobby.coins", Currency::Coins},
    {BenefitDesc::LobbyCredits, "LobbyCredits", "lobby.credits", Currency::Credits},
    {BenefitDesc::LobbyPoints, "LobbyPoints", "lobby.points", Currency::Points},
    {BenefitDesc::GenericCurrency1, "GenericCurrency1", "lobby.generic.generic_1", Currency::Generic1},
    {BenefitDesc::GenericCurrency2, "GenericCurrency2", "lobby.generic.generic_2", Currency::Generic2},
    {BenefitDesc::GenericCurrency3, "GenericCurrency3", "lobby.generic.generic_3", Currency::Generic3},
    {BenefitDesc::GenericCurrency4, "GenericCurrency4", "lobby.generic.generic_4", Currency::Generic4},
    {BenefitDesc::GenericCurrency5, "GenericCurrency5", "lobby.generic.generic_5", Currency::Generic5},
    {BenefitDesc::ZuruvevPawnColor, "ZuruvevPawnColor", "zuruvev.pawncolor"},
    {BenefitDesc::ZuruvevPawnType, "ZuruvevPawnType", "zuruvev.pawntype"},
    {BenefitDesc::ZuruvevKillType, "ZuruvevKillType", "zuruvev.killtype"},
    {BenefitDesc::ZuruvevDiceType, "ZuruvevDiceType", "zuruvev.dicetype"},
    {BenefitDesc::PetUnlock, "PetUnlock", "mc-pets.pet"},
    {BenefitDesc::PetInfiniteEnergy, "PetInfiniteEnergy", "mc-pets.energy.infinite"},
    {BenefitDesc::PetMaxEnergy, "PetMaxEnergy", "mc-pets.energy.max"},
    {BenefitDesc::PetMaxEnergyUpAndRefill, "PetMaxEnergyUpAndRefill", "mc-pets.energy.max.refill"},
    {BenefitDesc::PetEnergyRefill, "PetEnergyRefill", "mc-pets.energy.refill"},
    {BenefitDesc::LobbyAvatar, "LobbyAvatar", "lobby.avatar"},
    {BenefitDesc::LobbyDauber, "LobbyDauber", "lobby.dauber"},
    {BenefitDesc::LobbyLives, "LobbyLives", "lobby.lives"},
    {BenefitDesc::LobbyMaxLives, "LobbyMaxLives", "lobby.maxLives"},
    {BenefitDesc::Chest, "Chest", "chest"},
    {BenefitDesc::PlayerStat, "PlayerStat", "player.stat"},
    {BenefitDesc::BingoDauber, "BingoDauber", "bingo.dauber"},
    {BenefitDesc::BingoAvatarFrame, "BingoAvatarFrame", "avatar.frame"},
    {BenefitDesc::BingoCardboardSkin, "BingoCardboardSkin", "bingo.cardskin"},
    {BenefitDesc::BingoWinAnimation, "BingoWinAnimation", "bingo.winanimation"},
};

}  // namespace

// The pointer only selects the overload for this enum; it is not read.
std::vector<engine::EnumValue> EnumNames(BenefitDesc*) {
    // Unkown has no row in the table, so it is put in by hand.
    std::vector<engine::EnumValue> names{{"Unkown", int(BenefitDesc::Unkown)}};
    for (const BenefitKind& benefit : BenefitKinds) names.push_back({benefit.name, int(benefit.kind)});
    return names;
}

BenefitTypeEnum BenefitUtils::GetBenefitTypeEnum(std::string_view type) {
    // The place in this list is the enum value, so both must keep the same order: "INTEGER" is
    // found at 2, which is BenefitTypeEnum::Int. Case matters here, unlike for keys: "integer"
    // gives Unknown.
    constexpr std::string_view names[] = {"GRAPHIC", "ACTION", "INTEGER", "STRING", "ITEM", "DOUBLE"};
    const auto found = std::find(std::begin(names), std::end(names), type);
    return found == std::end(names) ? BenefitTypeEnum::Unknown : BenefitTypeEnum(found - std::begin(names));
}

BenefitDesc BenefitUtils::GetBenefitDesc(std::string_view key) {
    for (const BenefitKind& benefit : BenefitKinds)
        if (Extensions::StringExtensions::EqualsIgnoreCase(benefit.key, key)) return benefit.kind;
    // A key that this client doesn't know is no error. It becomes Unkown, for which
    // GetCurrencyType answers None.
    return BenefitDesc::Unkown;
}

// GenericCurrency2, for example, gives Generic2, while a kind such as Chest has a row but no
// currency in it.
KestrowLib::CurrencyType BenefitUtils::GetCurrencyType(BenefitDesc kind) {
    for (const BenefitKind& benefit : BenefitKinds)
        if (benefit.kind == kind) return benefit.currency;
    return Currency::None;
}

}  // namespace Kestrow::SDK::ApiRest::Common::Models
