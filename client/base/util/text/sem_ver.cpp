/*
 * Reads a version text into three numbers and two optional texts, and writes it back in three
 * forms. Each text that doesn't fit ends in InvalidVersion, so a finished object holds numbers
 * from 0 to INT32_MAX. ToString builds on ToBundleVersion and the hash in the header on ToString,
 * so equal versions hash alike.
 */
#include "client/base/util/text/sem_ver.h"

#include "engine/culture/number_text.h"
#include "engine/culture/regex.h"

namespace Kestrow::SDK::Versioning {

SemVer::SemVer(const std::string& version) {
    static const engine::Regex pattern(R"(^(\d+)\.(\d+)\.(\d+)(?:-([0-9a-zA-Z.-]+))?(?:\+([0-9a-zA-Z.-]+))?\z)");
    const auto groups = pattern.Match(version);
    if (!groups) throw InvalidVersion(version + " is not a valid SemVer version");

    // The references let the loops below write straight into the members.
    const struct {
        const char *lower, *upper;
        std::string_view digits;
        std::int32_t& number;
    } parts[] = {{"major", "Major", (*groups)[1], major_},
                 {"minor", "Minor", (*groups)[2], minor_},
                 {"patch", "Patch", (*groups)[3], patch_}};
    for (const auto& part : parts)
        if (HasLeadingZero(part.digits))
            throw InvalidVersion(std::string("Leading zeros not allowed in ") + part.lower + " part of " + version);
    // Digits alone don't make a number that fits: 2147483647 passes, 2147483648 is refused.
    for (const auto& part : parts) {
        const auto number = engine::ParseInt64(part.digits);
        if (!number || *number > INT32_MAX)
            throw InvalidVersion(std::string(part.upper) + " part of " + version + " is not an integer");
        part.number = std::int32_t(*number);
    }
    rc_ = (*groups)[4];
    build_ = (*groups)[5];
}

std::string SemVer::ToBundleVersion() const {
    return std::to_string(major_) + "." + std::to_string(minor_) + "." + std::to_string(patch_);
}

std::string SemVer::ToString() const {
    return ToBundleVersion() + (rc_.empty() ? "" : "-" + rc_) + (build_.empty() ? "" : "+" + build_);
}

// 1.2.3 gives 100000 + 2000 + 3 = 102003.
std::int32_t SemVer::ToVersionInt() const {
    // Unsigned: numbers beyond the range wrap around, as the server expects.
    return std::int32_t(std::uint32_t(major_) * 100000u + std::uint32_t(minor_) * 1000u + std::uint32_t(patch_));
}

}  // namespace Kestrow::SDK::Versioning
