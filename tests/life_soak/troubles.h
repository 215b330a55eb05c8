#pragma once

#include "engine/base/random.h"
#include "tests/support/ledger.h"
#include "tests/support/started_game.h"

namespace life_soak {

/// What goes wrong between the game and its servers, for a while.
class Troubles {
public:
    static constexpr const char* Names[] = {"lost lines",         "silent servers",         "closed servers", "pauses",
                                            "stumbling backends", "stumbling game servers", "absent backends"};

    Troubles(test_support::StartedGame& game, test_support::Ledger& ledger) : game_(game), ledger_(ledger) {}

    /// One by chance, in place of the last one. A pause takes as many seconds as is answered, and is over at once.
    const char* Begin(engine::Random& random, const std::function<double()>& timeAway);
    void End();

private:
    void CutLine();
    void Pause(double seconds);

    test_support::StartedGame& game_;
    test_support::Ledger& ledger_;
};

}  // namespace life_soak
