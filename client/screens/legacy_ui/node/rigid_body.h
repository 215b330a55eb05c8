#pragma once

#include "engine/scene/component.h"
#include "engine/types/type.h"

namespace KestrowLib {

/// Marks an object that others can hit, see Node::SetCollisions. Nothing moves by it: whoever lets things collide asks.
class RigidBody : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<RigidBody>& type);

    bool IsAwake = true;
};

}  // namespace KestrowLib
