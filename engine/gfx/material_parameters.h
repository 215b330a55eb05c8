#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/matrix.h"
#include "engine/math/vec.h"

namespace engine {

class Texture;

/// Named values for a shader. Names keep their case. Materials have one, and an object that wants other values than
/// its shared material has a small one of its own.
///
/// The draw list itself reads four of them, whatever the shader:
///     _Stencil      value to compare with and to write, 0 to 255
///     _StencilComp  draw only where the stencil's value compares: 1 never, 2 less, 3 equal, 4 less or equal, 5
///     greater,
///                   6 not equal, 7 greater or equal, 8 always
///     _StencilOp    what drawn pixels do to the stencil: 0 keep, 1 zero, 2 replace, 3 increase, 4 decrease
///     _ColorMask    0 draws into the stencil alone
class MaterialParameters {
public:
    using Value = std::variant<float, Vec4, Matrix, std::shared_ptr<const Texture>>;

    void Set(std::string_view name, float value) { Store(name, value); }
    void Set(std::string_view name, const Vec4& value) { Store(name, value); }
    void Set(std::string_view name, const Color& value) { Store(name, Vec4{value.r, value.g, value.b, value.a}); }
    void Set(std::string_view name, const Matrix& value) { Store(name, value); }
    void Set(std::string_view name, std::shared_ptr<const Texture> value) { Store(name, std::move(value)); }
    void Remove(std::string_view name);
    void Clear() { entries_.clear(); }

    /// None when it was not set.
    const Value* Find(std::string_view name) const;
    /// None when it was not set, or holds another kind.
    template <class T>
    const T* Find(std::string_view name) const {
        const Value* value = Find(name);
        return value ? std::get_if<T>(value) : nullptr;
    }
    std::optional<Color> FindColor(std::string_view name) const;
    bool IsEmpty() const { return entries_.empty(); }

    bool operator==(const MaterialParameters&) const = default;

private:
    struct Entry {
        std::string name;
        Value value;

        bool operator==(const Entry&) const = default;
    };

    void Store(std::string_view name, Value value);

    std::vector<Entry> entries_;
};

}  // namespace engine
