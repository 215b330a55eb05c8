#pragma once

#include <vector>

namespace Kestrow::SDK::Diagnostics {

class ILogger;

/// Every logger that exists, for the admin screen that sets levels and switches categories.
class LoggerRegistry {
public:
    static void Register(ILogger& logger) { Loggers().push_back(&logger); }
    static const std::vector<ILogger*>& GetLoggers() { return Loggers(); }

private:
    static std::vector<ILogger*>& Loggers() {
        static std::vector<ILogger*> loggers;
        return loggers;
    }
};

}  // namespace Kestrow::SDK::Diagnostics
