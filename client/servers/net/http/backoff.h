#pragma once

namespace KestrowLib {

/// Growing delays between attempts. The first attempt waits for nothing, the following ones for min · factor, min ·
/// factor² and so on, up to the longest delay:
///   co_await engine::Delay(backoff.Duration(false));
class Backoff {
public:
    Backoff(float min, float max, float factor) : minBackoff_(min), maxBackoff_(max), factor_(factor) {}

    /// The delay of this attempt, and on to the next one. With jitter, which keeps many clients from coming at once, it
    /// is any time from the shortest delay up to that.
    float Duration(bool jitter);
    float ForAttempt(bool jitter) const;
    int GetAttemps() const { return attemps_; }

private:
    float minBackoff_, maxBackoff_, factor_;
    int attemps_ = 0;
};

}  // namespace KestrowLib
