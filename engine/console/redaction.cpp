#include "engine/console/redaction.h"

#include <algorithm>
#include <array>
#include <string_view>

namespace engine {
namespace {

constexpr std::string_view SecretWords[] = {"token",      "session", "password", "authorization", "receipt", "secret",
                                            "credential", "cookie",  "sessid",   "apikey",        "api-key", "api_key",
                                            "x-auth",     "pwd"};
/// Too short to be looked for inside of other words: "pass" is no secret in "passengers".
constexpr std::string_view WholeSecretWords[] = {"pass", "pin", "sig"};
/// A value may begin with one of these and a blank: "token: Bearer abc".
constexpr std::string_view Schemes[] = {"bearer", "basic", "digest", "token"};
constexpr std::string_view Hidden = "<hidden>";
/// Between a name and its value; also as a URL inside a URL writes "=".
constexpr std::string_view Separators[] = {"=", ":", "%3d", "%253d"};

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }
bool SameLetter(char a, char b) { return Lower(a) == Lower(b); }

bool StartsWith(std::string_view text, std::string_view word) {
    return text.size() >= word.size() && std::equal(word.begin(), word.end(), text.begin(), SameLetter);
}

/// Whole lines are looked through letter by letter, and there are many.
struct Letters {
    std::array<bool, 256> has{};

    constexpr explicit Letters(std::string_view letters) {
        for (const char c : letters) has[std::uint8_t(c)] = true;
    }
    constexpr bool operator()(char c) const { return has[std::uint8_t(c)]; }
};
constexpr Letters IsNameLetter("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_-.");
constexpr Letters BeginsSeparator("=:%");

/// Most letters begin none of the words.
constexpr Letters BeginsSecretWord = [] {
    Letters letters("");
    for (const std::string_view word : SecretWords) letters.has[std::uint8_t(word.front())] = true;
    return letters;
}();

bool HasSecretWord(std::string_view name) {
    for (; !name.empty(); name.remove_prefix(1)) {
        if (!BeginsSecretWord(Lower(name.front()))) continue;
        const auto beginsIt = [name](std::string_view word) { return StartsWith(name, word); };
        if (std::any_of(std::begin(SecretWords), std::end(SecretWords), beginsIt)) return true;
    }
    return false;
}

bool Contains(std::string_view text, std::string_view word) {
    return std::search(text.begin(), text.end(), word.begin(), word.end(), SameLetter) != text.end();
}

/// It speaks of something that must not be written down.
bool IsSecretName(std::string_view name) {
    if (HasSecretWord(name)) return true;
    while (!name.empty()) {
        const std::size_t end = std::min(name.find_first_of("_-."), name.size());
        const std::string_view part = name.substr(0, end);
        for (const std::string_view word : WholeSecretWords)
            if (part.size() == word.size() && StartsWith(part, word)) return true;
        name.remove_prefix(std::min(end + 1, name.size()));
    }
    return false;
}

/// Of the separator that begins the text, 0 when none does.
std::size_t SeparatorLength(std::string_view text) {
    for (const std::string_view separator : Separators)
        if (StartsWith(text, separator)) return separator.size();
    return 0;
}

/// Log lines begin with their category, "[12.5] :StoreReceipt: text", which is no name of a value.
bool IsCategory(std::string_view before) {
    return before == ":" || before.ends_with("] :") || before.ends_with(":FATAL:");
}

bool IsValue(std::string_view name) { return name.size() == 5 && StartsWith(name, "value"); }

/// Lists of pairs name the secret beside it: {"key": "password", "value": "abc"}. Long lines may hold many thousands of
/// them, so each looks back for a moment only; where the pair begins farther away, the name may be a secret's.
bool IsBesideSecretName(std::string_view before) {
    constexpr std::size_t LongestPair = 500;
    const std::string_view near = before.substr(before.size() - std::min(before.size(), LongestPair));
    const std::size_t brace = near.rfind('{');
    if (brace == near.npos && near.size() < before.size()) return true;
    const std::string_view pair = near.substr(brace + 1);  // npos + 1 is 0
    for (const std::string_view label : {"key", "name"}) {
        const auto found = std::search(pair.begin(), pair.end(), label.begin(), label.end(), SameLetter);
        const std::size_t start = pair.find_first_not_of("\"'\\ :=", std::size_t(found - pair.begin()) + label.size());
        if (found == pair.end() || start == pair.npos) continue;
        std::size_t end = start;
        while (end < pair.size() && IsNameLetter(pair[end])) ++end;
        if (IsSecretName(pair.substr(start, end - start))) return true;
    }
    return false;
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
    const bool isSecret = IsSecretName(name) || (IsValue(name) && IsBesideSecretName(text.substr(0, start)));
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

/// Puts something else in place of parts of a line.
class HiddenParts {
public:
    explicit HiddenParts(std::string& line) : line_(line) {}
    ~HiddenParts() {
        if (copied_ == 0) return;
        masked_.append(line_, copied_);
        line_ = std::move(masked_);
    }
    /// From the left to the right.
    void Hide(Span span) {
        masked_.append(line_, copied_, span.start - copied_);
        masked_ += Hidden;
        copied_ = span.end;
    }

private:
    std::string& line_;
    std::string masked_;
    std::size_t copied_ = 0;
};

void MaskNamedValues(std::string& line) {
    HiddenParts parts(line);
    for (std::size_t i = 0; i < line.size();) {
        if (!BeginsSeparator(line[i])) {
            ++i;
            continue;
        }
        const std::string_view text = line;
        if (text.substr(i).starts_with("::")) {  // the name of a class in a stack
            i += 2;
            continue;
        }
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
        if (value.start < value.end) parts.Hide(value);
    }
}

/// https://user:password@host
void MaskPasswordsOfAddresses(std::string& line) {
    HiddenParts parts(line);
    for (std::size_t i = line.find("://"); i != line.npos; i = line.find("://", i)) {
        i += 3;
        const std::size_t end = std::min(line.find_first_of(" \t\r\n/?#\"'<>", i), line.size());
        const std::string_view host = std::string_view(line).substr(i, end - i);
        const std::size_t colon = host.find(':'), at = host.rfind('@');
        if (at != host.npos && colon < at) parts.Hide({i + colon + 1, i + at});
        i = end;
    }
}

/// Signed texts stand for themselves: two parts and their signature, "eyJhbG.eyJzdW.X7f3…".
bool IsSignedText(std::string_view word) {
    constexpr std::size_t ShortestSignature = 20;
    const std::size_t first = word.find('.');
    if (first == word.npos) return false;
    const std::size_t last = word.rfind('.');
    if (std::count(word.begin(), word.end(), '.') != 2 || first == 0 || last == first + 1) return false;
    const std::string_view signature = word.substr(last + 1);
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    return signature.size() >= ShortestSignature && std::any_of(signature.begin(), signature.end(), isDigit) &&
           !std::all_of(signature.begin(), signature.end(), isDigit);
}

void MaskSignedTexts(std::string& line) {
    HiddenParts parts(line);
    for (std::size_t start = 0; start < line.size();) {
        std::size_t end = start;
        while (end < line.size() && IsNameLetter(line[end])) ++end;
        if (IsSignedText(std::string_view(line).substr(start, end - start))) parts.Hide({start, end});
        start = end + 1;
    }
}

}  // namespace

void MaskSecrets(std::string& line) {
    MaskNamedValues(line);
    MaskPasswordsOfAddresses(line);
    MaskSignedTexts(line);
}

}  // namespace engine
