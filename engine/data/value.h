#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/math/color.h"

namespace engine {

class Tracked;
class Value;

using ValueList = std::vector<Value>;

/// Text keys with values, in order of insertion. Keys compare exactly.
/// Copies are cheap: they share their entries until one of them is changed.
class Table {
public:
    using Entry = std::pair<std::string, Value>;

    Table() = default;
    Table(std::initializer_list<Entry> entries);

    std::size_t Size() const;
    bool IsEmpty() const { return Size() == 0; }
    bool Contains(std::string_view key) const { return Find(key) != nullptr; }

    /// None when the key is absent; an entry that holds nothing is present.
    const Value* Find(std::string_view key) const;
    Value* Find(std::string_view key);
    /// The value under the key, or an empty one.
    const Value& operator[](std::string_view key) const;
    /// Adds an empty value when the key is absent.
    Value& operator[](std::string_view key);

    /// Replaces a present value in its place, appends a new one.
    void Set(std::string_view key, Value value);
    /// False, and no change, when the key is present.
    bool Add(std::string_view key, Value value);
    bool Remove(std::string_view key);
    void Clear() { data_.reset(); }

    /// In order of insertion, for reading.
    const Entry* begin() const;
    const Entry* end() const;

    /// Equal entries, in whatever order.
    friend bool operator==(const Table& a, const Table& b);

private:
    struct Data;
    /// The entries, no longer shared with other tables.
    Data& Own();

    std::shared_ptr<Data> data_;
};

/// What tables, lists and JSON carry. Keeps the exact kind it was given: the integer 0 is not the float 0.
/// Copies are cheap: lists and tables are shared until one side is changed.
class Value {
public:
    enum class Kind {
        Nothing,
        Bool,
        Int8,
        UInt8,
        Int16,
        UInt16,
        Int32,
        UInt32,
        Int64,
        UInt64,
        Float,
        Double,
        Text,
        Color,
        List,
        Table,
        Object
    };

    // Defined in value.cpp: what a variant of seventeen kinds needs is compiled once.
    Value() noexcept;
    Value(const Value& other);
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;
    ~Value();

    Value(std::nullptr_t);
    Value(bool v);
    Value(std::int8_t v);
    Value(std::uint8_t v);
    Value(std::int16_t v);
    Value(std::uint16_t v);
    Value(std::int32_t v);
    Value(std::uint32_t v);
    Value(std::int64_t v);
    Value(std::uint64_t v);
    Value(long long v);
    Value(float v);
    Value(double v);
    Value(const char* text);
    Value(std::string_view text);
    Value(std::string text);
    Value(const engine::Color& color);
    Value(ValueList list);
    Value(Table table);
    /// A record or another object of the program, shared with whoever else holds it.
    Value(std::shared_ptr<Tracked> object);
    template <class T>
    Value(const T*) = delete;  // a pointer would silently become true

    Kind GetKind() const { return Kind(data_.index()); }
    bool IsNothing() const { return GetKind() == Kind::Nothing; }
    bool IsText() const { return GetKind() == Kind::Text; }
    bool IsList() const { return GetKind() == Kind::List; }
    bool IsTable() const { return GetKind() == Kind::Table; }
    bool IsInteger() const { return GetKind() >= Kind::Int8 && GetKind() <= Kind::UInt64; }
    bool IsNumber() const { return GetKind() >= Kind::Int8 && GetKind() <= Kind::Double; }

    /// The value itself when it is exactly of this kind, else nothing: `if (auto* text = value.If<std::string>())`.
    template <class T>
    const T* If() const;
    template <class T>
    T* If() {
        return const_cast<T*>(PrepareChange<T>());
    }

    /// Any number as a double, 0 for anything else.
    double ToDouble() const;
    /// Any number as an integer, cut towards zero and kept within range; 0 for anything else.
    std::int64_t ToInt64() const;

    friend bool operator==(const Value& a, const Value& b);

private:
    template <class T>
    const T* PrepareChange();

    std::variant<std::monostate, bool, std::int8_t, std::uint8_t, std::int16_t, std::uint16_t, std::int32_t,
                 std::uint32_t, std::int64_t, std::uint64_t, float, double, std::string, engine::Color,
                 std::shared_ptr<ValueList>, Table, std::shared_ptr<Tracked>>
        data_;
};

template <class T>
const T* Value::If() const {
    if constexpr (std::is_same_v<T, ValueList> || std::is_same_v<T, Tracked>) {
        const auto* held = std::get_if<std::shared_ptr<T>>(&data_);
        return held ? held->get() : nullptr;
    } else {
        return std::get_if<T>(&data_);
    }
}

template <class T>
const T* Value::PrepareChange() {
    if constexpr (std::is_same_v<T, ValueList>) {
        auto* held = std::get_if<std::shared_ptr<ValueList>>(&data_);
        if (held && held->use_count() > 1) *held = std::make_shared<ValueList>(**held);
    }
    return std::as_const(*this).template If<T>();
}

}  // namespace engine
