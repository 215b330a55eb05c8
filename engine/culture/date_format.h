#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/culture/date_time.h"

namespace engine {

/// The work behind Culture::Format and Culture::ParseDate; `locale` is ICU's name for the culture.
std::string FormatDate(const DateTime& date, std::string_view format, const char* locale);
std::optional<DateTime> ParseDateText(std::string_view text, const char* locale);

}  // namespace engine
