#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace KestrowLib {

/// A player's lives at one moment, and what changed since the moment before. The server counts in hundredths of a life.
class LivesContainer {
public:
    static constexpr std::int32_t OneSeverLife = 100;

    /// No lives are known yet.
    LivesContainer() = default;
    /// In hundredths; infinite lives end at a time on this device's clock, in milliseconds since 1970, UTC.
    LivesContainer(std::int32_t lives, std::int32_t maxLives, std::optional<std::int64_t> infiniteLivesUntil,
                   const LivesContainer& previous);

    // In whole lives.
    std::int32_t Lives() const { return lives_.lives / OneSeverLife; }
    std::int32_t MaxLives() const { return lives_.maxLives / OneSeverLife; }
    // In hundredths.
    std::int32_t LivesHundreds() const { return lives_.lives; }
    std::int32_t LivesHundredsDiff() const { return IsUpdated() ? lives_.lives - previous_.lives : 0; }
    std::int32_t MaxLivesDiff() const { return IsUpdated() ? lives_.maxLives - previous_.maxLives : 0; }

    bool IsEmptyContainer() const { return lives_.maxLives == 0; }
    bool HasInfiniteLives() const;
    /// How much of the next life is there already.
    std::int32_t PercentageUntilNextLife() const { return HasInfiniteLives() ? 0 : lives_.lives % OneSeverLife; }
    /// Something changed, or these are the first.
    bool IsUpdated() const { return previous_.maxLives == 0 || previous_ != lives_; }

    std::string ToString() const;
    friend bool operator==(const LivesContainer& a, const LivesContainer& b) { return a.lives_ == b.lives_; }

private:
    struct Moment {
        std::int32_t lives = 0;
        std::int32_t maxLives = 0;
        std::optional<std::int64_t> infiniteLivesUntil{};
        friend bool operator==(const Moment&, const Moment&) = default;
    };
    Moment lives_, previous_;
};

}  // namespace KestrowLib
