#pragma once

#include <string>

#include "client/core/neighbours/neighbour.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

enum class FeedbackType { Error, Ok, Neutral };

/// Short texts for the player, in front of whatever is on.
class IMessages : public Neighbour<IMessages> {
public:
    virtual void ShowMessage(const std::string& /*text*/, FeedbackType) {}
    /// In front of everything, also of a loading screen. The texts are keys of the string tables, or texts themselves.
    /// Without anybody to ask the answer is no.
    virtual engine::Task<bool> AskToRetry(std::string /*title*/, std::string /*message*/) {
        return engine::Task<bool>::Done(false);
    }
};

}  // namespace KestrowLib
