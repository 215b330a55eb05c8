#include "engine/scene/field_reader.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "engine/app/application.h"
#include "engine/assets/asset_library.h"
#include "engine/types/type_of.h"

namespace engine {
namespace {

/// Reads [1, 2] into up to `most` numbers; 0 when it is something else.
std::size_t ReadNumbers(const Value& value, float* numbers, std::size_t most) {
    const auto* list = value.If<ValueList>();
    if (!list || list->size() > most) return 0;
    for (std::size_t i = 0; i < list->size(); ++i) {
        if (!(*list)[i].IsNumber()) return 0;
        numbers[i] = float((*list)[i].ToDouble());
    }
    return list->size();
}

bool ReadColor(const Value& value, Color& color) {
    if (const auto* text = value.If<std::string>()) {
        if ((text->size() != 7 && text->size() != 9) || (*text)[0] != '#') return false;
        std::uint32_t bits = 0;
        const auto end = std::from_chars(text->data() + 1, text->data() + text->size(), bits, 16);
        if (end.ptr != text->data() + text->size()) return false;
        color = text->size() == 7 ? Color::Hex(bits) : Color::Hex(bits >> 8, float(bits & 255) / 255.f);
        return true;
    }
    float parts[4] = {0, 0, 0, 1};
    if (ReadNumbers(value, parts, 4) < 3) return false;
    color = {parts[0], parts[1], parts[2], parts[3]};
    return true;
}

template <class T>
bool ReadInteger(const Value& value, void* field) {
    if (!value.IsInteger()) return false;
    const std::int64_t number = value.ToInt64();
    if constexpr (!std::is_same_v<T, std::uint64_t>)
        if (number < std::int64_t(std::numeric_limits<T>::min()) ||
            number > std::int64_t(std::numeric_limits<T>::max()))
            return false;
    *static_cast<T*>(field) = T(number);
    return true;
}

bool ReadEnum(const Type& type, void* field, const Value& value) {
    if (value.IsInteger()) {
        type.WriteEnum(field, value.ToInt64());
        return true;
    }
    const auto* text = value.If<std::string>();
    for (const EnumValue& known : type.EnumValues()) {
        if (!text || known.name != *text) continue;
        type.WriteEnum(field, known.number);
        return true;
    }
    return false;
}

/// One plain value; lists, classes and references are the reader's.
bool ReadPlain(const Type& type, void* field, const Value& value) {
    switch (type.Kind()) {
        case TypeKind::Bool:
            if (const bool* flag = value.If<bool>()) *static_cast<bool*>(field) = *flag;
            return value.If<bool>();
        case TypeKind::Int8:
            return ReadInteger<std::int8_t>(value, field);
        case TypeKind::UInt8:
            return ReadInteger<std::uint8_t>(value, field);
        case TypeKind::Int16:
            return ReadInteger<std::int16_t>(value, field);
        case TypeKind::UInt16:
            return ReadInteger<std::uint16_t>(value, field);
        case TypeKind::Int32:
            return ReadInteger<std::int32_t>(value, field);
        case TypeKind::UInt32:
            return ReadInteger<std::uint32_t>(value, field);
        case TypeKind::Int64:
            return ReadInteger<std::int64_t>(value, field);
        case TypeKind::UInt64:
            return ReadInteger<std::uint64_t>(value, field);
        case TypeKind::Float:
            *static_cast<float*>(field) = float(value.ToDouble());
            return value.IsNumber();
        case TypeKind::Double:
            *static_cast<double*>(field) = value.ToDouble();
            return value.IsNumber();
        case TypeKind::Text:
            if (const auto* text = value.If<std::string>()) *static_cast<std::string*>(field) = *text;
            return value.IsText();
        case TypeKind::Color:
            return ReadColor(value, *static_cast<Color*>(field));
        case TypeKind::Vec2:
            return ReadNumbers(value, &static_cast<Vec2*>(field)->x, 2) == 2;
        case TypeKind::Vec3:
            return ReadNumbers(value, &static_cast<Vec3*>(field)->x, 3) >= 2;
        case TypeKind::Rotation: {
            float angles[3] = {};
            if (value.IsNumber())
                angles[2] = float(value.ToDouble());
            else if (ReadNumbers(value, angles, 3) != 3)
                return false;
            *static_cast<Rotation*>(field) = Rotation::FromEuler({angles[0], angles[1], angles[2]});
            return true;
        }
        case TypeKind::Enum:
            return ReadEnum(type, field, value);
        case TypeKind::Value:
            *static_cast<Value*>(field) = value;
            return true;
        case TypeKind::Table:
            if (const auto* table = value.If<Table>()) *static_cast<Table*>(field) = *table;
            return value.IsTable();
        default:
            return false;
    }
}

}  // namespace

bool FieldReader::Fail(const std::string& where, const std::string& problem) {
    report_(where, problem);
    return false;
}

void FieldReader::ReadMembers(const Type& type, Tracked& object, const Table& values, const std::string& where,
                              std::initializer_list<std::string_view> skip) {
    owner_ = &object;
    for (const auto& [name, value] : values) {
        if (std::find(skip.begin(), skip.end(), name) != skip.end()) continue;
        const std::string field = where + "." + name;
        if (const Member* member = type.FindMember(name))
            ReadMember(*member, member->declaringType->Cast(&object), value, field);
        else
            Fail(field, "'" + type.Name() + "' has no such field");
    }
}

bool FieldReader::ReadMember(const Member& member, void* object, const Value& value, const std::string& where) {
    if (member.address) return Read(*member.type, member.address(object), value, where);
    if (!member.write || !member.type->CanCopy()) return Fail(where, "it can't be written");
    const auto held = member.type->MakeDefault();
    void* target = held.get();
    if (!Read(*member.type, target, value, where)) return false;
    member.write(object, target);
    return true;
}

bool FieldReader::ReadClass(const Type& type, void* object, const Table& values, const std::string& where) {
    bool right = true;
    for (const auto& [name, value] : values) {
        const Member* member = type.FindMember(name);
        if (!member || member->declaringType != &type)
            right = Fail(where + "." + name, "'" + type.Name() + "' has no such field");
        else
            right = ReadMember(*member, object, value, where + "." + name) && right;
    }
    return right;
}

bool FieldReader::Read(const Type& type, void* field, const Value& value, const std::string& where) {
    switch (type.Kind()) {
        case TypeKind::List: {
            const auto* list = value.If<ValueList>();
            if (!list) return Fail(where, "expected a list");
            type.ListResize(field, list->size());
            for (std::size_t i = 0; i < list->size(); ++i)
                if (!Read(*type.Element(), type.ListItem(field, i), (*list)[i], where + "[" + std::to_string(i) + "]"))
                    return false;
            return true;
        }
        case TypeKind::Dictionary: {
            const auto* table = value.If<Table>();
            if (!table) return Fail(where, "expected an object");
            type.DictionaryClear(field);
            for (const auto& [key, item] : *table)
                if (!Read(*type.Element(), type.DictionaryItem(field, key), item, where + "." + key)) return false;
            return true;
        }
        case TypeKind::Class: {
            const auto* table = value.If<Table>();
            return table ? ReadClass(type, field, *table, where) : Fail(where, "expected an object");
        }
        case TypeKind::Ref: {
            const auto* path = value.If<std::string>();
            if (!path) return Fail(where, "expected the path of an object");
            references_.push_back({owner_, &type, field, *path, where});
            return true;
        }
        case TypeKind::Shared: {
            const auto* path = value.If<std::string>();
            if (!path) return Fail(where, "expected the path of an asset");
            const auto asset = Application::Current().Assets().Load(*type.Element(), *path);
            if (!asset) return Fail(where, "there is no " + type.Element()->Name() + " '" + *path + "'");
            return type.WriteObject(field, asset.get(), asset);
        }
        default:
            if (ReadPlain(type, field, value)) return true;
            return Fail(where, "the value doesn't fit the type " + type.Name());
    }
}

void FieldReader::Connect(const Find& find) {
    for (const Reference& reference : references_) {
        Tracked* object = find(*reference.owner, reference.path, *reference.type->Element());
        if (!object || !reference.type->WriteObject(reference.field, object))
            Fail(reference.where, "there is no " + reference.type->Element()->Name() + " at '" + reference.path + "'");
    }
    references_.clear();
}

}  // namespace engine
