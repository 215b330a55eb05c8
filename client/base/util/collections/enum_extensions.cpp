#include "client/base/util/collections/enum_extensions.h"

#include <algorithm>
#include <utility>

#include "client/base/util/text/string_extensions.h"
#include "engine/base/errors.h"
#include "engine/culture/number_text.h"
#include "engine/culture/unicode.h"

namespace Kestrow::SDK::Extensions::EnumExtensions {

using engine::EnumValue;

std::vector<EnumValue> EnumValues(const engine::Type& type) {
    std::vector<EnumValue> values = type.EnumValues();
    std::stable_sort(values.begin(), values.end(), [](const EnumValue& a, const EnumValue& b) {
        return std::uint64_t(a.number) < std::uint64_t(b.number);
    });
    return values;
}

std::optional<std::int64_t> TryParse(std::string_view text, const engine::Type& type, bool ignoreCase) {
    text = engine::Trim(text);
    if (text.empty()) return {};
    if (text.find_first_of("0123456789+-") == 0) {
        const auto number = engine::ParseInt64(text);
        return number && std::in_range<std::int32_t>(*number) ? number : std::nullopt;
    }

    std::int64_t bits = 0;
    for (std::size_t start = 0, comma = 0; comma != text.npos; start = comma + 1) {
        comma = text.find(',', start);
        const std::string_view name = engine::Trim(text.substr(start, comma - start));
        const auto& values = type.EnumValues();
        const auto known = std::find_if(values.begin(), values.end(), [&](const EnumValue& value) {
            return value.name == name || (ignoreCase && StringExtensions::EqualsIgnoreCase(value.name, name));
        });
        if (known == values.end()) return {};
        bits |= known->number;
    }
    return bits;
}

std::string ToString(const engine::Type& type, std::int64_t number) {
    for (const EnumValue& value : type.EnumValues())
        if (value.number == number) return value.name;
    return engine::ToText(number);
}

void ThrowUnknownName(std::string_view text, const engine::Type& type) {
    throw engine::EngineException("'" + std::string(text) + "' is no value of " + type.Name());
}

std::vector<EnumValue> NamesOfList(std::string_view names) {
    std::vector<EnumValue> values;
    for (std::size_t start = 0, comma = 0; comma != names.npos; start = comma + 1) {
        comma = names.find(',', start);
        values.push_back({std::string(engine::Trim(names.substr(start, comma - start))), std::int64_t(values.size())});
    }
    return values;
}

}  // namespace Kestrow::SDK::Extensions::EnumExtensions
