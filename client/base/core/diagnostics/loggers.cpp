#include "client/base/core/diagnostics/loggers.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/serialization/serialization_logger.h"

// Made here, not wherever a line is written: their many categories are slow to compile.
namespace Kestrow::SDK::Diagnostics {
CoreLogger::CoreLogger() = default;
CoreLogger::~CoreLogger() = default;
}  // namespace Kestrow::SDK::Diagnostics
namespace TandrelRudivirod {
RudivirodLogger::RudivirodLogger() = default;
RudivirodLogger::~RudivirodLogger() = default;
}  // namespace TandrelRudivirod

namespace Kestrow::Game {

void Loggers::Initialize() {
    SDK::Diagnostics::CoreLogger::Instance();
    SDK::Serialization::Diagnostics::SerializationLogger::Instance();
    ::TandrelRudivirod::RudivirodLogger::Instance();
}

}  // namespace Kestrow::Game
