/*
 * Holds one value of any supported kind in a variant, and tables that keep their entries in a
 * vector. A table and its copies point to one shared Data; the methods here that change entries go
 * through Own(), which first takes a private copy if another table holds it too. Lookups by key
 * end in Data::Position, which scans a short table and hashes into a longer one. Whoever adds or
 * removes entries has to call Data::Index afterwards, or lookups miss keys or answer wrong
 * positions.
 */
#include "engine/data/value.h"

#include <functional>
#include <limits>

#include "engine/base/tracked.h"

namespace engine {
namespace {

constexpr std::size_t Absent = std::numeric_limits<std::size_t>::max();
constexpr std::uint32_t Free = std::numeric_limits<std::uint32_t>::max();
constexpr std::size_t IndexedFrom = 12;

}  // namespace

Value::Value() noexcept = default;
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;

Value::Value(std::nullptr_t) {}
Value::Value(bool v) : data_(v) {}
Value::Value(std::int8_t v) : data_(v) {}
Value::Value(std::uint8_t v) : data_(v) {}
Value::Value(std::int16_t v) : data_(v) {}
Value::Value(std::uint16_t v) : data_(v) {}
Value::Value(std::int32_t v) : data_(v) {}
Value::Value(std::uint32_t v) : data_(v) {}
Value::Value(std::int64_t v) : data_(v) {}
Value::Value(std::uint64_t v) : data_(v) {}
Value::Value(long long v) : data_(std::int64_t(v)) {}
Value::Value(float v) : data_(v) {}
Value::Value(double v) : data_(v) {}
// Must not be null. The text ends at its first zero byte, while the string_view overload keeps
// such bytes.
Value::Value(const char* text) : data_(std::string(text)) {}
Value::Value(std::string_view text) : data_(std::string(text)) {}
Value::Value(std::string text) : data_(std::move(text)) {}
Value::Value(const engine::Color& color) : data_(color) {}
Value::Value(ValueList list) : data_(std::make_shared<ValueList>(std::move(list))) {}
Value::Value(Table table) : data_(std::move(table)) {}
Value::Value(std::shared_ptr<Tracked> object) {
    if (object) data_ = std::move(object);
}

double Value::ToDouble() const {
    return std::visit(
        [](const auto& v) -> double {
            if constexpr (std::is_arithmetic_v<std::decay_t<decltype(v)>>) return double(v);
            return 0;
        },
        data_);
}

std::int64_t Value::ToInt64() const {
    // What exceeds the signed range is cut to its top: 18446744073709551615 becomes
    // 9223372036854775807.
    if (const auto* large = If<std::uint64_t>())
        return std::int64_t(std::min<std::uint64_t>(*large, std::numeric_limits<std::int64_t>::max()));
    return std::visit(
        [](const auto& v) -> std::int64_t {
            using T = std::decay_t<decltype(v)>;
            if constexpr (std::is_floating_point_v<T>) {
                // NaN is the one number unequal to itself.
                if (!(v == v)) return 0;
                // Casting a float from outside the range is undefined, so both ends are cut first.
                // The upper test is against 2^63 because 2^63 - 1 has no exact double; -2^63 has
                // one and may pass.
                if (v >= 9223372036854775808.0) return std::numeric_limits<std::int64_t>::max();
                if (v < -9223372036854775808.0) return std::numeric_limits<std::int64_t>::min();
                return std::int64_t(v);
            } else if constexpr (std::is_arithmetic_v<T>) {
                return std::int64_t(v);
            }
            return 0;
        },
        data_);
}

bool operator==(const Value& a, const Value& b) {
    if (a.data_.index() != b.data_.index()) return false;
    // The variant would compare lists by address, so their items are compared here; two values
    // that share one list are equal without a look at them. Objects are equal by address alone.
    if (const auto* list = a.If<ValueList>()) return list == b.If<ValueList>() || *list == *b.If<ValueList>();
    return a.data_ == b.data_;
}

struct Table::Data {
    std::size_t Position(std::string_view key) const;
    /// Call it after entries were added from this position on.
    void Index(std::size_t from);

    std::vector<Entry> entries;
    std::vector<std::uint32_t> slots;  // open hash over the entries; empty while there are few
};

std::size_t Table::Data::Position(std::string_view key) const {
    if (slots.empty()) {
        for (std::size_t i = 0; i < entries.size(); ++i)
            if (entries[i].first == key) return i;
        return Absent;
    }
    const std::size_t mask = slots.size() - 1;
    // Walks from the key's hash to the key or a free slot: with 64 slots, hash 130 starts at 2,
    // and after 63 comes 0. The walk ends because Index() keeps at least half of the slots free.
    for (std::size_t slot = std::hash<std::string_view>()(key) & mask; slots[slot] != Free; slot = (slot + 1) & mask)
        if (entries[slots[slot]].first == key) return slots[slot];
    return Absent;
}

void Table::Data::Index(std::size_t from) {
    if (entries.size() < IndexedFrom) {
        slots.clear();
        return;
    }
    // 12 entries get 64 slots, and the 33rd entry makes them 256. The size stays a power of two,
    // which the mask needs. New slots are all free, so every entry goes in again, not just the
    // added ones.
    if (entries.size() * 2 > slots.size()) {
        std::size_t size = 32;
        while (size < entries.size() * 4) size *= 2;
        slots.assign(size, Free);
        from = 0;
    }
    const std::size_t mask = slots.size() - 1;
    for (std::size_t i = from; i < entries.size(); ++i) {
        std::size_t slot = std::hash<std::string_view>()(entries[i].first) & mask;
        while (slots[slot] != Free) slot = (slot + 1) & mask;
        slots[slot] = std::uint32_t(i);
    }
}

Table::Table(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) Set(entry.first, entry.second);
}

Table::Data& Table::Own() {
    if (!data_)
        data_ = std::make_shared<Data>();
    else if (data_.use_count() > 1)
        data_ = std::make_shared<Data>(*data_);
    return *data_;
}

std::size_t Table::Size() const { return data_ ? data_->entries.size() : 0; }
const Table::Entry* Table::begin() const { return data_ ? data_->entries.data() : nullptr; }
const Table::Entry* Table::end() const { return begin() + Size(); }

const Value* Table::Find(std::string_view key) const {
    const std::size_t position = data_ ? data_->Position(key) : Absent;
    return position == Absent ? nullptr : &data_->entries[position].second;
}

Value* Table::Find(std::string_view key) {
    const std::size_t position = data_ ? data_->Position(key) : Absent;
    // Own() comes after the search, so an absent key copies nothing; a copy has its entries at the
    // same positions.
    return position == Absent ? nullptr : &Own().entries[position].second;
}

const Value& Table::operator[](std::string_view key) const {
    static const Value nothing;
    const Value* found = Find(key);
    return found ? *found : nothing;
}

Value& Table::operator[](std::string_view key) {
    if (Value* found = Find(key)) return *found;
    Data& data = Own();
    if (data.entries.empty()) data.entries.reserve(4);
    data.entries.emplace_back(std::string(key), Value());
    data.Index(data.entries.size() - 1);
    // Valid until entries are next added or removed, which may move them.
    return data.entries.back().second;
}

void Table::Set(std::string_view key, Value value) { (*this)[key] = std::move(value); }

bool Table::Add(std::string_view key, Value value) {
    if (Contains(key)) return false;
    Set(key, std::move(value));
    return true;
}

bool Table::Remove(std::string_view key) {
    if (!Contains(key)) return false;
    Data& data = Own();
    data.entries.erase(data.entries.begin() + std::ptrdiff_t(data.Position(key)));
    // The entries behind the removed one have moved down by one, so stored positions no longer
    // fit. Empty slots make Index() build them anew, or do without them below 12 entries.
    data.slots.clear();
    data.Index(0);
    return true;
}

bool operator==(const Table& a, const Table& b) {
    if (a.data_ == b.data_) return true;
    if (a.Size() != b.Size()) return false;
    // Keys are unique, so with equal sizes one direction is enough.
    for (const auto& [key, value] : a) {
        const Value* other = b.Find(key);
        if (!other || !(*other == value)) return false;
    }
    return true;
}

}  // namespace engine
