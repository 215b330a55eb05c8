#include "client/base/util/date/date_utils.h"

#include "client/base/core/extensions/i_localization_service.h"
#include "client/base/core/ioc/active_container.h"
#include "engine/culture/composite_format.h"
#include "engine/culture/unicode.h"

namespace Kestrow::SDK::Date::DateUtils {

std::int64_t GetUnixTimestampMilliseconds(const engine::DateTime& dateTime) {
    return std::chrono::round<std::chrono::milliseconds>(dateTime.SinceUnixEpoch()).count();
}

engine::DateTime GetUtcTimeFromString(std::string_view utcString) {
    if (const auto date = engine::Culture::Current().ParseDate(utcString)) return *date;
    throw engine::FormatException("'" + std::string(utcString) + "' is no date");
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
    const std::string_view format = days >= 1    ? "{0,2:D0}d {1,2:D0}h"
                                    : hours >= 1 ? "{1,2:D0}h {2,2:D0}m"
                                                 : "{2,2:D0}m {3,2:D0}s";
    return engine::FormatText(engine::Culture::Invariant(), format, {days, hours, minutes, time % 60});
}

}  // namespace Kestrow::SDK::Date::DateUtils
