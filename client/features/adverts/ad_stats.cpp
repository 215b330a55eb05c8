/*
 * Counts the player's videos, in all and by zone, and tells the analytics of each step.
 * AdUsageTracker listens to the events of AdService; requests and results first change the
 * AdStatsUserSettings, which are then saved through the GameClient, and after that the analytics
 * event goes out. Where the settings, the client or the analytics aren't there, that part is left
 * out and the others go on.
 */
#include "client/features/adverts/ad_stats.h"

#include "client/base/core/extensions/time_utils.h"
#include "client/features/adverts/ad_service.h"
#include "client/features/game_client/game_client.h"
#include "client/features/online/analytics/ad_events.h"
#include "client/features/online/analytics/kestrow_analytics.h"

namespace KestrowLib {
namespace {

using namespace Kestrow::SDK::Analytics;

template <class Event, class... Facts>
void Report(const Facts&... facts) {
    if (auto* const analytics = KestrowAnalytics::Instance()) analytics->RegisterAdEvent(Event(facts...));
}

void Save() {
    if (auto* const client = GameClient::Get()) client->SaveUserSettings();
}

}  // namespace

void AdStatsUserSettings::Describe(ClassBuilder<AdStatsUserSettings>& type) {
    using Self = AdStatsUserSettings;
    type.With(NameAttribute("ad_stats"))
        .With(SettingAttribute(true, "ad_stats"))
        .Field("amount_requested", &Self::requested_)
        .Field("amount_failed", &Self::failed_)
        .Field("amount_skipped", &Self::skipped_)
        .Field("amount_showed", &Self::showed_)
        .Field("zone_amount_requested", &Self::zoneRequested_)
        .Field("zone_amount_failed", &Self::zoneFailed_)
        .Field("zone_amount_skipped", &Self::zoneSkipped_)
        .Field("zone_amount_showed", &Self::zoneShowed_);
}

std::int32_t AdStatsUserSettings::CountRequested() { return Instance() ? Instance()->requested_ : 0; }

void AdStatsUserSettings::Add(std::int32_t& total, ByZone& byZone, AdZone zone) {
    SetProperty(total, total + 1);
    // The map is changed in place, past SetProperty, so its change is announced by hand. The
    // property is looked up by the map's address, so byZone must be the member itself, not a copy.
    // A zone's first video creates its entry: "aerobox" goes from nothing to 1.
    ++byZone[KeyOf(zone)];
    NotifyPropertyChanged(GetPropertyName(&byZone));
}

void AdStatsUserSettings::AddRequest(AdZone zone) {
    if (auto* const stats = Instance()) stats->Add(stats->requested_, stats->zoneRequested_, zone);
}

void AdStatsUserSettings::AddResult(const AdShowResult& result) {
    auto* const stats = Instance();
    // Unknown has no row in the table below, so it must not get past here.
    if (!stats || result.Code == AdShowResultCode::Unknown) return;
    // The rows stand in the order of the codes: Failed 0, Skipped 1, Finished 2. A finished video
    // thus raises showed_ and zoneShowed_.
    const std::pair<std::int32_t*, ByZone*> counts[] = {{&stats->failed_, &stats->zoneFailed_},
                                                        {&stats->skipped_, &stats->zoneSkipped_},
                                                        {&stats->showed_, &stats->zoneShowed_}};
    const auto& [total, byZone] = counts[std::size_t(result.Code)];
    stats->Add(*total, *byZone, result.Ticket.Zone);
}

void AdUsageTracker::Start() {
    AdService& ads = AdService::Current();
    ads.OnRequested.AddListener({*this, [](const AdTicket& ticket) {
                                     AdStatsUserSettings::AddRequest(ticket.Zone);
                                     Save();
                                     Report<AdRequestAnalyticsEvent>(ticket);
                                 }});
    ads.OnStarted.AddListener(
        {*this, [](const AdTicket& ticket) { Report<AdShowAnalyticsEvent>(ticket, TimeUtils::CurrentTimeMillis()); }});
    ads.OnFinished.AddListener({*this, [](const AdShowResult& result) {
                                    AdStatsUserSettings::AddResult(result);
                                    Save();
                                    Report<AdClosedAnalyticsEvent>(result, TimeUtils::CurrentTimeMillis());
                                }});
    ads.OnRewarded.AddListener({*this, [](const AdTicket& ticket, const std::vector<BenefitWrapper>& benefits) {
                                    // One analytics event for each benefit, with the same ticket:
                                    // three benefits give three events, an empty list none.
                                    for (std::size_t i = 0; i < benefits.size(); ++i)
                                        Report<AdRewardAnalyticsEvent>(ticket);
                                }});
}

}  // namespace KestrowLib
