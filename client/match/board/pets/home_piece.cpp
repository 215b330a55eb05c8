/*
 * Holds the pet of one zone and the place where it sits. Build has to come first, as it brings the
 * zone, the definitions and the corner that SetPet uses. SetPet creates the pet inactive and
 * ActivatePet shows it, while RemovePet destroys it and clears the reference.
 */
#include "client/match/board/pets/home_piece.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/text/string_extensions.h"

namespace TandrelRudivirod::Presentation {

namespace {

/// Of a home, to the middle of the basket. The pet sits above that.
constexpr float BesideEdge = 24, AboveEdge = 17, BelowEdge = 50;

}  // namespace

namespace StringExtensions = Kestrow::SDK::Extensions::StringExtensions;

void HomePiece::Describe(ClassBuilder<HomePiece>& type) { type.Base<engine::Component>(); }

void HomePiece::Build(int zone, std::shared_ptr<const BoardPetsDefinition> pets, float size) {
    zone_ = zone;
    const engine::Vec3 place = Transform().LocalPosition();
    const float edge = size / 2;
    // The sign of the home's own position picks the corner. With a size of 200 the edge is 100: x
    // becomes -76 on the negative side and 76 on the other, y becomes -83 or 50. A size of 0
    // leaves corner_ as it was.
    if (size > 0)
        corner_ = {place.x < 0 ? BesideEdge - edge : edge - BesideEdge,
                   place.y < 0 ? AboveEdge - edge : edge - BelowEdge};
    pets_ = std::move(pets);
}

void HomePiece::SetPet(const std::string& uid) {
    auto& log = RudivirodLogger::Rudivirod();
    if (!pets_) return log.Error()("[PETS {0}] SetPet - petsDefinition.Pets is NULL", zone_);
    // Searched from the end, so the last entry of a uid wins; entries without a template are
    // passed over.
    const auto known = std::find_if(pets_->Pets.rbegin(), pets_->Pets.rend(), [&](const PetDefinition& pet) {
        return pet.PetTemplate && StringExtensions::EqualsIgnoreCase(pet.Uid, uid);
    });
    if (known == pets_->Pets.rend())
        return log.Error()("[PETS {0}] SetPet - currentPet for petUid [{1}] not exist", zone_, uid);

    // Comes after the checks, so a uid that isn't known leaves the present pet in its place.
    RemovePet();
    pet_ = KestrowLib::IOC::ActiveContainer::Instantiate(known->PetTemplate, &Object(), engine::Vec3(corner_))
               .Get<BoardPet>();
    pet_->SetPlayerColor(zone_);
    pet_->Object().SetActive(false);
    log.Info()(
        "[PETS {0}] SetPet - Instantiated pet [{1}] and set active FALSE (this is correct, should be activated "
        "later)",
        zone_, uid);
}

void HomePiece::RemovePet() {
    if (pet_) pet_->Object().Destroy();
    pet_ = nullptr;
}

void HomePiece::ActivatePet() {
    auto& log = RudivirodLogger::Rudivirod();
    if (!pet_) return log.Error()("[PETS {0}] ActivatePet - there is NO pate tu activate", zone_);
    pet_->Object().SetActive(true);
    log.Info()("[PETS {0}] ActivatePet - pet activated", zone_);
}

}  // namespace TandrelRudivirod::Presentation
