/*
 * Counts what the player sends in a chat and reports the sums as a single event. Each increment
 * goes through Count, which also keeps the times of the first and the last action. Register hands
 * the event to the analytics singleton and leaves the counts as they are.
 */
#include "client/features/online/analytics/chat_events.h"

#include "client/base/core/extensions/time_utils.h"
#include "client/features/online/analytics/kestrow_analytics.h"
#include "client/features/online/analytics/player_snapshot.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib::Analytics {

// `kind` is one of this object's own counters. A first action at 1'000 sets both times; the next
// at 4'000 moves only lastAction_.
void ChatUIAnalyticsEvent::Count(std::int32_t& kind) {
    ++kind;
    lastAction_ = TimeUtils::CurrentTimeMillis();
    // Zero stands for "no action yet", and Register relies on that too.
    if (firstAction_ == 0) firstAction_ = lastAction_;
}

void ChatUIAnalyticsEvent::Register() const {
    if (firstAction_ == 0) return;
    // Without a singleton the event is dropped, not kept for later.
    if (auto* const hub = Kestrow::SDK::Analytics::KestrowAnalytics::Instance()) hub->RegisterEvent(CreateEvent());
}

Kestrow::SDK::Analytics::AnalyticsEvent ChatUIAnalyticsEvent::CreateEvent() const {
    // Taken when the event is sent, so level and coins are those of that moment, not of the first
    // message.
    const auto player = Kestrow::SDK::Analytics::PlayerSnapshot::Take();
    return {GetEventName(),
            {{"firstActionTimeStamp", double(firstAction_)},
             {"lastActionTimestamp", double(lastAction_)},
             {"messagesCount", messagesCount_},
             {"stickersCount", stickersCount_},
             {"instantChatCount", instantChatCount_},
             {"clientVersion", ProjectSettings::GetBundleVersion()},
             {"isGuest", player.IsGuest},
             {"specialUserType", player.IsAdmin ? "1" : "0"},
             {"userCoins", double(player.Coins)},
             {"userCredits", double(player.Credits)},
             {"userLevel", double(player.Level)},
             {"userCountry", player.Country},
             {"userGames", player.Games},
             {"userWonGames", player.WonGames},
             {"userXP", 0.0}}};  // this game doesn't tell it here
}

}  // namespace KestrowLib::Analytics
