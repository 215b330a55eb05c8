/*
 * Checks the two ways of running code over frames: listeners called in each pass, and routines
 * that call back after frames or seconds. Both write short marks into a log, so one string shows
 * what ran, how often and in which order. The routines run on the shared RoutineHost, and Step
 * moves them on by a chosen number of frames and seconds.
 */
#include <gtest/gtest.h>

#include "client/base/core/behaviour/routine_extensions.h"
#include "client/base/core/behaviour/update_service.h"
#include "tests/support/test_application.h"

namespace Kestrow::SDK {
namespace {

using engine::SceneObject;
using test_support::TestApplication;

class Listener : public engine::Tracked {
public:
    // Writes the delta in hundredths of a second. The added half rounds, so a float slightly below
    // a whole number is not cut to the one before: 0.05 gives 5.5 and then 5.
    void OnFrame(float delta) { log += "f" + std::to_string(int(delta * 100 + 0.5f)) + " "; }
    void OnFixed(float delta) { log += "x" + std::to_string(int(delta * 100 + 0.5f)) + " "; }
    void OnLate(float) { log += "l "; }
    void Fail(float) { throw std::runtime_error("oops"); }
    std::string log;
};

TEST(UpdateService, GivesListenersTheDeltaOfTheLastFramePass) {
    TestApplication app;
    Services::Time::UpdateService service;
    Listener listener;
    service.AddListener<&Listener::OnFrame>(&listener);
    service.AddFixedListener<&Listener::OnFixed>(&listener);
    service.AddLateListener<&Listener::OnLate>(&listener);
    service.AddLateListener<&Listener::Fail>(&listener);
    app.Step(1, 0.01);
    app.Step(1, 0.05);
    // The fixed passes of the second frame run before its frame pass and so still get 0.01, the
    // delta of the first. The late listener that throws keeps nobody else from being called.
    EXPECT_EQ(listener.log, "f1 l x1 x1 x1 f5 l ");
    listener.log.clear();
    service.RemoveListener<&Listener::OnFrame>(&listener);
    // One removal method serves each kind of listener; here it takes out a fixed one.
    service.RemoveListener<&Listener::OnFixed>(&listener);
    app.Step(1, 0.05);
    EXPECT_EQ(listener.log, "l ");
}

TEST(RoutineExtensions, CallBackAfterFramesAndRealSeconds) {
    using namespace Behaviour::RoutineExtensions;
    TestApplication app;
    engine::Component& host = *Behaviour::RoutineHost::Instance();
    std::string log;
    const auto write = [&](const char* text) { return [&log, text] { log += text; }; };
    // Zero frames means at once, before any step. The others come in order of their frames, not of
    // their start.
    WaitForFramesAndExec(host, 0, write("0"));
    WaitForFramesAndExec(host, 2, write("2"));
    WaitForFramesAndExec(host, 1, write("1"));
    WaitForAudioAndExec(host, 0.5f, write("a"), 0.6f);
    EXPECT_EQ(log, "0a");
    app.Step();
    EXPECT_EQ(log, "0a1");
    app.Step();
    EXPECT_EQ(log, "0a12");

    app->Clock().SetTimeScale(0);
    // This wait counts real seconds and ends at scale 0 after 0.4 + 0.2 = 0.6. The routine below
    // counts game time and needs the two steps of 0.3 at scale 1.
    WaitForSecondsAndExec(host, 0.5f, write("s"));
    const auto inGameTime = host.StartRoutine(WaitForSeconds(0.5f));
    app.Step(1, 0.4);
    EXPECT_EQ(log, "0a12");
    app.Step(1, 0.2);
    EXPECT_EQ(log, "0a12s");
    EXPECT_TRUE(inGameTime.IsRunning());
    app->Clock().SetTimeScale(1);
    app.Step(2, 0.3);
    EXPECT_FALSE(inGameTime.IsRunning());
}

TEST(RoutineExtensions, RunRoutinesInARowOrAtOnce) {
    using namespace Behaviour::RoutineExtensions;
    TestApplication app;
    engine::Component& host = *Behaviour::RoutineHost::Instance();
    std::string log;
    const auto two = [&](const char* first, const char* second) {
        std::vector<engine::Routine> routines;
        for (const char* text : {first, second}) routines.push_back(Do([&log, text] { log += text; }));
        return routines;
    };
    auto ab = two("a", "b");
    std::vector<engine::Routine> withGap;
    // The first routine is moved out twice, so the second entry is empty. The chain has to pass
    // over it without spending a step.
    for (engine::Routine* routine : {&ab[0], &ab[0], &ab[1]}) withGap.push_back(std::move(*routine));
    const auto chain = host.StartRoutine(Chain(host, std::move(withGap)));
    const auto all = host.StartRoutine(WaitAll(host, two("c", "d")));
    // The chain has run only its first routine, while WaitAll has started both of its own.
    EXPECT_EQ(log, "acd");
    app.Step();
    EXPECT_EQ(log, "acdb");
    EXPECT_FALSE(all.IsRunning());
    EXPECT_TRUE(chain.IsRunning());
    app.Step();
    EXPECT_FALSE(chain.IsRunning());
}

}  // namespace
}  // namespace Kestrow::SDK
