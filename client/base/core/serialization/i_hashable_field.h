#pragma once

#include "engine/base/tracked.h"
#include "engine/data/value.h"

namespace Kestrow::SDK::Serialization {

/// A member that a record always writes, whatever its default. See TypedField.
class IHashableField : public virtual engine::Tracked {
public:
    /// Authoring tools write only those that say so.
    virtual bool ForceSerialize() const = 0;
    virtual engine::Value GetValue() const = 0;
    /// Throws for a value that is not of exactly the held type.
    virtual void SetValue(const engine::Value& value) = 0;
};

}  // namespace Kestrow::SDK::Serialization
