/*
 * Asks the device once for its advertising id and hands the same task to whoever asks, then or
 * later.
 */
#include "client/features/adverts/advertising_id.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"

namespace KestrowLib {

engine::Task<std::string> AdvertisingIdService::RequestAdvertisingIdentifier(std::string zone) {
    if (found_) return found_->Task();
    // Set before the device is asked, so a second call finds the task while the answer is still
    // out. Only the first caller's zone gets into the events.
    found_.emplace();
    const auto watch = Watch();
    engine::SystemPort::Current().FindAdvertisingId(
        [this, watch, zone](const engine::SystemPort::AdvertisingId& answer) {
            if (watch.expired()) return;
            auto& analytics = IOC::ActiveContainer::Resolve<IOnlineSystemAnalytics>().Service();
            analytics.LogEvent("idfa_track_show", {{"ZONE", zone}});
            analytics.LogEvent(answer.mayTrack ? "idfa_track_accept" : "idfa_track_reject", {{"ZONE", zone}});
            found_->Complete(answer.mayTrack && !answer.id.empty() ? answer.id : "0");
        });
    return found_->Task();
}

}  // namespace KestrowLib
