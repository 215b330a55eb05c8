#include "client/match/model/model/rudivirod_result_adapter.h"

namespace TandrelRudivirod::Domain::GameFramework {

RudivirodResultAdapter::RudivirodResultAdapter(engine::GameServerObject parameters)
    : parameters_(std::move(parameters)) {
    // Whatever stands under the key is a refusal, an object or not.
    if (parameters_.ContainsKey("error")) KestrowLib::ServerObject(parameters_).Read("error", error_.emplace());
}

std::optional<bool> RudivirodResultAdapter::Success() const {
    if (!parameters_) return {};
    return !error_;
}

}  // namespace TandrelRudivirod::Domain::GameFramework
