/*
 * Runs a singleton through a whole game twice: it is created on first use, hears events, takes
 * part in both update passes and is gone when the next application starts. What it receives goes
 * into one log, whose text proves the order of the calls.
 */
#include <gtest/gtest.h>

#include "client/base/core/behaviour/singleton.h"
#include "client/base/core/events/global_event_manager.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using test_support::TestApplication;

struct Bell : Events::IManagedEvent {};

class Clerk : public Singleton<Clerk, SingletonFeaturesAllUpdates> {
public:
    void HandleUpdate() override { log += "frame "; }
    void HandleLateUpdate() override { log += "late "; }
    std::string log;

protected:
    // Runs while Instance is still creating the object, so asking for it here must return this one
    // rather than start another.
    void Initialize() override {
        EXPECT_TRUE(HasInstance());
        EXPECT_EQ(&Instance(), this) << "whoever asks meanwhile gets this one";
        Singleton::Initialize();
        AddEventListener<&Clerk::OnBell>(this);
    }

private:
    void OnBell(const Bell&) { log += "bell "; }
};

TEST(Singletons, TakePartInTheFrameAndStopListeningWhenTheGameQuits) {
    for (int run = 0; run < 2; ++run) {
        TestApplication app;
        EXPECT_FALSE(Clerk::HasInstance());
        Clerk& clerk = Clerk::Instance();
        Events::GlobalEventManager::TriggerEvent(Bell());
        app.Step();
        EXPECT_EQ(clerk.log, "bell frame late ");
        // After the shutdown event the bell goes unheard, but the step still adds both passes.
        Events::GlobalEventManager::TriggerEvent(Events::AppLifeCycleShutdownEvent());
        Events::GlobalEventManager::TriggerEvent(Bell());
        app.Step();
        EXPECT_EQ(clerk.log, "bell frame late frame late ");
    }
}

}  // namespace
}  // namespace KestrowLib
