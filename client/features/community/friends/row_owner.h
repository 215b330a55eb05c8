#pragma once

#include <cstdint>
#include <utility>

#include "engine/app/application.h"
#include "engine/input/touch.h"

namespace KestrowLib::UI::Friends {

/// Whom a row of a list shows. The others come and go meanwhile: whoever has just moved into the place of somebody else
/// isn't meant by a tap there.
class RowOwner {
public:
    void Set(std::int64_t account) {
        if (std::exchange(account_, account) != account) since_ = engine::RealSeconds();
    }
    std::int64_t Account() const { return account_; }
    bool IsMeant() const { return engine::RealSeconds() - since_ > engine::TouchSystem::SecondsOfADoubleTap; }

private:
    std::int64_t account_ = 0;
    double since_ = 0;  ///< in real seconds
};

}  // namespace KestrowLib::UI::Friends
