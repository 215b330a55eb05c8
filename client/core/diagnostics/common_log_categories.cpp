/*
 * Derives the names of the log categories from the KW_LOG_CATEGORIES macro by turning the list
 * into text and splitting it.
 */
#include "client/core/diagnostics/common_log_categories.h"

#include <string_view>

namespace KestrowLib {

// Two steps are needed because # doesn't expand its argument: TEXT_OF expands the list's macro
// first, then this one quotes the result.
#define TEXT_OF_LIST(...) #__VA_ARGS__
#define TEXT_OF(list) TEXT_OF_LIST(list)

std::vector<engine::EnumValue> EnumNames(CommonLogCategories*) {
    constexpr std::string_view separator = ", ";
    std::vector<engine::EnumValue> values;
    for (std::string_view rest = TEXT_OF(KW_LOG_CATEGORIES); !rest.empty();) {
        // The last name has no separator after it, so find gives npos and the minimum cuts that
        // down to the remaining length.
        const std::size_t end = std::min(rest.find(separator), rest.size());
        // The value is the name's position: "A, B" gives A = 0 and B = 1, which fits only an
        // enumeration numbered from 0 without gaps.
        values.push_back({std::string(rest.substr(0, end)), std::int64_t(values.size())});
        rest.remove_prefix(std::min(end + separator.size(), rest.size()));
    }
    return values;
}

}  // namespace KestrowLib
