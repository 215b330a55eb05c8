/*
 * Holds at most one pet for a zone: SetPet creates it hidden from the templates that Build stored,
 * and ActivatePet shows it. Build has to come first, because it brings both the list to search and
 * the zone whose colours the pet wears.
 */
#include "client/board/pets/home_piece.h"

#include <algorithm>

#include "client/core/diagnostics/rudivirod_logger.h"
#include "client/core/ioc/active_container.h"
#include "client/match_ui/seat_look.h"
#include "client/util/text/string_extensions.h"
#include "engine/anim/skeleton_player.h"

namespace TandrelRudivirod::Presentation {

namespace StringExtensions = Kestrow::SDK::Extensions::StringExtensions;

void HomePiece::Build(int zone, const std::vector<PetDefinition>& pets) {
    zone_ = zone;
    pets_ = pets;
}

void HomePiece::SetPet(const std::string& uid) {
    // An entry without a template counts as unknown, so nothing is ever instantiated from null.
    const auto known = std::find_if(pets_.begin(), pets_.end(), [&](const PetDefinition& pet) {
        return pet.PetTemplate && StringExtensions::EqualsIgnoreCase(pet.Uid, uid);
    });
    // An unknown uid leaves the earlier pet in place.
    if (known == pets_.end()) {
        RudivirodLogger::Rudivirod().Error()("[PETS {0}] SetPet - currentPet for petUid [{1}] not exist", zone_, uid);
        return;
    }
    // The old pet goes only once its successor is known to exist.
    if (pet_) pet_->Destroy();
    pet_ = &KestrowLib::IOC::ActiveContainer::Instantiate(known->PetTemplate, &Object(), engine::Vec3{});
    const SeatLook& look = SeatLook::Of(zone_);
    for (auto* figure : pet_->GetAllInTree<engine::SkeletonPlayer>(true)) figure->SetSeatColors(look.light, look.dark);
    pet_->SetActive(false);
}

void HomePiece::ActivatePet() {
    if (pet_)
        pet_->SetActive(true);
    else
        RudivirodLogger::Rudivirod().Error()("[PETS {0}] ActivatePet - there is no pet to activate", zone_);
}

}  // namespace TandrelRudivirod::Presentation
