#pragma once

#include "engine/base/tracked.h"

namespace engine {

/// Something that ends before its memory does: it lets go of what it listens to and holds.
class IDisposable : public virtual Tracked {
public:
    virtual void Dispose() = 0;
};

}  // namespace engine
