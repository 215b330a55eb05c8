#include "client/features/minigames/slots/minigame_slots_ui.h"
#include "client/servers/net/users/user_variables.h"
#include "tests/minigames/minigame_run.h"

namespace KestrowLib::Minigames {
namespace {

using Kind = sandbox::CallMishap::Kind;

class MinigameFaults : public test_support::MinigameRun {
protected:
    /// Of three plays one goes wrong, in any way there is.
    void MakeTrouble() {
        backend.Options().mishap = [this](const sandbox::BackendCall& call) {
            constexpr Kind kinds[] = {Kind::Dropped, Kind::Cut, Kind::Refused, Kind::RefusedWithoutBody, Kind::WebPage};
            const bool isPlay = call.method == "POST" && call.path.find("/play") != call.path.npos;
            const bool fails = isPlay && chance.Below(3) == 0;
            return sandbox::CallMishap{.kind = fails ? kinds[chance.Below(std::size(kinds))] : Kind::None};
        };
    }
    MinigameSlotsUi* Machine() {
        const auto machines = app->Scenes().FindAll<MinigameSlotsUi>();
        return machines.empty() ? nullptr : machines.front();
    }

    engine::Random chance{7};
};

/// For a long run: MINIGAME_PLAYS=10000.
TEST_F(MinigameFaults, ClientAndServerAgreeOnEveryCoin) {
    const char* const wanted = std::getenv("MINIGAME_PLAYS");
    const int plays = wanted ? std::atoi(wanted) : 15;
    MakeTrouble();
    for (int i = 0; i < plays; ++i) {
        if (!Machine()) ASSERT_TRUE(Doors::Current().Open("slots"));
        if (Account().coins < 5'000) Account().coins = 1'000'000;
        ASSERT_TRUE(Touch("ButtonSpinStop")) << i;
        ASSERT_TRUE(Touch("ButtonSpinStop")) << i;
        if (chance.Below(10) == 0) {  // in the middle of it, or just after
            ASSERT_TRUE(Touch("ButtonClose"));
            ASSERT_TRUE(Until([this] { return !Machine(); }));
        }
        ASSERT_TRUE(Until([] { return !AreCountersHeld(); }, 60)) << i;
        ASSERT_TRUE(Agree()) << "play " << i << ": " << Player().Coins << " and " << Account().coins;
    }
}

}  // namespace
}  // namespace KestrowLib::Minigames
