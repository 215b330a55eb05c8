/*
 * Instantiates the listener list without arguments and logs failed listeners.
 */
#include "client/base/core/react/event.h"

#include "client/base/core/diagnostics/core_logger.h"

namespace Kestrow::SDK::React {

template class ListenerList<>;

// Call it inside a catch block: elsewhere std::current_exception() is null.
void LogFailedListener() {
    Diagnostics::CoreLogger::React().Fatal(std::current_exception())(
        "Failed to invoke event. Check exception for more info.");
}

}  // namespace Kestrow::SDK::React
