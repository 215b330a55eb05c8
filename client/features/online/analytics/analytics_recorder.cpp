/*
 * Writes each event it handles as one line of text, to the log and to a bounded list that can be
 * read back. The handlers only put the text together; all of them end in Write, which logs and
 * stores it. Ad events aren't overridden, so they leave no line here.
 */
#include "client/features/online/analytics/analytics_recorder.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/features/online/online_system_logger.h"
#include "engine/data/json.h"

namespace Kestrow::SDK::Analytics {
namespace {

template <class T>
std::string Name(T value) {
    return KestrowLib::Extensions::MiscExt::Name(value, false, true);
}

}  // namespace

void AnalyticsRecorder::RegisterEvent(const AnalyticsEvent& event) {
    // Parameters that can't be written as JSON still leave the event's name, followed by "{}".
    Write(event.EventName + " " + engine::WriteJson(event.Parameters).value_or("{}"));
}

/// "click button Play at Home, lobby: 2 seats"
void AnalyticsRecorder::RegisterUIEvent(const UIAnalyticsEvent& event) {
    std::string line = Name(event.Action) + " " + Name(event.Type) + " " + event.WidgetName;
    // Each optional part brings its own separator, so one that is missing leaves no gap.
    if (!event.Location.empty()) line += " at " + event.Location;
    if (event.Time != UITime::NONE) line += ", " + Name(event.Time);
    if (!event.ObjectId.empty()) line += " #" + event.ObjectId;
    if (!event.ObjectDesc.empty()) line += ": " + event.ObjectDesc;
    Write(std::move(line));
}

void AnalyticsRecorder::RegisterSpecialOfferEvent(const SpecialOfferEvent& event) {
    Write("special offer " + Name(event.InteractionType));
}

void AnalyticsRecorder::Write(std::string line) {
    // Logged first, since the next line moves the text away into the list.
    Services::OnlineSystem::OnlineSystemLogger::Analytics().Info()("{0}", line);
    lines_.push_back(std::move(line));
    // The 1'001st line pushes out the oldest.
    if (lines_.size() > MaxLines) lines_.pop_front();
}

}  // namespace Kestrow::SDK::Analytics
