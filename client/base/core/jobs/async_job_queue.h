#pragma once

#include <deque>
#include <memory>

#include "engine/base/tracked.h"

namespace KestrowLib {

/// Work for whoever holds its queue.
class IAsyncJob : public virtual engine::Tracked {};

/// Jobs that wait for their holder, who takes them in their order; the queue itself runs none.
struct AsyncJobQueue {
    std::deque<std::shared_ptr<IAsyncJob>> queue;
};

}  // namespace KestrowLib
