#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/errors.h"

namespace engine {

class GameServerArray;
class GameServerObject;
class GameServerValue;
class Value;
struct GameServerEntry;

/// The reads that objects (by key) and arrays (by index) share. They want the exact stored type: an int is not a long,
/// and a typed array of ints is not an array that holds ints.
template <class Container, class Key>
class GameServerReads {
public:
    /// The value when it is there and has this type, else nothing. Valid until the container changes or goes.
    template <class T>
    const T* Find(Key key) const {
        const auto* value = static_cast<const Container*>(this)->FindValue(key);
        return value ? value->template If<T>() : nullptr;
    }

    /// The value, or an InvalidCastException when it is missing or of another type.
    template <class T>
    const T& Get(Key key) const {
        if (const T* value = Find<T>(key)) return *value;
        throw InvalidCastException("The game server's data holds no such value of this type");
    }

    bool GetBool(Key key) const { return Get<bool>(key); }
    std::uint8_t GetByte(Key key) const { return Get<std::uint8_t>(key); }
    std::int16_t GetShort(Key key) const { return Get<std::int16_t>(key); }
    std::int32_t GetInt(Key key) const { return Get<std::int32_t>(key); }
    std::int64_t GetLong(Key key) const { return Get<std::int64_t>(key); }
    float GetFloat(Key key) const { return Get<float>(key); }
    double GetDouble(Key key) const { return Get<double>(key); }
    const std::string& GetString(Key key) const { return Get<std::string>(key); }
    GameServerArray GetArray(Key key) const;
    GameServerObject GetObject(Key key) const;
};

/// Values in a row, each with a type of its own. Copies share their content until one of them changes.
///
/// `GameServerArray()` is empty, `GameServerArray(nullptr)` is none: reads find nothing in either. An array and its
/// copies belong to one thread.
class GameServerArray : public GameServerReads<GameServerArray, std::size_t> {
public:
    GameServerArray();
    GameServerArray(std::nullptr_t) {}

    /// `GameServerArray::Of(1, true, "text")`
    template <class... Values>
    static GameServerArray Of(Values&&... values) {
        GameServerArray made;
        (made.Add(std::forward<Values>(values)), ...);
        return made;
    }

    explicit operator bool() const { return items_ != nullptr; }
    std::size_t Size() const;
    bool IsEmpty() const { return Size() == 0; }

    const GameServerValue* FindValue(std::size_t index) const;
    const GameServerValue* begin() const;
    const GameServerValue* end() const;

    GameServerArray& Add(GameServerValue value);

    /// Text for people: a line for each value, with its type.
    std::string Dump() const;
    std::string ToJson() const;

    friend bool operator==(const GameServerArray& a, const GameServerArray& b);

private:
    friend class GameServerCodec;
    explicit GameServerArray(std::vector<GameServerValue> items);

    std::shared_ptr<std::vector<GameServerValue>> items_;
};

/// What the game server sends and receives: keys with values of exact types, in order of insertion. Copies share their
/// content until one of them changes, so pass and keep them by value.
///
///     GameServerObject({{"mode", "tandrelLudo"}, {"prize", std::int64_t(500)}, {"pairs", false}})
///
/// `GameServerObject()` is empty, `GameServerObject(nullptr)` is none: reads find nothing in either. An object and its
/// copies belong to one thread.
class GameServerObject : public GameServerReads<GameServerObject, std::string_view> {
public:
    GameServerObject();
    GameServerObject(std::nullptr_t) {}
    GameServerObject(std::initializer_list<GameServerEntry> entries);

    explicit operator bool() const { return entries_ != nullptr; }
    std::size_t Size() const;
    bool IsEmpty() const { return Size() == 0; }
    bool ContainsKey(std::string_view key) const { return FindValue(key) != nullptr; }

    const GameServerValue* FindValue(std::string_view key) const;
    const GameServerEntry* begin() const;
    const GameServerEntry* end() const;

    /// Stores the value with the type that it has in the call. A key that exists keeps its place.
    GameServerObject& Put(std::string_view key, GameServerValue value);

    /// Text for people: a line for each value, with its type.
    std::string Dump() const;
    std::string ToJson() const;

    /// Equal entries, in whatever order.
    friend bool operator==(const GameServerObject& a, const GameServerObject& b);

private:
    friend class GameServerCodec;
    explicit GameServerObject(std::vector<GameServerEntry> entries);

    std::shared_ptr<std::vector<GameServerEntry>> entries_;
};

/// One value with the exact type it was given. There are no other integers than those below: cast to the one you mean.
class GameServerValue {
public:
    enum class Kind : std::uint8_t {
        Null,
        Bool,
        Byte,
        Short,
        Int,
        Long,
        Float,
        Double,
        Text,
        BoolArray,
        ByteArray,
        ShortArray,
        IntArray,
        LongArray,
        FloatArray,
        DoubleArray,
        TextArray,
        Array,
        Object
    };

    // Defined in game_server_object.cpp: what a variant of nineteen kinds needs is compiled once.
    GameServerValue() noexcept;
    GameServerValue(const GameServerValue& other);
    GameServerValue(GameServerValue&& other) noexcept;
    GameServerValue& operator=(const GameServerValue& other);
    GameServerValue& operator=(GameServerValue&& other) noexcept;
    ~GameServerValue();

    GameServerValue(std::nullptr_t);
    GameServerValue(bool v);
    GameServerValue(std::uint8_t v);
    GameServerValue(std::int16_t v);
    GameServerValue(std::int32_t v);
    GameServerValue(std::int64_t v);
    GameServerValue(long long v);
    GameServerValue(float v);
    GameServerValue(double v);
    GameServerValue(const char* text);
    GameServerValue(std::string_view text);
    GameServerValue(std::string text);
    /// A typed array: of bool, the numbers above or std::string.
    template <class T>
    GameServerValue(std::vector<T> typedArray);
    /// None is stored as null.
    GameServerValue(GameServerArray array);
    GameServerValue(GameServerObject object);
    template <class T>
    GameServerValue(const T*) = delete;  // a pointer would silently become true

    Kind GetKind() const { return Kind(data_.index()); }
    bool IsNull() const { return GetKind() == Kind::Null; }

    /// The value itself when it has exactly this type, else nothing: `if (auto* text = value.If<std::string>())`.
    template <class T>
    const T* If() const {
        return std::get_if<T>(&data_);
    }

    /// Calls the visitor with the value itself, std::monostate for null.
    template <class Visitor>
    decltype(auto) Visit(Visitor&& visitor) const {
        return std::visit(std::forward<Visitor>(visitor), data_);
    }

    /// The same as a dynamic value: objects become tables, arrays of both sorts lists, infinite numbers nothing.
    Value ToValue() const;
    std::string ToJson() const;

    friend bool operator==(const GameServerValue& a, const GameServerValue& b);

private:
    friend class GameServerCodec;

    std::variant<std::monostate, bool, std::uint8_t, std::int16_t, std::int32_t, std::int64_t, float, double,
                 std::string, std::vector<bool>, std::vector<std::uint8_t>, std::vector<std::int16_t>,
                 std::vector<std::int32_t>, std::vector<std::int64_t>, std::vector<float>, std::vector<double>,
                 std::vector<std::string>, GameServerArray, GameServerObject>
        data_;
};

struct GameServerEntry {
    std::string key;
    GameServerValue value;

    friend bool operator==(const GameServerEntry&, const GameServerEntry&) = default;
};

template <class Container, class Key>
GameServerArray GameServerReads<Container, Key>::GetArray(Key key) const {
    return Get<GameServerArray>(key);
}

template <class Container, class Key>
GameServerObject GameServerReads<Container, Key>::GetObject(Key key) const {
    return Get<GameServerObject>(key);
}

}  // namespace engine
