#include "client/servers/net/rest/backend_record.h"

#include <algorithm>

#include "client/base/core/serialization/record_class.h"
#include "client/base/util/text/string_extensions.h"

namespace KestrowLib {

engine::Table WithKeysOf(const Kestrow::SDK::Serialization::Hashable& record, const engine::Table& data) {
    engine::Table renamed = data;
    for (const auto& field : record.GetFields()) {
        if (data.Contains(field.key)) continue;
        for (const auto& [key, value] : data)
            if (Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(key, field.key))
                renamed.Set(field.key, value);
    }
    return renamed;
}

bool HasAllKeysOf(const Kestrow::SDK::Serialization::Hashable& record, const engine::Table& data) {
    const engine::Table known = WithKeysOf(record, data);
    const auto& fields = record.GetFields();
    return std::none_of(fields.begin(), fields.end(),
                        [&known](const auto& field) { return known[field.key].IsNothing(); });
}

void DropMissing(Kestrow::SDK::Serialization::Hashable& record, const engine::Table& data) {
    for (const auto& field : record.GetFields()) {
        const engine::Member& member = *field.member;
        if (member.type->Kind() != engine::TypeKind::Shared || !data[field.key].IsNothing()) continue;
        member.type->WriteObject(member.address(member.declaringType->Cast(&record)), nullptr);
    }
}

}  // namespace KestrowLib
