#pragma once

#include <map>

#include "client/shell/neighbours/i_friends.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Tells the player which friends have come: in the lobby, those of some minutes together, and nobody twice in half an
/// hour. At the table somebody who comes is no news.
class FriendNotices : public virtual engine::Tracked {
public:
    static FriendNotices& Get();

    void Add(const FriendExtract& newcomer);
    /// Another player is here.
    void Forget();

private:
    engine::Task<> TellLater(double seconds);
    engine::Task<> Tell();

    std::vector<std::int64_t> come_;         ///< since the last notice
    std::map<std::int64_t, double> toldAt_;  ///< when each friend was spoken of
    double nextAt_ = 0;
    bool isWaiting_ = false;
};

}  // namespace KestrowLib
