/*
 * Turns an ad ticket and the player's state into the named parameter tables that the analytics
 * services get. The shared part, BuildWith, writes the ad, then the network if asked to, then the
 * player; a show, a closing and a reward start from that result and add their own parameters. The
 * event's name comes from a virtual call, so the shared part already carries the name of the
 * derived class.
 */
#include "client/features/online/analytics/ad_events.h"

#include "client/servers/settings/project_settings.h"
#include "engine/ports/video_ads.h"

namespace Kestrow::SDK::Analytics {
namespace {

constexpr const char* AdNetwork = "VideoAds";
// The result code of a showing is the index here, so the order must follow the values of
// AdShowResultCode, and a new code needs its name at the matching place.
constexpr const char* AdStatuses[] = {"failed", "skipped", "finished", "unknown"};

}  // namespace

AnalyticsEvent AdAnalyticsEvent::BuildWith(bool network) const {
    engine::Table parameters{{"adID", ticket_.AdId()}, {"adZone", ticket_.AdPoint()}};
    if (network) {
        // Any placement other than Rewarded goes out as "interstitial".
        const bool isRewarded = ticket_.Placement == KestrowLib::AdPlacement::Rewarded;
        parameters.Set("adProvider", AdNetwork);
        parameters.Set("adProviderVersion", engine::VideoAds::Current().Version());
        parameters.Set("adType", isRewarded ? "rewarded" : "interstitial");
    }
    const engine::Table player{{"clientVersion", KestrowLib::ProjectSettings::GetBundleVersion()},
                               {"currentBaseTrophies", player_.Trophies},
                               {"currentLeague", player_.League},
                               {"isGuest", player_.IsGuest},
                               {"userCoins", player_.Coins},
                               {"userCountry", player_.Country},
                               {"userCredits", player_.Credits},
                               {"userGames", player_.Games},
                               {"userLevel", player_.Level},
                               {"userWonGames", player_.WonGames},
                               {"userXP", player_.Points}};
    for (const auto& [key, value] : player) parameters.Set(key, value);
    return {GetEventName(), parameters};
}

AnalyticsEvent AdShowAnalyticsEvent::Build() const {
    AnalyticsEvent event = AdAnalyticsEvent::Build();
    // The wait from the ticket to the start: a ticket stamped 1'000 whose video starts at 3'500
    // gives 2'500. Both times must come from the same clock.
    event.Parameters.Set("adRequestTimeMs", startTime_ - Ticket().Timestamp);
    return event;
}

/// The services expect the moment of the end here, not how long the video was.
AnalyticsEvent AdClosedAnalyticsEvent::Build() const {
    AnalyticsEvent event = AdAnalyticsEvent::Build();
    event.Parameters.Set("adStatus", AdStatuses[std::size_t(status_)]);
    event.Parameters.Set("adShowTimeMs", closeTime_);
    return event;
}

AnalyticsEvent AdRewardAnalyticsEvent::Build() const {
    AnalyticsEvent event = BuildReward();
    event.Parameters.Set("movementType", "RECEIVED");
    event.Parameters.Set("rewardName", KestrowLib::KeyOf(Ticket().Zone));
    return event;
}

}  // namespace Kestrow::SDK::Analytics
