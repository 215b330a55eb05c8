#include "client/features/online/providers/player_analytics_proxy.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/features/online/providers/player_analytics_provider.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/net/rest/time_now_api_requests.h"

namespace Kestrow::SDK::Analytics::PlayerAnalytics {

using KestrowLib::CommonLogCategories;
using KestrowLib::KWLog;

void PlayerAnalyticsProxy::Describe(engine::ClassBuilder<PlayerAnalyticsProxy>& type) {
    type.Inject(&PlayerAnalyticsProxy::library_);
}

KestrowLib::IntegrationVersions PlayerAnalyticsProxy::SdkVersions() const {
    return {{KestrowLib::Environment::Android, "5.0.1"}, {KestrowLib::Environment::Ios, "5.0.1"}};
}

engine::Task<> PlayerAnalyticsProxy::StartSdk(IPlayerAnalyticsLibrary::Configuration configuration) {
    const auto watch = Watch();
    const int start = ++starts_;
    AskForTime();
    const auto connection = KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IConnectionData>();
    connection->OnSessionIdRefreshed.AddListener<&PlayerAnalyticsProxy::OnSessionId>(this);
    const engine::Task<bool> question = library_->IsConsentRequired();
    library_->SetSessionId(connection->SessionId());
    const bool isConsentRequired = co_await question;
    if (watch.expired() || start != starts_) co_return;  // another player has come meanwhile
    if (isConsentRequired) {
        KWLog::E(CommonLogCategories::Tracking)("[{0}] The player's consent is required: tracking is off", Name());
        library_->RefuseConsent();
    }
    library_->Start(configuration);
    SendQueued();
}

void PlayerAnalyticsProxy::StopSdk(const engine::Table& extraParams) {
    ++starts_;
    queuedEvents_.clear();  // they are of that player
    if (library_->HasStarted()) library_->Stop(extraParams);
}

void PlayerAnalyticsProxy::RecordEvent(AnalyticsEvent event) {
    queuedEvents_.push_back(std::move(event));
    if (queuedEvents_.size() > PlayerAnalyticsProvider::MaxPending) queuedEvents_.pop_front();
    SendQueued();
}

void PlayerAnalyticsProxy::SendQueued() {
    if (!IsReady()) return;
    for (const AnalyticsEvent& event : std::exchange(queuedEvents_, {})) library_->Record(event);
}

/// Events bear the time of the services' own country by the backend's clock, however wrong that of the device is.
void PlayerAnalyticsProxy::AskForTime() {
    const auto onTime = [this](engine::DateTime utc, int cetOffsetHours) {
        const engine::TimeSpan offset = utc - TimeUtils::GetUtcTimeNow() + std::chrono::hours(cetOffsetHours);
        library_->SetClock([offset] { return TimeUtils::GetUtcTimeNow() + offset; });
        OnTimeReady();
    };
    const auto onError = [this](const std::string&) {
        KWLog::E(CommonLogCategories::Tracking)(
            "Time now API failed. Cannot use custom time function. Events time will be UTC");
        OnTimeReady();
    };
    KestrowLib::TimeNowApiRequests::GetUtcNowAndCETOffset({*this, onTime}, {*this, onError});
}

void PlayerAnalyticsProxy::OnTimeReady() {
    isTimeReady_ = true;
    SendQueued();
}

}  // namespace Kestrow::SDK::Analytics::PlayerAnalytics
