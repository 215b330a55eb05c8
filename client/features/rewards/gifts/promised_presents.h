#pragma once

#include <string>

#include "client/base/core/events/app_events.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Presents that a campaign has promised to the player. A promise is kept on the device until the backend has answered:
/// when the call fails, or the game ends in the middle, the present is asked for again, also after the next login. The
/// backend gives each of them only as often as its campaign allows.
///   PromisedPresents::Current().Give("welcome");
class PromisedPresents : public virtual engine::Tracked {
public:
    static PromisedPresents& Current();
    /// Once the services are there.
    void Start();

    /// Tells the player why it isn't given, or that it comes later.
    engine::Task<> Give(std::string promotion);

private:
    void OnLogin(const Events::AppLoginEvent&) { GiveTheRest(); }
    engine::Task<> GiveTheRest();

    static constexpr int Nobody = -1;
    int receiver_ = Nobody;  ///< the number of the player whose presents are asked for again
};

}  // namespace KestrowLib
