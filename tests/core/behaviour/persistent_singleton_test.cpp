/*
 * Checks how persistent singletons come into being, deal with duplicates, die and keep their
 * server subscriptions. A flag type decides whether Instance makes an object, hides it or shares
 * one with other singletons. Managers log their life cycle hooks and count an event, which shows
 * who is still listening after a duplicate, a shutdown or a destruction. For the server part a
 * fake transport is injected into the active container before the singleton is made, and scene
 * travel then triggers the registration again.
 */
#include <gmock/gmock.h>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;
using test_support::TestApplication;
using testing::ElementsAre;
using testing::IsEmpty;

struct Bell : Events::IManagedEvent {};

// One class for each flag, so each has its own instance. The event listener is added in OnAwake,
// so a manager can hear Bell before its first step.
template <class Flag>
class Manager : public PersistentSingleton<Manager<Flag>, Flag> {
public:
    std::string log;
    int bells = 0;

protected:
    void OnAwake() override {
        PersistentSingletonBase::OnAwake();
        log += "awake ";
        this->template AddEventListener<&Manager::OnBell>(this);
    }
    void OnStart() override { log += "start "; }
    void OnLateUpdate() override { log += "late "; }
    void OnPause(bool paused) override { log += paused ? "pause " : "resume "; }
    void OnAppQuit() override { log += "quit "; }

private:
    void OnBell(const Bell&) { ++bells; }
};
using Plain = Manager<ShowInHierarchy>;
using Brought = Manager<ShowInHierarchyNoSpawn>;
using Hidden = Manager<HideInHierarchy>;
using Sharing = Manager<ReuseSceneObject>;
// A second type with the same flag, needed to see that sharing works between different singletons.
class SharingToo : public PersistentSingleton<SharingToo, ReuseSceneObject> {};

TEST(PersistentSingletons, ComeIntoBeingAsTheirFlagSays) {
    TestApplication app;
    SceneObject& plain = Plain::Instance()->Object();
    EXPECT_EQ(plain.Name(), engine::TypeOf<Plain>().FullName());
    EXPECT_TRUE(plain.IsPersistent());
    EXPECT_FALSE(plain.IsHidden());
    EXPECT_TRUE(Hidden::Instance()->Object().IsHidden());

    EXPECT_EQ(&Sharing::Instance()->Object(), &SharingToo::Instance()->Object());
    EXPECT_EQ(Sharing::Instance()->Object().Name(), "KestrowLib.PersistentSingletonStatics.Container");

    // With this flag Instance does not make anything. It stays null until somebody adds the
    // component, which then becomes the instance.
    EXPECT_EQ(Brought::Instance(), nullptr);
    const Brought& brought = SceneObject::Create("brought").Add<Brought>();
    EXPECT_EQ(Brought::Instance(), &brought);
}

TEST(PersistentSingletons, ASecondOneGoesWithoutHarmingTheFirst) {
    TestApplication app;
    Plain& first = *Plain::Instance();
    SceneObject& other = SceneObject::Create("other");
    const engine::Ref<SceneObject> ref(&other);
    // Two kinds of duplicate: on an object of its own the whole object goes, but on the first
    // one's object only the extra component may go.
    other.Add<Plain>();
    first.Object().Add<Plain>();
    app.Step();
    EXPECT_FALSE(ref);
    EXPECT_EQ(first.Object().GetAll<Plain>().size(), 1u);
    EXPECT_EQ(Plain::Instance(), &first);
    app->Pause(true);
    // The first manager has one entry for each hook, so the duplicates have not made it awake or
    // start again.
    EXPECT_EQ(first.log, "awake start late pause ");
    Events::GlobalEventManager::TriggerEvent(Bell());
    EXPECT_EQ(first.bells, 1);
}

TEST(PersistentSingletons, AreDeadForTheRestOfTheRun) {
    // Each round has a new application, and the singleton can be made again in it although it was
    // dead at the end of the round before.
    for (const bool byQuitting : {true, false}) {
        TestApplication app;
        Plain& manager = *Plain::Instance();
        const engine::Ref<Plain> ref(&manager);
        if (byQuitting)
            app->Shutdown();
        else
            manager.Object().DestroyNow();
        EXPECT_TRUE(Plain::IsDead());
        EXPECT_EQ(Plain::Instance(), nullptr);
        // No step was taken, so there is no "start". Only quitting calls OnAppQuit; destroying the
        // object leaves just "awake".
        EXPECT_EQ(manager.log, byQuitting ? "awake quit " : "awake ");
        Events::GlobalEventManager::TriggerEvent(Bell());
        EXPECT_EQ(manager.bells, 0);
        EXPECT_THAT(app.errors, IsEmpty()) << "there is no service container";
    }
}

/// Remembers who listens to what.
class FakeTransport : public IServerEvents {
public:
    // The handler is dropped, as only the registration matters here. Names are appended without a
    // check, so registering twice would show up as a double entry.
    void RegisterServerListener(const engine::Tracked& listener, const std::string& name,
                                ServerCommandHandler) override {
        names.emplace_back(&listener, name);
    }
    void SubscribeToServerExtension(const engine::Tracked& listener, const std::string& name,
                                    ServerExtensionHandler) override {
        names.emplace_back(&listener, name);
    }
    // Removes whatever this listener has registered, while the overload below removes a single
    // name.
    void UnregisterServerListener(const engine::Tracked& listener) override {
        std::erase_if(names, [&](const auto& entry) { return entry.first == &listener; });
    }
    void UnregisterServerListener(const engine::Tracked& listener, const std::string& name) override {
        std::erase(names, std::pair(&listener, name));
    }
    std::vector<std::pair<const engine::Tracked*, std::string>> names;
};

class GiftClerk : public PersistentSingleton<GiftClerk> {
public:
    void Forget() { UnsubscribeToServerEvent("gifts"); }
    std::string arrivals;

protected:
    void OnStart() override { AddEventListener<&GiftClerk::OnArrived>(this); }
    // Runs again on travel, as the test below shows by getting "gifts" back after Forget.
    void RegisterServerCommands() override {
        SubscribeToServerEvent("gifts", ServerCommandHandler::Of<&GiftClerk::OnGifts>(this));
        SubscribeToServerExtension("prices", ServerExtensionHandler::Of<&GiftClerk::OnPrices>(this));
    }

private:
    void OnGifts(const ServerCommand&) {}
    void OnPrices(const engine::GameServerObject&) {}
    void OnArrived(const Events::AppLifeCycleTravelCompletedEvent& travel) { arrivals += travel.NewScene + " "; }
};

TEST(PersistentSingletons, HearTheServerOnceHoweverOftenTheyTravel) {
    TestApplication app;
    const auto transport = std::make_shared<FakeTransport>();
    const auto container = std::make_shared<IOC::DependencyContainer>(IOC::Bucket());
    // Must come before Inject, which puts the transport into the active container, and before
    // Instance makes the clerk.
    IOC::ActiveContainer::Push(container);
    IOC::ActiveContainer::Inject<IServerEvents>(transport);
    GiftClerk& clerk = *GiftClerk::Instance();
    const engine::Tracked* listener = &clerk;
    // The clerk starts listening for arrivals in OnStart, so it needs this step before the first
    // travel.
    app.Step();

    SceneTravel::Complete("login", "lobby");
    SceneTravel::Complete("lobby", "match");
    EXPECT_THAT(transport->names, ElementsAre(std::pair(listener, "gifts"), std::pair(listener, "prices")));
    EXPECT_EQ(clerk.arrivals, "lobby match ");
    clerk.Forget();
    SceneTravel::Complete("match", "lobby");
    // The swapped order tells what travel did: "prices" was left alone in its place, and only the
    // missing "gifts" was added at the end.
    EXPECT_THAT(transport->names, ElementsAre(std::pair(listener, "prices"), std::pair(listener, "gifts")));
    // Shutting down has to take the remaining names off the transport, so the container must still
    // be active at this point.
    app->Shutdown();
    EXPECT_THAT(transport->names, IsEmpty());
    IOC::ActiveContainer::Remove(*container);
}

}  // namespace
}  // namespace KestrowLib
