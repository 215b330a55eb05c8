/*
 * Builds a snapshot of lives that remembers the one before, for telling what changed.
 */
#include "client/servers/net/users/lives_container.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"

namespace KestrowLib {

// A previous container with maxLives 0 counts as none, so differences start from zero: 350
// hundredths then give a LivesHundredsDiff of 350.
LivesContainer::LivesContainer(std::int32_t lives, std::int32_t maxLives,
                               std::optional<std::int64_t> infiniteLivesUntil, const LivesContainer& previous)
    : lives_{lives, maxLives, infiniteLivesUntil},
      previous_(previous.IsEmptyContainer() ? Moment() : previous.lives_) {}

bool LivesContainer::HasInfiniteLives() const {
    // Compared with the clock at each call, so it ends without a new container.
    return lives_.infiniteLivesUntil && TimeUtils::CurrentTimeMillis() < *lives_.infiniteLivesUntil;
}

std::string LivesContainer::ToString() const {
    return Extensions::MiscExt::Fmt("LivesContainer: {0}/{1} Next: {2}% infinite: {3} ", Lives(), MaxLives(),
                                    PercentageUntilNextLife(), HasInfiniteLives());
}

}  // namespace KestrowLib
