#include "client/base/util/collections/list_extensions.h"

#include "client/base/core/diagnostics/core_logger.h"

namespace Kestrow::SDK::Extensions::ListExtensions {

void LogFailedList(const std::exception& error) {
    Diagnostics::CoreLogger::Core().Debug()("Failed to convert ArrayList: {0}", error);
}

}  // namespace Kestrow::SDK::Extensions::ListExtensions
