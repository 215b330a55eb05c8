#include "client/base/core/jobs/simple_mutex.h"

#include "client/base/core/diagnostics/kw_log.h"

namespace KestrowLib {

void SimpleMutex::SetHolds(const char* operation, int holds) {
    const int before = std::exchange(holds_, holds);
    KWLog::L(CommonLogCategories::CoreTrackMutex)("[{0}] Mutex [{1}]: {2} -> {3}", name_, operation, before, holds);
    if (before == 0 && holds > 0) OnClose.Invoke();
    if (before > 0 && holds == 0) OnOpen.Invoke();
}

}  // namespace KestrowLib
