#pragma once

#include <cmath>

#include "client/base/core/extensions/value_conversion.h"
#include "client/base/core/react/rx_property.h"

namespace Kestrow::SDK::React {

/// Brings what the backend's JSON says into the reactive properties of a record.
class JsonToRxConverter {
public:
    /// Sets the property from a number, a text or a truth value; its observers hear of a change. False, and nothing
    /// happens, for anything else. Throws an engine::InvalidCastException when the property is of another kind; a whole
    /// number fits a property with a fraction, but not the other way round.
    template <class T>
    static bool Read(const engine::Value& token, RxProperty<T>& property) {
        if (!token.IsNumber() && !token.IsText() && !token.If<bool>()) return false;
        constexpr bool takesNumbers = std::is_arithmetic_v<T> && !std::is_same_v<T, bool>;
        const bool losesFraction =
            std::is_integral_v<T> && token.IsNumber() && std::trunc(token.ToDouble()) != token.ToDouble();
        if (token.IsNumber() ? !takesNumbers || losesFraction : !token.If<T>())
            Extensions::ThrowInvalidCast(token, "a reactive property of another kind");
        property.SetValue(Extensions::ConvertValue<T>(token));
        return true;
    }
};

}  // namespace Kestrow::SDK::React
