/*
 * Runs ICU regular expressions directly over UTF-8 bytes, without converting the searched text.
 * The constructor compiles the pattern once, and copies of a Regex share it. Each call then makes
 * its own Search, which holds the changing state: call Next, and read Groups only after it
 * returned true. Results are views into the caller's text, so that text must outlive them.
 */
#include "engine/culture/regex.h"

#include <unicode/regex.h>
#include <unicode/utext.h>

#include "engine/console/console.h"

namespace engine {

struct Regex::Data {
    std::unique_ptr<const icu::RegexPattern> pattern;
};

namespace {

/// Some milliseconds. Servers send patterns, and one like "(a+)+$" takes years for a short text that it doesn't match.
constexpr int32_t LongestSearch = 50;

[[noreturn]] void Fail(std::string_view pattern, const UParseError& where, UErrorCode status) {
    throw EngineException("The pattern \"" + std::string(pattern) + "\" can't be read at character " +
                          std::to_string(where.offset) + " (" + u_errorName(status) + ")");
}

/// Walks over the matches in one text.
class Search {
public:
    // The status is carried from call to call, and Next looks at it before searching. The matcher
    // keeps referring to view_, which is why a Search can't be copied.
    Search(const icu::RegexPattern& pattern, std::string_view text) : text_(text) {
        utext_openUTF8(&view_, text.data(), int64_t(text.size()), &status_);
        matcher_.reset(pattern.matcher(status_));
        matcher_->reset(&view_);
        matcher_->setTimeLimit(LongestSearch, status_);
    }
    ~Search() { utext_close(&view_); }
    Search(const Search&) = delete;
    Search& operator=(const Search&) = delete;

    bool Next() {
        if (U_FAILURE(status_)) return false;
        // Running out of time arrives here as a failure status. It stays in status_, so later
        // calls return false at once and the message is logged a single time.
        const bool isFound = matcher_->find(status_);
        if (U_FAILURE(status_)) {
            std::string pattern;
            LogError("The pattern \"" + matcher_->pattern().pattern().toUTF8String(pattern) + "\" was given up (" +
                     u_errorName(status_) + ")");
        }
        return isFound && U_SUCCESS(status_);
    }

    Regex::Groups Groups() {
        Regex::Groups groups;
        for (int32_t i = 0; i <= matcher_->groupCount(); ++i) {
            // The offsets are in bytes, because the matcher reads a UTF-8 view. A group that took
            // no part has start -1 and becomes an empty view, so the numbering of the others
            // doesn't shift.
            const int64_t start = matcher_->start64(i, status_), end = matcher_->end64(i, status_);
            groups.push_back(start < 0 ? std::string_view()
                                       : text_.substr(std::size_t(start), std::size_t(end - start)));
        }
        return groups;
    }

private:
    std::string_view text_;
    UErrorCode status_ = U_ZERO_ERROR;
    UText view_ = UTEXT_INITIALIZER;
    std::unique_ptr<icu::RegexMatcher> matcher_;
};

/// "$1" filled in.
std::string Fill(std::string_view replacement, const Regex::Groups& groups) {
    std::string out;
    for (std::size_t i = 0; i < replacement.size(); ++i) {
        // One digit is read: "$12" is group 1 followed by "2", and "$0" is the whole match. A '$'
        // at the end gets groups.size(), which fails the test below and is copied as it stands, as
        // is a number with no such group.
        const std::size_t group = i + 1 < replacement.size() ? std::size_t(replacement[i + 1] - '0') : groups.size();
        if (replacement[i] == '$' && group < groups.size()) {
            out += groups[group];
            ++i;
        } else {
            out += replacement[i];
        }
    }
    return out;
}

}  // namespace

Regex::Regex(std::string_view pattern, RegexOptions options) {
    UParseError where{};
    UErrorCode status = U_ZERO_ERROR;
    // With UREGEX_UNIX_LINES, '.', '^' and '$' take "\n" alone for a line end; a "\r" is an
    // ordinary character.
    const uint32_t flags = UREGEX_UNIX_LINES | (options == RegexOptions::IgnoreCase ? UREGEX_CASE_INSENSITIVE : 0);
    const auto text = icu::UnicodeString::fromUTF8({pattern.data(), int32_t(pattern.size())});
    std::unique_ptr<const icu::RegexPattern> compiled(icu::RegexPattern::compile(text, flags, where, status));
    if (U_FAILURE(status)) Fail(pattern, where, status);
    data_ = std::make_shared<Data>(Data{std::move(compiled)});
}

bool Regex::IsMatch(std::string_view text) const { return Search(*data_->pattern, text).Next(); }

std::optional<Regex::Groups> Regex::Match(std::string_view text) const {
    Search search(*data_->pattern, text);
    return search.Next() ? std::optional(search.Groups()) : std::nullopt;
}

std::vector<Regex::Groups> Regex::Matches(std::string_view text) const {
    std::vector<Groups> matches;
    // When the time runs out, the matches found until then are still returned.
    for (Search search(*data_->pattern, text); search.Next();) matches.push_back(search.Groups());
    return matches;
}

std::string Regex::Replace(std::string_view text, std::string_view replacement) const {
    return Replace(text, [&](const Groups& groups) { return Fill(replacement, groups); });
}

std::string Regex::Replace(std::string_view text, const std::function<std::string(const Groups&)>& replacement) const {
    std::string out;
    std::size_t done = 0;
    for (Search search(*data_->pattern, text); search.Next();) {
        const Groups groups = search.Groups();
        // Entry 0 points into the text even when the match is empty, so the difference of the
        // pointers is its byte offset. With "\d" replaced by "#" in "a1b2", the first start is 1,
        // out becomes "a#" and done 2; the next start is 3.
        const std::size_t start = std::size_t(groups[0].data() - text.data());
        out += text.substr(done, start - done);
        out += replacement(groups);
        done = start + groups[0].size();
    }
    // Also copies what follows the last match, or the whole text when there was none or the search
    // was given up.
    return out.append(text.substr(done));
}

std::string Regex::Escape(std::string_view text) {
    std::string out;
    for (const char c : text) {
        if (std::string_view("\\*+?|{}[]()^$.#").find(c) != std::string_view::npos) out += '\\';
        out += c;
    }
    return out;
}

}  // namespace engine
