#pragma once

#include <cstdint>
#include <string>

#include "engine/data/value.h"
#include "engine/ports/video_ads.h"

namespace KestrowLib {

enum class AdPlacement : std::int32_t { Interstitial, Rewarded };
/// Where in the game a video was wanted.
enum class AdZone : std::int32_t { AeroBox, FillMeters, RewardedExtraBonus, CampaignCommand };
using AdShowResultCode = engine::VideoAds::Result;

/// As statistics and identifiers have it: "AeroBox".
std::string NameOf(AdZone zone);
/// As records have it: "aerobox".
std::string KeyOf(AdZone zone);

/// One wish for a video. It stays the same until the end of the show, and for the reward.
struct AdTicket {
    AdPlacement Placement = AdPlacement::Interstitial;
    AdZone Zone = AdZone::AeroBox;
    std::string DecisionPoint = "NONE";  ///< of the campaign that wants it
    std::int64_t KestrowId = -1;
    std::int64_t Timestamp = -1;  ///< in milliseconds since 1970
    std::int32_t AdCount = 0;     ///< how many the player has asked for before

    std::string AdId() const;
    /// The zone, and which campaign it was.
    std::string AdPoint() const;
    std::string ToString() const;
};

struct AdShowResult {
    AdTicket Ticket;
    AdShowResultCode Code = AdShowResultCode::Failed;

    /// As campaigns are told it: what is usual is left out.
    engine::Table ToHash() const;
    std::string ToString() const;
};

}  // namespace KestrowLib
