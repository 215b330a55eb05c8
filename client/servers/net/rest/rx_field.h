#pragma once

#include "client/base/core/react/json_to_rx_converter.h"
#include "client/base/core/serialization/i_hashable_field.h"

namespace KestrowLib {

/// A value of a backend record that goes on changing: screens observe it, and hear of whatever comes into the record,
/// also when a newer one is assigned to the whole of it.
///   struct PetLevel : BackendRecord<PetLevel> { RxField<std::int64_t> Level; … };
template <class T>
class RxField : public Kestrow::SDK::React::RxProperty<T>, public Kestrow::SDK::Serialization::IHashableField {
public:
    using Property = Kestrow::SDK::React::RxProperty<T>;

    RxField() = default;
    explicit RxField(T initialValue) : Property(std::move(initialValue)) {}
    RxField(const RxField&) = default;
    RxField& operator=(const RxField& other) {
        Property::SetValue(other.Value());
        return *this;
    }

    using Property::SetValue;
    bool ForceSerialize() const override { return false; }
    engine::Value GetValue() const override { return this->Value(); }
    void SetValue(const engine::Value& value) override {
        // Tables carry long numbers as texts: so do the defaults of a record.
        const bool isWrittenNumber = value.IsText() && std::is_arithmetic_v<T>;
        if (isWrittenNumber)
            Property::SetValue(Kestrow::SDK::Extensions::ConvertValue<T>(value));
        else if (!Kestrow::SDK::React::JsonToRxConverter::Read<T>(value, *this))
            Property::SetValue(T());
    }
};

}  // namespace KestrowLib
