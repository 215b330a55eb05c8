#include "engine/app/clock.h"

#include <chrono>

namespace engine {

void FrameClock::Advance(double seconds) {
    ++frame_;
    unscaledDelta_ = float(seconds);
    delta_ = float(seconds * timeScale_);
    smoothDelta_ = frame_ == 1 || timeScale_ == 0 ? delta_ : smoothDelta_ + (delta_ - smoothDelta_) * 0.2f;
    time_ += seconds * timeScale_;
    realTime_ += seconds;
}

std::int64_t WallClock::UtcMilliseconds() const {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}  // namespace engine
