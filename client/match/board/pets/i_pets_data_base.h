#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/match/board/pets/pet_records.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Domain::Pets {

/// The backend has told the player's energy anew.
struct PetUserEnergyUpdated : Kestrow::SDK::React::Signal {};

using PetStatusPtr = std::shared_ptr<PetStatus>;

/// The player's pets and their energy: everybody who shows or changes them does so here.
///   co_await pets_->Build(false);
///   for (const PetStatusPtr& pet : pets_->Pets()) …
/// The records stay the same while the player does: their values change, and tell whoever observes them. What has to
/// ask the backend fails with a RestResponseException.
class IPetsRxDataBase : public KestrowLib::IOC::IService {
public:
    using PetStatuses = std::vector<PetStatusPtr>;

    static void Describe(engine::ClassBuilder<IPetsRxDataBase>& type);

    /// All pets of the game, in the backend's order; none before the first build.
    virtual const PetStatuses& Pets() const = 0;
    virtual Domain::Pets::PetUserEnergySummary& PetUserEnergySummary() = 0;
    /// The pet that the player has chosen last for a match, or has there; none before that is known.
    virtual const std::optional<Pet>& CurrentPet() const = 0;

    /// Fetches the pets, unless they are there; anew when that is forced.
    virtual engine::Task<> Build(bool forceBuild) = 0;
    /// Builds for whoever can do without pets: where they can't be had now, they are fetched the next time.
    engine::Task<> TryBuild(bool forceBuild = false);
    /// The pets of other players, by their accounts in decimal; an empty one stands for nobody.
    virtual engine::Task<std::vector<PetUserSummary>> GetPets(std::vector<std::string> idUsers) = 0;
    // False for a pet that isn't known, and when the backend has nothing to say.
    virtual engine::Task<bool> LevelUpPet(std::string petUid) = 0;
    /// Spends its energy.
    virtual engine::Task<bool> UsePet(std::string petUid) = 0;
    /// The pet comes along from now on.
    virtual engine::Task<bool> ActivatePet(std::string petUid) = 0;
    /// The same for whoever tells the player: done, also when only the answer got lost, refused, or nobody knows.
    engine::Task<std::optional<bool>> TryActivate(PetStatusPtr pet);
    /// Has the energy told anew.
    virtual engine::Task<bool> GetStatus() = 0;
};

/// Where nobody has pets. What it holds is whatever was put there.
class NullPetsDataBase : public IPetsRxDataBase {
public:
    using Done = engine::Task<bool>;

    const PetStatuses& Pets() const override { return pets; }
    Domain::Pets::PetUserEnergySummary& PetUserEnergySummary() override { return energy; }
    const std::optional<Pet>& CurrentPet() const override { return currentPet; }

    engine::Task<> Build(bool) override { return engine::Task<>::Done(); }
    engine::Task<std::vector<PetUserSummary>> GetPets(std::vector<std::string>) override {
        return engine::Task<std::vector<PetUserSummary>>::Done({});
    }
    Done LevelUpPet(std::string) override { return Done::Done(false); }
    Done UsePet(std::string) override { return Done::Done(false); }
    Done ActivatePet(std::string) override { return Done::Done(false); }
    Done GetStatus() override { return Done::Done(false); }

    PetStatuses pets;
    Domain::Pets::PetUserEnergySummary energy;
    std::optional<Pet> currentPet;
};

}  // namespace TandrelRudivirod::Domain::Pets
