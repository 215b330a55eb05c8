#pragma once

#include <deque>
#include <string>

#include "client/features/online/analytics/analytics_events.h"

namespace Kestrow::SDK::Analytics {

/// Stands for the analytics services: writes a line for each event, and remembers the newest.
class AnalyticsRecorder : public IAnalyticProvider {
public:
    static constexpr std::size_t MaxLines = 1'000;
    const std::deque<std::string>& Lines() const { return lines_; }

    void RegisterEvent(const AnalyticsEvent& event) override;
    void RegisterUIEvent(const UIAnalyticsEvent& event) override;
    void RegisterSpecialOfferEvent(const SpecialOfferEvent& event) override;
    void RegisterDebugEvent(const DebugEvent& event) override { Write("debug " + event.Message); }

private:
    void Write(std::string line);

    std::deque<std::string> lines_;
};

}  // namespace Kestrow::SDK::Analytics
