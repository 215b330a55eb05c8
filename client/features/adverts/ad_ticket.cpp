/*
 * Puts tickets and results into words: names for logs and identifiers, lower-case keys for
 * records, and the table that campaigns get when a video has ended. The texts come from arrays
 * looked up by the number of the enum value.
 */
#include "client/features/adverts/ad_ticket.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/util/text/cipher_ext.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;

// Each array follows the order of its enum, and the lookups don't check the range, so a new value
// needs its text at the same place in each array of that enum.
constexpr const char* Placements[] = {"Interstitial", "Rewarded"};
constexpr const char* Zones[] = {"AeroBox", "FillMeters", "RewardedExtraBonus", "CampaignCommand"};
constexpr const char* ZoneKeys[] = {"aerobox", "fillmeters", "rewardedextrabonus", "campaigncommand"};
constexpr const char* ResultNames[] = {"Failed", "Skipped", "Finished", "Unknown"};
constexpr const char* Results[] = {"failed", "skipped", "finished", "unknown"};

}  // namespace

std::string NameOf(AdZone zone) { return Zones[std::size_t(zone)]; }

std::string KeyOf(AdZone zone) { return ZoneKeys[std::size_t(zone)]; }

// Player 7 with Timestamp 1000, AdCount 2 and zone AeroBox gives the Base64 form of
// "1000_7_2_AeroBox".
std::string AdTicket::AdId() const {
    return Kestrow::SDK::Extensions::CipherExt::ToBase64(std::to_string(Timestamp) + "_" + std::to_string(KestrowId) +
                                                         "_" + std::to_string(AdCount) + "_" + NameOf(Zone));
}

std::string AdTicket::AdPoint() const {
    return Zone == AdZone::CampaignCommand ? NameOf(Zone) + "_" + DecisionPoint : NameOf(Zone);
}

std::string AdTicket::ToString() const {
    const std::string show = Fmt("AdPlacement: {0}, AdZone: {1}, CampaignDecisionPoint: {2}",
                                 Placements[std::size_t(Placement)], NameOf(Zone), DecisionPoint);
    return Fmt("AdShowData: {0}, KestrowId: {1}, Timestamp: {2}, AdCount: {3}", show, KestrowId, Timestamp, AdCount);
}

std::string AdShowResult::ToString() const {
    return Fmt("AdTicket: {0}, AdShowResultCode: {1}", Ticket.ToString(), ResultNames[std::size_t(Code)]);
}

engine::Table AdShowResult::ToHash() const {
    engine::Table show, ticket, result;
    // A missing key stands for the default in AdTicket or AdShowResult: a failed Interstitial from
    // AeroBox with "NONE" and AdCount 0 leaves only an empty adshowdata, kestrowid and timestamp.
    // Whoever changes a default there must change the test here too.
    if (Ticket.Placement == AdPlacement::Rewarded) show.Set("adplacement", "rewarded");
    if (Ticket.Zone != AdZone::AeroBox) show.Set("adzone", KeyOf(Ticket.Zone));
    if (Ticket.DecisionPoint != "NONE") show.Set("newcampaigndecisionpoint", Ticket.DecisionPoint);
    ticket.Set("adshowdata", show);
    ticket.Set("kestrowid", std::to_string(Ticket.KestrowId));
    ticket.Set("timestamp", std::to_string(Ticket.Timestamp));
    if (Ticket.AdCount != 0) ticket.Set("adcount", Ticket.AdCount);
    result.Set("adticket", ticket);
    if (Code != AdShowResultCode::Failed) result.Set("adshowresultcode", Results[std::size_t(Code)]);
    return result;
}

}  // namespace KestrowLib
