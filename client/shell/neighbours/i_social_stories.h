#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/data/value.h"

namespace KestrowLib {

/// Tells the player's social network what they have done.
class ISocialStories : public Neighbour<ISocialStories> {
public:
    virtual void PostOpenGraphStory(const std::string& /*action*/, const engine::Table& /*parameters*/,
                                    float /*graphApiVersion*/) {}
};

}  // namespace KestrowLib
