/*
 * Checks the event managers: who is called and in which order, what listeners may do to the list
 * during a call, when queued events are handled and how animations raise events. Ears write their
 * names to a common log, so a string such as abc gives both the listeners and their order. The
 * global manager works within a running application and is stepped by it, while the queued one is
 * updated by hand.
 */
#include <gtest/gtest.h>

#include "client/base/core/events/animation_events.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/events/queued_event_manager.h"
#include "engine/anim/animation_clip.h"
#include "engine/anim/skeleton_player.h"
#include "engine/register_types.h"
#include "tests/support/console_capture.h"
#include "tests/support/test_application.h"

namespace KestrowLib::Events {
namespace {

using test_support::TestApplication;

struct Rang : IManagedEvent {};
// Derives from Rang to show that listeners of the base class aren't called for it.
struct RangTwice : Rang {};
struct MayRing : IValidationEvent {};

/// Notes its name in a common log when it hears something, then does what it was told.
class Ear : public engine::Tracked {
public:
    Ear(std::string name, std::string& log) : name_(std::move(name)), log_(log) {}
    void OnRang(const Rang&) {
        log_ += name_;
        if (then) then();
    }
    void OnMayRing(const MayRing& event) {
        log_ += name_;
        event.EventValidator(false);
    }
    std::function<void()> then;

private:
    std::string name_;
    std::string& log_;
};

class EventManagers : public testing::Test {
protected:
    // Empties the log first, so the result holds this one event; answered keeps what TriggerEvent
    // returned.
    std::string Ring() {
        log.clear();
        answered = manager.TriggerEvent(Rang());
        return log;
    }
    std::string log;
    bool answered = false;
    QueuedEventManager manager;
    Ear a{"a", log}, b{"b", log}, c{"c", log};
};

TEST_F(EventManagers, CallTheListenersOfExactlyTheEventsClassOldestFirst) {
    EXPECT_EQ(Ring(), "");
    EXPECT_FALSE(answered);
    // a is added twice but called once, at its first place.
    for (Ear* ear : {&a, &b, &a, &c}) manager.AddListener<&Ear::OnRang>(ear);
    EXPECT_EQ(Ring(), "abc");
    EXPECT_TRUE(answered);
    EXPECT_FALSE(manager.TriggerEvent(RangTwice()));
    manager.RemoveListener<&Ear::OnRang>(&b);
    EXPECT_EQ(Ring(), "ac");
    {
        Ear passing("p", log);
        manager.RemoveAll();
        manager.AddListener<&Ear::OnRang>(&passing);
    }
    EXPECT_EQ(Ring(), "") << "its target died";
    EXPECT_FALSE(answered);
}

TEST_F(EventManagers, AskOnlyTheNewestForAValidation) {
    MayRing question;
    std::string answer;
    question.EventValidator = {a, [&](bool isValid) { answer = isValid ? "yes" : "no"; }};
    EXPECT_FALSE(manager.TriggerEvent(question));
    manager.AddListenerOnce<&Ear::OnMayRing>(&a);
    manager.AddListener<&Ear::OnMayRing>(&b);
    // b is the newest and the one asked, so a keeps its single call until b has been removed.
    EXPECT_TRUE(manager.TriggerEvent(question));
    EXPECT_EQ(log + answer, "bno");
    manager.RemoveListener<&Ear::OnMayRing>(&b);
    manager.TriggerEvent(question);
    EXPECT_EQ(log, "ba") << "once counts from the first call on";
    // a has had its one call and is gone, so nobody is left to ask.
    EXPECT_FALSE(manager.TriggerEvent(question));
}

TEST_F(EventManagers, EndAnEventWithTheFirstFailure) {
    const test_support::ConsoleCapture console;
    b.then = [] { throw std::runtime_error("oops"); };
    manager.AddListener<&Ear::OnRang>(&a);
    manager.AddListener<&Ear::OnRang>(&b);
    manager.AddListenerOnce<&Ear::OnRang>(&c);
    // b fails, so c isn't called, but the event still counts as answered and the exception doesn't
    // reach the caller.
    EXPECT_EQ(Ring(), "ab");
    EXPECT_TRUE(answered);
    const auto lines = console.Lines();
    ASSERT_FALSE(lines.empty());
    EXPECT_NE(lines.back().text.find("Failed to trigger event: KestrowLib.Events.Rang"), std::string::npos);
    b.then = nullptr;
    EXPECT_EQ(Ring(), "abc") << "a listener that wasn't called is still there";
    // c had its one call in the round before.
    EXPECT_EQ(Ring(), "ab");
}

TEST_F(EventManagers, LetListenersChangeTheListAndRaiseEvents) {
    manager.AddListener<&Ear::OnRang>(&a);
    manager.AddListenerOnce<&Ear::OnRang>(&b);
    a.then = [&] {
        a.then = nullptr;
        manager.AddListener<&Ear::OnRang>(&c);
        manager.RemoveListener<&Ear::OnRang>(&a);
        // The inner event finds b and c, since a has left the list. Back in the outer one, b has
        // used up its single call and c was added too late to be part of it.
        manager.TriggerEvent(Rang());
    };
    EXPECT_EQ(Ring(), "abc") << "b is called once, by the inner event";
    EXPECT_EQ(Ring(), "c");
}

/// Whoever is held by a listener alone ends with it, and then takes another one away.
TEST_F(EventManagers, LetWhatAListenerHeldRemoveOthers) {
    const auto addHolder = [&](const engine::Tracked& owner) {
        // The pointer is null, but its deleter still runs when the last copy goes. Once addHolder
        // has returned, the listener owns that copy, so dropping the listener removes a.
        const std::shared_ptr<void> held(nullptr, [&](void*) { manager.RemoveListener<&Ear::OnRang>(&a); });
        manager.AddListener(EventDelegate<Rang>(owner, [held](const Rang&) {}));
    };
    manager.AddListener<&Ear::OnRang>(&a);
    {
        const engine::Tracked passing;
        addHolder(passing);
    }
    // The deleter calls RemoveListener in the middle of this AddListener; a must go and b must
    // stay.
    manager.AddListener<&Ear::OnRang>(&b);  // the dead one goes
    EXPECT_EQ(Ring(), "b");

    addHolder(c);
    manager.AddListener<&Ear::OnRang>(&a);
    // The same nested removal happens here while the list is being emptied.
    manager.RemoveAll();
    EXPECT_EQ(Ring(), "");
}

TEST_F(EventManagers, KeepQueuedEventsForTheNextUpdate) {
    const auto first = std::make_shared<Rang>();
    EXPECT_FALSE(manager.QueueEvent(first)) << "nobody listens";
    manager.AddListener<&Ear::OnRang>(&a);
    EXPECT_TRUE(manager.QueueEvent(first));
    EXPECT_TRUE(manager.IsEventQueued(*first));
    // Being queued is a matter of the object itself, not of its class.
    EXPECT_FALSE(manager.IsEventQueued(Rang()));
    a.then = [&] {
        a.then = nullptr;
        manager.QueueEvent(std::make_shared<Rang>());
    };
    EXPECT_EQ(log, "");
    manager.Update();
    // The event queued by the listener is handled in the same Update, hence the second a.
    EXPECT_EQ(log, "aa");
    EXPECT_FALSE(manager.IsEventQueued(*first));
}

TEST_F(EventManagers, KeepForTheirListenerWhatMayWaitForOne) {
    struct Patient : IManagedEvent {
        EventInfoAttribute EventInfo() const override { return {.RejectIfNoListener = false}; }
    };
    // With RejectIfNoListener false even a triggered event is kept and counts as accepted. Both
    // events wait through three updates and reach the late listener in one.
    EXPECT_TRUE(manager.TriggerEvent(std::make_shared<Patient>()));
    EXPECT_TRUE(manager.QueueEvent(std::make_shared<Patient>()));
    EXPECT_FALSE(manager.TriggerEvent(std::make_shared<Rang>()));
    for (int i = 0; i < 3; ++i) manager.Update();
    int heard = 0;
    manager.AddListener(EventDelegate<Patient>(a, [&](const Patient&) { ++heard; }));
    manager.Update();
    EXPECT_EQ(heard, 2);
    manager.Update();
    EXPECT_EQ(heard, 2);
}

TEST_F(EventManagers, SpreadQueuedEventsOverFramesWhenTold) {
    TestApplication app;
    app.Step(1, 0.1);
    manager.AddListener<&Ear::OnRang>(&a);
    // Frames last 0.1 seconds here. With a limit of 0.15 one Update handles two of the three
    // events and leaves the third for the next.
    manager.SetQueueProcessTime(0.15f);
    for (int i = 0; i < 3; ++i) manager.QueueEvent(std::make_shared<Rang>());
    manager.Update();
    EXPECT_EQ(log, "aa");
    manager.Update();
    EXPECT_EQ(log, "aaa");
}

TEST(GlobalEvents, WaitForTheLatePassAndEndWithTheGame) {
    std::string log;
    Ear ear("x", log);
    EXPECT_FALSE(GlobalEventManager::TriggerEvent(Rang()));
    {
        TestApplication app;
        GlobalEventManager::AddListener<&Ear::OnRang>(&ear);
        GlobalEventManager::QueueEvent(std::make_shared<Rang>());
        EXPECT_EQ(log, "");
        app.Step();
        EXPECT_EQ(log, "x");
        bool made = false;
        // Nobody listens for RangTwice, so the function that makes the event must not run.
        GlobalEventManager::TriggerEventConditional<RangTwice>([&] {
            made = true;
            return RangTwice();
        });
        EXPECT_FALSE(made);

        GlobalEventManager::AddListener(
            EventDelegate<AppLifeCycleShutdownEvent>(ear, [&](const auto&) { log += "!"; }));
        // Listeners still hear the shutdown itself; afterwards Rang finds nobody, although ear is
        // alive.
        app->Shutdown();
        EXPECT_EQ(log, "x!");
        EXPECT_FALSE(GlobalEventManager::TriggerEvent(Rang()));
        EXPECT_TRUE(app.errors.empty());
    }
    TestApplication next;
    EXPECT_FALSE(GlobalEventManager::TriggerEvent(Rang())) << "listeners end with their run";
}

TEST(AnimationTriggers, DoWhatAnimationsNameAtTheirKeyFrames) {
    engine::RegisterEngineTypes();
    TestApplication app;
    // A key's text is split at the first blank: rung twice a day becomes the name rung with the
    // data twice a day. PlayShout and PlayCommonSFX arrive as PlayShoutAnimEvent instead, the
    // latter with the full key of the sound.
    app.AddAsset("skeletons/bell.json",
                 R"({"parts": [{"name": "bell"}], "animations": {"Ring": {"duration": 1, "events":
        [[0.1, "PlayShout bell.ring"], [0.1, "PlayCommonSFX SFX_002"], [0.1, "rung twice a day"]]}}})");
    app.AddAsset("clips/swing.json", R"({"class": "AnimationClip", "length": 1, "events": [
        {"time": 0.1, "member": "QueueCommonSFX", "text": "SFX_030"},
        {"time": 0.1, "member": "TriggerEvent", "text": "swung high"}]})");
    engine::Tracked listener;
    std::string heard;
    GlobalEventManager::AddListener(
        EventDelegate<PlayShoutAnimEvent>(listener, [&](const auto& event) { heard += event.Data + ";"; }));
    GlobalEventManager::AddListener(EventDelegate<AnimationEvent>(
        listener, [&](const auto& event) { heard += event.Name + ":" + event.Data + ";"; }));

    auto& bell = engine::SceneObject::Create("bell");
    auto& player = bell.Add<engine::SkeletonPlayer>();
    bell.Add<CommonAnimationEventShouterTrigger>();
    player.SetSkeleton(app->Assets().Load<const engine::Skeleton>("bell"));
    player.Play("Ring");
    app.Step(10);
    EXPECT_EQ(heard, "bell.ring;kestrowlib.commonsfxkeys.sfx_002;rung:twice a day;");

    heard.clear();
    // Advancing by 0.2 seconds passes both keys at 0.1, but the queued sound is heard only after
    // the next frame.
    engine::ClipMotion(app->Assets().Load<const engine::AnimationClip>("clips/swing"), bell).Advance(0.2f);
    EXPECT_EQ(heard, "swung:high;");
    app.Step();
    EXPECT_EQ(heard, "swung:high;kestrowlib.commonsfxkeys.sfx_030;");
}

}  // namespace
}  // namespace KestrowLib::Events
