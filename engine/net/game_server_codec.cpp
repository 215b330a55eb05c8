#include "engine/net/game_server_codec.h"

#include <algorithm>
#include <array>
#include <bit>
#include <concepts>
#include <cstring>

#include "engine/base/errors.h"

namespace engine {

static_assert(std::endian::native == std::endian::little, "Numbers are copied as they lie in memory");

namespace {

template <class T>
concept Number = std::is_arithmetic_v<T> && !std::same_as<T, bool>;

/// Counts levels and values while a message is walked. Answers false once there are too many.
class Limits {
public:
    bool Enter(std::size_t count) {
        values_ += count;
        return ++depth_ <= GameServerCodec::MaxDepth && values_ <= GameServerCodec::MaxValues;
    }
    void Leave() { --depth_; }

private:
    int depth_ = 0;
    std::size_t values_ = 0;
};

bool HasRepeatedKey(const std::vector<GameServerEntry>& entries) {
    constexpr std::size_t fewEntries = 16;
    if (entries.size() <= fewEntries) {
        for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
            const auto isSame = [&](const GameServerEntry& earlier) { return earlier.key == entry->key; };
            if (std::any_of(entries.begin(), entry, isSame)) return true;
        }
        return false;
    }
    std::vector<std::string_view> keys;
    keys.reserve(entries.size());
    for (const auto& entry : entries) keys.push_back(entry.key);
    std::sort(keys.begin(), keys.end());
    return std::adjacent_find(keys.begin(), keys.end()) != keys.end();
}

}  // namespace

class GameServerCodec::Writer {
public:
    explicit Writer(std::vector<std::uint8_t>& out) : out_(out) {}

    void Write(const GameServerObject& object) {
        WriteItems(object, object.Size(), [this](const GameServerEntry& entry) {
            Write(entry.key);
            WriteValue(entry.value);
        });
    }

private:
    void WriteValue(const GameServerValue& value) {
        out_.push_back(std::uint8_t(value.GetKind()));
        value.Visit([this](const auto& content) { Write(content); });
    }

    void Write(std::monostate) {}
    void Write(bool v) { out_.push_back(v); }
    void Write(Number auto number) { WriteBytes(&number, sizeof number); }
    void Write(const std::string& text) {
        WriteCount(text.size());
        WriteBytes(text.data(), text.size());
    }
    template <Number T>
    void Write(const std::vector<T>& numbers) {
        WriteCount(numbers.size());
        WriteBytes(numbers.data(), numbers.size() * sizeof(T));
    }
    template <class T>
    void Write(const std::vector<T>& items) {
        WriteItems(items, items.size(), [this](const T& item) { Write(item); });
    }
    void Write(const GameServerArray& array) {
        WriteItems(array, array.Size(), [this](const GameServerValue& item) { WriteValue(item); });
    }

    void WriteItems(const auto& items, std::size_t count, auto write) {
        if (!limits_.Enter(count)) throw EngineException("Too much data for one message to the game server");
        WriteCount(count);
        for (const auto& item : items) write(item);
        limits_.Leave();
    }
    void WriteCount(std::size_t count) {
        for (; count >= 0x80; count >>= 7) out_.push_back(std::uint8_t(count | 0x80));
        out_.push_back(std::uint8_t(count));
    }
    void WriteBytes(const void* bytes, std::size_t count) {
        const auto* first = static_cast<const std::uint8_t*>(bytes);
        out_.insert(out_.end(), first, first + count);
    }

    std::vector<std::uint8_t>& out_;
    Limits limits_;
};

class GameServerCodec::Reader {
public:
    struct BrokenData {};

    explicit Reader(std::span<const std::uint8_t> bytes) : rest_(bytes) {}

    bool IsAtEnd() const { return rest_.empty(); }

    void Read(GameServerObject& object) {
        std::vector<GameServerEntry> entries;
        ReadItems(entries, [this](GameServerEntry& entry) {
            Read(entry.key);
            ReadValue(entry.value);
        });
        if (HasRepeatedKey(entries)) throw BrokenData();
        if (!entries.empty()) object = GameServerObject(std::move(entries));
    }

private:
    using Data = decltype(GameServerValue::data_);

    template <std::size_t... Kinds>
    static constexpr auto ReadersOfKinds(std::index_sequence<Kinds...>) {
        return std::array{+[](Reader& reader, Data& data) { reader.Read(data.template emplace<Kinds>()); }...};
    }

    void ReadValue(GameServerValue& value) {
        static constexpr auto readers = ReadersOfKinds(std::make_index_sequence<std::variant_size_v<Data>>());
        std::uint8_t kind = 0;
        Read(kind);
        if (kind >= readers.size()) throw BrokenData();
        readers[kind](*this, value.data_);
    }

    void Read(std::monostate) {}
    void Read(bool& v) {
        std::uint8_t byte = 0;
        Read(byte);
        if (byte > 1) throw BrokenData();
        v = byte == 1;
    }
    void Read(Number auto& number) { std::memcpy(&number, Take(sizeof number), sizeof number); }
    void Read(std::string& text) {
        const auto size = ReadCount(1);
        text.assign(reinterpret_cast<const char*>(Take(size)), size);
    }
    template <Number T>
    void Read(std::vector<T>& numbers) {
        numbers.resize(ReadCount(sizeof(T)));
        const auto size = numbers.size() * sizeof(T);
        if (size > 0) std::memcpy(numbers.data(), Take(size), size);
    }
    void Read(std::vector<bool>& items) {
        items.resize(ReadCount(1));
        for (auto item : items) {
            bool v = false;
            Read(v);
            item = v;
        }
    }
    void Read(std::vector<std::string>& texts) {
        ReadItems(texts, [this](std::string& text) { Read(text); });
    }
    void Read(GameServerArray& array) {
        std::vector<GameServerValue> items;
        ReadItems(items, [this](GameServerValue& item) { ReadValue(item); });
        if (!items.empty()) array = GameServerArray(std::move(items));
    }

    template <class Item>
    void ReadItems(std::vector<Item>& items, auto read) {
        const auto count = ReadCount(1);
        if (!limits_.Enter(count)) throw BrokenData();
        items.resize(count);
        for (Item& item : items) read(item);
        limits_.Leave();
    }
    /// Never more than the rest of the bytes can hold, so that it is safe to make room for.
    std::size_t ReadCount(std::size_t itemSize) {
        std::size_t count = 0;
        for (int shift = 0;; shift += 7) {
            const std::uint8_t byte = *Take(1);
            count |= std::size_t(byte & 0x7F) << shift;
            if (byte < 0x80) break;
            if (shift == 28) throw BrokenData();
        }
        if (count > rest_.size() / itemSize) throw BrokenData();
        return count;
    }
    const std::uint8_t* Take(std::size_t count) {
        if (count > rest_.size()) throw BrokenData();
        const auto* taken = rest_.data();
        rest_ = rest_.subspan(count);
        return taken;
    }

    std::span<const std::uint8_t> rest_;
    Limits limits_;
};

void GameServerCodec::Encode(const GameServerObject& object, std::vector<std::uint8_t>& out) {
    Writer(out).Write(object);
}

std::optional<GameServerObject> GameServerCodec::Decode(std::span<const std::uint8_t> bytes) {
    try {
        Reader reader(bytes);
        GameServerObject object;
        reader.Read(object);
        if (reader.IsAtEnd()) return object;
    } catch (const Reader::BrokenData&) {
        // Whatever was wrong with it, the connection that it came from is to be closed.
    }
    return std::nullopt;
}

}  // namespace engine
