#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/errors.h"

namespace engine {

enum class RegexOptions { None, IgnoreCase };

/// A regular expression over UTF-8 text, compiled once; safe to use from several threads. Lines end at "\n" only. A
/// search that takes too long is logged and finds nothing more.
class Regex {
public:
    /// What one match found: entry 0 is the whole match, then the groups; one that took no part is empty.
    using Groups = std::vector<std::string_view>;

    /// Throws EngineException with the place of the mistake when the pattern can't be read.
    explicit Regex(std::string_view pattern, RegexOptions options = RegexOptions::None);

    /// Whether the pattern occurs anywhere in the text.
    bool IsMatch(std::string_view text) const;
    /// The first match. Its views point into the given text.
    std::optional<Groups> Match(std::string_view text) const;
    std::vector<Groups> Matches(std::string_view text) const;

    /// Every match replaced; "$1" in the replacement is the first group.
    std::string Replace(std::string_view text, std::string_view replacement) const;
    std::string Replace(std::string_view text, const std::function<std::string(const Groups&)>& replacement) const;

    /// The text with every character that means something in a pattern preceded by a backslash.
    static std::string Escape(std::string_view text);

private:
    struct Data;
    std::shared_ptr<const Data> data_;
};

}  // namespace engine
