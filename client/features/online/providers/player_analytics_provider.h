#pragma once

#include <deque>

#include "client/base/core/events/app_events.h"
#include "client/features/online/analytics/analytics_events.h"

namespace Kestrow::SDK::Analytics::PlayerAnalytics {

/// Tells the service that measures how players play. It starts with each login of another account; what happens before
/// that waits for it.
class PlayerAnalyticsProvider : public IAnalyticProvider, public virtual engine::Tracked {
public:
    /// The newest: who plays for hours without a start of the tracking would send a flood at once.
    static constexpr std::size_t MaxPending = 1'000;

    /// From now on it hears of logins, and of the end of the program.
    void Init();

    void RegisterEvent(const AnalyticsEvent& event) override { SendEvent(event); }
    void RegisterUIEvent(const UIAnalyticsEvent& event) override;
    void RegisterAdEvent(const AdAnalyticsEvent& event) override;
    void RegisterSpecialOfferEvent(const SpecialOfferEvent& event) override;
    void RegisterDebugEvent(const DebugEvent& event) override;

private:
    void OnLogin();
    void OnQuit(const KestrowLib::Events::AppLifeCycleShutdownEvent&) { Stop(); }
    void Start(std::int64_t account);
    void Stop();
    void SendEvent(AnalyticsEvent event);
    void SendClientDevice();
    engine::Task<> StartPredictiveSegments();

    bool started_ = false;
    std::int64_t prevId_ = 0;  ///< the account of the last start
    std::deque<AnalyticsEvent> pendingEvents_;
};

}  // namespace Kestrow::SDK::Analytics::PlayerAnalytics
