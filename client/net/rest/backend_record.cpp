/*
 * Adds a record's own spelling of a key to data that differs from it only in case.
 */
#include "client/net/rest/backend_record.h"

#include "client/core/serialization/record_class.h"
#include "client/util/text/string_extensions.h"

namespace KestrowLib {

engine::Table WithKeysOf(const Kestrow::SDK::Serialization::Hashable& record, const engine::Table& data) {
    engine::Table renamed = data;
    for (const auto& field : record.GetFields()) {
        // An exact key wins. For the field "userId", data with "UserID" gains a "userId" entry and
        // keeps the old one.
        if (data.Contains(field.key)) continue;
        for (const auto& [key, value] : data)
            if (Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(key, field.key))
                renamed.Set(field.key, value);
    }
    return renamed;
}

}  // namespace KestrowLib
