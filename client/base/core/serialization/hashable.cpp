#include "client/base/core/serialization/hashable.h"

#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/serialization/i_hashable_field.h"
#include "client/base/core/serialization/record_class.h"
#include "client/base/core/serialization/record_value.h"
#include "client/base/core/serialization/serialization_logger.h"
#include "client/base/util/engine/color_extensions.h"
#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/culture/composite_format.h"

namespace Kestrow::SDK::Serialization {
namespace {

using namespace Extensions;
using engine::Color;
using engine::Table;
using engine::Value;

constexpr const char* Hidden = "<hidden>";

/// The value that the pieces of a key lead to, or none.
const Value* FindPath(const Table& hash, const std::vector<std::string>& path) {
    const Value* value = nullptr;
    const Table* table = &hash;
    for (const std::string& piece : path) {
        value = table ? table->Find(piece) : nullptr;
        if (!value) return nullptr;
        table = value->If<Table>();
    }
    return value;
}

void StorePath(Table& hash, const std::vector<std::string>& path, Value value) {
    Table* table = &hash;
    for (std::size_t i = 0; i + 1 < path.size(); ++i) {
        Value& inner = (*table)[path[i]];
        if (inner.IsNothing()) inner = Table();
        table = inner.If<Table>();
        if (!table) throw engine::EngineException("The key '" + path[i] + "' holds a value and other keys");
    }
    if (!table->Add(path.back(), std::move(value)))
        throw engine::EngineException("The key '" + path.back() + "' occurs twice");
}

/// Empty texts and tables say nothing that a missing entry doesn't say.
bool IsValid(const Value& value) {
    if (const auto* text = value.If<std::string>()) return !text->empty();
    if (const auto* table = value.If<Table>()) return !table->IsEmpty();
    return true;
}

bool IsChanged(const RecordField& field, const Value& value) {
    // A record says itself what has changed; a typed field is always written, even when it holds nothing.
    const engine::TypeKind kind = field.member->type->Kind();
    if (kind == engine::TypeKind::Class) return true;
    if (value.IsNothing()) return false;
    if (kind == engine::TypeKind::Shared) return true;
    if (const auto* list = value.If<engine::ValueList>(); list && !field.defaultValue.IsList()) return !list->empty();
    const auto* declaredColor = field.defaultValue.If<std::string>();
    if (const auto* color = value.If<Color>(); color && declaredColor && !declaredColor->empty()) {
        const Color declared = ColorExtensions::HexToColor(*declaredColor, *color);
        return !ColorExtensions::EqualBytes(declared, *color);
    }
    return !(value == field.defaultValue);
}

template <class Read>
Value ReadOr(const Value& defaultValue, const Read& read) {
    try {
        return read();
    } catch (const std::exception& error) {
        engine::LogWarning(std::string("Failed to get a value! ") + error.what());
        return defaultValue;
    }
}

}  // namespace

std::shared_ptr<Hashable> Hashable::CreateOrNull(const engine::Type& recordClass, const Table& hash, bool dataOnly) {
    auto record = std::dynamic_pointer_cast<Hashable>(recordClass.Create());
    if (record) record->FromHash(hash, dataOnly);
    return record;
}

Table Hashable::ToHash(bool dataOnly, bool withDefaults) const {
    PreHash();
    Table data;
    std::exception_ptr failure;
    try {
        WriteFields(data, withDefaults);
    } catch (...) {
        failure = std::current_exception();
    }
    const std::string name = dataOnly ? "" : Name();
    Table finished = PostHash(dataOnly, name.empty() ? std::move(data) : Table{{name, std::move(data)}});
    if (failure) std::rethrow_exception(failure);
    return finished;
}

void Hashable::WriteFields(Table& data, bool withDefaults) const {
    const RecordClass& record = RecordClass::Of(GetRecordType());
    const bool isAuthoring = engine::Application::Exists() && !engine::Application::IsPlaying();
    for (const RecordField& field : record.Fields()) {
        if (field.isEditorOnly || field.path.empty()) continue;
        const auto* typed = isAuthoring ? FindTypedField(*field.member, *this) : nullptr;
        if (typed && !typed->ForceSerialize()) continue;
        const Value value = GetValue(field);
        if (!withDefaults && !IsChanged(field, value)) continue;
        Value written = GetWritten(field, value);
        if (IsValid(written)) StorePath(data, field.path, std::move(written));
    }
}

Value Hashable::GetValue(const RecordField& field) const {
    return ReadOr(field.defaultValue, [&] { return ReadMember(*field.member, *this); });
}

Value Hashable::GetWritten(const RecordField& field, const Value& value) const {
    return ReadOr(field.defaultValue, [&] { return ToWritten(*field.member->type, value, CaseBehaviour()); });
}

void Hashable::FromHash(const Table& hash, bool dataOnly) {
    const std::string name = dataOnly ? "" : Name();
    const Table data = name.empty() ? hash : HashtableExtensions::GetHash(hash, name);
    for (const RecordField& field : GetFields()) {
        if (field.isEditorOnly) continue;
        const Value* value = FindPath(data, field.path);
        SetValue(field, value ? *value : field.defaultValue);
    }
}

void Hashable::ResetDefaults() {
    for (const RecordField& field : GetFields()) SetValue(field, field.defaultValue);
}

void Hashable::SetValue(const RecordField& field, const Value& value) {
    try {
        WriteMember(*field.member, *this, value);
    } catch (const std::exception& error) {
        // The error may repeat the value.
        Diagnostics::SerializationLogger::Hashable().Error()(
            "Failed to set value {0} into member {1} of {2}. Error: {3}", field.isSecret ? Hidden : value,
            field.member->name, GetRecordType().Name(), field.isSecret ? Hidden : error.what());
    }
}

std::string Hashable::Name() const { return name_.empty() ? RecordClass::Of(GetRecordType()).Name() : name_; }
CaseBehaviourType Hashable::CaseBehaviour() const { return RecordClass::Of(GetRecordType()).CaseBehaviour(); }
const std::vector<RecordField>& Hashable::GetFields() const { return RecordClass::Of(GetRecordType()).Fields(); }

std::string Hashable::GetDump() const {
    const engine::Culture culture = engine::Culture::Invariant();
    std::string dump = "Hashable [" + Name() + "]:\n";
    for (const RecordField& field : GetFields())
        dump += engine::FormatText(
            culture, " - [{0}] key({1}) type({2}) value({3})\n",
            {field.member->name, HashableCaseUtils::ApplyCase(CaseBehaviour(), field.key), field.member->type->Name(),
             field.isSecret ? Hidden : GetWritten(field, GetValue(field))});
    return dump;
}

Table Hashable::ToTable(const Value& value) {
    if (value.IsNothing()) return {};
    return ConvertValue<Table>(value);
}

}  // namespace Kestrow::SDK::Serialization
