#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_pet_energy.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "client/servers/net/requests/ask_again.h"
#include "client/servers/net/users/benefit_kinds.h"

namespace TandrelRudivirod::Application {

/// Holds what the backend has told of the player's pets. What the player gets meanwhile makes it ask again: energy at
/// once, a new pet when somebody wants to see the pets.
class PetsRxDataBase : public Domain::Pets::IPetsRxDataBase,
                       public KestrowLib::IPetEnergy,
                       public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<PetsRxDataBase>& type);
    void PostInjection() override;

    const PetStatuses& Pets() const override { return pets_; }
    Domain::Pets::PetUserEnergySummary& PetUserEnergySummary() override { return energy_; }
    const std::optional<Domain::Pets::Pet>& CurrentPet() const override { return currentPet_; }

    engine::Task<> Build(bool forceBuild) override;
    engine::Task<std::vector<Domain::Pets::PetUserSummary>> GetPets(std::vector<std::string> idUsers) override;
    engine::Task<bool> LevelUpPet(std::string petUid) override;
    engine::Task<bool> UsePet(std::string petUid) override;
    engine::Task<bool> ActivatePet(std::string petUid) override;
    engine::Task<bool> GetStatus() override;

    std::int64_t CurrentEnergy() const override;
    /// Whether such a benefit changes the energy.
    static bool NeedsEnergyUpdate(Kestrow::SDK::ApiRest::Common::Models::BenefitDesc benefit);

private:
    Domain::Pets::PetStatusPtr Find(const std::string& petUid) const;
    engine::Task<> Fetch();
    void Take(const std::vector<Domain::Pets::PetStatus>& pets);
    bool TakeEnergy(const std::optional<Domain::Pets::PetUserEnergySummary>& told);

    void OnLogin();
    /// What is known of the pets isn't true any more, nor what is on its way.
    void Outdate();
    /// What fails may have been done all the same, and only the answer got lost.
    template <class T>
    engine::Task<T> OrOutdate(engine::Task<T> change);
    /// Until the pets are known: the price of the next level hangs on it.
    engine::Task<> BuildAgain();
    void OnBenefit(const Kestrow::SDK::ApiRest::Common::Signals::BenefitReceived& signal);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    PetStatuses pets_;
    mutable Domain::Pets::PetUserEnergySummary energy_;  ///< goes on with the server's clock
    std::optional<Domain::Pets::Pet> currentPet_;
    std::optional<engine::Task<>> fetch_;
    std::int64_t account_ = 0;  ///< whose pets they are
    std::string language_;      ///< of the texts
    bool isBuilt_ = false;
    int version_ = 0;
    KestrowLib::AskAgain again_{{*this, [this] { BuildAgain(); }}};
};

}  // namespace TandrelRudivirod::Application
