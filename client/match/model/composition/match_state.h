#pragma once

#include <vector>

#include "engine/base/errors.h"
#include "engine/types/type.h"

namespace Kestrow::SDK::Gameplay {

/// The life of a match on the client.
enum class MatchState { Invalid, Initialized, PreMatch, InProgress, PostMatch, Aborted };

std::vector<engine::EnumValue> EnumNames(MatchState*);

class InvalidMatchStateException : public engine::EngineException {
public:
    explicit InvalidMatchStateException(MatchState state);
};

}  // namespace Kestrow::SDK::Gameplay
