/*
 * Decides by the server's settings whether a report from the user interface becomes an event, and
 * cuts its location down to a short name on the way.
 */
#include "client/features/online/analytics/analytics_events.h"

#include "client/servers/settings/server/analytics_server_settings.h"
#include "engine/culture/regex.h"
#include "engine/culture/unicode.h"

namespace Kestrow::SDK::Analytics {
namespace {

constexpr std::size_t MaxLocationLength = 72;

std::string Shorten(const std::string& location) {
    static const engine::Regex anchor("Anchor [(]([a-zA-Z ]*)[)]");
    // "Anchor (Top Bar)" gives "Top Bar". The group takes letters and spaces only, so "Anchor
    // (Bar2)" doesn't match and falls through to the cut at 72 UTF-16 units.
    if (const auto found = anchor.Match(location)) return std::string(found->at(1));
    return std::string(engine::CutToUtf16Length(location, MaxLocationLength));
}

}  // namespace

std::vector<engine::EnumValue> EnumNames(SpecialOfferInteraction*) {
    return {{"SHOW", 0}, {"HIDE", 1}, {"PRESS", 2}, {"BUY", 3}};
}

std::optional<UIAnalyticsEvent> Build(const UIAnalyticsEventBuilder& builder) {
    // The settings are asked with the whole location, because after Shorten different places may
    // share one name.
    if (!Settings::AnalyticsServerSettings::IsPathEnabled(builder.Location, builder.Type)) return std::nullopt;
    return UIAnalyticsEvent{builder.Action,     builder.Time,     builder.Type,      Shorten(builder.Location),
                            builder.WidgetName, builder.ObjectId, builder.ObjectDesc};
}

}  // namespace Kestrow::SDK::Analytics
