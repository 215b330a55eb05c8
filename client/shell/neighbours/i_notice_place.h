#pragma once

#include <optional>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/math/rect.h"

namespace KestrowLib {

/// Where the screen has room for short news (`IToasts`) that covers nothing the player needs.
class INoticePlace : public Neighbour<INoticePlace> {
public:
    /// In the world, for one notice at a time. None: the upper right corner has room for all.
    virtual std::optional<engine::Rect> Room() const { return {}; }
};

}  // namespace KestrowLib
