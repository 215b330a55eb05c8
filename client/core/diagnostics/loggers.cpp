#include "client/core/diagnostics/loggers.h"

#include "client/core/diagnostics/core_logger.h"
#include "client/core/diagnostics/rudivirod_logger.h"

namespace Kestrow::Game {

void Loggers::Initialize() {
    SDK::Diagnostics::CoreLogger::Instance();
    ::TandrelRudivirod::RudivirodLogger::Instance();
}

}  // namespace Kestrow::Game
