/*
 * Lets callers log events without checking for a service, since the null one drops them, and
 * builds the two parameters that identify device and session.
 */
#include "client/base/core/neighbours/i_online_system_analytics.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"

namespace KestrowLib {
namespace {

class OnlineSystemNullAnalytics : public IOnlineSystemAnalytics {
public:
    void LogEvent(const std::string&, const engine::Table&) override {}
};

}  // namespace

void IOnlineSystemAnalytics::Describe(engine::ClassBuilder<IOnlineSystemAnalytics>& type) {
    type.With(IOC::ServiceAttribute().Null<OnlineSystemNullAnalytics>());
}

// The provider is asked at each call: an id that becomes known later appears in later events,
// while a table already built keeps its old value.
engine::Table::Entry IOnlineSystemAnalytics::CreateDeviceIdParameter() {
    return {"device_id", IOC::ActiveContainer::Resolve<IConnectionDataProvider>()->KestrowDeviceId()};
}

engine::Table::Entry IOnlineSystemAnalytics::CreateSessionIdParameter() {
    return {"session_id", IOC::ActiveContainer::Resolve<IConnectionDataProvider>()->SessionId()};
}

}  // namespace KestrowLib
