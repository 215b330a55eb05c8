/*
 * Reads JSON into Values and writes Values as JSON. Reading is driven by nlohmann's event parser:
 * Reader receives each event and builds the result on its own stack of open containers. If that
 * fails, the text is mended by MendCharacters and, if this changed something, read a second time.
 * Writing is a recursive walk by Writer that stops at the first value JSON can't express. Both
 * directions put U+FFFD in place of bytes that aren't UTF-8.
 */
#include "engine/data/json.h"

#include <unicode/utf8.h>

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

namespace engine {
namespace {

// Writer and other code that walks a Value recursively use a stack frame or more per level, so the
// depth of what is read is bounded.
constexpr std::size_t DeepestLevel = 200;

// Returning false from an event ends the parse. A container is filled while it lies on open_ and
// is handed to its parent when it closes, so nothing points into a half-built tree.
class Reader : public nlohmann::json_sax<nlohmann::json> {
public:
    Reader(JsonNumbers numbers, std::string_view text) : doubles_(numbers == JsonNumbers::Doubles), text_(text) {}

    bool null() override { return Put(Value()); }
    bool boolean(bool v) override { return Put(v); }
    bool number_integer(number_integer_t v) override { return doubles_ ? Put(double(v)) : Put(std::int64_t(v)); }
    bool number_unsigned(number_unsigned_t v) override {
        if (doubles_) return Put(double(v));
        // The parser reports integers without a minus sign as unsigned. They become Int64 where
        // they fit, so 9223372036854775807 is an Int64 and 9223372036854775808 a UInt64.
        if (v <= std::uint64_t(INT64_MAX)) return Put(std::int64_t(v));
        return Put(std::uint64_t(v));
    }
    bool number_float(number_float_t v, const string_t&) override { return Put(double(v)); }
    bool string(string_t& v) override { return Put(std::move(v)); }
    bool binary(binary_t&) override { return false; }

    bool start_object(std::size_t) override { return Open(Table()); }
    bool key(string_t& v) override {
        // Kept in the level of the enclosing table until the value is complete. A nested table
        // stores its keys in its own level and so doesn't overwrite this one.
        open_.back().key = std::move(v);
        return true;
    }
    bool end_object() override { return Close(); }
    bool start_array(std::size_t) override { return Open(ValueList()); }
    bool end_array() override { return Close(); }
    bool parse_error(std::size_t position, const std::string&, const nlohmann::detail::exception& e) override {
        error.message = e.what();
        const auto before = text_.substr(0, std::min(position, text_.size()));
        error.line = 1 + int(std::count(before.begin(), before.end(), '\n'));
        return false;
    }

    Value result;
    JsonError error;

private:
    struct Level {
        Value container;
        std::string key;
    };

    bool Put(Value value) {
        if (open_.empty()) {
            // With no container open, this is the outermost value, and so the result.
            result = std::move(value);
        } else if (auto* list = open_.back().container.If<ValueList>()) {
            list->push_back(std::move(value));
        } else {
            open_.back().container.If<Table>()->Set(open_.back().key, std::move(value));
        }
        return true;
    }
    bool Open(Value container) {
        // 200 containers may be open at once; the 201st ends the parse. No parse_error event
        // follows, so the message is set here.
        if (open_.size() == DeepestLevel) {
            error.message = "nested too deeply";
            return false;
        }
        open_.push_back({std::move(container), {}});
        return true;
    }
    bool Close() {
        // Moved out before pop_back destroys the level; Put must then see the parent on top.
        Value closed = std::move(open_.back().container);
        open_.pop_back();
        return Put(std::move(closed));
    }

    bool doubles_;
    std::string_view text_;
    std::vector<Level> open_;
};

/// Length of the valid UTF-8 sequence at the start of the text, 0 when there is none.
std::size_t SequenceLength(std::string_view text) {
    // No sequence is longer than U8_MAX_LENGTH, so the rest of a long text needn't be looked at,
    // and its size can't overflow 32 bits.
    const auto size = std::int32_t(std::min<std::size_t>(text.size(), U8_MAX_LENGTH));
    std::int32_t length = 0;
    UChar32 character;
    U8_NEXT(text.data(), length, size, character);
    return character < 0 ? 0 : std::size_t(length);
}

constexpr std::string_view Replacement = "\xEF\xBF\xBD";  // U+FFFD

/// The number behind a "\u", or nothing when the text doesn't begin with such an escape.
std::optional<unsigned> ReadEscape(std::string_view text) {
    unsigned code = 0;
    if (text.size() < 6 || !text.starts_with("\\u")) return {};
    const auto end = std::from_chars(text.data() + 2, text.data() + 6, code, 16);
    return end.ptr == text.data() + 6 ? std::optional(code) : std::nullopt;
}

/// The text with replacement characters for what is no character: bytes that aren't UTF-8, and halves of an escaped
/// pair, as cutting a name in the middle of an emoji leaves them.
std::string MendCharacters(std::string_view text) {
    std::string out;
    while (!text.empty()) {
        std::size_t length = 1;
        if (text[0] == '\\') {
            // Each kind of half spans 0x400 codes: the first halves run from 0xD800 to 0xDBFF, the
            // second from 0xDC00 to 0xDFFF.
            const auto isHalf = [](std::optional<unsigned> code, unsigned first) {
                return code && *code >= first && *code < first + 0x400;
            };
            const auto code = ReadEscape(text);
            // substr(6) runs only once code holds a first half, which proves that six characters
            // are there.
            const bool isPair = isHalf(code, 0xD800) && isHalf(ReadEscape(text.substr(6)), 0xDC00);
            length = isPair ? 12 : code ? 6 : std::min<std::size_t>(text.size(), 2);
            const bool isAlone = !isPair && (isHalf(code, 0xD800) || isHalf(code, 0xDC00));
            out += isAlone ? Replacement : text.substr(0, length);
        } else if (std::uint8_t(text[0]) >= 0x80) {
            const std::size_t known = SequenceLength(text);
            // A byte that starts no valid sequence is replaced alone, and reading resumes at the
            // next one.
            length = std::max<std::size_t>(known, 1);
            out += known ? text.substr(0, length) : Replacement;
        } else {
            const auto plain = [](char c) { return std::uint8_t(c) < 0x80 && c != '\\'; };
            length = std::size_t(std::find_if_not(text.begin(), text.end(), plain) - text.begin());
            out += text.substr(0, length);
        }
        text.remove_prefix(length);
    }
    return out;
}

// A false from any level goes straight up through the recursion. Then out holds a torn text and
// depth_ is off, so a Writer serves for one value and WriteJson discards the text.
class Writer {
public:
    explicit Writer(bool indented) : indented_(indented) {}

    bool Write(const Value& value) {
        switch (value.GetKind()) {
            case Value::Kind::Nothing:
                out += "null";
                return true;
            case Value::Kind::Bool:
                out += *value.If<bool>() ? "true" : "false";
                return true;
            case Value::Kind::Float:
                return Number(*value.If<float>());
            case Value::Kind::Double:
                return Number(*value.If<double>());
            case Value::Kind::UInt64:
                return Number(*value.If<std::uint64_t>());
            case Value::Kind::Text:
                AppendJsonText(out, *value.If<std::string>());
                return true;
            case Value::Kind::List:
                return List(*value.If<ValueList>());
            case Value::Kind::Table:
                return Entries(*value.If<Table>());
            case Value::Kind::Color:
            case Value::Kind::Object:
                return false;
            default:
                // The kinds not named above are taken as integers that fit in 64 signed bits.
                return Number(value.ToInt64());
        }
    }

    std::string out;

private:
    template <class T>
    bool Number(T number) {
        if constexpr (std::is_floating_point_v<T>)
            if (!std::isfinite(number)) return false;
        char buffer[32];
        // to_chars writes the shortest text that reads back as the same number of type T. That is
        // why floats aren't widened first: 0.1f gives "0.1", as a double it would give
        // "0.10000000149011612". The longest double takes 24 characters, so the buffer is large
        // enough.
        out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr);
        return true;
    }
    void NewLine() {
        if (!indented_) return;
        out += '\n';
        out.append(depth_ * 2, ' ');
    }
    bool List(const ValueList& list) {
        out += '[';
        ++depth_;
        for (std::size_t i = 0; i < list.size(); ++i) {
            if (i) out += ',';
            NewLine();
            if (!Write(list[i])) return false;
        }
        // Lowered before the line break, so that the closing bracket lines up with the line that
        // opened the list. An empty list gets no break and stays "[]".
        --depth_;
        if (!list.empty()) NewLine();
        out += ']';
        return true;
    }
    bool Entries(const Table& table) {
        out += '{';
        ++depth_;
        bool first = true;
        for (const auto& [key, value] : table) {
            if (!first) out += ',';
            first = false;
            NewLine();
            AppendJsonText(out, key);
            out += indented_ ? ": " : ":";
            if (!Write(value)) return false;
        }
        --depth_;
        if (!table.IsEmpty()) NewLine();
        out += '}';
        return true;
    }

    bool indented_;
    std::size_t depth_ = 0;
};

}  // namespace

std::optional<Value> ParseJson(std::string_view text, JsonNumbers numbers, JsonError* error) {
    Reader reader(numbers, text);
    if (nlohmann::json::sax_parse(text, &reader)) return std::move(reader.result);
    // One broken character, in a name for instance, is no reason to lose the rest.
    if (const std::string mended = MendCharacters(text); mended != text) {
        Reader again(numbers, mended);
        if (nlohmann::json::sax_parse(mended, &again)) return std::move(again.result);
    }
    // The error of the first pass is reported, because its line and message belong to the text as
    // the caller gave it.
    if (error) *error = reader.error;
    return std::nullopt;
}

std::optional<Table> ParseJsonTable(std::string_view text) {
    auto value = ParseJson(text);
    // Points into value, so the table is moved out before value goes away. A valid text whose
    // outermost value is something else gives nothing.
    auto* const table = value ? value->If<Table>() : nullptr;
    return table ? std::optional(std::move(*table)) : std::nullopt;
}

std::optional<std::string> WriteJson(const Value& value, bool indented) {
    Writer writer(indented);
    if (!writer.Write(value)) return std::nullopt;
    return std::move(writer.out);
}

void AppendJsonText(std::string& out, std::string_view text) {
    const auto isSpecial = [](char c) {
        return std::uint8_t(c) < 0x20 || std::uint8_t(c) >= 0x80 || c == '"' || c == '\\';
    };
    out += '"';
    while (true) {
        // Runs of plain characters are copied in one go; the loop body below handles one special
        // character at a time.
        const auto special = std::find_if(text.begin(), text.end(), isSpecial);
        out.append(text.begin(), special);
        text.remove_prefix(std::size_t(special - text.begin()));
        if (text.empty()) break;
        const std::size_t length = SequenceLength(text);
        const char c = text[0];
        if (length == 0) {
            out += Replacement;
        } else if (c == '"' || c == '\\') {
            out += '\\';
            out += c;
        } else if (std::uint8_t(c) < 0x20) {
            static constexpr char Short[] = "btn.fr";  // \b is 8, \v has no short form
            static constexpr char Digits[] = "0123456789abcdef";
            if (c >= 8 && c <= 13 && c != 11) {
                out += '\\';
                out += Short[c - 8];
            } else {
                out += "\\u00";
                out += Digits[c >> 4];
                out += Digits[c & 15];
            }
        } else {
            out.append(text.substr(0, length));
        }
        // An invalid byte has length 0 but must still be passed, or the loop would never end.
        text.remove_prefix(std::max<std::size_t>(length, 1));
    }
    out += '"';
}

}  // namespace engine
