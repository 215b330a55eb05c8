/*
 * Checks what an actor can rely on through its life: services and fields are in place when it
 * awakes, its hooks run in a fixed order, delayed calls follow game time and end with it, and it
 * hears when it enters or leaves a camera's view. The actors write their hooks into logs or
 * counters, which the tests compare after stepping an application. The last test covers singletons
 * that are made on demand and must stay the same object through a scene load.
 */
#include <gmock/gmock.h>

#include "client/base/core/behaviour/actor_singleton.h"
#include "client/base/core/game_names.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/react/signal_bus.h"
#include "engine/render/camera.h"
#include "engine/render/render_system.h"
#include "engine/render/sprite_renderer.h"
#include "tests/support/graphics.h"
#include "tests/support/test_application.h"

namespace TandrelRudivirod {
namespace {

struct PetArrived : Signal {
    int delay = 0;
};

// Publishing from OnAwake is the point: it works only if injection and the reading of fields come
// first. The 5 holds when no scene file sets spawnDelay.
class PetOnBoard : public Actor {
public:
    // Tells the engine what to fill in: signals_ from the active container and spawnDelay_ from
    // the key of that name. Dragon inherits this function and with it both members.
    static void Describe(ClassBuilder<PetOnBoard>& type) {
        type.Base<Actor>().Inject(&PetOnBoard::signals_).Field("spawnDelay", &PetOnBoard::spawnDelay_);
    }

protected:
    void OnAwake() override { signals_->Publish(PetArrived{.delay = spawnDelay_}); }

private:
    ServiceBridge<ISignalBus> signals_;
    int spawnDelay_ = 5;
};
class Dragon : public PetOnBoard {};  // described by its base

TEST(Actors, HaveTheirServicesAndFieldsWhenTheyAwake) {
    using namespace KestrowLib::IOC;
    test_support::TestApplication app;
    // The scene file names its component by text, so the type must be registered before LoadNow
    // reads it.
    engine::TypeRegistry::Instance().Add(engine::TypeOf<Dragon>());
    app.AddAsset("scenes/board.json", R"({"objects": [{"name": "a", "components": [{"class": "Dragon",
        "spawnDelay": 7}]}]})");
    const auto container = std::make_shared<DependencyContainer>(
        BucketBuilder().Add<ISignalBus, Kestrow::SDK::React::SignalBus>().Create());
    // Has to be active before an actor is made, since signals_ is resolved through it. It is
    // global, so the test takes it out again at the end.
    ActiveContainer::Push(container);
    const engine::Tracked listener;
    std::vector<int> delays;
    ActiveContainer::Resolve<ISignalBus>()->Subscribe<PetArrived>(
        {listener, [&](const PetArrived& signal) { delays.push_back(signal.delay); }});
    // Made in code, this one reports the default 5; the Dragon from the scene file then reports 7.
    SceneObject::Create("pet").Add<PetOnBoard>();
    app->Scenes().LoadNow("board");
    EXPECT_THAT(delays, testing::ElementsAre(5, 7));
    ActiveContainer::Remove(*container);
}

}  // namespace
}  // namespace TandrelRudivirod

namespace Kestrow::SDK::Behaviour {
namespace {

using engine::SceneObject;
using test_support::TestApplication;
using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;

/// Writes its hooks down and throws in those that it is told to.
template <class Flag>
class Clumsy : public ActorBase<Flag> {
public:
    // Static, so the log can be read after the actor and its application are gone. Each Flag gives
    // a class of its own and so a separate pair of strings.
    static inline std::string log;
    static inline std::string failing;

protected:
    // Writes before it throws, so a failing hook appears in the log too.
    void Do(const std::string& hook) {
        log += hook + " ";
        if (failing == hook) throw std::runtime_error("oops");
    }
    void SetupActor() override { Do("setup"); }
    void OnAwake() override { Do("awake"); }
    void OnStart() override { Do("start"); }
    void OnActiveChanged(bool active) override { Do(active ? "on" : "off"); }
    void OnDie() override { Do("die"); }
};

TEST(Actors, AFailingHookIsLoggedWithItsPlaceAndEndsAlone) {
    using Safe = Clumsy<DefaultActor>;
    using UnSafe = Clumsy<UnSafeActor>;
    // Plays one whole life, from adding the actor to destroying its object. The object sits below
    // board so that messages can show the path board/pet, and the errors are copied out because
    // app ends with the call.
    const auto live = [](auto& log, auto add) {
        TestApplication app;
        log.clear();
        SceneObject& object = SceneObject::Create("pet", SceneObject::Create("board"));
        add(object);
        app.Step();
        object.DestroyNow();
        return app.errors;
    };
    const auto addSafe = [](SceneObject& object) { object.Add<Safe>(); };
    const std::string all = "setup awake on start off die ";

    // Setup throws, yet the log is complete: the exception is caught around the single hook, and
    // awake follows as usual.
    Safe::failing = "setup";
    auto errors = live(Safe::log, addSafe);
    EXPECT_EQ(Safe::log, all);
    EXPECT_THAT(errors, Contains(AllOf(HasSubstr("Method: Start->board/pet::SetupActor"), HasSubstr("oops"))));

    Safe::failing = "on";
    errors = live(Safe::log, addSafe);
    EXPECT_EQ(Safe::log, all);
    EXPECT_THAT(errors, Contains(HasSubstr("Unhandled exception in LifeCycle Method: board/pet::OnActiveChanged")));

    // Here setup and awake share one creation step, which the exception leaves. Awake is therefore
    // missing, while the later hooks still run.
    UnSafe::failing = "setup";
    live(UnSafe::log, [](SceneObject& object) { object.Add<UnSafe>(); });
    EXPECT_EQ(UnSafe::log, "setup on start off die ") << "the engine ends the whole creation step";
}

class Impatient : public Actor {
public:
    std::string log;

protected:
    // A delay of 0 runs the call inside Invoke itself, which puts "now" before "awake". The other
    // call has to wait for later steps.
    void OnAwake() override {
        Invoke([this] { log += "now "; }, 0);
        Invoke([this] { log += "later "; }, 0.1f);
        log += "awake ";
    }
};

TEST(Actors, InvokeCallsLaterInGameTimeAsLongAsTheActorLives) {
    TestApplication app;
    auto& impatient = SceneObject::Create("a").Add<Impatient>();
    EXPECT_EQ(impatient.log, "now awake ");
    // At scale 0 game time stands still, so twenty steps bring the waiting call no closer. Back at
    // scale 1, seven steps are enough for its 0.1 seconds.
    app->Clock().SetTimeScale(0);
    app.Step(20);
    EXPECT_EQ(impatient.log, "now awake ");
    app->Clock().SetTimeScale(1);
    app.Step(7);
    EXPECT_EQ(impatient.log, "now awake later ");

    int calls = 0;
    impatient.Invoke([&] { ++calls; }, 0.1f);
    // Destroying the object drops the call that still waits.
    impatient.Object().Destroy();
    app.Step(20);
    EXPECT_EQ(calls, 0);
}

class Watchful : public Actor {
public:
    std::string log;

protected:
    void OnVisibilityChanged(bool visible) override { log += visible ? "seen " : "hidden "; }
};

class ActorsOnScreen : public test_support::GraphicsTest {};

TEST_F(ActorsOnScreen, KnowWhetherACameraSeesThem) {
    engine::Application application({.assets = "assets"});
    engine::RenderSystem drawing(*device);
    SceneObject::Create("camera").Add<engine::Camera>();
    SceneObject& object = SceneObject::Create("pet");
    object.Add<engine::ShapeRenderer>();
    const auto& watchful = object.Add<Watchful>();
    // Four frames give three words, because only changes are reported: the move from 0 to 1 stays
    // in view, 100 is out of view, and 0 brings the object back.
    for (const float x : {0.f, 1.f, 100.f, 0.f}) {
        object.Transform().SetPosition({x, 0, 0});
        application.Step(0.01);
        drawing.DrawFrame();
    }
    EXPECT_EQ(watchful.log, "seen hidden seen ");
}

class Conductor : public ActorSingleton<Conductor> {
public:
    int awoken = 0, started = 0;

protected:
    void OnAwake() override { ++awoken; }
    void OnStart() override { ++started; }
};

TEST(ActorSingletons, AreMadeOnceAndOutliveScenes) {
    TestApplication app;
    app.AddAsset("scenes/next.json", R"({"objects": [{"name": "a"}]})");
    Conductor* conductor = Conductor::Instance();
    EXPECT_EQ(conductor->Object().Name(), engine::TypeOf<Conductor>().FullName());
    // The singleton exists already, so neither hook of this one runs and it is gone after the
    // step.
    auto& second = SceneObject::Create("second").Add<Conductor>();
    app.Step();
    EXPECT_EQ(second.awoken + second.started, 0);
    EXPECT_FALSE(second.IsAlive());

    app->Scenes().LoadNow("next");
    app.Step();
    EXPECT_EQ(Conductor::Instance(), conductor);
    // One awake and one start in all, even after the scene load and a further step.
    EXPECT_EQ(conductor->awoken + conductor->started, 2);

    // Instance made the object on the first call. With playing off it gives null once that object
    // is gone, instead of making another.
    engine::Application::SetPlaying(false);
    conductor->Object().DestroyNow();
    EXPECT_EQ(Conductor::Instance(), nullptr);
}

}  // namespace
}  // namespace Kestrow::SDK::Behaviour
