#pragma once

#include <deque>

#include "client/features/admin/integration_settings.h"
#include "client/features/online/providers/player_analytics_library.h"

namespace Kestrow::SDK::Analytics::PlayerAnalytics {

/// Wraps the library: events wait here until it has started and knows the backend's time.
class PlayerAnalyticsProxy : public KestrowLib::IntegrationProxy<PlayerAnalyticsProxy> {
public:
    static void Describe(engine::ClassBuilder<PlayerAnalyticsProxy>& type);
    std::string Name() const override { return "PlayerAnalytics"; }
    KestrowLib::IntegrationVersions SdkVersions() const override;
    std::string ProxyVersion() const override { return "1.0.0"; }

    engine::Task<> StartSdk(IPlayerAnalyticsLibrary::Configuration configuration);
    void StopSdk(const engine::Table& extraParams);
    void RecordEvent(AnalyticsEvent event);

private:
    void AskForTime();
    void OnTimeReady();
    void OnSessionId(const std::string& id) { library_->SetSessionId(id); }
    bool IsReady() const { return isTimeReady_ && library_->HasStarted(); }
    void SendQueued();

    KestrowLib::IOC::ServiceBridge<IPlayerAnalyticsLibrary> library_;
    int starts_ = 0;
    bool isTimeReady_ = false;
    std::deque<AnalyticsEvent> queuedEvents_;
};

}  // namespace Kestrow::SDK::Analytics::PlayerAnalytics
