/*
 * Holds the game server's last word on the present of the day and asks for a new one when it may
 * be out of date. Answers to "lobby.dailybonus" come in through OnReceivedDailyBonus and end in
 * Take, which replaces the state, sets the badge, starts the wait for the next request and tells
 * the listeners. When the player is gone, an empty state takes the same way. Collecting changes
 * nothing here by itself.
 */
#include "client/features/rewards/daily/daily_bonus.h"

#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/features/game_client/game_features.h"
#include "client/features/lobby/doors.h"
#include "client/servers/net/requests/game_request.h"
#include "client/servers/net/requests/requests.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

/// The server has to know it, too.
constexpr std::int64_t Grace = 1000;

}  // namespace

void DailyBonusDayInfo::UpdateObject(const ServerObject& source) {
    source.Read("b", Benefits);
    const ServerArray presents = source.GetCollection("b");
    // The place in the list decides: the first entry is the present, the second the credits.
    Amount = presents.GetObject(0).GetInt("int", 0);
    ExtraCredits = presents.GetObject(1).GetInt("int", 0);
    // The key alone marks today. With "f" at 0 the day is still today, only without friends.
    IsToday = source.ContainsKey("f");
    Friends = source.GetInt("f", 0);
    CoinsPerFriend = source.GetInt("cf", 0);
}

void DailyBonus::UpdateObject(const ServerObject& source) {
    NextCollect = source.GetLong("ncc", 0);
    IsLastRepeated = source.GetBool("5DayRepeated", false);
    source.Read("db", DayInfo);
    const ServerArray extras = source.GetCollection("extraBenefits");
    for (std::size_t i = 0; i < extras.Size(); ++i) {
        const ServerObject extra = extras.GetObject(i);
        const std::string kind = extra.GetString("de");
        const std::int32_t amount = extra.GetInt("int", 0);
        // Entries of one kind aren't added up: 50 and then 70 gives 70. An amount of 0 leaves the
        // earlier one.
        if (kind == "lobby.coins" && amount != 0) ExtraCoins = amount;
        if (kind == "lobby.credits" && amount != 0) ExtraCredits = amount;
    }
}

DailyBonusService& DailyBonusService::Current() { return engine::Application::Current().Get<DailyBonusService>(); }

void DailyBonusService::Start() {
    auto& events = IOC::ActiveContainer::Resolve<IServerEvents>().Service();
    events.SubscribeToServerExtension(*this, "lobby.dailybonus",
                                      ServerExtensionHandler::Of<&DailyBonusService::OnReceivedDailyBonus>(this));
    // It is missing then, and asked for at once: the newest listener is told first, and again_ is older than this one.
    ConnectionEvents::OnLoginComplete.AddListener({*this, [this] { again_.Later(); }});
    ConnectionEvents::OnPlayerGone.AddListener({*this, [this] { Take({}); }});
    Events::GlobalEventManager::AddListener<&DailyBonusService::OnAppPause>(this);
}

/// The answer is there, or on its way, when the player is back.
void DailyBonusService::OnAppPause(const Events::AppLifeCyclePauseEvent& event) {
    if (event.PauseState) GameRequests::RequestDailyBonus();
}

/// Some servers say when, but not what.
bool DailyBonusService::IsKnown() const { return state_.NextCollect > 0 || !state_.DayInfo.empty(); }

bool DailyBonusService::IsReady() const {
    // A state with days but no time is ready at once, since 0 lies before any present clock.
    // Without IsKnown an empty state would be ready, too.
    return IsKnown() && state_.NextCollect < TimeUtils::CurrentAdjustedServerTimeMillis();
}

void DailyBonusService::Ask() {
    SendGameRequest("lobby.dailybonus");
    // Stands by in case no answer comes; Take settles it.
    again_.Later();
}

bool DailyBonusService::Collect() { return IsReady() && GameRequests::CollectDailyBonus(); }

void DailyBonusService::OnReceivedDailyBonus(const engine::GameServerObject& params) {
    Take(DailyBonus::CreateOrEmpty(params));
}

void DailyBonusService::Take(DailyBonus state) {
    again_.Settle();
    state_ = std::move(state);
    // After the new state is in place, because IsReady reads it. The listeners come last and find
    // state and badge in agreement.
    Doors::Current().SetBadge("dailyBonus", IsReady() ? 1 : 0);
    AskWhenDue();
    OnChanged.InvokeSafe();
}

/// Also while the calendar is open: a present that isn't taken on its day is another one on the next.
engine::Task<> DailyBonusService::AskWhenDue() {
    // Each new state ends the older waits: one that began as version 1 sees 2 and stops without
    // asking. It is raised before the check below, so that an empty state ends them as well.
    const int version = ++version_;
    if (!IsKnown()) co_return;
    // A present that is ready is checked again at the next server hour. Otherwise the wait lasts a
    // second beyond the due time: with NextCollect at 5000 it asks once the clock is past 6000.
    const std::int64_t due = IsReady() ? TimeUtils::NextServerHour() : state_.NextCollect + Grace;
    const std::function<bool()> isOver = [&] {
        return version != version_ || TimeUtils::CurrentAdjustedServerTimeMillis() > due;
    };
    co_await engine::Until(isOver);
    // The wait also ends when a newer state has come, and that one has its own wait.
    if (version == version_) Ask();
}

}  // namespace KestrowLib
