#include "engine/base/tracked.h"

#include <algorithm>

namespace engine {

std::shared_ptr<void> Share(void* object, void (*destroy)(void*)) { return {object, destroy}; }

Tracked::~Tracked() { EndWatch(); }

void Tracked::BeginWatch() const { life_ = std::make_shared<Life>(); }

void Tracked::Bind(std::shared_ptr<Dependent> dependent) const {
    const auto& life = GetLife();
    if (!life) return dependent->OwnerEnded();
    auto& all = life->dependents;
    // Most have ended long ago: make room before the list would grow.
    if (all.size() == all.capacity()) std::erase_if(all, [](const auto& one) { return one.expired(); });
    all.push_back(std::move(dependent));
}

void Tracked::EndWatch() {
    ended_ = true;
    const auto life = std::exchange(life_, nullptr);
    if (!life) return;
    for (const auto& weak : std::exchange(life->dependents, {}))
        if (const auto dependent = weak.lock()) dependent->OwnerEnded();
}

}  // namespace engine
