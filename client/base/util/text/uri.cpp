/*
 * Takes an absolute address apart and puts it together again, without escaping or unescaping
 * anything. Parse cuts off the scheme, the fragment, the query and the authority in turn, and what
 * remains is the path. ToString joins the same parts in their written order.
 */
#include "client/base/util/text/uri.h"

#include <algorithm>
#include <cctype>

namespace Kestrow::SDK::UriExtensions {
namespace {

bool IsScheme(std::string_view text) {
    return !text.empty() && std::isalpha(std::uint8_t(text[0])) && std::all_of(text.begin(), text.end(), [](char c) {
        return std::isalnum(std::uint8_t(c)) || c == '+' || c == '-' || c == '.';
    });
}

/// Cuts off what follows the first of the marks, and answers it without the mark.
std::string TakeAfter(std::string_view& text, char mark) {
    // Without the mark the text stays whole and the answer is empty: both calls of min keep the
    // positions within the text.
    const std::size_t at = std::min(text.find(mark), text.size());
    const std::string after(text.substr(std::min(at + 1, text.size())));
    text = text.substr(0, at);
    return after;
}

}  // namespace

std::optional<Uri> Uri::Parse(std::string_view text) {
    const std::size_t colon = text.find(':');
    if (colon == text.npos || !IsScheme(text.substr(0, colon))) return {};
    const auto isForbidden = [](char c) {
        return std::uint8_t(c) <= ' ' || std::string_view("\"<>\\^`{|}\x7f").find(c) != std::string_view::npos;
    };
    if (std::any_of(text.begin(), text.end(), isForbidden)) return {};

    Uri uri;
    uri.scheme = text.substr(0, colon);
    std::transform(uri.scheme.begin(), uri.scheme.end(), uri.scheme.begin(),
                   [](char c) { return char(std::tolower(c)); });
    text.remove_prefix(colon + 1);
    // The fragment must go first, as it may hold a "?" itself: "a?b#c?d" has the query "b" and the
    // fragment "c?d".
    uri.fragment = TakeAfter(text, '#');
    uri.query = TakeAfter(text, '?');
    if (text.starts_with("//")) {
        const std::size_t slash = std::min(text.find('/', 2), text.size());
        uri.authority = text.substr(2, slash - 2);
        text.remove_prefix(slash);
        // A web address needs a host; "https" begins with "http" too.
        if (uri.authority->empty() && uri.scheme.starts_with("http")) return {};
    }
    uri.path = text;
    return uri;
}

std::string Uri::ToString() const {
    std::string text = scheme + ":";
    if (authority) text += "//" + *authority;
    text += path;
    if (!query.empty()) text += "?" + query;
    if (!fragment.empty()) text += "#" + fragment;
    return text;
}

Uri Uri::ToBaseUri() const {
    Uri base = *this;
    // "/a/b.json" becomes "/a"; a path without a slash stays as it is.
    base.path.resize(std::min(path.rfind('/'), path.size()));
    base.query.clear();
    base.fragment.clear();
    return base;
}

}  // namespace Kestrow::SDK::UriExtensions
