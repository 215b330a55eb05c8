#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/matrix.h"
#include "engine/math/vec.h"

namespace engine {

class Texture;

/// When a pixel is drawn, by its stencil value: the numbers are those of the parameter "_StencilComp".
enum class StencilTest { Off, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always };
/// What a drawn pixel does to its stencil value: the numbers are those of the parameter "_StencilOp".
enum class StencilWrite { Keep, Zero, Replace, Increment, Decrement };

struct StencilState {
    StencilTest test = StencilTest::Always;
    StencilWrite write = StencilWrite::Keep;
    std::uint8_t value = 0;

    bool operator==(const StencilState&) const = default;
};

/// Named values for a shader. Names keep their case. Materials have one, and an object that wants other values than
/// its shared material has a small one of its own.
class MaterialParameters {
public:
    using ParameterValue = std::variant<float, Vec4, Color, Matrix, std::shared_ptr<const Texture>>;

    void Set(std::string_view name, ParameterValue value);
    void Remove(std::string_view name);
    void Clear() { entries_.clear(); }

    /// None when it was not set, or holds another kind.
    template <class T>
    const T* Find(std::string_view name) const {
        const ParameterValue* value = FindValue(name);
        return value ? std::get_if<T>(value) : nullptr;
    }
    const ParameterValue* FindValue(std::string_view name) const;
    bool IsEmpty() const { return entries_.empty(); }

    bool operator==(const MaterialParameters&) const = default;

private:
    struct Entry {
        std::string name;
        ParameterValue value;
        bool operator==(const Entry&) const = default;
    };

    std::vector<Entry> entries_;
};

}  // namespace engine
