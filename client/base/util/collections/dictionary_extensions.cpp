#include "client/base/util/collections/dictionary_extensions.h"

#include "client/base/core/diagnostics/core_logger.h"

namespace Kestrow::SDK::Extensions::DictionaryExtensions {

void LogFailedRead(std::string_view key, const std::exception& error) {
    Diagnostics::CoreLogger::Core().Error()("Failed to get key '{0}' from hash with error: {1}", key, error);
}

}  // namespace Kestrow::SDK::Extensions::DictionaryExtensions
