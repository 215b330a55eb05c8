#pragma once

#include <vector>

#include "engine/base/delegate.h"

namespace KestrowLib {

/// Reasons to wait before the next scene is loaded: whoever changes scenes asks IsAny() in each frame until it is
/// false.
class TravelBlocks {
public:
    using IsBlocked = engine::Delegate<bool()>;

    /// Counts as long as its target lives.
    static void Add(IsBlocked isBlocked) { blocks_.push_back(std::move(isBlocked)); }
    static bool IsAny() {
        std::erase_if(blocks_, [](const IsBlocked& isBlocked) { return !isBlocked.IsAlive(); });
        for (const IsBlocked& isBlocked : blocks_)
            if (isBlocked()) return true;
        return false;
    }

private:
    static inline std::vector<IsBlocked> blocks_;
};

}  // namespace KestrowLib
