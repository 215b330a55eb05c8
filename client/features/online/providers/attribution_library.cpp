#include "client/features/online/providers/attribution_library.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "engine/data/json.h"

namespace Kestrow::SDK::Analytics::Attribution {
namespace {

using KestrowLib::Events::GlobalEventManager;

void LogAnswer(const char* callback, const std::string& text) {
    KestrowLib::KWLog::L(KestrowLib::CommonLogCategories::TrackingAttribution)("{0}: {1}", callback, text);
}
void LogRefusal(const char* callback, const std::string& text) {
    KestrowLib::KWLog::E(KestrowLib::CommonLogCategories::TrackingAttribution)("{0}: {1}", callback, text);
}

// The template argument alone decides whether listeners hear of a deferred or a direct link, as
// both events carry the same kind of table.
template <class Event>
void RaiseDeepLink(const std::string& data) {
    const auto read = engine::ParseJson(data);
    // Text that isn't JSON, or JSON whose top value isn't a table, ends as a refusal in the log.
    // The pointer leads into read, which must outlive it; the event gets a copy of its own.
    if (const auto* const table = read ? read->If<engine::Table>() : nullptr)
        GlobalEventManager::TriggerEvent(Event(*table));
    else
        LogRefusal("The attribution data can't be read", data);
}

}  // namespace

void AttributionCallbacks::onConversionDataSuccess(const std::string& data) {
    LogAnswer("onConversionDataSuccess", data);
    RaiseDeepLink<AttributionDeferredDeepLinkEvent>(data);
}
void AttributionCallbacks::onConversionDataFail(const std::string& error) { LogRefusal("onConversionDataFail", error); }

void AttributionCallbacks::onAppOpenAttribution(const std::string& data) {
    LogAnswer("onAppOpenAttribution", data);
    RaiseDeepLink<AttributionDirectDeepLinkEvent>(data);
}
void AttributionCallbacks::onAppOpenAttributionFailure(const std::string& error) {
    LogRefusal("onAppOpenAttributionFailure", error);
}

void AttributionCallbacks::onInviteLinkGenerated(const std::string& link) {
    LogAnswer("onInviteLinkGenerated", link);
    GlobalEventManager::TriggerEvent(AttributionInviteLinkGeneratedEvent(link));
}
void AttributionCallbacks::onInviteLinkGeneratedFailure(const std::string& error) {
    LogRefusal("onInviteLinkGeneratedFailure", error);
}
void AttributionCallbacks::onOpenStoreLinkGenerated(const std::string& link) {
    LogAnswer("onOpenStoreLinkGenerated", link);
    GlobalEventManager::TriggerEvent(AttributionStoreLinkGeneratedEvent(link));
}

void AttributionStandIn::Describe(engine::ClassBuilder<AttributionStandIn>& type) {
    type.Implements<IAttributionLibrary>();
}

void AttributionStandIn::ReportEvent(const std::string& name, const engine::Table& values) {
    // Values that can't be written as JSON appear as {}, so the event still leaves a line.
    lines_.Write("attribution hears " + name + " " + engine::WriteJson(values).value_or("{}"));
}

}  // namespace Kestrow::SDK::Analytics::Attribution
