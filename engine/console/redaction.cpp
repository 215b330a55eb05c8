#include "engine/console/redaction.h"

#include <algorithm>
#include <string_view>

namespace engine {
namespace {

constexpr std::string_view SecretWords[] = {"token",   "session",    "password", "authorization", "receipt",
                                            "secret",  "credential", "cookie",   "sessid",        "apikey",
                                            "api-key", "api_key",    "x-auth"};
/// A value may begin with one of these and a blank: "Authorization: Bearer abc".
constexpr std::string_view Schemes[] = {"bearer", "basic", "digest"};
/// Between a name and its value; also as a URL inside a URL writes "=".
constexpr std::string_view Separators[] = {"=", ":", "%3d", "%253d"};

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }
bool SameLetter(char a, char b) { return Lower(a) == Lower(b); }

bool StartsWith(std::string_view text, std::string_view word) {
    return text.size() >= word.size() && std::equal(word.begin(), word.end(), text.begin(), SameLetter);
}

bool Contains(std::string_view text, std::string_view word) {
    return std::search(text.begin(), text.end(), word.begin(), word.end(), SameLetter) != text.end();
}

bool IsNameLetter(char c) {
    return (Lower(c) >= 'a' && Lower(c) <= 'z') || (c >= '0' && c <= '9') || c == '_' || c == '-' || c == '.';
}

/// Of the separator that begins the text, 0 when none does.
std::size_t SeparatorLength(std::string_view text) {
    if (text.starts_with("::")) return 0;  // the name of a class in a stack
    for (const std::string_view separator : Separators)
        if (StartsWith(text, separator)) return separator.size();
    return 0;
}

/// Log lines begin with their category, "[12.5] :StoreReceipt: text", which is no name of a value.
bool IsCategory(std::string_view before) {
    return before == ":" || before.ends_with("] :") || before.ends_with(":FATAL:");
}

/// The name of a secret at the end of the text, in quotes or not; empty when there is none.
std::string_view SecretNameBefore(std::string_view text) {
    const auto trim = [&](std::string_view letters) {
        text = text.substr(0, text.find_last_not_of(letters) + 1);  // npos + 1 is 0
    };
    trim(" ");
    trim("\"'\\");
    std::size_t start = text.size();
    while (start > 0 && IsNameLetter(text[start - 1])) --start;
    const std::string_view name = text.substr(start);
    const bool isSecret = std::any_of(std::begin(SecretWords), std::end(SecretWords),
                                      [&](std::string_view word) { return Contains(name, word); });
    return isSecret && !IsCategory(text.substr(0, start)) ? name : std::string_view();
}

/// Behind the closing quote that matches the opening one; quotes inside of the value carry more backslashes.
std::size_t QuotedEnd(std::string_view text, std::size_t quote, std::size_t backslashes) {
    for (std::size_t end = text.find(text[quote], quote + 1); end != text.npos; end = text.find(text[quote], end + 1)) {
        std::size_t before = end;
        while (text[before - 1] == '\\') --before;
        if (end - before <= backslashes) return before;
    }
    return text.size();
}

/// Behind the line on which a list or table of secrets is closed. In indented JSON that is a later one.
std::size_t EnclosedEnd(std::string_view text, std::size_t start) {
    int depth = 0;
    std::size_t end = start;
    while (end < text.size() && (depth > 0 || text[end] != '\n')) {
        const char c = text[end];
        if (c == '{' || c == '[') ++depth;
        if (c == '}' || c == ']') --depth;
        if (c != '"') {
            ++end;
            continue;
        }
        std::size_t backslashes = 0;
        while (text[end - 1 - backslashes] == '\\') ++backslashes;
        end = std::min(QuotedEnd(text, end, backslashes) + backslashes + 1, text.size());
    }
    return end;
}

std::size_t PlainEnd(std::string_view text, std::size_t start) {
    return std::min(text.find_first_of(" \t\r\n&,;|\"'<>()}]\\", start), text.size());
}

struct Span {
    std::size_t start, end;
};

Span FindValue(std::string_view text, std::size_t start) {
    start = std::min(text.find_first_not_of(" \t", start), text.size());
    const std::size_t first = text.find_first_not_of('\\', start);
    if (first == text.npos) return {start, start};
    if (text[first] == '"' || text[first] == '\'') return {first + 1, QuotedEnd(text, first, first - start)};
    if (text[first] == '{' || text[first] == '[') return {start, EnclosedEnd(text, first)};

    std::size_t end = PlainEnd(text, start);
    const std::string_view word = text.substr(start, end - start);
    for (const std::string_view scheme : Schemes)
        if (word.size() == scheme.size() && StartsWith(word, scheme) && end < text.size())
            end = PlainEnd(text, end + 1);
    return {start, end};
}

}  // namespace

void MaskSecrets(std::string& line) {
    std::string masked;
    std::size_t copied = 0;
    for (std::size_t i = line.find_first_of("=:%"); i != line.npos; i = line.find_first_of("=:%", i)) {
        const std::string_view text = line;
        const std::size_t separator = SeparatorLength(text.substr(i));
        const std::string_view name = separator ? SecretNameBefore(text.substr(0, i)) : std::string_view();
        if (name.empty()) {
            i += std::max<std::size_t>(separator, 1);
            continue;
        }
        Span value = FindValue(text, i + separator);
        const bool isQuoted = text[value.start - 1] == '"' || text[value.start - 1] == '\'';
        if (Contains(name, "cookie") && !isQuoted)  // there may be several, with a blank between them
            value.end = std::min(text.find('\n', value.end), text.size());
        i = std::max(value.end, i + separator);
        if (value.start >= value.end) continue;
        masked.append(line, copied, value.start - copied);
        masked += "<hidden>";
        copied = value.end;
    }
    if (copied == 0) return;
    masked.append(line, copied);
    line = std::move(masked);
}

}  // namespace engine
