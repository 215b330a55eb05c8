/*
 * Checks how a number of seconds becomes text, with unit names from a localization service where
 * asked for, and how dates are rounded to milliseconds or read from text. Two tests replace shared
 * state, the active container and the local time zone, and put it back as their last step.
 */
#include "client/base/util/date/date_utils.h"

#include <gtest/gtest.h>

#include "client/base/core/extensions/i_localization_service.h"
#include "client/base/core/ioc/active_container.h"
#include "engine/culture/culture.h"
#include "engine/culture/time_zone.h"

namespace Kestrow::SDK::Date {
namespace {

// Knows the word for days alone and answers "?" to other keys, so a lookup under the wrong key
// shows in the text.
class Spanish : public Core::Localization::ILocalizationService {
public:
    std::string DeviceLocale() const override { return "es"; }
    std::string Locale() const override { return "es_ES"; }
    std::vector<std::string> LocalesNotifications() const override { return {}; }
    std::string GetLocalCodeFromLocale(std::string_view) const override { return "es"; }
    std::string Get(std::string_view key) const override { return key == "Time.Days" ? "días" : "?"; }
};

TEST(DateUtils, ShowsTheTwoLargestUnits) {
    using enum DateUtils::DisplayType;
    // 93780 seconds are 1 day, 2 hours and 3 minutes; the third unit is cut off.
    EXPECT_EQ(DateUtils::ParseTime(93780, OnlyTwoGroups), "1d  2h");
    EXPECT_EQ(DateUtils::ParseTime(3725, OnlyTwoGroups), "1h  2m");
    EXPECT_EQ(DateUtils::ParseTime(125, OnlyTwoGroups), "2m  5s");
    // Numbers are padded to two places. Here the leading space stays, while ParseTime removes it.
    EXPECT_EQ(DateUtils::OnlyToGroupsFormat(std::chrono::seconds(125)), " 2m  5s");
    EXPECT_EQ(DateUtils::ParseTime(65, MinutesSeconds), "01:05");
}

TEST(DateUtils, TakesTheNamesOfUnitsFromTheLocalizationService) {
    using namespace KestrowLib::IOC;
    const auto container = std::make_shared<DependencyContainer>(Bucket());
    ActiveContainer::Push(container);
    ActiveContainer::Inject<Core::Localization::ILocalizationService>(std::make_shared<Spanish>());
    EXPECT_EQ(DateUtils::ParseTime(172800, DateUtils::DisplayType::OneDataLocalized), "2 días");
    ActiveContainer::Remove(*container);
}

TEST(DateUtils, RoundsAndReadsTimes) {
    const engine::DateTime epoch(1970, 1, 1);
    // Halves go to the even neighbour: 0.5 ms becomes 0 and 1.5 ms becomes 2.
    EXPECT_EQ(DateUtils::GetUnixTimestampMilliseconds(epoch + std::chrono::microseconds(500)), 0);
    EXPECT_EQ(DateUtils::GetUnixTimestampMilliseconds(epoch + std::chrono::microseconds(1500)), 2);
    EXPECT_EQ(DateUtils::GetUtcTimeFromString("2024-01-02T03:04:05Z"), engine::DateTime(2024, 1, 2, 3, 4, 5));
    EXPECT_THROW(DateUtils::GetUtcTimeFromString("soon"), engine::FormatException);
    const engine::TimeZone zone = engine::TimeZone::Local();
    // A local zone other than UTC shows that the result follows the offset in the text: 04:04:05
    // at +01:00 is 03:04:05 UTC.
    engine::TimeZone::SetLocal(engine::TimeZone::Find("America/Sao_Paulo").value());
    EXPECT_EQ(DateUtils::GetUtcTimeFromString("2024-01-02T04:04:05+01:00"), engine::DateTime(2024, 1, 2, 3, 4, 5));
    engine::TimeZone::SetLocal(zone);
}

}  // namespace
}  // namespace Kestrow::SDK::Date
