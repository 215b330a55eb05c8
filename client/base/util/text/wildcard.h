#pragma once

#include "client/base/core/extensions/misc_ext.h"
#include "engine/culture/regex.h"

namespace KestrowLib {

/// Matches whole texts: "*" stands for any run of characters, "?" for one. An empty pattern matches everything.
class Wildcard : public engine::Regex {
public:
    explicit Wildcard(std::string_view pattern, engine::RegexOptions options = engine::RegexOptions::None)
        : Regex(Extensions::MiscExt::WildcardToRegex(pattern), options) {}
};

}  // namespace KestrowLib
