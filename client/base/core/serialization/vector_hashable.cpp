/*
 * Registers the coordinates of both vector records in the order x, y, z, so a coordinate added to
 * a struct needs an entry here as well.
 */
#include "client/base/core/serialization/vector_hashable.h"

namespace Kestrow::SDK::Serialization {

void Vector2Hashable::Describe(ClassBuilder<Vector2Hashable>& type) {
    type.Field("x", &Vector2Hashable::x, HashableField(0)).Field("y", &Vector2Hashable::y, HashableField(0));
}

void Vector3Hashable::Describe(ClassBuilder<Vector3Hashable>& type) {
    type.Field("x", &Vector3Hashable::x, HashableField(0))
        .Field("y", &Vector3Hashable::y, HashableField(0))
        .Field("z", &Vector3Hashable::z, HashableField(0));
}

}  // namespace Kestrow::SDK::Serialization
