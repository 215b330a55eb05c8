/*
 * Holds what is known of a video at one moment and builds an analytics event from it on demand.
 * The base class keeps the ticket and a snapshot of the player, both fixed at construction, and
 * Build reads them later. Derived classes override the name and, where they have more to tell,
 * Build, which starts from the base's result.
 */
#pragma once

#include "client/features/adverts/ad_ticket.h"
#include "client/features/online/analytics/analytics_events.h"
#include "client/features/online/analytics/player_snapshot.h"

// What becomes of each video, see AdUsageTracker.

namespace Kestrow::SDK::Analytics {

class AdAnalyticsEvent {
public:
    // The snapshot is taken here and not in Build, so coins or trophies that change in between
    // don't show in the event.
    explicit AdAnalyticsEvent(KestrowLib::AdTicket ticket)
        : ticket_(std::move(ticket)), player_(PlayerSnapshot::Take()) {}
    virtual ~AdAnalyticsEvent() = default;

    virtual std::string GetEventName() const { return "baseAdEvent"; }
    virtual AnalyticsEvent Build() const { return BuildWith(true); }

protected:
    /// A reward says nothing of the network that showed the video.
    AnalyticsEvent BuildReward() const { return BuildWith(false); }
    const KestrowLib::AdTicket& Ticket() const { return ticket_; }

private:
    // Calls the virtual GetEventName, so it is for complete objects: called from the base
    // constructor it would yield "baseAdEvent".
    AnalyticsEvent BuildWith(bool network) const;

    KestrowLib::AdTicket ticket_;
    PlayerSnapshot player_;
};

// Needs no Build of its own: the base parameters, with those of the network, are the whole event.
class AdRequestAnalyticsEvent : public AdAnalyticsEvent {
public:
    using AdAnalyticsEvent::AdAnalyticsEvent;
    std::string GetEventName() const override { return "adRequest"; }
};

/// Times are in milliseconds since 1970.
class AdShowAnalyticsEvent : public AdAnalyticsEvent {
public:
    AdShowAnalyticsEvent(const KestrowLib::AdTicket& ticket, std::int64_t startTime)
        : AdAnalyticsEvent(ticket), startTime_(startTime) {}
    std::string GetEventName() const override { return "adShow"; }
    AnalyticsEvent Build() const override;

private:
    std::int64_t startTime_;
};

class AdClosedAnalyticsEvent : public AdAnalyticsEvent {
public:
    AdClosedAnalyticsEvent(const KestrowLib::AdShowResult& result, std::int64_t closeTime)
        : AdAnalyticsEvent(result.Ticket), status_(result.Code), closeTime_(closeTime) {}
    std::string GetEventName() const override { return "adClosed"; }
    AnalyticsEvent Build() const override;

private:
    KestrowLib::AdShowResultCode status_;
    std::int64_t closeTime_;
};

/// One for each benefit.
class AdRewardAnalyticsEvent : public AdAnalyticsEvent {
public:
    using AdAnalyticsEvent::AdAnalyticsEvent;
    std::string GetEventName() const override { return "adReward"; }
    AnalyticsEvent Build() const override;
};

}  // namespace Kestrow::SDK::Analytics
