#pragma once

#include <memory>
#include <string>

#include "engine/base/delegate.h"

namespace engine {

/// Videos that an advertising network shows in front of the program, and pays for when somebody has seen them. Where no
/// network is, a countdown stands in for them, see VideoAdStandIn. Tests put their own in its place.
class VideoAds {
public:
    // Unknown: the network says something that nobody here has heard of.
    enum class State { Ready, NotAvailable, Disabled, Waiting, NoFill, Unknown };
    enum class Result { Failed, Skipped, Finished, Unknown };

    virtual ~VideoAds() = default;

    static VideoAds& Current();
    /// None brings back the stand-in.
    static void SetCurrent(std::shared_ptr<VideoAds> ads);

    /// With the program's name at the network. Before that there are no videos.
    virtual void Start(const std::string& gameId, bool isTest) = 0;
    virtual State StateOf(const std::string& placement) const = 0;
    /// One at a time: a second one fails at once. Both are called once at most, `ended` also without a beginning.
    virtual void Show(const std::string& placement, Delegate<void()> began, Delegate<void(Result result)> ended) = 0;
    virtual std::string Version() const = 0;
};

}  // namespace engine
