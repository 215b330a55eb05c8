#pragma once

#include <string>

#include "client/base/core/react/event.h"

namespace KestrowLib {

/// Open while nobody holds it, such as the music that several screens may mute. Counts holds; no lock between threads.
class SimpleMutex {
public:
    explicit SimpleMutex(std::string name) : name_(std::move(name)) {}

    Kestrow::SDK::React::Event<> OnOpen;
    Kestrow::SDK::React::Event<> OnClose;

    const std::string& Name() const { return name_; }
    bool IsOpen() const { return holds_ == 0; }

    void Acquire() { SetHolds("Acquire", holds_ + 1); }
    /// Nothing happens when nobody holds it.
    void Release() { SetHolds("Release", std::max(0, holds_ - 1)); }
    /// Lets go of every hold.
    void Reset() { SetHolds("Reset", 0); }

private:
    void SetHolds(const char* operation, int holds);

    std::string name_;
    int holds_ = 0;
};

}  // namespace KestrowLib
