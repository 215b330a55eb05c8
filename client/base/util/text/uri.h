#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Kestrow::SDK::UriExtensions {

/// The parts of an absolute address, escaped as they were given: "scheme://authority/path?query#fragment".
struct Uri {
    std::string scheme;                    ///< in small letters
    std::optional<std::string> authority;  ///< empty in "file:///a" and in "game://?gift=1"
    std::string path;
    std::string query;  ///< without the "?"
    std::string fragment;

    /// Nothing for a text without a scheme, and for one with blanks or other characters that an address can't have.
    static std::optional<Uri> Parse(std::string_view text);
    std::string ToString() const;

    /// The address of the folder that the path lies in, without a slash at its end and without the query.
    Uri ToBaseUri() const;
};

}  // namespace Kestrow::SDK::UriExtensions
