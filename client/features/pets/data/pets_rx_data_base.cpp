#include "client/features/pets/data/pets_rx_data_base.h"

#include <algorithm>
#include <limits>

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/pets/data/pets_requests.h"

namespace TandrelRudivirod::Application {

using namespace Domain::Pets;
using Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;

namespace {

/// Each currency that is known takes its new amount.
void UpdateAmounts(PetLevelCurrencies& held, const PetLevelCurrencies& fresh) {
    for (const PetLevelCurrency& next : fresh)
        for (PetLevelCurrency& amount : held)
            if (amount.CurrencyType == next.CurrencyType) amount.Amount = next.Amount;
}

/// After a level: what doesn't change with it isn't told. The skills come in the order in which they are known.
void UpdateLevel(PetUserSummary& held, const PetUserSummary& fresh) {
    held.Level.Level = fresh.Level.Level;
    auto skill = held.Pet.Passives.begin();
    for (const PetPassiveSkill& next : fresh.Pet.Passives) {
        if (skill == held.Pet.Passives.end()) break;
        skill->Locked = next.Locked;
        skill->CurrentBoost = next.CurrentBoost;
        skill->NextLevelBoost = next.NextLevelBoost;
        ++skill;
    }
    UpdateAmounts(held.Level.CostsToLevelUp, fresh.Level.CostsToLevelUp);
    UpdateAmounts(held.Level.GainsToLevelUp, fresh.Level.GainsToLevelUp);
}

}  // namespace

void PetsRxDataBase::Describe(engine::ClassBuilder<PetsRxDataBase>& type) { type.Inject(&PetsRxDataBase::signals_); }

void PetsRxDataBase::PostInjection() {
    using KestrowLib::ConnectionEvents;
    ConnectionEvents::OnLoginComplete.AddListener<&PetsRxDataBase::OnLogin>(this);
    ConnectionEvents::OnReloginComplete.AddListener<&PetsRxDataBase::Outdate>(this);
    ConnectionEvents::OnPostMerge.AddListener<&PetsRxDataBase::Outdate>(this);
    signals_->Subscribe<&PetsRxDataBase::OnBenefit>(this);
    IPetEnergy::SetCurrent(this);
    account_ = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
}

PetStatusPtr PetsRxDataBase::Find(const std::string& petUid) const {
    const auto found = std::ranges::find(
        pets_, petUid, [](const auto& pet) -> const std::string& { return pet->UserSummary.Pet.Uid; });
    return found == pets_.end() ? nullptr : *found;
}

// The pets

/// The pet that has been chosen stays: presents and new levels have the pets fetched in the middle of a match.
engine::Task<> PetsRxDataBase::Build(bool forceBuild) {
    const std::string language = KestrowLib::ILocales::Current().CI().Name();
    if (std::exchange(language_, language) != language || forceBuild) Outdate();
    if (isBuilt_) co_return;
    if (!fetch_ || fetch_->IsDone()) fetch_ = Fetch();
    const engine::Task<> fetch = *fetch_;
    co_await fetch;
}

/// The next player may be waiting for it by the time when the former one's answer fails.
engine::Task<> PetsRxDataBase::Fetch() {
    int version = 0;
    do {
        version = version_;
        try {
            const auto pets = co_await PetsRequests::GetInventory();
            if (pets && version == version_) Take(*pets);
        } catch (const engine::OperationCanceledException&) {
            if (version == version_) throw;
        }
    } while (version != version_);
}

/// Whoever looks at a pet goes on looking at the same record.
void PetsRxDataBase::Take(const std::vector<PetStatus>& pets) {
    PetStatuses known;
    for (const PetStatus& pet : pets) {
        known.push_back(Find(pet.UserSummary.Pet.Uid));
        if (known.back())
            *known.back() = pet;
        else
            known.back() = std::make_shared<PetStatus>(pet);
    }
    pets_ = std::move(known);
    isBuilt_ = true;
}

void PetsRxDataBase::Outdate() {
    isBuilt_ = false;
    ++version_;
}

/// Whoever has lost the line for long logs in anew, and goes on with the screen that was open.
void PetsRxDataBase::OnLogin() {
    Outdate();
    const std::int64_t account = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    if (std::exchange(account_, account) == account) return;
    pets_.clear();
    currentPet_.reset();
    TakeEnergy(Domain::Pets::PetUserEnergySummary());
}

/// The board asks for everybody's pets: whoever comes back to a match after a restart learns here which one is their
/// own.
engine::Task<std::vector<PetUserSummary>> PetsRxDataBase::GetPets(std::vector<std::string> idUsers) {
    const auto pets = co_await PetsRequests::GetPets(idUsers);
    if (!pets) co_return std::vector<PetUserSummary>();
    for (const PetUserSummary& pet : *pets)
        if (pet.IdUser == account_ && pet.Active.Value()) currentPet_ = pet.Pet;
    co_return *pets;
}

template <class T>
engine::Task<T> PetsRxDataBase::OrOutdate(engine::Task<T> change) {
    try {
        T answer = co_await change;
        co_return answer;
    } catch (const engine::OperationCanceledException&) {  // somebody else plays by now
        co_return T();
    } catch (...) {
        Outdate();
        again_.Later();
        throw;
    }
}

engine::Task<> PetsRxDataBase::BuildAgain() {
    again_.Later();
    co_await TryBuild();
    if (isBuilt_) again_.Settle();
}

engine::Task<bool> PetsRxDataBase::LevelUpPet(std::string petUid) {
    if (!Find(petUid)) co_return false;
    const auto change = PetsRequests::LevelUpPet(petUid);
    const auto summary = co_await OrOutdate(change);
    const PetStatusPtr pet = Find(petUid);
    if (summary && pet) UpdateLevel(pet->UserSummary, *summary);
    co_return summary.has_value();
}

engine::Task<bool> PetsRxDataBase::ActivatePet(std::string petUid) {
    if (!Find(petUid)) {
        currentPet_.reset();
        co_return false;
    }
    const auto change = PetsRequests::ActivatePet(petUid);
    const auto pet = co_await OrOutdate(change);
    currentPet_ = pet;
    if (!pet) co_return false;
    for (const PetStatusPtr& known : pets_) known->UserSummary.Active.SetValue(known->UserSummary.Pet.Uid == petUid);
    co_return true;
}

// Energy

/// Energy without an end pays for every pet, whatever the balance is.
std::int64_t PetsRxDataBase::CurrentEnergy() const {
    if (energy_.PetUserEnergy->InfiniteEnergy) return std::numeric_limits<std::int64_t>::max();
    energy_.Refill(TimeUtils::CurrentAdjustedServerTimeMillis());
    return energy_.CurrentEnergy.Value();
}

bool PetsRxDataBase::TakeEnergy(const std::optional<Domain::Pets::PetUserEnergySummary>& told) {
    if (!told || !told->PetUserEnergy) return false;
    // The observed values last: whoever hears of them finds the others true.
    PetUserEnergy& held = *energy_.PetUserEnergy;
    const PetUserEnergy& fresh = *told->PetUserEnergy;
    held.IdUser = fresh.IdUser;
    held.LastRecharge = fresh.LastRecharge;
    held.RechargeTime = fresh.RechargeTime;
    held.InfiniteUntil = fresh.InfiniteUntil;
    held.InfiniteEnergy = fresh.InfiniteEnergy;
    held.MaxEnergy = fresh.MaxEnergy;
    energy_.CurrentEnergy = told->CurrentEnergy;
    return true;
}

engine::Task<bool> PetsRxDataBase::UsePet(std::string petUid) {
    if (!Find(petUid)) co_return false;
    const auto energy = co_await PetsRequests::UsePet(petUid);
    co_return TakeEnergy(energy);
}

engine::Task<bool> PetsRxDataBase::GetStatus() {
    const auto energy = co_await PetsRequests::GetStatus();
    if (!TakeEnergy(energy)) co_return false;
    signals_->Publish(PetUserEnergyUpdated());
    co_return true;
}

bool PetsRxDataBase::NeedsEnergyUpdate(BenefitDesc benefit) {
    return benefit == BenefitDesc::PetInfiniteEnergy || benefit == BenefitDesc::PetMaxEnergy ||
           benefit == BenefitDesc::PetMaxEnergyUpAndRefill || benefit == BenefitDesc::PetEnergyRefill;
}

void PetsRxDataBase::OnBenefit(const Kestrow::SDK::ApiRest::Common::Signals::BenefitReceived& signal) {
    if (NeedsEnergyUpdate(signal.BenefitDesc)) GetStatus();
    if (signal.BenefitDesc == BenefitDesc::PetUnlock) Outdate();
}

}  // namespace TandrelRudivirod::Application
