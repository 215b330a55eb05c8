#pragma once

#include <vector>

#include "client/base/core/react/event.h"
#include "client/features/goods/records/older_benefit.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

namespace Events {
struct AppLifeCyclePauseEvent;
}

/// One day of the calendar. The first benefit is its present, a second one credits besides it.
struct DailyBonusDayInfo : ServerObjectWrapper<DailyBonusDayInfo> {
    std::vector<Core::Benefit> Benefits;
    std::int32_t Amount = 0, ExtraCredits = 0;
    bool IsToday = false;
    std::int32_t Friends = 0, CoinsPerFriend = 0;  ///< today's present is larger by that

    void UpdateObject(const ServerObject& source);
};

/// The presents of the days in a row, and when the player can take the next one.
struct DailyBonus : ServerObjectWrapper<DailyBonus> {
    std::int64_t NextCollect = 0;  ///< in milliseconds since 1970
    std::vector<DailyBonusDayInfo> DayInfo;
    bool IsLastRepeated = false;                    ///< the fifth day stands for all that follow
    std::int32_t ExtraCoins = 0, ExtraCredits = 0;  ///< whatever day it is

    void UpdateObject(const ServerObject& source);
};

/// What the game server last said of the present of the day. It asks again when the next one is due and when the player
/// leaves the game for a while, and the door to the presents has a badge while there is one.
class DailyBonusService : public virtual engine::Tracked {
public:
    static DailyBonusService& Current();

    /// Once the services are there.
    void Start();

    const DailyBonus& State() const { return state_; }
    /// The server has told.
    bool IsKnown() const;
    /// The present can be taken, by the server's clock.
    bool IsReady() const;
    /// Something may have changed since the server told.
    void Ask();
    /// Asks the server for it. Its answer is a new state: pays and counts are the server's.
    bool Collect();

    Kestrow::SDK::React::Event<> OnChanged;

private:
    void OnAppPause(const Events::AppLifeCyclePauseEvent& event);
    void OnReceivedDailyBonus(const engine::GameServerObject& params);
    void Take(DailyBonus state);
    engine::Task<> AskWhenDue();

    DailyBonus state_;
    int version_ = 0;
    AskAgain again_{engine::Delegate<void()>::Of<&DailyBonusService::Ask>(this)};
};

}  // namespace KestrowLib
