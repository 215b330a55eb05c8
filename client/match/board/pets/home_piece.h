#pragma once

#include "client/match/board/pets/board_pet.h"

namespace TandrelRudivirod::Presentation {

/// The home of a zone, where its player's pet lives.
class HomePiece : public engine::Component {
public:
    static void Describe(ClassBuilder<HomePiece>& type);

    /// As large as the home; in a corner of it is room for the pet, the one that is farthest from the board's middle.
    void Build(int zone, std::shared_ptr<const BoardPetsDefinition> pets, float size = 0);

    int Zone() const { return zone_; }
    /// Brings the pet, in the colours of the zone. It can't be seen before it is activated.
    void SetPet(const std::string& uid);
    void ActivatePet();
    void RemovePet();
    BoardPet* CurrentPet() const { return pet_.Get(); }

private:
    int zone_ = 0;
    engine::Vec2 corner_;
    std::shared_ptr<const BoardPetsDefinition> pets_;
    Ref<BoardPet> pet_;
};

}  // namespace TandrelRudivirod::Presentation
