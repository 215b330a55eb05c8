#pragma once

#include <cstdint>

#include "client/features/online/analytics/analytics_events.h"

namespace KestrowLib::Analytics {

/// How much the player says in a chat, told when it closes. What they say, and to whom, stays in the chat.
class ChatUIAnalyticsEvent {
public:
    virtual ~ChatUIAnalyticsEvent() = default;
    virtual std::string GetEventName() const = 0;

    void IncrementMessageCount() { Count(messagesCount_); }
    void IncrementStickersCount() { Count(stickersCount_); }
    void IncrementInstantChatCount() { Count(instantChatCount_); }

    /// Nothing while the player has said nothing.
    void Register() const;

private:
    void Count(std::int32_t& kind);
    Kestrow::SDK::Analytics::AnalyticsEvent CreateEvent() const;

    std::int64_t firstAction_ = 0, lastAction_ = 0;  ///< in milliseconds since 1970
    std::int32_t messagesCount_ = 0, stickersCount_ = 0, instantChatCount_ = 0;
};

/// Of the room that the player is in.
class PublicChatUIAnalyticsEvent : public ChatUIAnalyticsEvent {
public:
    std::string GetEventName() const override { return "chatPublic"; }
};

}  // namespace KestrowLib::Analytics
