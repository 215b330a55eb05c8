#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

enum class FeedbackType { Error, Ok, Neutral };

/// Short texts for the player, in front of whatever is on.
class IMessages : public Neighbour<IMessages> {
public:
    virtual void ShowMessage(const std::string& /*text*/, FeedbackType) {}
};

}  // namespace KestrowLib
