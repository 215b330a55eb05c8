#include "client/match/board/pets/board_pet.h"

#include "client/match/board/tint/skeleton_tintable_object.h"

namespace TandrelRudivirod::Presentation {

void BoardPet::Describe(ClassBuilder<BoardPet>& type) {
    type.Base<Actor>().Field("playersColorsDefinition", &BoardPet::colors_);
}

void BoardPet::SetPlayerColor(int playerIndex) {
    if (!colors_) return;
    for (auto* figure : Object().GetAllInTree<Kestrow::Tintable::SkeletonTintableObject>(true))
        figure->SetPlayerColor(playerIndex, colors_->tintColors);
}

void PetDefinition::Describe(ClassBuilder<PetDefinition>& type) {
    type.Field("uid", &PetDefinition::Uid).Field("petTemplate", &PetDefinition::PetTemplate);
}

void BoardPetsDefinition::Describe(ClassBuilder<BoardPetsDefinition>& type) {
    type.Base<DataAsset>().Field("pets", &BoardPetsDefinition::Pets);
}

}  // namespace TandrelRudivirod::Presentation
