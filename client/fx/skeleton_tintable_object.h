#pragma once

#include <string>
#include <vector>

#include "client/core/game_names.h"

namespace TandrelRudivirod::Domain::TintData {
struct PlayerTintColors;
}

namespace Kestrow::Tintable {

/// Gives the figure of its own object the colours of a seat. Which of its parts take them is said in the skeleton.
class SkeletonTintableObject : public SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<SkeletonTintableObject>& type);

    void SetPlayerColor(int index, const std::vector<TandrelRudivirod::Domain::TintData::PlayerTintColors>& tintColors);

private:
    std::string lightColor_ = "PawnPrimaryLight";
    std::string darkColor_ = "PawnPrimaryDark";
};

}  // namespace Kestrow::Tintable
