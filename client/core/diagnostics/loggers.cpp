/*
 * Calls Instance() on three logger singletons in turn and drops the results, so only the effect of
 * obtaining each instance matters.
 */
#include "client/core/diagnostics/loggers.h"

#include "client/core/diagnostics/core_logger.h"
#include "client/core/diagnostics/rudivirod_logger.h"
#include "client/core/serialization/serialization_logger.h"

namespace Kestrow::Game {

void Loggers::Initialize() {
    SDK::Diagnostics::CoreLogger::Instance();
    SDK::Serialization::Diagnostics::SerializationLogger::Instance();
    ::TandrelRudivirod::RudivirodLogger::Instance();
}

}  // namespace Kestrow::Game
