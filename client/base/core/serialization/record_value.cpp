#include "client/base/core/serialization/record_value.h"

#include "client/base/core/extensions/value_conversion.h"
#include "client/base/core/serialization/hashable.h"
#include "client/base/core/serialization/i_hashable_field.h"
#include "client/base/core/serialization/record_class.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/engine/color_extensions.h"
#include "client/base/util/json/json_extensions.h"

namespace Kestrow::SDK::Serialization {
namespace {

using namespace Extensions;
using engine::Color;
using engine::Table;
using engine::Type;
using engine::TypeKind;
using engine::Value;
using engine::ValueList;

[[noreturn]] void ThrowUnsupported(const Type& type) {
    throw engine::InvalidCastException("Tables can't carry the type " + type.FullName());
}

/// As messages name it.
template <class T>
constexpr const char* NameOf = "a whole number";
template <>
constexpr const char* NameOf<bool> = "true or false";
template <>
constexpr const char* NameOf<std::string> = "a text";
template <>
constexpr const char* NameOf<Color> = "a colour";
template <>
constexpr const char* NameOf<ValueList> = "a list";
template <>
constexpr const char* NameOf<Table> = "a table";

/// Only a value of exactly this type.
template <class T>
T ToSame(const Value& value) {
    if (const T* same = value.If<T>()) return *same;
    ThrowInvalidCast(value, NameOf<T>);
}

Color ToColor(const Value& value) {
    if (const auto* text = value.If<std::string>()) {
        const bool isMarked = text->size() == 9 && text->starts_with('#');
        return ColorExtensions::HexToColor(std::string_view(*text).substr(isMarked ? 1 : 0), Color::White());
    }
    const auto* list = value.If<ValueList>();
    if (!list || list->size() < 3 || list->size() > 4) return ToSame<Color>(value);
    const auto channel = [&](std::size_t i) { return ConvertValue<std::uint8_t>((*list)[i]) / 255.f; };
    return {channel(0), channel(1), channel(2), list->size() == 4 ? channel(3) : 1.f};
}

/// A text holds it as JSON.
Table ToTable(const Value& value) {
    if (const auto* text = value.If<std::string>()) return JSONExtensions::FromJSONString(*text).value_or(Table());
    return ToSame<Table>(value);
}

std::int64_t ToEnumNumber(const Type& type, const Value& value) {
    if (value.IsNumber()) return ConvertValue<std::int32_t>(value);
    const auto* text = value.If<std::string>();
    if (!text) ThrowInvalidCast(value, "a value of " + type.Name());
    const auto number = EnumExtensions::TryParse(*text, type, true);
    if (!number) EnumExtensions::ThrowUnknownName(*text, type);
    return *number;
}

/// How a type that has a dynamic value of its own goes there and back.
struct PlainType {
    Value (*read)(const void* from);
    void (*write)(void* to, const Value& value);
};

template <class T, T (*Convert)(const Value&) = ConvertValue<T>>
constexpr PlainType Plain = {
    [](const void* from) { return Value(*static_cast<const T*>(from)); },
    [](void* to, const Value& value) { *static_cast<T*>(to) = value.IsNothing() ? T() : Convert(value); },
};

/// From TypeKind::Bool to TypeKind::Color, in that order.
constexpr PlainType PlainTypes[] = {
    Plain<bool, ToSame<bool>>,
    Plain<std::int8_t>,
    Plain<std::uint8_t>,
    Plain<std::int16_t>,
    Plain<std::uint16_t>,
    Plain<std::int32_t>,
    Plain<std::uint32_t>,
    Plain<std::int64_t>,
    Plain<std::uint64_t, ToSame<std::uint64_t>>,
    Plain<float>,
    Plain<double>,
    Plain<std::string, ToSame<std::string>>,
    Plain<Color, ToColor>,
};
static_assert(std::size(PlainTypes) == int(TypeKind::Color) + 1);
constexpr PlainType TableType = Plain<Table, ToTable>;

const PlainType* FindPlain(TypeKind kind) {
    if (kind == TypeKind::Table) return &TableType;
    return kind <= TypeKind::Color ? &PlainTypes[int(kind)] : nullptr;
}

/// A dynamic value as tables carry it.
Value ToWritten(const Value& value) {
    if (const auto* number = value.If<std::int64_t>()) return std::to_string(*number);
    if (const auto* color = value.If<Color>()) return ColorExtensions::ColorToHex(*color);
    if (value.IsTable()) return JSONExtensions::ToJSONString(value).value();
    if (const auto* record = dynamic_cast<const Hashable*>(value.If<engine::Tracked>())) return record->ToHash(true);
    const auto* list = value.If<ValueList>();
    if (!list) return value;
    ValueList written;
    for (const Value& item : *list) written.push_back(ToWritten(item));
    return written;
}

Value ReadMemory(const Type& type, const void* from);
void WriteMemory(const Type& type, void* to, const Value& value);

Value ReadObject(const Type& type, const void* from) {
    const engine::Tracked* object = type.ReadObject(from);
    if (!object) return {};
    if (const auto* record = dynamic_cast<const Hashable*>(object)) return record->ToHash(true);
    if (const auto* field = dynamic_cast<const IHashableField*>(object)) return field->GetValue();
    ThrowUnsupported(type);
}

/// Its items are packed bits, without addresses.
bool IsPacked(const Type& type) { return &type == &engine::TypeOf<std::vector<bool>>(); }

Value ReadList(const Type& type, const void* from) {
    ValueList list;
    if (IsPacked(type)) {
        for (const bool flag : *static_cast<const std::vector<bool>*>(from)) list.push_back(flag);
        return list;
    }
    list.reserve(type.ListSize(from));
    for (std::size_t i = 0; i < type.ListSize(from); ++i)
        list.push_back(ReadMemory(*type.Element(), type.ListItem(const_cast<void*>(from), i)));
    return list;
}

Value ReadDictionary(const Type& type, const void* from) {
    Table table;
    type.ForEachDictionaryItem(
        from, [&](const std::string& key, const void* item) { table.Set(key, ReadMemory(*type.Element(), item)); });
    return table;
}

Value ReadMemory(const Type& type, const void* from) {
    if (const PlainType* plain = FindPlain(type.Kind())) return plain->read(from);
    switch (type.Kind()) {
        case TypeKind::Enum:
            return type.ReadEnum(from);
        case TypeKind::Value:
            return *static_cast<const Value*>(from);
        case TypeKind::List:
            return ReadList(type, from);
        case TypeKind::Dictionary:
            return ReadDictionary(type, from);
        case TypeKind::Class:
        case TypeKind::Shared:
            return ReadObject(type, from);
        default:
            ThrowUnsupported(type);
    }
}

void WriteObject(const Type& type, void* to, const Value& value) {
    const auto made = type.Kind() == TypeKind::Shared ? type.Element()->Create() : nullptr;
    engine::Tracked* object = made ? made.get() : type.ReadObject(to);
    if (auto* record = dynamic_cast<Hashable*>(object))
        record->FromHash(value.IsTable() || value.IsText() ? ToTable(value) : Table(), true);
    else if (auto* field = dynamic_cast<IHashableField*>(object))
        field->SetValue(value);
    else
        ThrowUnsupported(type);
    if (made) type.WriteObject(to, made.get(), made);
}

void WriteList(const Type& type, void* to, const ValueList& list) {
    if (IsPacked(type)) {
        for (const Value& item : list) static_cast<std::vector<bool>*>(to)->push_back(ToSame<bool>(item));
        return;
    }
    type.ListResize(to, list.size());
    for (std::size_t i = 0; i < list.size(); ++i) WriteMemory(*type.Element(), type.ListItem(to, i), list[i]);
}

void WriteDictionary(const Type& type, void* to, const Table& table) {
    for (const auto& [key, item] : table) WriteMemory(*type.Element(), type.DictionaryItem(to, key), item);
}

/// Lists, dictionaries and records must be new.
void WriteMemory(const Type& type, void* to, const Value& value) {
    if (const PlainType* plain = FindPlain(type.Kind())) return plain->write(to, value);
    switch (type.Kind()) {
        case TypeKind::Enum:
            return type.WriteEnum(to, value.IsNothing() ? 0 : ToEnumNumber(type, value));
        case TypeKind::Value:
            *static_cast<Value*>(to) = value;
            return;
        case TypeKind::List:
            return WriteList(type, to, value.IsNothing() ? ValueList() : ToSame<ValueList>(value));
        case TypeKind::Dictionary:
            return WriteDictionary(type, to, value.IsNothing() ? Table() : ToSame<Table>(value));
        case TypeKind::Class:
        case TypeKind::Shared:
            return WriteObject(type, to, value);
        default:
            ThrowUnsupported(type);
    }
}

}  // namespace

Value ReadMember(const engine::Member& member, const engine::Tracked& object) {
    void* owner = member.declaringType->Cast(const_cast<engine::Tracked*>(&object));
    if (member.address) return ReadMemory(*member.type, member.address(owner));
    if (!member.read) return {};
    const auto held = member.type->MakeDefault();
    void* value = held.get();
    member.read(owner, value);
    return ReadMemory(*member.type, value);
}

const IHashableField* FindTypedField(const engine::Member& member, const engine::Tracked& object) {
    if (member.type->Kind() != TypeKind::Class || !member.address) return nullptr;
    void* owner = member.declaringType->Cast(const_cast<engine::Tracked*>(&object));
    return dynamic_cast<const IHashableField*>(member.type->ReadObject(member.address(owner)));
}

Value ToWritten(const Type& type, const Value& value, CaseBehaviourType nameCase) {
    const TypeKind kind = type.Kind();
    const auto* list = value.If<ValueList>();
    const auto* table = value.If<Table>();
    if (kind == TypeKind::Class || kind == TypeKind::Shared) return table ? value : ToWritten(value);
    if (kind == TypeKind::Enum && value.IsInteger())
        return HashableCaseUtils::ApplyCase(nameCase, EnumExtensions::ToString(type, value.ToInt64()));
    if (kind == TypeKind::List && list) {
        ValueList written;
        for (const Value& item : *list) written.push_back(ToWritten(*type.Element(), item, nameCase));
        return written;
    }
    if (kind == TypeKind::Dictionary && table) {
        Table written;
        for (const auto& [key, item] : *table) written.Set(key, ToWritten(*type.Element(), item, nameCase));
        return written;
    }
    return ToWritten(value);
}

void WriteMember(const engine::Member& member, engine::Tracked& object, const Value& value) {
    void* owner = member.declaringType->Cast(&object);
    const TypeKind kind = member.type->Kind();
    const bool isWhole = kind != TypeKind::List && kind != TypeKind::Dictionary && kind != TypeKind::Class;
    if (member.address && isWhole) return WriteMemory(*member.type, member.address(owner), value);

    // Built apart from the member, so that a problem half-way leaves nothing half-filled.
    if (!member.write) throw engine::InvalidCastException("It can't be written");
    const auto held = member.type->MakeDefault();
    void* made = held.get();
    WriteMemory(*member.type, made, value);
    member.write(owner, made);
}

}  // namespace Kestrow::SDK::Serialization
