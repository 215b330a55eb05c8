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

Value::Value(ValueList list) : data_(std::make_shared<ValueList>(std::move(list))) {}
Value::Value(Table table) : data_(std::make_shared<Table>(std::move(table))) {}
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
    if (const auto* large = If<std::uint64_t>())
        return std::int64_t(std::min<std::uint64_t>(*large, std::numeric_limits<std::int64_t>::max()));
    return std::visit(
        [](const auto& v) -> std::int64_t {
            using T = std::decay_t<decltype(v)>;
            if constexpr (std::is_floating_point_v<T>) {
                if (!(v == v)) return 0;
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
    if (const auto* list = a.If<ValueList>()) return list == b.If<ValueList>() || *list == *b.If<ValueList>();
    if (const auto* table = a.If<Table>()) return table == b.If<Table>() || *table == *b.If<Table>();
    return a.data_ == b.data_;
}

Table::Table(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) Set(entry.first, entry.second);
}

std::size_t Table::Position(std::string_view key) const {
    if (slots_.empty()) {
        for (std::size_t i = 0; i < entries_.size(); ++i)
            if (entries_[i].first == key) return i;
        return Absent;
    }
    const std::size_t mask = slots_.size() - 1;
    for (std::size_t slot = std::hash<std::string_view>()(key) & mask; slots_[slot] != Free; slot = (slot + 1) & mask)
        if (entries_[slots_[slot]].first == key) return slots_[slot];
    return Absent;
}

void Table::Index(std::size_t from) {
    if (entries_.size() < IndexedFrom) {
        slots_.clear();
        return;
    }
    if (entries_.size() * 2 > slots_.size()) {
        std::size_t size = 32;
        while (size < entries_.size() * 4) size *= 2;
        slots_.assign(size, Free);
        from = 0;
    }
    const std::size_t mask = slots_.size() - 1;
    for (std::size_t i = from; i < entries_.size(); ++i) {
        std::size_t slot = std::hash<std::string_view>()(entries_[i].first) & mask;
        while (slots_[slot] != Free) slot = (slot + 1) & mask;
        slots_[slot] = std::uint32_t(i);
    }
}

const Value* Table::Find(std::string_view key) const {
    const std::size_t position = Position(key);
    return position == Absent ? nullptr : &entries_[position].second;
}

Value* Table::Find(std::string_view key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }

const Value& Table::operator[](std::string_view key) const {
    static const Value nothing;
    const Value* found = Find(key);
    return found ? *found : nothing;
}

Value& Table::operator[](std::string_view key) {
    if (Value* found = Find(key)) return *found;
    entries_.emplace_back(std::string(key), Value());
    Index(entries_.size() - 1);
    return entries_.back().second;
}

void Table::Set(std::string_view key, Value value) { (*this)[key] = std::move(value); }

bool Table::Add(std::string_view key, Value value) {
    if (Contains(key)) return false;
    Set(key, std::move(value));
    return true;
}

bool Table::Remove(std::string_view key) {
    const std::size_t position = Position(key);
    if (position == Absent) return false;
    entries_.erase(entries_.begin() + std::ptrdiff_t(position));
    slots_.clear();
    Index(0);
    return true;
}

void Table::Clear() {
    entries_.clear();
    slots_.clear();
}

bool operator==(const Table& a, const Table& b) {
    if (a.Size() != b.Size()) return false;
    for (const auto& [key, value] : a) {
        const Value* other = b.Find(key);
        if (!other || !(*other == value)) return false;
    }
    return true;
}

}  // namespace engine
