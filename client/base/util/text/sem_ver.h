#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/errors.h"

namespace Kestrow::SDK::Versioning {

class InvalidVersion : public engine::EngineException {
public:
    using EngineException::EngineException;
};

/// A version such as "1.2.3-beta.1+build.5". Never changes.
class SemVer {
public:
    /// 0.0.0.
    SemVer() = default;
    /// Throws an InvalidVersion that says what is wrong.
    explicit SemVer(const std::string& version);

    std::int32_t Major() const { return major_; }
    std::int32_t Minor() const { return minor_; }
    std::int32_t Patch() const { return patch_; }
    const std::string& Rc() const { return rc_; }
    const std::string& Build() const { return build_; }

    /// As no number of a version may be written: "01".
    static bool HasLeadingZero(std::string_view value) { return value.size() > 1 && value[0] == '0'; }

    /// "1.2.3".
    std::string ToBundleVersion() const;
    /// The whole text.
    std::string ToString() const;
    /// One number for the game server. Not every version has a number of its own: 1.100.0 and 2.0.0 share theirs.
    std::int32_t ToVersionInt() const;

    /// The numbers first, then the texts by their characters: a release comes before its own pre-releases.
    friend auto operator<=>(const SemVer&, const SemVer&) = default;

private:
    std::int32_t major_ = 0, minor_ = 0, patch_ = 0;
    std::string rc_, build_;
};

}  // namespace Kestrow::SDK::Versioning

template <>
struct std::hash<Kestrow::SDK::Versioning::SemVer> {
    std::size_t operator()(const Kestrow::SDK::Versioning::SemVer& version) const {
        return std::hash<std::string>()(version.ToString());
    }
};
