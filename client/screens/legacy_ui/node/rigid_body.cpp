#include "client/screens/legacy_ui/node/rigid_body.h"

namespace KestrowLib {

void RigidBody::Describe(engine::ClassBuilder<RigidBody>& type) {
    type.Base<Component>().Field("isAwake", &RigidBody::IsAwake);
}

}  // namespace KestrowLib
