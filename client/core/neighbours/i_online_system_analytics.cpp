/*
 * Supplies analytics that discard each event with its table, and names them as the null
 * implementation of the interface.
 */
#include "client/core/neighbours/i_online_system_analytics.h"

namespace KestrowLib {
namespace {

class NullAnalytics : public IOnlineSystemAnalytics {
public:
    void LogEvent(const std::string&, const engine::Table&) override {}
};

}  // namespace

void IOnlineSystemAnalytics::Describe(engine::ClassBuilder<IOnlineSystemAnalytics>& type) {
    type.With(IOC::ServiceAttribute().Null<NullAnalytics>());
}

}  // namespace KestrowLib
