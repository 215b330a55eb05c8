#include "client/servers/net/transport/game_server_clock.h"

#include <algorithm>
#include <utility>

#include "client/base/core/extensions/time_utils.h"
#include "engine/culture/culture.h"
#include "engine/culture/plausible_time.h"

namespace KestrowLib {

using TimeUtils::CurrentTimeMillis;

void GameServerClock::OnLoginSent() { loginSentTime_ = CurrentTimeMillis(); }

void GameServerClock::OnLoggedIn(std::int64_t serverTime) {
    OnAnswer(loginSentTime_);
    serverClockOffset_ = CurrentTimeMillis() - engine::PlausibleTime(serverTime) - latency_;
}

void GameServerClock::OnServerTime(std::int64_t serverTime, std::int64_t askedTime, std::int64_t receivedTime) {
    rawServerTime_ = engine::PlausibleTime(serverTime);
    sinceServerTime_ = 0;
    rawClientTime_ = receivedTime;
    timeOffset_ = receivedTime - rawServerTime_;
    // Somebody may have set this device's clock since the login.
    serverClockOffset_ = std::min(std::max(serverClockOffset_, askedTime - rawServerTime_), timeOffset_);
}

void GameServerClock::OnAnswer(std::int64_t sentTime) { latency_ = (CurrentTimeMillis() - sentTime) / 2; }

void GameServerClock::Advance(float seconds) { sinceServerTime_ += double(seconds) * 1000; }

std::int64_t GameServerClock::AdjustedServerTime() const { return CurrentTimeMillis() - timeOffset_; }

std::string GameServerClock::Dump() const {
    const std::pair<const char*, std::int64_t> times[] = {{"Client Time", CurrentTimeMillis()},
                                                          {"Server Time", ServerTime()},
                                                          {"Adjusted Server Time", AdjustedServerTime()},
                                                          {"Raw Client Time", rawClientTime_},
                                                          {"Raw Server Time", rawServerTime_}};
    std::string text = "TIME";
    for (const auto& [name, time] : times) {
        const auto date = TimeUtils::DateTimeFromUnixTimestampMilliseconds(time);
        text.append("\n - ").append(name).append(": ");
        text += engine::Culture::Invariant().Format(date, "yyyy/MM/dd H:mm:ss (zzz)");
    }
    return text + "\n - Offset secs: " + std::to_string(float(timeOffset_) / 1000);
}

}  // namespace KestrowLib
