#pragma once

#include <algorithm>
#include <functional>

namespace KestrowLib {

/// A number on its way from one value to the next, for what counts up or down on the screen.
class CountingNumber {
public:
    explicit CountingNumber(double value = 0) : value_(value), next_(value) {}

    /// False when it is on its way there already. A count that is under way ends where it was to end, and the new one
    /// begins there.
    bool SetNext(double next) {
        if (next == next_) return false;
        value_ = next_;
        next_ = next;
        seconds_ = 0;
        return true;
    }
    void Force(double value) { value_ = next_ = value; }
    /// Where the last count began.
    double Value() const { return value_; }
    double Next() const { return next_; }

    /// Shows the number of this frame and goes on; false once the last one was shown. Without a duration that is at
    /// once.
    bool Step(float duration, float delta, const std::function<void(double)>& show) {
        const float part = duration > 0 ? std::clamp(seconds_ / duration, 0.f, 1.f) : 1;
        show(double(part) * next_ + double(1 - part) * value_);
        if (part >= 1) return false;
        seconds_ += delta;
        return true;
    }

private:
    double value_, next_;
    float seconds_ = 0;
};

}  // namespace KestrowLib
