#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/serialization/hashable.h"
#include "client/base/core/serialization/i_hashable_field.h"

namespace Kestrow::SDK::Serialization {

template <class T>
concept ListOfItems = requires {
    requires std::same_as<T, std::vector<typename T::value_type>>;
};

/// A member that is written whatever its default: the switch of a provider that must be in the file even when it is on
/// anyway. It reads values of exactly its own type: JSON, whose numbers are 64-bit floats, can't fill a
/// HashableFieldInt.
template <class T>
class TypedField : public IHashableField {
public:
    TypedField() = default;
    TypedField(T value) : Field(std::move(value)) {}

    bool ForceSerialize() const override { return Override; }
    engine::Value GetValue() const override { return ToValue(Field); }
    void SetValue(const engine::Value& value) override { Field = FromValue<T>(value); }

    T Field{};
    bool Override = false;  ///< set by authoring tools alone

private:
    template <class Held>
    static engine::Value ToValue(const Held& held) {
        if constexpr (ListOfItems<Held>) {
            engine::ValueList list;
            for (const typename Held::value_type& item : held) list.push_back(ToValue(item));
            return list;
        } else {
            return engine::Value(held);
        }
    }

    template <class Held>
    static Held FromValue(const engine::Value& value) {
        if (!std::is_arithmetic_v<Held> && value.IsNothing()) return Held();
        if constexpr (ListOfItems<Held>) {
            Held items;
            for (const engine::Value& item : Same<engine::ValueList>(value))
                items.push_back(FromValue<typename Held::value_type>(item));
            return items;
        } else if constexpr (std::same_as<Held, std::shared_ptr<Hashable>>) {
            if (auto record = std::dynamic_pointer_cast<Hashable>(Same<std::shared_ptr<engine::Tracked>>(value)))
                return record;
            throw engine::InvalidCastException("It is no record");
        } else {
            return Same<Held>(value);
        }
    }

    template <class Held>
    static const Held& Same(const engine::Value& value) {
        if (const Held* same = value.If<Held>()) return *same;
        throw engine::InvalidCastException("It is of another type");
    }
};

using HashableFieldBool = TypedField<bool>;
using HashableFieldBoolArray = TypedField<std::vector<bool>>;
using HashableFieldInt = TypedField<std::int32_t>;
using HashableFieldIntArray = TypedField<std::vector<std::int32_t>>;
using HashableFieldLong = TypedField<std::int64_t>;
using HashableFieldLongArray = TypedField<std::vector<std::int64_t>>;
using HashableFieldFloat = TypedField<float>;
using HashableFieldFloatArray = TypedField<std::vector<float>>;
using HashableFieldString = TypedField<std::string>;
using HashableFieldStringArray = TypedField<std::vector<std::string>>;
using HashableFieldHashable = TypedField<std::shared_ptr<Hashable>>;
using HashableFieldHashableArray = TypedField<std::vector<std::shared_ptr<Hashable>>>;

}  // namespace Kestrow::SDK::Serialization
