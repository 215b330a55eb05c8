#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/base/core/events/app_events.h"
#include "engine/data/value.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// What the player was promised, by a campaign or for a video that was seen to its end. The call that brings it is kept
/// on the device until the backend has answered: when it fails, the player logs out or the game ends in the middle, it
/// is made again, also after the next login. All tries bear the same key, by which the backend knows them and gives it
/// once.
///   PromisedPresents::Current().Give("welcome");
class PromisedPresents : public virtual engine::Tracked {
public:
    /// What was earned, as a call of the backend.
    struct Reward {
        std::int64_t player = 0;  ///< may have logged out by now
        std::string path;
        engine::Table query = {};
        bool isGet = false;       ///< its query names the login as well, which isn't kept
        std::string moment = {};  ///< of the campaign that wanted something done for it
    };

    static PromisedPresents& Current();
    /// Once the services are there.
    void Start();

    /// The present of a promotion. Tells the player why it isn't given.
    engine::Task<> Give(std::string promotion);
    /// Tells what the backend answers; nothing when it comes later, see IToasts::SayThatItComesLater. Fails when the
    /// backend refuses it.
    engine::Task<std::optional<engine::Table>> Claim(Reward reward);
    /// The present player has done what that campaign wants, and hasn't got anything for it yet.
    static bool IsOwed(const std::string& moment);
    /// The player looks for something that hasn't come yet.
    void Hurry() { pause_ = 0; }

private:
    void OnLogin(const Events::AppLoginEvent&) { GiveTheRest(); }
    engine::Task<std::optional<engine::Table>> AskNow(std::string name);
    engine::Task<> GiveTheRest();

    static constexpr int Nobody = -1;
    int receiver_ = Nobody;  ///< the number of the player whose presents are asked for again
    float pause_ = 0;        ///< in seconds, until the next try
};

}  // namespace KestrowLib
