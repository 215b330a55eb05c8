#pragma once

#include <cstdint>

namespace engine {

/// The time of the frame that is being made. All of it stands still within a frame.
class FrameClock {
public:
    /// Scaled seconds since the start.
    float Time() const { return float(time_); }
    double PreciseTime() const { return time_; }
    /// Scaled seconds since the last frame; 0 while the time scale is 0.
    float Delta() const { return delta_; }
    /// The delta without its jitter: equal to it while frames are steady.
    float SmoothDelta() const { return smoothDelta_; }
    float UnscaledDelta() const { return unscaledDelta_; }
    /// Unscaled seconds since the start; runs on while the game is paused.
    double RealTime() const { return realTime_; }
    std::uint64_t Frame() const { return frame_; }

    float TimeScale() const { return timeScale_; }
    void SetTimeScale(float scale) { timeScale_ = scale < 0 ? 0 : scale; }

    void Advance(double seconds);

private:
    double time_ = 0;
    double realTime_ = 0;
    float delta_ = 0;
    float smoothDelta_ = 0;
    float unscaledDelta_ = 0;
    float timeScale_ = 1;
    std::uint64_t frame_ = 0;
};

/// The clock on the wall.
class WallClock {
public:
    virtual ~WallClock() = default;
    /// Milliseconds since 1970, UTC.
    virtual std::int64_t UtcMilliseconds() const;
};

}  // namespace engine
