#pragma once

#include <string>

#include "engine/data/value.h"
#include "engine/tasks/task.h"

/// What the backend pays for a video that the player has seen to the end.
namespace KestrowLib::VideoAdsApiRequests {

/// Of the call that does so, for "zone" and "idBenefits".
std::string DoubleRewardPath();
/// The benefits with these ids once more. Answers the "prizes"; fails when the backend gives none, see Backend.
engine::Task<engine::ValueList> GetDoubleReward(std::string zone, engine::ValueList idBenefits);

}  // namespace KestrowLib::VideoAdsApiRequests
