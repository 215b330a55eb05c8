#include "client/base/core/extensions/callback_extensions.h"

#include "client/base/core/diagnostics/core_logger.h"

namespace Kestrow::SDK::Extensions {

void LogFailedCallback() {
    Diagnostics::CoreLogger::Core().Fatal(std::current_exception())("Exception thrown in SafeInvoke");
}

}  // namespace Kestrow::SDK::Extensions
