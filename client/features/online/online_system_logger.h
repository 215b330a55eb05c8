#pragma once

#include "client/base/core/diagnostics/base_logger.h"

namespace Kestrow::SDK::Services::OnlineSystem {

/// With the program's option for the log a person sees what the outside services would hear.
class OnlineSystemLogger : public Diagnostics::BaseLogger<OnlineSystemLogger> {
public:
    OnlineSystemLogger() { SetLevel(Diagnostics::LogLevels::Info); }

    static Diagnostics::Category& Service() { return Instance().service_; }
    static Diagnostics::Category& Messaging() { return Instance().messaging_; }
    static Diagnostics::Category& Analytics() { return Instance().analytics_; }
    static Diagnostics::Category& CrashReports() { return Instance().crashReports_; }

private:
    Diagnostics::Category service_{"Service", *this};
    Diagnostics::Category messaging_{"Messaging", *this};
    Diagnostics::Category analytics_{"Analytics", *this};
    Diagnostics::Category crashReports_{"CrashReports", *this};
};

}  // namespace Kestrow::SDK::Services::OnlineSystem
