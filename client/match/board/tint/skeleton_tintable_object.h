#pragma once

#include <string>
#include <vector>

#include "client/base/core/game_names.h"

namespace TandrelRudivirod::Domain::TintData {
struct PlayerTintColors;
}

namespace Kestrow::Tintable {

/// A part of a figure and the colours that it takes from a seat: "PawnPrimaryLight".
struct TintableSlot {
    static void Describe(engine::ClassBuilder<TintableSlot>& type);
    std::string SlotName, LightColor, DarkColor;
};

/// Gives the figure of its own object the colours of a seat.
class SkeletonTintableObject : public SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<SkeletonTintableObject>& type);

    void SetPlayerColor(int index, const std::vector<TandrelRudivirod::Domain::TintData::PlayerTintColors>& tintColors);

private:
    std::vector<TintableSlot> perPlayerTintableSprites_;
};

}  // namespace Kestrow::Tintable
