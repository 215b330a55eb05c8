#include "sandbox/backend/random_call_mishaps.h"

#include "engine/base/random.h"

namespace sandbox {

std::function<CallMishap(const BackendCall& call)> RandomCallMishaps(double share, std::uint32_t seed) {
    using Kind = CallMishap::Kind;
    static const CallMishap Mishaps[] = {
        {.delay = std::chrono::seconds(3)},
        {.kind = Kind::Dropped},
        {.kind = Kind::Cut},
        {.kind = Kind::Misstated},
        {.kind = Kind::Failed, .status = 500},
        {.kind = Kind::Refused, .status = 500},
        {.kind = Kind::Refused, .status = 404},
        {.kind = Kind::RefusedWithoutBody, .status = 503},
        {.kind = Kind::WebPage},
        {.kind = Kind::Redirected, .url = "http://127.0.0.1:9/"},
    };
    return [share, random = engine::Random(seed)](const BackendCall&) mutable {
        return random.Unit() < share ? Mishaps[random.Below(int(std::size(Mishaps)))] : CallMishap();
    };
}

}  // namespace sandbox
