#include "client/base/core/ioc/bucket.h"
#include "client/features/pets/choice/pet_selector_popup.h"
#include "client/features/pets/data/pets_rx_data_base.h"
#include "client/features/pets/energy/energy_controller.h"
#include "client/features/pets/tab/pet_list.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Presentation;
    types.Add<PetPicture, PetArchetypeBadge, PetSelectorBox, PetSelectorSkillBox>();
    types.Add<PetList, PetDetailView, PetAbilityView, UnlockAbilityView, Ui::Energy::EnergyController>();
    types.Add<PetSelectorPopup>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<TandrelRudivirod::Domain::Pets::IPetsRxDataBase, TandrelRudivirod::Application::PetsRxDataBase>();
}

void StartServices() {
    static TandrelRudivirod::Presentation::PetSelector selector;
    TandrelRudivirod::Presentation::IPetSelector::SetCurrent(&selector);
}

}  // namespace

const Subsystem Subsystems::Pets{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
