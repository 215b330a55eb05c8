#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/random.h"
#include "engine/input/touch.h"

namespace test_support {

/// Something that a player wants, by words in the paths of the objects that lead there.
struct Wish {
    std::string name;
    std::vector<std::string> words;
    double seconds = 20;     ///< that it is worth
    int goesBackOneIn = 40;  ///< deeds
};

/// Somebody who taps whatever can be tapped now, and rather what leads to a wish. What has been tapped already tempts
/// less and less, so that corners get their turn, too.
class PlayerHands {
public:
    explicit PlayerHands(std::uint64_t seed) : random_(seed) {}

    void SetWish(const Wish& wish) {
        wish_ = wish;
        taps_.clear();
    }
    /// Taps one thing, drags now and then, or takes the back key. Answers what, for a trace.
    std::string Act();
    /// Something with these words in its path can be tapped.
    bool Sees(const std::string& words) const;
    /// The paths of all that can be tapped now, for a trace.
    std::string Choice() const;

private:
    struct Offer {
        std::string path;
        engine::Vec2 place;
        double weight;
    };
    std::vector<Offer> Offers() const;
    double WeightOf(const std::string& path) const;

    engine::Random random_;
    Wish wish_;
    std::map<std::string, int> taps_;  ///< for this wish
};

}  // namespace test_support
