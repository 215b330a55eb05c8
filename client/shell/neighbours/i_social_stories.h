#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/data/value.h"

namespace KestrowLib {

/// Tells the player's social network what they have done.
class ISocialStories : public Neighbour<ISocialStories> {
public:
    /// The player reads it first, and may be asked to log in there.
    virtual void PostFeed(const std::string& /*title*/, const std::string& /*description*/) {}
    /// By itself, for players who share that.
    virtual void PostOpenGraphStory(const std::string& /*action*/, const engine::Table& /*parameters*/,
                                    float /*graphApiVersion*/) {}
};

}  // namespace KestrowLib
