#pragma once

#include <cstdint>
#include <string>

namespace Kestrow::SDK::Campaign {

/// That the player has done what a campaign asked for, such as watching a video, and nothing has followed yet. It is
/// remembered on the device: when the game ends in between, or the player is led elsewhere, nobody has to do it again.
/// Whoever answers the question remembers it; the campaign forgets it with its next step.
class AcceptedQuestion {
public:
    AcceptedQuestion(std::int64_t player, const std::string& moment);

    bool IsOpen() const;
    void Remember() const;
    void Forget() const;

private:
    std::string key_;
};

}  // namespace Kestrow::SDK::Campaign
