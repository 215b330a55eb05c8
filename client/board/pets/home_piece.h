#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/core/game_names.h"

namespace TandrelRudivirod::Presentation {

/// The template of a pet, by the pet's uid.
struct PetDefinition {
    static void Describe(ClassBuilder<PetDefinition>& type) {
        type.Field("uid", &PetDefinition::Uid).Field("template", &PetDefinition::PetTemplate);
    }

    std::string Uid;
    std::shared_ptr<const SceneObject> PetTemplate;
};

/// The home of a zone, where its player's pet lives.
class HomePiece : public engine::Component {
public:
    static void Describe(ClassBuilder<HomePiece>& type) { type.Base<engine::Component>(); }

    void Build(int zone, const std::vector<PetDefinition>& pets);

    /// Brings the pet, in the colours of the zone. It can't be seen before it is activated.
    void SetPet(const std::string& uid);
    void ActivatePet();
    SceneObject* CurrentPet() const { return pet_.Get(); }

private:
    int zone_ = 0;
    std::vector<PetDefinition> pets_;
    Ref<SceneObject> pet_;
};

}  // namespace TandrelRudivirod::Presentation
