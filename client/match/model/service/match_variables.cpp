/*
 * Walks through the changed variables, notes each name and leaves the reading to the subclass's
 * RefreshVars.
 */
#include "client/match/model/service/match_variables.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"

namespace TandrelRudivirod::Domain::GameFramework {

void MatchVariables::Update(const engine::GameServerObject& changes) {
    changedVars_.clear();
    for (const auto& [name, value] : changes) {
        // Noted before the handler runs, so a variable that fails is listed too.
        changedVars_.push_back(name);
        // Caught inside the loop, so that one bad variable doesn't hold up those after it.
        try {
            RefreshVars(name, value);
        } catch (const std::exception& e) {
            RudivirodLogger::Rudivirod().Error()("The variable '{0}' of the match failed: {1}", name, e);
        }
    }
}

void MatchVariables::UpdateVars() { Update(Variables()); }

}  // namespace TandrelRudivirod::Domain::GameFramework
