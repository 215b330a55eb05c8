#include "client/match/service/match_variables.h"

#include "client/core/diagnostics/rudivirod_logger.h"

namespace TandrelRudivirod::Domain::GameFramework {

void MatchVariables::Update(const engine::GameServerObject& changes) {
    for (const auto& [name, value] : changes) Refresh(name, value);
}

void MatchVariables::UpdateVars() {
    for (const auto& [name, value] : Variables()) Refresh(name, value);
}

void MatchVariables::Refresh(std::string_view name, const Value& value) {
    try {
        RefreshVars(name, value);
    } catch (const std::exception& e) {
        RudivirodLogger::Rudivirod().Error()("The variable '{0}' of the match failed: {1}", name, e);
    }
}

}  // namespace TandrelRudivirod::Domain::GameFramework
