#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "client/match/model/model/currency_parser.h"
#include "client/servers/net/rest/backend_record.h"
#include "client/servers/net/rest/rx_field.h"

// Pets as the backend tells them. Players raise them, take one along to each match and pay with energy for that. What
// changes while the game runs can be observed: IPetsRxDataBase brings new values into the records that it holds.

namespace TandrelRudivirod::Domain::Pets {

using KestrowLib::RxField;
using ParsedCurrency = Application::ServerRequests::RESTApi::Utils::CurrencyParser::ParsedCurrency;

/// Texts in the player's language.
struct PetTranslated : KestrowLib::BackendRecord<PetTranslated> {
    std::string Name;
    std::string Description;        ///< of a skill: what it does
    std::string UnlockDescription;  ///< how to get a pet: its second word is the level

    static void Describe(ClassBuilder<PetTranslated>& type);
};

struct PetRarity : KestrowLib::BackendRecord<PetRarity> {
    std::string Uid;  ///< see RarityUtils
    PetTranslated Translated;

    static void Describe(ClassBuilder<PetRarity>& type);
};

/// What a pet does for its player.
struct PetPassiveSkill : KestrowLib::BackendRecord<PetPassiveSkill> {
    static constexpr const char* CURRENCY_MULTIPLIER = "CURRENCY_MULTIPLIER";
    static constexpr const char* CURRENCY_ADDER = "CURRENCY_ADDER";

    std::string Uid;
    std::int32_t UnlockLevel = 0;  ///< of the pet
    std::string Path;              ///< of its picture
    std::string Type;              ///< whether a boost is a factor or an amount
    std::string CurrencyType;      ///< that it raises
    PetTranslated Translated;
    RxField<double> CurrentBoost, NextLevelBoost;
    RxField<bool> Locked;

    Pets::ParsedCurrency ParsedCurrency() const;
    static void Describe(ClassBuilder<PetPassiveSkill>& type);
};

/// A kind of pet.
struct Pet : KestrowLib::BackendRecord<Pet> {
    std::string Uid;
    PetRarity Rarity;
    std::string Path;  ///< of its pictures at the content server: "…/full_body" is one
    PetTranslated Translated;
    std::vector<PetPassiveSkill> Passives;
    RxField<std::int64_t> EnergyCost;  ///< of a match
    RxField<std::int64_t> MaxLevel;
    std::string Archetype;  ///< names one of the game's settings; empty for none

    static void Describe(ClassBuilder<Pet>& type);
};

struct PetLevelCurrency : KestrowLib::BackendRecord<PetLevelCurrency> {
    std::string CurrencyType;
    RxField<std::int64_t> Amount;

    Pets::ParsedCurrency ParsedCurrency() const;
    static void Describe(ClassBuilder<PetLevelCurrency>& type);
};
using PetLevelCurrencies = std::vector<PetLevelCurrency>;

struct PetLevel : KestrowLib::BackendRecord<PetLevel> {
    PetLevelCurrencies CostsToLevelUp, GainsToLevelUp;
    RxField<std::int64_t> Level;

    /// Of the next level, in that currency; 0 when it costs none.
    std::int64_t PriceIn(ParsedCurrency currency) const;
    static void Describe(ClassBuilder<PetLevel>& type);
};

/// Somebody's copy of a pet.
struct PetUserSummary : KestrowLib::BackendRecord<PetUserSummary> {
    std::int64_t IdUser = 0;
    Pets::Pet Pet;
    PetLevel Level;
    engine::Value Stars;   ///< nothing, or a number
    RxField<bool> Active;  ///< comes along to matches; one for each player

    static void Describe(ClassBuilder<PetUserSummary>& type);
};

/// One of all pets, as it is for the player.
struct PetStatus : KestrowLib::BackendRecord<PetStatus> {
    PetUserSummary UserSummary;
    RxField<bool> Available;  ///< the player's own; the others are still to come

    static void Describe(ClassBuilder<PetStatus>& type);
};

/// How energy comes back. Times are the server's, in milliseconds since 1970.
struct PetUserEnergy : KestrowLib::BackendRecord<PetUserEnergy> {
    std::int64_t IdUser = 0;
    RxField<std::int64_t> MaxEnergy;
    bool InfiniteEnergy = false;
    std::int64_t RechargeTime = 0;  ///< brings one, in milliseconds
    std::int64_t InfiniteUntil = 0;
    std::int64_t LastRecharge = 0;

    static void Describe(ClassBuilder<PetUserEnergy>& type);
};

struct PetUserEnergySummary : KestrowLib::BackendRecord<PetUserEnergySummary> {
    /// Missing only in an answer that doesn't tell it.
    std::shared_ptr<Pets::PetUserEnergy> PetUserEnergy = std::make_shared<Pets::PetUserEnergy>();
    RxField<std::int64_t> CurrentEnergy;

    /// Adds what has come back since the last recharge: the backend tells it only when it is asked.
    void Refill(std::int64_t serverTime);
    /// What the server will say of it later.
    void Spend(std::int64_t energy, std::int64_t serverTime);
    /// Until the next one comes back, in milliseconds; 0 when nothing does.
    std::int64_t TimeToRefill(std::int64_t serverTime) const;
    static void Describe(ClassBuilder<PetUserEnergySummary>& type);

private:
    bool IsRefilling() const;
    /// The time that brings one back: whole seconds, in milliseconds.
    std::int64_t Period() const;
};

}  // namespace TandrelRudivirod::Domain::Pets
