#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/culture/date_time.h"

namespace engine {

/// The clocks of a region, with their changes through the year. A small value: copy it freely.
class TimeZone {
public:
    static TimeZone Utc();
    /// By its usual name, such as "Europe/Madrid". None when the system doesn't know it.
    static std::optional<TimeZone> Find(std::string_view name);
    /// The device's zone, or the one that a test put in its place.
    static TimeZone Local();
    static void SetLocal(const TimeZone& zone);

    const std::string& Name() const;
    /// Standard time against UTC, without daylight saving; positive east of it.
    TimeSpan BaseOffset() const;
    /// What the clocks show against UTC at that instant, daylight saving included.
    TimeSpan OffsetAt(const DateTime& utc) const;

    /// The same instant on this zone's clocks (kind Local), and back. A local time that occurs twice or never when the
    /// clocks change is read as standard time.
    DateTime FromUtc(const DateTime& utc) const;
    DateTime ToUtc(const DateTime& local) const;

private:
    struct Data;
    explicit TimeZone(std::shared_ptr<const Data> data);

    std::shared_ptr<const Data> data_;
};

}  // namespace engine
