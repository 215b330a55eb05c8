#include "client/features/adverts/ad_stats.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/features/adverts/ad_service.h"
#include "client/features/game_client/game_client.h"

namespace KestrowLib {
namespace {

void Report(const char* event, const AdTicket& ticket, engine::Table more = {}) {
    more.Set("ad_id", ticket.AdId());
    more.Set("zone", ticket.AdPoint());
    more.Set("placement", ticket.Placement == AdPlacement::Rewarded ? "rewarded" : "interstitial");
    more.Set("vendor_version", engine::VideoAds::Current().Version());
    IOC::ActiveContainer::Resolve<IOnlineSystemAnalytics>()->LogEvent(event, more);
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
    ++total;
    ++byZone[KeyOf(zone)];
    NotifyPropertyChanged("ad_stats");
}

void AdStatsUserSettings::AddRequest(AdZone zone) {
    if (auto* const stats = Instance()) stats->Add(stats->requested_, stats->zoneRequested_, zone);
}

void AdStatsUserSettings::AddResult(const AdShowResult& result) {
    auto* const stats = Instance();
    if (!stats) return;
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
                                     Report("ad_request", ticket);
                                 }});
    ads.OnStarted.AddListener({*this, [](const AdTicket& ticket) { Report("ad_show", ticket); }});
    ads.OnFinished.AddListener({*this, [](const AdShowResult& result) {
                                    AdStatsUserSettings::AddResult(result);
                                    Save();
                                    Report("ad_closed", result.Ticket, {{"result", std::int32_t(result.Code)}});
                                }});
    ads.OnRewarded.AddListener(
        {*this, [](const AdTicket& ticket, const std::vector<BenefitWrapper>& benefits) {
             for (const BenefitWrapper& benefit : benefits)
                 Report("ad_reward", ticket, {{"benefit", benefit.Description}, {"amount", benefit.Value()}});
         }});
}

}  // namespace KestrowLib
