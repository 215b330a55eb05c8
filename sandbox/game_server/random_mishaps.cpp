#include "sandbox/game_server/random_mishaps.h"

#include "engine/base/random.h"

namespace sandbox {

std::function<Mishap(const std::string& command)> RandomMishaps(double share, std::uint32_t seed) {
    constexpr int kSorts = static_cast<int>(Mishap::RefusedWithoutReason);
    return [share, random = engine::Random(seed)](const std::string&) mutable {
        return random.Unit() < share ? static_cast<Mishap>(random.Between(1, kSorts)) : Mishap::None;
    };
}

}  // namespace sandbox
