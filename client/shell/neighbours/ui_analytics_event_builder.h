#pragma once

#include <string>

namespace KestrowLib {

/// Collects what an analytics event says about the screen.
class UIAnalyticsEventBuilder {
public:
    virtual ~UIAnalyticsEventBuilder() = default;
    /// "entry", "login", "lobby", "game_waiting", "game_playing", "game_ended" or "none".
    virtual void SetUITime(const std::string& time) = 0;
    virtual void SetWidgetName(const std::string& name) = 0;
};

}  // namespace KestrowLib
