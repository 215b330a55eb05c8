#include <SDL_hints.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

std::string trace;

struct First {
    ~First() { trace += "first "; }
    int value = 0;
};
struct Second {
    Second() { Application::Current().Get<First>().value = 7; }
    ~Second() { trace += "second" + std::to_string(Application::Current().Get<First>().value) + " "; }
};

TEST(Application, EndsItsPartsNewestFirst) {
    for (int run = 0; run < 2; ++run) {
        trace.clear();
        {
            test_support::TestApplication app;
            EXPECT_EQ(app->Get<First>().value, 0);
            EXPECT_EQ(&app->Get<Second>(), &app->Get<Second>());
        }
        EXPECT_EQ(trace, "second7 first ");
    }
}

TEST(Application, IsSilentWhilePausedOrSwitchedOff) {
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
    test_support::TestApplication app;
    app.AddAsset("sounds/coins.ogg", test_support::ReadFile("assets/sounds/coins_loop.ogg"));
    ASSERT_TRUE(app->Get<Audio>().Open());
    ASSERT_TRUE(app->Get<Audio>().PlayLoop("coins"));
    app->Pause(true);
    EXPECT_EQ(Mix_Paused(-1), 1);
    app->Pause(false);
    EXPECT_EQ(Mix_Paused(-1), 0);

    app->Get<Audio>().SetEffectsOn(false);
    EXPECT_EQ(Mix_Playing(-1), 0);
    app->Get<Audio>().SetEffectsOn(true);
    EXPECT_EQ(Mix_Playing(-1), 1) << "the loop goes on";
}

}  // namespace
}  // namespace engine
