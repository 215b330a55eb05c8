/*
 * Maps the pet records to the backend's field names and holds the reckoning that goes with them.
 * Prices are looked up in the level's costs, and energy is computed from the last recharge, the
 * period and the server time that the caller passes in. Refill and Spend change the energy record,
 * while TimeToRefill only reads it. At the end stand the two calls of IPetsRxDataBase that turn
 * exceptions into plain results.
 */
#include "client/match/board/pets/i_pets_data_base.h"

#include <algorithm>

namespace TandrelRudivirod::Domain::Pets {

using CurrencyParser = Application::ServerRequests::RESTApi::Utils::CurrencyParser;

void PetTranslated::Describe(ClassBuilder<PetTranslated>& type) {
    BackendKeys(type)
        .Field("name", &PetTranslated::Name)
        .Field("description", &PetTranslated::Description)
        .Field("unlockDescription", &PetTranslated::UnlockDescription);
}

void PetRarity::Describe(ClassBuilder<PetRarity>& type) {
    BackendKeys(type).Field("uid", &PetRarity::Uid).Field("translated", &PetRarity::Translated);
}

void PetPassiveSkill::Describe(ClassBuilder<PetPassiveSkill>& type) {
    BackendKeys(type)
        .Field("uid", &PetPassiveSkill::Uid)
        .Field("unlockLevel", &PetPassiveSkill::UnlockLevel)
        .Field("path", &PetPassiveSkill::Path)
        .Field("type", &PetPassiveSkill::Type)
        .Field("currencyType", &PetPassiveSkill::CurrencyType)
        .Field("translated", &PetPassiveSkill::Translated)
        .Field("currentBoost", &PetPassiveSkill::CurrentBoost)
        .Field("nextLevelBoost", &PetPassiveSkill::NextLevelBoost)
        .Field("locked", &PetPassiveSkill::Locked);
}
// The return type is looked up outside the class, where ParsedCurrency still names the type and
// not this method. The text is converted anew on each call, so it follows changes of CurrencyType.
ParsedCurrency PetPassiveSkill::ParsedCurrency() const { return CurrencyParser::Convert(CurrencyType); }

void Pet::Describe(ClassBuilder<Pet>& type) {
    BackendKeys(type)
        .Field("uid", &Pet::Uid)
        .Field("rarity", &Pet::Rarity)
        .Field("path", &Pet::Path)
        .Field("translated", &Pet::Translated)
        .Field("passives", &Pet::Passives)
        .Field("energyCost", &Pet::EnergyCost)
        .Field("maxLevel", &Pet::MaxLevel)
        .Field("archetype", &Pet::Archetype);
}

void PetLevelCurrency::Describe(ClassBuilder<PetLevelCurrency>& type) {
    BackendKeys(type).Field("currencyType", &PetLevelCurrency::CurrencyType).Field("amount", &PetLevelCurrency::Amount);
}
ParsedCurrency PetLevelCurrency::ParsedCurrency() const { return CurrencyParser::Convert(CurrencyType); }

void PetLevel::Describe(ClassBuilder<PetLevel>& type) {
    BackendKeys(type)
        .Field("costsToLevelUp", &PetLevel::CostsToLevelUp)
        .Field("gainsToLevelUp", &PetLevel::GainsToLevelUp)
        .Field("level", &PetLevel::Level);
}

/// The last entry of a currency counts.
std::int64_t PetLevel::PriceIn(Pets::ParsedCurrency currency) const {
    // Searched from the back: costs of 10 and then 25 in the same currency give 25.
    const auto price = std::find_if(CostsToLevelUp.rbegin(), CostsToLevelUp.rend(),
                                    [currency](const auto& cost) { return cost.ParsedCurrency() == currency; });
    return price == CostsToLevelUp.rend() ? 0 : price->Amount.Value();
}

void PetUserSummary::Describe(ClassBuilder<PetUserSummary>& type) {
    BackendKeys(type)
        .Field("idUser", &PetUserSummary::IdUser)
        .Field("pet", &PetUserSummary::Pet)
        .Field("level", &PetUserSummary::Level)
        .Field("stars", &PetUserSummary::Stars)
        .Field("active", &PetUserSummary::Active);
}

void PetStatus::Describe(ClassBuilder<PetStatus>& type) {
    BackendKeys(type).Field("userSummary", &PetStatus::UserSummary).Field("available", &PetStatus::Available);
}

// Energy

void PetUserEnergy::Describe(ClassBuilder<PetUserEnergy>& type) {
    BackendKeys(type)
        .Field("idUser", &PetUserEnergy::IdUser)
        .Field("maxEnergy", &PetUserEnergy::MaxEnergy)
        .Field("infiniteEnergy", &PetUserEnergy::InfiniteEnergy)
        .Field("rechargeTime", &PetUserEnergy::RechargeTime)
        .Field("infiniteUntil", &PetUserEnergy::InfiniteUntil)
        .Field("lastRecharge", &PetUserEnergy::LastRecharge);
}

void PetUserEnergySummary::Describe(ClassBuilder<PetUserEnergySummary>& type) {
    BackendKeys(type)
        .Field("petUserEnergy", &PetUserEnergySummary::PetUserEnergy)
        .Field("currentEnergy", &PetUserEnergySummary::CurrentEnergy);
}

// The integer division drops the part below a second: 90,500 becomes 90,000. Less than 1,000 gives
// 0, which IsRefilling takes as no refill at all.
std::int64_t PetUserEnergySummary::Period() const { return PetUserEnergy->RechargeTime / 1'000 * 1'000; }

bool PetUserEnergySummary::IsRefilling() const {
    return !PetUserEnergy->InfiniteEnergy && Period() > 0 && CurrentEnergy.Value() < PetUserEnergy->MaxEnergy.Value();
}

void PetUserEnergySummary::Refill(std::int64_t serverTime) {
    // The divisor is at least 1 because Period may be 0, and the division comes before IsRefilling
    // is asked. A server time before the last recharge gives no positive count, so nothing
    // changes.
    const std::int64_t refills = (serverTime - PetUserEnergy->LastRecharge) / std::max<std::int64_t>(1, Period());
    if (!IsRefilling() || refills < 1) return;
    // Moves on by whole periods only, so the time already waited for the next one isn't lost. With
    // a period of 60,000 and 150,000 gone by, two refills count and 30,000 remain; at 3 of 4
    // energy just one of the two is added.
    PetUserEnergy->LastRecharge += refills * Period();
    const std::int64_t missing = PetUserEnergy->MaxEnergy.Value() - CurrentEnergy.Value();
    CurrentEnergy.SetValue(CurrentEnergy.Value() + std::min(refills, missing));
}

void PetUserEnergySummary::Spend(std::int64_t energy, std::int64_t serverTime) {
    if (PetUserEnergy->InfiniteEnergy) return;
    // Brings the energy up to date first; otherwise refills that are already due would be reckoned
    // after the spending, and a full store would be mistaken for one that is refilling.
    Refill(serverTime);
    // A full store has no wait running, so the period starts now. Where energy was missing
    // already, the running wait goes on unchanged.
    if (!IsRefilling()) PetUserEnergy->LastRecharge = serverTime;  // from now on something is missing
    CurrentEnergy.SetValue(std::max<std::int64_t>(0, CurrentEnergy.Value() - energy));
}

std::int64_t PetUserEnergySummary::TimeToRefill(std::int64_t serverTime) const {
    const std::int64_t next = PetUserEnergy->LastRecharge + Period();
    // With the last recharge at 1,000,000, a period of 60,000 and a server time of 1,045,000,
    // 15,000 are left. A refill that is overdue gives 0, and a server time before the last
    // recharge gives at most one period.
    return IsRefilling() ? std::clamp<std::int64_t>(next - serverTime, 0, Period()) : 0;
}

engine::Task<> IPetsRxDataBase::TryBuild(bool forceBuild) {
    try {
        co_await Build(forceBuild);
    } catch (const std::exception&) {
        // The call has been logged.
    }
}

engine::Task<std::optional<bool>> IPetsRxDataBase::TryActivate(PetStatusPtr pet) {
    // The flags carry the outcome out of the handlers, because co_await isn't allowed inside a
    // catch block.
    bool isAnswered = true, isKnown = true, comesAlong = false;
    try {
        comesAlong = co_await ActivatePet(pet->UserSummary.Pet.Uid);
    } catch (const std::exception&) {  // the calls have been logged
        isAnswered = false;
    }
    if (isAnswered) co_return comesAlong;
    try {
        // A failed call doesn't tell whether the backend has acted on it, so after this build the
        // record's own Active decides. If the build fails as well, the result is nullopt.
        co_await Build(false);
    } catch (const std::exception&) {
        isKnown = false;
    }
    if (!isKnown) co_return std::nullopt;
    co_return pet->UserSummary.Active.Value();
}

void IPetsRxDataBase::Describe(engine::ClassBuilder<IPetsRxDataBase>& type) {
    // Names NullPetsDataBase as the null form of this service: its calls finish at once, with
    // false or an empty list.
    type.With(KestrowLib::IOC::ServiceAttribute().Null<NullPetsDataBase>());
}

}  // namespace TandrelRudivirod::Domain::Pets
