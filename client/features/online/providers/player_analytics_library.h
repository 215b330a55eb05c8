#pragma once

#include <functional>

#include "client/base/core/ioc/service.h"
#include "client/features/online/analytics/analytics_events.h"
#include "client/features/online/providers/recorded_lines.h"
#include "engine/culture/date_time.h"
#include "engine/tasks/task.h"

namespace Kestrow::SDK::Analytics::PlayerAnalytics {

/// The outside library that measures how players play, as far as the game uses it. It sends nothing of its own accord:
/// no first runs, starts, devices or signs of life. Everything happens on the main thread.
class IPlayerAnalyticsLibrary : public KestrowLib::IOC::IService {
public:
    struct Configuration {
        std::string DevelopmentKey, ProductionKey;
        bool IsLive = false;  ///< which of the keys counts
        std::string CollectUrl, EngageUrl;
        std::string UserId, ClientVersion;
        std::string Platform;  ///< of a store that the library can't find out by itself, or empty
        bool IsDebug = false;
    };

    /// The law of the player's country wants them to be asked first.
    virtual engine::Task<bool> IsConsentRequired() = 0;
    virtual void RefuseConsent() = 0;
    virtual void Start(const Configuration& configuration) = 0;
    virtual bool HasStarted() const = 0;
    /// The values go along with the end of the session.
    virtual void Stop(const engine::Table& extraParams) = 0;
    virtual void Record(const AnalyticsEvent& event) = 0;
    virtual void SetSessionId(const std::string& id) = 0;
    /// In place of the device's, for the times of events.
    virtual void SetClock(std::function<engine::DateTime()> clock) = 0;
};

/// In its place on a computer: nothing leaves it.
class PlayerAnalyticsStandIn : public IPlayerAnalyticsLibrary {
public:
    static void Describe(engine::ClassBuilder<PlayerAnalyticsStandIn>& type);

    engine::Task<bool> IsConsentRequired() override { return engine::Task<bool>::Done(false); }
    void RefuseConsent() override {}
    void Start(const Configuration&) override { hasStarted_ = true; }
    bool HasStarted() const override { return hasStarted_; }
    void Stop(const engine::Table&) override { hasStarted_ = false; }
    void Record(const AnalyticsEvent& event) override;
    void SetSessionId(const std::string&) override {}
    void SetClock(std::function<engine::DateTime()>) override {}

    const RecordedLines& Lines() const { return lines_; }

private:
    bool hasStarted_ = false;
    RecordedLines lines_;
};

}  // namespace Kestrow::SDK::Analytics::PlayerAnalytics
