/*
 * Turns texts, numbers and tables into what the game shows or sends. Results follow the arguments
 * and the culture, locales or application settings that are current at the call. Addresses take
 * the longest path: BuildURL cuts off the old query, tidies the slashes before it and passes each
 * text through AddText into a Query, which joins the pieces; ToPostBody takes the same path with
 * an empty address. The checks for file addresses compare with the program's folders, which are
 * empty while no application exists.
 */
#include "client/base/core/extensions/misc_ext.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/string_extensions.h"
#include "client/base/util/text/uri_utils.h"
#include "engine/app/application.h"
#include "engine/culture/composite_format.h"
#include "engine/culture/number_text.h"
#include "engine/culture/regex.h"
#include "engine/culture/unicode.h"

namespace KestrowLib::Extensions::MiscExt {
namespace {

using engine::Culture;
using engine::Table;
using engine::Value;
using namespace Kestrow::SDK::UriExtensions;
using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;

/// The parameters of a query, in the making.
class Query {
public:
    explicit Query(std::string_view existing) : text_(existing) {}

    void Add(std::string_view key, std::string_view value) {
        if (!text_.empty()) text_ += '&';
        text_.append(key).append("=").append(value);
    }
    const std::string& Text() const { return text_; }

private:
    std::string text_;
};

// Escapes the value only, so the key has to come escaped. An empty key or value adds nothing. With
// encodeTokenTwice the key "kestrowToken" goes in twice: once with the value escaped, once with
// that result escaped again.
void AddText(Query& query, const std::string& key, const std::string& value, bool encodeTokenTwice) {
    if (key.empty() || value.empty()) return;
    const std::string escaped = UriUtils::EscapeDataString(value);
    query.Add(key, escaped);
    if (encodeTokenTwice && key == "kestrowToken") query.Add(key, UriUtils::EscapeDataString(escaped));
}

// Any text starts with an empty one, so without the first test each path would seem to lie in a
// folder that isn't known yet.
bool StartsWith(std::string_view text, const std::string& folder) {
    return !folder.empty() && text.starts_with(folder);
}

std::string PackagedFolder() {
    return engine::Application::Exists() ? engine::Application::Current().Settings().assets : "";
}
std::string WritableFolder() {
    return engine::Application::Exists() ? engine::Application::Current().Settings().data : "";
}

}  // namespace

std::string FillPlaces(std::string_view message, std::initializer_list<Value> arguments) {
    return engine::TryFormatText(Culture::Current(), message, arguments).value_or(std::string(message));
}

// The anchors make the pattern cover the whole text: "a?c*" becomes "^a.c.*$".
std::string WildcardToRegex(std::string_view pattern) {
    if (pattern.empty()) return {};
    std::string regex = "^";
    for (const char c : pattern) {
        if (c == '*')
            regex += ".*";
        else if (c == '?')
            regex += '.';
        else
            regex += engine::Regex::Escape({&c, 1});
    }
    return regex + "$";
}

// Goes by visible characters instead of bytes, so that a letter of several bytes reaches the
// culture whole. "hELLO wORLD" becomes "Hello World".
std::string ToTitleCase(std::string_view input) {
    const Culture culture = Culture::Current();
    std::string title;
    bool isFirst = true;
    for (std::size_t at = 0, end = 0; at < input.size(); at = end) {
        end = engine::VisibleCharacterEnd(input, at);
        const std::string_view letter = input.substr(at, end - at);
        title += isFirst ? culture.ToUpper(letter) : culture.ToLower(letter);
        isFirst = engine::Trim(letter).empty();
    }
    return title;
}

std::vector<std::string>& ToLower(std::vector<std::string>& texts) {
    // The player's culture could change the result: Turkish rules lower "I" to a letter without a
    // dot.
    for (std::string& text : texts) text = Culture::Invariant().ToLower(text);
    return texts;
}

std::vector<std::string>& AppendPrefix(std::vector<std::string>& texts, std::string_view prefix) {
    for (std::string& text : texts) text.insert(0, prefix);
    return texts;
}

bool ContainsIgnoreCase(std::string_view s, std::string_view other) {
    return engine::FoldCase(s).find(engine::FoldCase(other)) != std::string::npos;
}

bool EndsWith(std::string_view s, const std::vector<std::string>& suffixes) {
    const std::string folded = engine::FoldCase(s);
    return std::any_of(suffixes.begin(), suffixes.end(),
                       [&](const std::string& suffix) { return folded.ends_with(engine::FoldCase(suffix)); });
}

std::string Repeat(std::string_view s, int n) {
    std::string repeated;
    for (int i = 0; i < n; ++i) repeated += s;
    return repeated;
}

std::string ToStringLocale(std::int64_t number) { return ILocales::Current().CI().Format(number, "N0"); }
std::string ToStringLocale(double number, int decimals) {
    return ILocales::Current().CI().Format(number, "N" + std::to_string(std::abs(decimals)));
}
std::string Percentage(float percentage, int decimals) {
    return ILocales::Current().CI().Format(percentage, "P" + std::to_string(std::abs(decimals)));
}

std::string ToStringLocaleShortened(std::int64_t number) {
    if (number >= 1'000'000'000'000) return "+999B";
    // Negative numbers end here as well, so -5'000'000 is written in full. Below, the larger
    // limits have to come first: 1'500'000 fails the one for billions, is divided to 1.5 and gives
    // "1.5M".
    if (number <= 9'999) return ToStringLocale(number);
    const Culture culture = ILocales::Current().CI();
    if (number >= 1'000'000'000) return culture.Format(double(number) / 1e9, "#,##.##B");
    if (number >= 1'000'000) return culture.Format(double(number) / 1e6, "0.##M");
    return culture.Format(double(number) / 1e3, "0.##k");
}

std::string CurrencyName(std::string_view currency, bool singular) {
    return ILocales::Current().Get(std::string("Generic.Currency") + (singular ? ".Singular." : ".") +
                                   std::string(currency));
}

std::string ToHumanReadableSize(std::int64_t bytes) {
    static constexpr const char* Units[] = {" B", " KB", " MB", " GB"};
    std::size_t unit = 0;
    // Whole division drops the rest at each step: 1'048'575 becomes 1'023 and stays at KB. The
    // last unit has no upper end, so 5'120 GB stay "5120 GB".
    for (; bytes >= 1024 && unit + 1 < std::size(Units); ++unit) bytes /= 1024;
    return engine::ToText(bytes) + Units[unit];
}

std::vector<Kestrow::SDK::Containers::Pair<std::string, std::string>> ParseAsParams(std::string_view s) {
    std::vector<Kestrow::SDK::Containers::Pair<std::string, std::string>> parameters;
    for (const std::string_view piece : Kestrow::SDK::Extensions::StringExtensions::Split(s, "?&")) {
        const std::size_t equals = piece.find('=');
        // The first "=" must be the last one too: "a=1" gives a pair, "a" and "a=1=2" give none.
        // Nothing is unescaped here.
        if (equals != piece.npos && equals == piece.rfind('='))
            parameters.emplace_back(std::string(piece.substr(0, equals)), std::string(piece.substr(equals + 1)));
    }
    return parameters;
}

std::string BuildURL(std::string_view url, const Table& urlParams, bool dobleEncodeToken) {
    static const engine::Regex repeatedSlashes("([^:]/)/+");
    const std::size_t mark = std::min(url.find('?'), url.size());
    std::string base(url.substr(0, mark));
    // Those of "https://" aside, few addresses have any.
    const std::size_t scheme = url.find("://");
    if (url.find("//", scheme == url.npos ? 5 : scheme + 2) != url.npos) base = repeatedSlashes.Replace(base, "$1");

    // Without a "?" the mark is the size of the address, and one more would make substr throw.
    // Parameters that are there already stay as they are and come first.
    Query query(url.substr(std::min(mark + 1, url.size())));
    for (const auto& [name, value] : urlParams) {
        const std::string key = UriUtils::EscapeUriString(name);
        if (const auto* text = value.If<std::string>()) {
            AddText(query, key, *text, dobleEncodeToken);
        } else if (const auto* list = value.If<engine::ValueList>();
                   list && std::all_of(list->begin(), list->end(), [](const Value& item) { return item.IsText(); })) {
            // The test above has made sure that each item is a text, so there is one to point to.
            // An empty list passes it too and adds nothing.
            for (const Value& item : *list) AddText(query, key, *item.If<std::string>(), dobleEncodeToken);
        } else if (!value.IsNothing()) {
            throw engine::EngineException(Fmt("Invalid params building the url: {0} param: {1}:{2}", url, key, value));
        }
    }
    return query.Text().empty() ? base : base + "?" + query.Text();
}

std::string ToPostBody(const Table& data) {
    // An empty address leaves "?a=1", of which the "?" goes. Without parameters there is nothing
    // to cut, and substr(1) would throw.
    const std::string query = BuildURL("", data);
    return query.empty() ? query : query.substr(1);
}

bool IsURL(std::string_view url) { return ContainsIgnoreCase(url, "https://") || ContainsIgnoreCase(url, "http://"); }

bool IsFileURL(std::string_view url) {
    return ContainsIgnoreCase(url, "file://") || StartsWith(url, WritableFolder()) || StartsWith(url, PackagedFolder());
}

std::string ToFileURL(const std::string& url) {
    // What has the prefix already is given back, so a second call changes nothing. A path in the
    // writable folder does get it.
    if (StartsWith(url, PackagedFolder()) || EqualsIgnoreCase(std::string_view(url).substr(0, 7), "file://"))
        return url;
    return "file://" + url;
}

Table& Merge(Table& d, const Table& other) {
    for (const auto& [key, value] : other) d.Set(key, value);
    return d;
}

std::string Name(const engine::Type& type, std::int64_t value, bool fullName, bool toLower) {
    std::string name = Kestrow::SDK::Extensions::EnumExtensions::ToString(type, value);
    if (fullName) name = type.FullName() + "." + name;
    return toLower ? Culture::Invariant().ToLower(name) : name;
}

}  // namespace KestrowLib::Extensions::MiscExt
