#include "engine/net/game_server_object.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <concepts>

#include "engine/data/json.h"
#include "engine/data/value.h"

namespace engine {

namespace {

template <class T>
concept DumpedNumber = std::is_arithmetic_v<T> && !std::same_as<T, bool>;

/// The content of an empty container: not counted and never changed, so it costs no allocation.
template <class Item>
std::shared_ptr<std::vector<Item>> NoItems() {
    static std::vector<Item> items;
    return {std::shared_ptr<void>(), &items};
}

/// The content for a change: a copy of its own unless nobody else holds it.
template <class Item>
std::vector<Item>& Own(std::shared_ptr<std::vector<Item>>& items) {
    if (!items) items = NoItems<Item>();
    if (items.use_count() != 1) items = std::make_shared<std::vector<Item>>(*items);
    return *items;
}

// Text for people, one overload for each sort of value

constexpr std::array KindNames = {"null",    "bool",     "byte",   "short",  "int",     "long",  "float",
                                  "double",  "text",     "bool[]", "byte[]", "short[]", "int[]", "long[]",
                                  "float[]", "double[]", "text[]", "array",  "object"};

void DumpLine(std::string& out, std::string_view name, const GameServerValue& value, int indent);

void DumpContent(std::string&, std::monostate, int) {}
void DumpContent(std::string& out, bool v, int) { out += v ? " true" : " false"; }
void DumpContent(std::string& out, const std::string& text, int) { AppendJsonText(out += ' ', text); }
void DumpContent(std::string& out, DumpedNumber auto number, int) {
    std::array<char, 32> digits;
    const auto end = std::to_chars(digits.data(), digits.data() + digits.size(), number).ptr;
    out.append(" ").append(digits.data(), end);
}
template <class T>
void DumpContent(std::string& out, const std::vector<T>& items, int indent) {
    for (const T& item : items) DumpContent(out, item, indent);
}
void DumpContent(std::string& out, const GameServerArray& array, int indent) {
    std::size_t index = 0;
    for (const auto& item : array) DumpLine(out, std::to_string(index++), item, indent);
}
void DumpContent(std::string& out, const GameServerObject& object, int indent) {
    for (const auto& [key, value] : object) DumpLine(out, key, value, indent);
}

void DumpLine(std::string& out, std::string_view name, const GameServerValue& value, int indent) {
    if (!out.empty()) out += '\n';
    out.append(std::size_t(indent) * 2, ' ').append(name).append(": ");
    out += KindNames[std::size_t(value.GetKind())];
    value.Visit([&](const auto& content) { DumpContent(out, content, indent + 1); });
}

// Dynamic values

Value Convert(std::monostate) { return nullptr; }
Value Convert(bool v) { return v; }
Value Convert(const std::string& text) { return text; }
Value Convert(std::integral auto number) { return number; }
Value Convert(std::floating_point auto number) { return std::isfinite(number) ? Value(number) : Value(); }
template <class T>
Value Convert(const std::vector<T>& items) {
    ValueList list;
    for (const T& item : items) list.push_back(Convert(item));
    return list;
}
Value Convert(const GameServerArray& array) {
    ValueList list;
    for (const auto& item : array) list.push_back(item.ToValue());
    return list;
}
Value Convert(const GameServerObject& object) {
    Table table;
    for (const auto& [key, value] : object) table.Set(key, value.ToValue());
    return table;
}

}  // namespace

GameServerArray::GameServerArray() : items_(NoItems<GameServerValue>()) {}
GameServerArray::GameServerArray(std::vector<GameServerValue> items)
    : items_(std::make_shared<std::vector<GameServerValue>>(std::move(items))) {}

std::size_t GameServerArray::Size() const { return items_ ? items_->size() : 0; }
const GameServerValue* GameServerArray::begin() const { return items_ ? items_->data() : nullptr; }
const GameServerValue* GameServerArray::end() const { return begin() + Size(); }

const GameServerValue* GameServerArray::FindValue(std::size_t index) const {
    return index < Size() ? begin() + index : nullptr;
}

GameServerArray& GameServerArray::Add(GameServerValue value) {
    Own(items_).push_back(std::move(value));
    return *this;
}

std::string GameServerArray::Dump() const {
    std::string out;
    DumpContent(out, *this, 0);
    return out;
}
std::string GameServerArray::ToJson() const { return GameServerValue(*this).ToJson(); }

bool operator==(const GameServerArray& a, const GameServerArray& b) {
    if (a.items_ == b.items_) return true;
    return a.items_ && b.items_ && *a.items_ == *b.items_;
}

GameServerObject::GameServerObject() : entries_(NoItems<GameServerEntry>()) {}
GameServerObject::GameServerObject(std::vector<GameServerEntry> entries)
    : entries_(std::make_shared<std::vector<GameServerEntry>>(std::move(entries))) {}
GameServerObject::GameServerObject(std::initializer_list<GameServerEntry> entries) : GameServerObject() {
    for (const auto& [key, value] : entries) Put(key, value);
}

std::size_t GameServerObject::Size() const { return entries_ ? entries_->size() : 0; }
const GameServerEntry* GameServerObject::begin() const { return entries_ ? entries_->data() : nullptr; }
const GameServerEntry* GameServerObject::end() const { return begin() + Size(); }

const GameServerValue* GameServerObject::FindValue(std::string_view key) const {
    const auto* found = std::find_if(begin(), end(), [&](const GameServerEntry& entry) { return entry.key == key; });
    return found == end() ? nullptr : &found->value;
}

GameServerObject& GameServerObject::Put(std::string_view key, GameServerValue value) {
    auto& entries = Own(entries_);
    const auto found =
        std::find_if(entries.begin(), entries.end(), [&](const auto& entry) { return entry.key == key; });
    if (found == entries.end()) {
        entries.push_back({std::string(key), std::move(value)});
    } else {
        found->value = std::move(value);
    }
    return *this;
}

std::string GameServerObject::Dump() const {
    std::string out;
    DumpContent(out, *this, 0);
    return out;
}
std::string GameServerObject::ToJson() const { return GameServerValue(*this).ToJson(); }

bool operator==(const GameServerObject& a, const GameServerObject& b) {
    if (a.entries_ == b.entries_) return true;
    if (!a || !b || a.Size() != b.Size()) return false;
    return std::all_of(a.begin(), a.end(), [&](const GameServerEntry& entry) {
        const auto* other = b.FindValue(entry.key);
        return other && *other == entry.value;
    });
}

GameServerValue::GameServerValue() noexcept = default;
GameServerValue::GameServerValue(const GameServerValue& other) = default;
GameServerValue::GameServerValue(GameServerValue&& other) noexcept = default;
GameServerValue& GameServerValue::operator=(const GameServerValue& other) = default;
GameServerValue& GameServerValue::operator=(GameServerValue&& other) noexcept = default;
GameServerValue::~GameServerValue() = default;

GameServerValue::GameServerValue(std::nullptr_t) {}
GameServerValue::GameServerValue(bool v) : data_(v) {}
GameServerValue::GameServerValue(std::uint8_t v) : data_(v) {}
GameServerValue::GameServerValue(std::int16_t v) : data_(v) {}
GameServerValue::GameServerValue(std::int32_t v) : data_(v) {}
GameServerValue::GameServerValue(std::int64_t v) : data_(v) {}
GameServerValue::GameServerValue(long long v) : data_(std::int64_t(v)) {}
GameServerValue::GameServerValue(float v) : data_(v) {}
GameServerValue::GameServerValue(double v) : data_(v) {}
GameServerValue::GameServerValue(const char* text) : data_(std::string(text)) {}
GameServerValue::GameServerValue(std::string_view text) : data_(std::string(text)) {}
GameServerValue::GameServerValue(std::string text) : data_(std::move(text)) {}

template <class T>
GameServerValue::GameServerValue(std::vector<T> typedArray) : data_(std::move(typedArray)) {}
template GameServerValue::GameServerValue(std::vector<bool>);
template GameServerValue::GameServerValue(std::vector<std::uint8_t>);
template GameServerValue::GameServerValue(std::vector<std::int16_t>);
template GameServerValue::GameServerValue(std::vector<std::int32_t>);
template GameServerValue::GameServerValue(std::vector<std::int64_t>);
template GameServerValue::GameServerValue(std::vector<float>);
template GameServerValue::GameServerValue(std::vector<double>);
template GameServerValue::GameServerValue(std::vector<std::string>);

bool operator==(const GameServerValue& a, const GameServerValue& b) { return a.data_ == b.data_; }

GameServerValue::GameServerValue(GameServerArray array) {
    if (array) data_ = std::move(array);
}
GameServerValue::GameServerValue(GameServerObject object) {
    if (object) data_ = std::move(object);
}

Value GameServerValue::ToValue() const {
    return Visit([](const auto& content) { return Convert(content); });
}

std::string GameServerValue::ToJson() const { return WriteJson(ToValue()).value_or("null"); }

}  // namespace engine
