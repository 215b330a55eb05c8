/*
 * Wraps ICU time zones in a value whose copies share one immutable Data. Find, Utc and Local
 * produce zones; the conversions ask ICU for the offset at a moment and shift the DateTime by it,
 * changing its kind too. The local zone is the one piece of shared state that changes, and it is
 * guarded by a mutex.
 */
#include "engine/culture/time_zone.h"

#include <unicode/timezone.h>

#include <mutex>

namespace engine {

struct TimeZone::Data {
    // Takes ownership of the zone. The name is stored as UTF-8 so that Name can return a
    // reference.
    explicit Data(icu::TimeZone* zone) : zone(zone) {
        icu::UnicodeString id;
        zone->getID(id).toUTF8String(name);
    }

    std::unique_ptr<const icu::TimeZone> zone;
    std::string name;
};

namespace {

std::mutex localMutex;

std::optional<TimeZone>& LocalZone() {
    static std::optional<TimeZone> zone;
    return zone;
}

}  // namespace

TimeZone::TimeZone(std::shared_ptr<const Data> data) : data_(std::move(data)) {}

TimeZone TimeZone::Utc() {
    // getGMT returns an object that ICU owns, so Data gets a clone to delete.
    static const TimeZone utc(std::make_shared<Data>(icu::TimeZone::getGMT()->clone()));
    return utc;
}

std::optional<TimeZone> TimeZone::Find(std::string_view name) {
    const auto id = icu::UnicodeString::fromUTF8({name.data(), int(name.size())});
    std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::createTimeZone(id));
    // For a name it doesn't know, ICU returns its "unknown" zone rather than null.
    if (*zone == icu::TimeZone::getUnknown()) return {};
    return TimeZone(std::make_shared<Data>(zone.release()));
}

TimeZone TimeZone::Local() {
    const std::lock_guard lock(localMutex);
    auto& zone = LocalZone();
    // The device is asked on first use only; the answer stays until SetLocal replaces it. Callers
    // get a copy, which a later SetLocal doesn't change.
    if (!zone) zone = TimeZone(std::make_shared<Data>(icu::TimeZone::createDefault()));
    return *zone;
}

void TimeZone::SetLocal(const TimeZone& zone) {
    const std::lock_guard lock(localMutex);
    LocalZone() = zone;
}

const std::string& TimeZone::Name() const { return data_->name; }

TimeSpan TimeZone::BaseOffset() const { return std::chrono::milliseconds(data_->zone->getRawOffset()); }

TimeSpan TimeZone::OffsetAt(const DateTime& utc) const {
    UErrorCode status = U_ZERO_ERROR;
    int32_t standard = 0, saving = 0;
    data_->zone->getOffset(UDate(utc.UnixMilliseconds()), false, standard, saving, status);
    return std::chrono::milliseconds(standard + saving);
}

DateTime TimeZone::FromUtc(const DateTime& utc) const { return (utc + OffsetAt(utc)).WithKind(DateTimeKind::Local); }

DateTime TimeZone::ToUtc(const DateTime& local) const {
    UErrorCode status = U_ZERO_ERROR;
    int32_t standard = 0, saving = 0;
    // Here true means that the milliseconds are a wall clock reading, not an instant. Noon in
    // Madrid in summer has standard 1 h and saving 1 h, so the result is 10:00 UTC.
    data_->zone->getOffset(UDate(local.UnixMilliseconds()), true, standard, saving, status);
    return (local - std::chrono::milliseconds(standard + saving)).WithKind(DateTimeKind::Utc);
}

}  // namespace engine
