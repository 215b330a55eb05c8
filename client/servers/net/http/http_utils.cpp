/*
 * Takes queries apart into names with lists of values, writes such lists back as a query, joins
 * addresses and shortens them for the log. The functions keep no state between calls.
 */
#include "client/servers/net/http/http_utils.h"

#include <algorithm>

#include "client/base/util/text/string_extensions.h"
#include "client/base/util/text/uri_utils.h"
#include "engine/culture/unicode.h"

namespace KestrowLib::HttpUtils {
namespace {

using Kestrow::SDK::UriExtensions::UriUtils::EscapeDataString;
using Kestrow::SDK::UriExtensions::UriUtils::UnescapeUriString;

std::string Unescape(std::string_view text) {
    std::string escaped(text);
    // Escaping the plus first lets it survive the unescaping: "a+b" becomes "a%2Bb" and then "a+b"
    // again.
    for (std::size_t plus = 0; (plus = escaped.find('+', plus)) != escaped.npos;) escaped.replace(plus, 1, "%2B");
    return UnescapeUriString(escaped);
}

std::string_view TrimLetters(std::string_view text, std::string_view letters) {
    const std::size_t begin = std::min(text.find_first_not_of(letters), text.size());
    // When the text has nothing but these letters, begin is its length and the count wraps round
    // to a huge number, which substr cuts down to an empty view.
    return text.substr(begin, text.find_last_not_of(letters) + 1 - begin);
}

}  // namespace

NameValueCollection ParseQueryString(std::string_view query) {
    NameValueCollection collection;
    for (const std::string_view piece : Kestrow::SDK::Extensions::StringExtensions::Split(query, "&")) {
        const std::size_t equals = piece.find('=');
        if (equals == piece.npos) continue;
        const std::string_view rest = piece.substr(equals + 1);
        // Trimming the question mark keeps the start of a whole query, "?a=1", out of the first
        // name.
        std::string name = Unescape(TrimLetters(piece.substr(0, equals), "? "));
        // The value ends at a second equals sign: "a=b=c" gives "b".
        std::string value = Unescape(engine::Trim(rest.substr(0, rest.find('='))));
        // A repeated name adds to its first entry, which keeps its place: "a=1&b=2&a=3" gives a
        // with 1 and 3, then b with 2.
        const auto known =
            std::find_if(collection.begin(), collection.end(), [&](const auto& entry) { return entry.first == name; });
        if (known == collection.end())
            collection.push_back({std::move(name), {std::move(value)}});
        else
            known->second.push_back(std::move(value));
    }
    return collection;
}

std::string ToQueryString(const NameValueCollection& values) {
    std::string query;
    for (const auto& [name, texts] : values) {
        if (engine::Trim(name).empty()) continue;
        for (const std::string& text : texts)
            query += (query.empty() ? "?" : "&") + EscapeDataString(name) + "=" + EscapeDataString(text);
    }
    return query;
}

std::string JoinUri(std::string uri, const std::vector<std::string>& segments) {
    if (engine::Trim(uri).empty()) return {};
    for (const std::string& segment : segments) {
        while (uri.ends_with('/')) uri.pop_back();
        uri += '/' + segment.substr(std::min(segment.find_first_not_of('/'), segment.size()));
    }
    return uri;
}

std::string HidePrivateQuery(const std::string& url) {
    const std::string path = url.substr(0, url.find('?'));
    // Only a path that ends in "/ticket" loses its query; other addresses come back whole.
    return path.ends_with("/ticket") ? path : url;
}

}  // namespace KestrowLib::HttpUtils
