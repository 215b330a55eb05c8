/*
 * Checks how the container builds and shares services, fills their injection points and reports
 * bad registrations. Tests fill a BucketBuilder with pairs of interface and class, make a
 * container from it through Push or Injector::Create, and resolve an interface into a
 * ServiceBridge or a shared pointer. Static Describe functions tell the container what to inject
 * and which qualifiers apply. Board and Dice write to one shared journal, so its text shows the
 * order and number of the steps. A pushed container also answers the static ActiveContainer calls.
 */
#include "client/base/core/ioc/injector.h"

#include <gmock/gmock.h>

#include "tests/core/ioc/services.h"
#include "tests/support/console_capture.h"

namespace KestrowLib::IOC {
namespace {

using engine::ClassBuilder;
using engine::NotLazy;

/// What happened, in order, over all services of a test.
std::string journal;

struct IBoard : IService {
    virtual int Size() { return 8; }
};
struct IDice : IService {
    virtual int Roll() { return 1; }
};
// Journals its making and its end, also as the base of LargeBoard, so a test can tell how many
// boards were made and when.
struct Board : IBoard {
    Board() { journal += "board "; }
    ~Board() override { journal += "~board "; }
};
struct LargeBoard : Board {
    int Size() override { return 10; }
};
// Each hook journals the state of the bridge it finds. "pre " and "post " mean that the board was
// still absent before injection and present after it; "late " or "early " in the journal would
// reveal a wrong order.
struct Dice : IDice, IPreInjectionHook, IPostInjectionHook {
    // NotLazy has the board made while the dice are being filled. A lazy bridge would still be
    // empty in PostInjection and give "early ".
    static void Describe(ClassBuilder<Dice>& type) { type.Inject(&Dice::board, NotLazy); }
    void PreInjection() override { journal += board ? "late " : "pre "; }
    void PostInjection() override { journal += board.HasService() ? "post " : "early "; }
    // Passes on the size of the board, so a roll of 8 proves that the injected board was reached;
    // the default of IDice is 1.
    int Roll() override { return board->Size(); }
    ServiceBridge<IBoard> board;
};

// IComponent gives each asker an object of its own instead of a shared one. The counter lets a
// test tell two timers apart.
struct ITimer : IService, IComponent {
    int ticks = 0;
};
struct Timer : ITimer {};

class InjectorTest : public ContainerTest {
protected:
    // The journal outlives a test, and a board may still write to it while the container of the
    // previous test is removed, so each test starts by emptying it.
    InjectorTest() { journal.clear(); }
};

TEST_F(InjectorTest, MakesAServiceOnFirstUseAndOnlyOnce) {
    const auto container = Push(BucketBuilder().Add<IDice, Dice>().Add<IBoard, Board>());
    const auto bridge = container->Resolve<IDice>();
    // Resolving is lazy by default: the bridge holds nothing until it is first used, which the
    // call of Roll below does.
    EXPECT_FALSE(bridge.HasService());
    EXPECT_EQ(bridge->Roll(), 8);
    EXPECT_EQ(journal, "pre board post ");
    const auto other = ActiveContainer::Resolve<IDice>();
    // Asking through the active container, as a bridge or as a pointer, leads to the same object,
    // and the unchanged journal shows that nothing was built again.
    EXPECT_EQ(&other.Service(), &bridge.Service());
    EXPECT_EQ(ActiveContainer::ResolveComponent<IDice>().get(), &bridge.Service());
    EXPECT_EQ(journal, "pre board post ");
}

struct IFirst : IService {};
struct ISecond : IService {};
struct Both : IFirst, ISecond {};
struct QualifiedBoth : Both {
    // The qualifier is written in lower case here and asked for as "Q" in the test, which
    // therefore relies on case making no difference.
    static void Describe(ClassBuilder<QualifiedBoth>& type) { type.Base<Both>().With(ServiceQualifierAttribute("q")); }
};

TEST_F(InjectorTest, OneObjectServesAllUnqualifiedKeysOfItsClass) {
    const auto container = Push(BucketBuilder()
                                    .Add<IFirst, Both>()
                                    .Add<ISecond, Both>()
                                    .Add<IFirst, QualifiedBoth>()
                                    .Add<ISecond, QualifiedBoth>());
    const Qualifier q = ServiceQualifierAttribute::Qualify({"Q"});
    // The two interfaces are different base parts of one object and may have different addresses.
    // A dynamic_cast to void* gives the start of the whole object, which can be compared.
    const auto object = [](auto& service) { return dynamic_cast<void*>(&service); };
    EXPECT_EQ(object(container->Resolve<IFirst>().Service()), object(container->Resolve<ISecond>().Service()));
    // With a qualifier the sharing ends: each qualified key gets its own QualifiedBoth, though the
    // class is the same.
    EXPECT_NE(object(container->Resolve<IFirst>(q).Service()), object(container->Resolve<ISecond>(q).Service()));
}

TEST_F(InjectorTest, AComponentBelongsToWhoeverAskedForIt) {
    // Not registered anywhere: the test makes it by itself and has only its injection points
    // filled. The bridge stays lazy, while the plain pointer has to be filled at once.
    struct Clock : virtual engine::Tracked {
        static void Describe(ClassBuilder<Clock>& type) { type.Inject(&Clock::lazy).Inject(&Clock::own); }
        ServiceBridge<ITimer> lazy;
        std::shared_ptr<ITimer> own;
    };
    Push(BucketBuilder().Add<ITimer, Timer>());
    Clock a, b;
    ActiveContainer::ResolveInjectionPoints(a);
    ActiveContainer::ResolveInjectionPoints(b);
    ASSERT_TRUE(a.own);
    EXPECT_NE(a.own, b.own);
    EXPECT_FALSE(a.lazy.HasService());
    // The first use makes the timer and the bridge keeps it, so the 3 is still there on the next
    // line. The bridge in the other clock makes its own, which starts at 0.
    a.lazy->ticks = 3;
    EXPECT_EQ(a.lazy->ticks, 3);
    EXPECT_EQ(b.lazy->ticks, 0);
    EXPECT_NE(ActiveContainer::ResolveComponent<ITimer>(), ActiveContainer::ResolveComponent<ITimer>());
    // The false asks for the service at once. A component does not come into a bridge that way,
    // and the result is empty.
    EXPECT_FALSE(ActiveContainer::Resolve<ITimer>({}, false));
}

struct IWorker : IService {
    virtual std::string Report() = 0;
};
struct Worker : IWorker {
    Worker(ServiceBridge<IBoard> b, std::shared_ptr<ITimer> t) : board(std::move(b)), timer(std::move(t)) {}
    static void Describe(ClassBuilder<Worker>& type) {
        // The names follow the order of the constructor's parameters, and WithParameter finds its
        // parameter by name. Only "board" gets the qualifier, so the timer is looked up without
        // one.
        type.InjectConstructor<ServiceBridge<IBoard>, std::shared_ptr<ITimer>>({"board", "timer"})
            .WithParameter("board", ServiceQualifierAttribute("large"));
    }
    std::string Report() override { return std::to_string(board->Size()) + (timer ? " timed" : ""); }
    ServiceBridge<IBoard> board;
    std::shared_ptr<ITimer> timer;
};
// Registered for IBoard next to the plain Board; the qualifier keeps the two registrations apart.
struct QualifiedBoard : LargeBoard {
    static void Describe(ClassBuilder<QualifiedBoard>& type) { type.With(ServiceQualifierAttribute("large")); }
};

TEST_F(InjectorTest, CallsTheInjectionConstructor) {
    const auto container = Push(
        BucketBuilder().Add<IWorker, Worker>().Add<IBoard, Board>().Add<IBoard, QualifiedBoard>().Add<ITimer, Timer>());
    // The 10 can only come from the qualified board, as the plain one would give 8, and " timed"
    // shows that the timer came too.
    EXPECT_EQ(container->Resolve<IWorker>()->Report(), "10 timed");
}

// Circles: the trace is tested before laziness, so only the service entered first may ask lazily.
struct IHen : IService {};
struct IEgg : IService {};
// Asks for its hen lazily, which still fails if that hen is being made at the moment.
struct Egg : IEgg {
    explicit Egg(ServiceBridge<IHen>) {}
    static void Describe(ClassBuilder<Egg>& type) { type.InjectConstructor<ServiceBridge<IHen>>({"hen"}); }
};
struct EagerHen : IHen {
    explicit EagerHen(ServiceBridge<IEgg>) {}
    static void Describe(ClassBuilder<EagerHen>& type) {
        // Forces the egg to be made during the making of the hen, so the egg meets IHen on the
        // trace and the circle closes.
        type.InjectConstructor<ServiceBridge<IEgg>>({"egg"}, NotLazy);
    }
};
struct LazyHen : IHen {
    explicit LazyHen(ServiceBridge<IEgg> e) : egg(std::move(e)) {}
    static void Describe(ClassBuilder<LazyHen>& type) { type.InjectConstructor<ServiceBridge<IEgg>>({"egg"}); }
    ServiceBridge<IEgg> egg;
};

TEST_F(InjectorTest, FindsCircles) {
    const auto eager = Injector::Create(BucketBuilder().Add<IHen, EagerHen>().Add<IEgg, Egg>().Create());
    // The list runs from the newest entry back to the first: the hen was entered first and so
    // stands last.
    EXPECT_EQ(MessageOf<Exceptions::CircularDependency>([&] { eager->Resolve<IHen>({}, false); }),
              "Circular dependency detected for 'KestrowLib.IOC.IHen' in dependency list 'KestrowLib.IOC.IEgg => "
              "KestrowLib.IOC.IHen'");
    const auto lazy = Injector::Create(BucketBuilder().Add<IHen, LazyHen>().Add<IEgg, Egg>().Create());
    const auto hen = std::dynamic_pointer_cast<LazyHen>(lazy->ResolveComponent<IHen>());
    EXPECT_FALSE(hen->egg.HasService());
    // Must not throw. The hen is finished, so the trace now begins with the egg, whose lazy
    // question for a hen is allowed.
    hen->egg.Service();
}

struct IAds : IService {
    // Only declared here, because the body names NullAds, which derives from this interface and
    // cannot be defined before it.
    static void Describe(ClassBuilder<IAds>& type);
    virtual std::string Show() { return "none"; }
};
struct NullAds : IAds {};
struct LargeAds : IAds {
    std::string Show() override { return "large"; }
};
void IAds::Describe(ClassBuilder<IAds>& type) { type.Interface().With(ServiceAttribute().Null<NullAds>()); }

TEST_F(InjectorTest, FallsBackToTheNullService) {
    const auto container = Push({});
    const Qualifier any = ServiceQualifierAttribute::Qualify({"any"});
    EXPECT_EQ(container->Resolve<IAds>()->Show(), "none");
    // The null form answers for a qualifier too, even though nobody registered one.
    EXPECT_EQ(container->Resolve<IAds>(any)->Show(), "none");
    // Without a registration or a null form, Resolve itself throws, although it is lazy; no use of
    // the bridge is needed.
    EXPECT_EQ(MessageOf<Exceptions::NotInjected>([&] { container->Resolve<IBoard>(any); }),
              "No service implementation has been injected for service 'KestrowLib.IOC.IBoard:0' and the service does "
              "not provide a NullService.");
    try {
        container->Resolve<IBoard>();
        FAIL();
    } catch (const Exceptions::NotInjected& error) {
        // The exception refers to the type description itself, so a handler can compare addresses
        // instead of reading the message.
        EXPECT_EQ(&error.MissingType, &engine::TypeOf<IBoard>());
    }
}

struct IAdsWithSound : IAds {};
struct LoudAds : IAdsWithSound {};

TEST_F(InjectorTest, AnInterfaceDoesNotInheritTheNullServiceOfItsBase) {
    EXPECT_THROW(Injector::Create()->Resolve<IAdsWithSound>(), Exceptions::NotInjected);
    const auto container = Push(BucketBuilder().Add<IAdsWithSound, LoudAds>());
    // LoudAds overrides nothing, so this "none" is the default answer of IAds and not a sign of
    // NullAds.
    EXPECT_EQ(container->Resolve<IAdsWithSound>()->Show(), "none");
}

/// Whoever asked too early keeps the null form, and nothing else would tell.
TEST_F(InjectorTest, TellsOfNullServicesThatAnsweredTooEarly) {
    const auto container = Push({});
    const auto early = container->Resolve<IAds>();
    test_support::ConsoleCapture console;
    EXPECT_EQ(early->Show(), "none");
    // The first container has already given out the null form when this registration arrives.
    // Exactly one line has to name both the interface and the class that came too late.
    const auto later = Push(BucketBuilder().Add<IAds, LargeAds>());
    EXPECT_EQ(later->Resolve<IAds>()->Show(), "large");
    ASSERT_EQ(console.Lines().size(), 1u);
    EXPECT_EQ(console.Lines()[0].text,
              "Somebody asked for KestrowLib.IOC.IAds before KestrowLib.IOC.LargeAds was registered, and got its null "
              "form");
}

TEST_F(InjectorTest, ServesAReadyMadeObjectAsItIs) {
    int announced = 0;
    // Starts with an empty bucket and a callback that counts announced services; the count has to
    // stay 0 for an object the container did not make.
    const auto container = std::make_shared<DependencyContainer>(
        Bucket(), Injector::ServiceCallback::Free([&](const auto&) { ++announced; }));
    ActiveContainer::Push(container);
    const auto dice = std::make_shared<Dice>();
    ActiveContainer::Inject<IDice>(dice);
    EXPECT_EQ(&ActiveContainer::Resolve<IDice>().Service(), dice.get());
    // The object is handed on untouched: even its eager board stays empty, and no IBoard needs to
    // be registered.
    EXPECT_FALSE(dice->board);
    EXPECT_EQ(announced, 0);
    EXPECT_EQ(MessageOf<Exceptions::AlreadyResolved>([&] { container->Inject<IDice, Dice>(); }),
              "Service 'KestrowLib.IOC.IDice' has already been resolved");
    // Each asker of a component gets a new object, so a single ready-made one cannot stand for it.
    EXPECT_EQ(MessageOf<engine::EngineException>([&] { container->Inject<ITimer>(std::make_shared<Timer>()); }),
              "Can not inject an instance to a component");
    EXPECT_THROW(container->Inject<IBoard>(std::shared_ptr<Board>()), engine::EngineException);
}

TEST_F(InjectorTest, NeverHandsOutAHalfFilledService) {
    const auto container = Push(BucketBuilder().Add<IDice, Dice>());
    const auto dice = container->Resolve<IDice>();
    // The dice are registered but their eager board is not, so making them fails halfway. The
    // second try has to fail as well: if the unfinished dice had been kept, it would return them.
    EXPECT_THROW(dice.Service(), Exceptions::NotInjected);
    EXPECT_THROW(dice.Service(), Exceptions::NotInjected);
    // Adds the board to the container already in use. The bridge from before then succeeds, so a
    // failure is not remembered.
    ActiveContainer::Inject(BucketBuilder().Add<IBoard, Board>().Create());
    EXPECT_EQ(dice->Roll(), 8);
}

struct IStrict : IService {
    static void Describe(ClassBuilder<IStrict>& type) {
        // DependsOn obliges the implementing class to declare an injection point for each listed
        // service. Strict declares only the board, so the message names the other two, in the
        // order given here.
        type.Interface().With(ServiceAttribute().DependsOn<IDice, IBoard, IAds>());
    }
};
struct Strict : IStrict {
    static void Describe(ClassBuilder<Strict>& type) { type.Inject(&Strict::board); }
    ServiceBridge<IBoard> board;
};
struct EmptyConstructor : IBoard {
    static void Describe(ClassBuilder<EmptyConstructor>& type) { type.InjectConstructor<>(); }
};
struct TextConstructor : IBoard {
    explicit TextConstructor(std::string) {}
    static void Describe(ClassBuilder<TextConstructor>& type) { type.InjectConstructor<std::string>({"name"}); }
};
// A component may be taken eagerly only as a direct pointer, so the combination of NotLazy and a
// bridge is refused.
struct EagerTimerBridge : IBoard {
    explicit EagerTimerBridge(ServiceBridge<ITimer>) {}
    static void Describe(ClassBuilder<EagerTimerBridge>& type) {
        type.InjectConstructor<ServiceBridge<ITimer>>({"timer"}, NotLazy);
    }
};

TEST_F(InjectorTest, NamesWhatADescriptionGotWrong) {
    const auto container = Push(BucketBuilder().Add<IStrict, Strict>().Add<IBoard, Board>().Add<ITimer, Timer>());
    EXPECT_EQ(
        MessageOf<Exceptions::MissingInjectionPoints>([&] { container->Resolve<IStrict>({}, false); }),
        "Missing InjectionPoints detected for 'KestrowLib.IOC.Strict', declare injection points for the following "
        "services: KestrowLib.IOC.IDice, KestrowLib.IOC.IAds");
    // Takes classes that were never registered, since CreateInstance works from the type
    // description alone.
    const auto create = [&](const engine::Type& type) {
        return MessageOf<Exceptions::ContainerException>([&] { container->CreateInstance(type); });
    };
    EXPECT_EQ(
        create(engine::TypeOf<EmptyConstructor>()),
        "Service 'EmptyConstructor' has an empty ctor but is defined as an injection point, this is not allowed!");
    // The printed name of std::string differs between standard libraries, so only its core is
    // matched.
    EXPECT_THAT(create(engine::TypeOf<TextConstructor>()),
                testing::MatchesRegex("Param 'name' of '.*string.*' must be a ServiceBridge<Interface> where Interface "
                                      "has to be an IService"));
    EXPECT_EQ(create(engine::TypeOf<EagerTimerBridge>()),
              "KestrowLib.IOC.ITimer implements IComponent and is trying to get resolved as non-lazy. To do this you "
              "must resolve it into its type directly and not into a ServiceBridge");
}

struct IDay : IService {
    static void Describe(ClassBuilder<IDay>& type);
};
struct INight : IService {
    static void Describe(ClassBuilder<INight>& type) { type.Interface().With(ServiceAttribute().DependsOn<IDay>()); }
};
// Closes the circle of the two interfaces; the body comes after INight because it names it.
void IDay::Describe(ClassBuilder<IDay>& type) { type.Interface().With(ServiceAttribute().DependsOn<INight>()); }
struct Day : IDay {};
struct Night : INight {};

TEST_F(InjectorTest, VerifiesItsRegistrations) {
    // Returns the message of a failed verification, or the fallback text of MessageOf, which here
    // means that all is well.
    const auto verify = [](const BucketBuilder& builder) {
        return MessageOf<Exceptions::ContainerException>([&] { Injector::Create(builder.Create(), {.verify = true}); });
    };
    EXPECT_EQ(verify(BucketBuilder().Add<IBoard, Board>().Add<IDice, Dice>()), "nothing was thrown");
    // Of the services IStrict depends on, IBoard is registered and IAds has a null form, which
    // leaves IDice to be named.
    EXPECT_EQ(verify(BucketBuilder().Add<IStrict, Strict>().Add<IBoard, Board>()),
              "Failed to verify dependency map because Type 'KestrowLib.IOC.IDice' is not registered");
    EXPECT_EQ(verify(BucketBuilder().Add<IDay, Day>().Add<INight, Night>()),
              "Circular dependency detected for 'KestrowLib.IOC.IDay' in dependency list 'KestrowLib.IOC.INight'");
    // Verifying has built neither a board nor dice, or they would have written here.
    EXPECT_EQ(journal, "");
}

// Takes the board as a reference to the service itself instead of a bridge, so there is nothing
// left to load when Report is called.
struct Wrapper : IWorker, IServiceWrapper {
    static void Describe(ClassBuilder<Wrapper>& type) { type.Inject(&Wrapper::board); }
    std::string Report() override { return std::to_string(board->Size()); }
    engine::Ref<IBoard> board;
};

TEST_F(InjectorTest, AWrapperHoldsServicesThemselvesAndIsMadeAnew) {
    const auto container = Push(BucketBuilder().Add<IWorker, Wrapper>().Add<IBoard, Board>());
    const auto first = container->ResolveComponent<IWorker>();
    EXPECT_EQ(first->Report(), "8");
    // The first wrapper is still held here, so the second cannot merely have been placed at the
    // same address.
    EXPECT_NE(container->ResolveComponent<IWorker>(), first);
}

TEST(ServiceBridge, WorksWithoutAContainer) {
    // Needs a time without an active container, which holds because the tests before it remove
    // theirs.
    EXPECT_EQ(MessageOf<Exceptions::LazyInjectionIsMissingInjector>([] { ServiceBridge<IBoard>().Service(); }),
              "Service 'KestrowLib.IOC.IBoard' can not be loaded because no container was found");
    EXPECT_EQ(ServiceBridge<IBoard>(std::make_shared<LargeBoard>())->Size(), 10);
}

}  // namespace
}  // namespace KestrowLib::IOC
