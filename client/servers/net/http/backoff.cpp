#include "client/servers/net/http/backoff.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"

namespace KestrowLib {

float Backoff::Duration(bool jitter) {
    const float delay = ForAttempt(jitter);
    ++attemps_;
    return delay;
}

float Backoff::ForAttempt(bool jitter) const {
    if (attemps_ == 0) return 0;
    float delay = minBackoff_ * std::pow(factor_, float(attemps_));
    if (jitter) delay = engine::Application::Current().Random().Between(minBackoff_, delay);
    return std::max(minBackoff_, std::min(delay, maxBackoff_));
}

}  // namespace KestrowLib
