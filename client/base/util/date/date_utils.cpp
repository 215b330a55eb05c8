#include "client/base/util/date/date_utils.h"

#include "client/base/core/extensions/i_localization_service.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "engine/culture/composite_format.h"
#include "engine/culture/time_zone.h"
#include "engine/culture/unicode.h"

namespace Kestrow::SDK::Date::DateUtils {

std::int64_t GetUnixTimestampMilliseconds(const engine::DateTime& dateTime) {
    return std::chrono::round<std::chrono::milliseconds>(dateTime.SinceUnixEpoch()).count();
}

engine::DateTime GetUtcTimeFromString(std::string_view utcString) {
    if (const auto date = engine::Culture::Current().ParseDate(utcString)) return ToUtc(*date);
    throw engine::FormatException("'" + std::string(utcString) + "' is no date");
}

engine::DateTime ToUtc(const engine::DateTime& date) {
    return date.Kind() == engine::DateTimeKind::Local ? engine::TimeZone::Local().ToUtc(date) : date;
}

std::string ParseTime(std::int64_t time, DisplayType type) {
    if (type == DisplayType::OnlyTwoGroups)
        return std::string(engine::Trim(OnlyToGroupsFormat(std::chrono::seconds(time))));
    return TimeUtils::ParseTime(time, TimeUtils::DisplayType(type), [](std::string_view key) {
        return KestrowLib::IOC::ActiveContainer::Resolve<Core::Localization::ILocalizationService>()->Get(key);
    });
}

std::string OnlyToGroupsFormat(engine::TimeSpan span) {
    const std::int64_t time = std::chrono::duration_cast<std::chrono::seconds>(span).count();
    const std::int64_t days = time / 86400, hours = time / 3600 % 24, minutes = time / 60 % 60;
    struct Groups {
        const char *key, *format;
        std::int64_t first, second;
    };
    const Groups groups = days >= 1    ? Groups{"Time.DaysHours", "{0,2:D0}d {1,2:D0}h", days, hours}
                          : hours >= 1 ? Groups{"Time.HoursMinutes", "{0,2:D0}h {1,2:D0}m", hours, minutes}
                                       : Groups{"Time.MinutesSeconds", "{0,2:D0}m {1,2:D0}s", minutes, time % 60};
    const auto& texts = KestrowLib::ILocales::Current();
    if (texts.HasKey(groups.key)) return texts.Get(groups.key, {groups.first, groups.second});
    return engine::FormatText(engine::Culture::Invariant(), groups.format, {groups.first, groups.second});
}

}  // namespace Kestrow::SDK::Date::DateUtils
