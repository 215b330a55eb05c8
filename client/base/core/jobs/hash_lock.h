#pragma once

#include <cstdint>
#include <unordered_set>

namespace KestrowLib {

/// Keys that are being worked on, so that nobody begins the same work twice.
class HashLock {
public:
    /// False when the key is held already.
    bool Lock(std::int32_t hash) { return lockState_.insert(hash).second; }
    /// False when the key wasn't held.
    bool Unlock(std::int32_t hash) { return lockState_.erase(hash) > 0; }

private:
    std::unordered_set<std::int32_t> lockState_;
};

}  // namespace KestrowLib
