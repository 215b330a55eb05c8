#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/board/tint/tint_data.h"

namespace TandrelRudivirod::Presentation {

/// A pet that came along to the match. Sits on the root of its template.
class BoardPet : public Actor {
public:
    static void Describe(ClassBuilder<BoardPet>& type);

    void SetPlayerColor(int playerIndex);

private:
    std::shared_ptr<const Domain::TintData::PlayersColorsDefinition> colors_;
};

/// The template of a pet, by the pet's uid.
struct PetDefinition {
    static void Describe(ClassBuilder<PetDefinition>& type);

    std::string Uid;
    std::shared_ptr<const SceneObject> PetTemplate;
};

class BoardPetsDefinition : public engine::DataAsset {
public:
    static void Describe(ClassBuilder<BoardPetsDefinition>& type);

    std::vector<PetDefinition> Pets;
};

}  // namespace TandrelRudivirod::Presentation
