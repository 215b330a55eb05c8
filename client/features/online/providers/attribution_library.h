#pragma once

#include "client/base/core/events/managed_event.h"
#include "client/base/core/ioc/service.h"
#include "client/features/online/providers/recorded_lines.h"
#include "engine/data/value.h"

namespace Kestrow::SDK::Analytics::Attribution {

// Raised by the global event manager.

/// What the service knows of the link that the player came by.
struct AttributionDeepLinkEvent : KestrowLib::Events::IManagedEvent {
    explicit AttributionDeepLinkEvent(engine::Table data) : Data(std::move(data)) {}
    const engine::Table Data;
};
/// The link led to the installation: known when the game is opened for the first time.
struct AttributionDeferredDeepLinkEvent : AttributionDeepLinkEvent {
    using AttributionDeepLinkEvent::AttributionDeepLinkEvent;
};
/// The link opened the game.
struct AttributionDirectDeepLinkEvent : AttributionDeepLinkEvent {
    using AttributionDeepLinkEvent::AttributionDeepLinkEvent;
};

/// The service has made a link.
struct AttributionLinkEvent : KestrowLib::Events::IManagedEvent {
    explicit AttributionLinkEvent(std::string link) : Link(std::move(link)) {}
    const std::string Link;
};
struct AttributionInviteLinkGeneratedEvent : AttributionLinkEvent {
    using AttributionLinkEvent::AttributionLinkEvent;
};
struct AttributionStoreLinkGeneratedEvent : AttributionLinkEvent {
    using AttributionLinkEvent::AttributionLinkEvent;
};

/// What the library says, by the names that it calls. Data are texts in JSON.
class AttributionCallbacks : public virtual engine::Tracked {
public:
    void onConversionDataSuccess(const std::string& data);
    void onConversionDataFail(const std::string& error);
    void onAppOpenAttribution(const std::string& data);
    void onAppOpenAttributionFailure(const std::string& error);
    void onInviteLinkGenerated(const std::string& link);
    void onInviteLinkGeneratedFailure(const std::string& error);
    void onOpenStoreLinkGenerated(const std::string& link);
};

/// The outside library that finds out which advertisement brought a player, as far as the game uses it. Everything
/// happens on the main thread.
class IAttributionLibrary : public KestrowLib::IOC::IService {
public:
    struct Configuration {
        std::string DeveloperKey, AppId;
        bool IsDebug = false;
    };
    virtual void Start(const Configuration& configuration, engine::Ref<AttributionCallbacks> callbacks) = 0;
    virtual void SetCustomerUserId(const std::string& id) = 0;
    /// The device's address for push messages: who can't be reached there any more has removed the game.
    virtual void UpdateUninstallToken(const std::string& token) = 0;
    virtual void ReportEvent(const std::string& name, const engine::Table& values) = 0;
};

/// In its place on a computer: nothing leaves it, and nobody is named.
class AttributionStandIn : public IAttributionLibrary {
public:
    static void Describe(engine::ClassBuilder<AttributionStandIn>& type);

    void Start(const Configuration&, engine::Ref<AttributionCallbacks>) override { lines_.Write("attribution starts"); }
    void SetCustomerUserId(const std::string&) override { lines_.Write("attribution knows the account"); }
    void UpdateUninstallToken(const std::string&) override { lines_.Write("attribution knows the push token"); }
    void ReportEvent(const std::string& name, const engine::Table& values) override;

    const RecordedLines& Lines() const { return lines_; }

private:
    RecordedLines lines_;
};

}  // namespace Kestrow::SDK::Analytics::Attribution
