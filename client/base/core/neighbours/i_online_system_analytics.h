#pragma once

#include <string>

#include "client/base/core/ioc/service.h"
#include "engine/data/value.h"

namespace KestrowLib {

/// Logs what the player goes through: `analytics_->LogEvent("on_room_join", {{"room", name}})`. Nothing is logged while
/// no such service is registered.
class IOnlineSystemAnalytics : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IOnlineSystemAnalytics>& type);

    /// The parameters are texts, whole numbers and truths.
    virtual void LogEvent(const std::string& name, const engine::Table& parameters = {}) = 0;

    // Parameters that say whom it happened to: "device_id" and "session_id", empty until they are known.

    static engine::Table::Entry CreateDeviceIdParameter();
    static engine::Table::Entry CreateSessionIdParameter();
};

}  // namespace KestrowLib
