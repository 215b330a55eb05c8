/*
 * Exercises the stack of active containers, from which services are resolved with the newest
 * registration first. Resolve hands out bridges, which look their service up again once the
 * container behind them is removed. Further tests cover isolated injectors, scopes that dispose of
 * their services, the loader that builds the root, and the spawning of scene objects. Services and
 * components write to a shared journal, so the order of events can be compared as one text.
 */
#include "client/base/core/ioc/active_container.h"

#include "client/base/core/ioc/disposable_dependency_container.h"
#include "client/base/core/ioc/loader.h"
#include "tests/core/ioc/services.h"
#include "tests/support/test_application.h"

namespace KestrowLib::IOC {
namespace {

using engine::ClassBuilder;

std::string journal;

struct IName : IService {
    virtual std::string Name() = 0;
};
template <char Letter>
struct Named : IName {
    // The braces build a string of one character.
    std::string Name() override { return {Letter}; }
};
struct IOther : IService {
    virtual std::string NameFound() = 0;
};
struct Other : IOther {
    // Registers the member for injection, so the container fills the bridge when it makes an
    // Other.
    static void Describe(ClassBuilder<Other>& type) { type.Inject(&Other::name); }
    std::string NameFound() override { return name->Name(); }
    ServiceBridge<IName> name;
};

class ActiveContainerTest : public ContainerTest {
protected:
    // The journal outlives a test, so each one starts by emptying it.
    ActiveContainerTest() { journal.clear(); }
};

TEST_F(ActiveContainerTest, TheNewestRegistrationWins) {
    EXPECT_FALSE(ActiveContainer::HasContainers());
    EXPECT_THROW(ActiveContainer::Resolve<IName>(), Exceptions::NoActiveContainer);

    const auto root = Push(BucketBuilder().Add<IName, Named<'r'>>().Add<IOther, Other>());
    const auto early = ActiveContainer::Resolve<IName>();
    EXPECT_EQ(early->Name(), "r");
    const auto middle = Push(BucketBuilder().Add<IName, Named<'m'>>());
    // An empty container on top must not hide what is registered below it.
    const auto top = Push({});

    // From the root too, which holds a service for this key already.
    EXPECT_EQ(root->Resolve<IName>()->Name(), "m");
    // Other is registered in the root, yet its bridge finds the newer name from the middle
    // container.
    EXPECT_EQ(top->Resolve<IOther>()->NameFound(), "m");
    // This bridge was already used before the middle container came, and it keeps the service it
    // found then.
    EXPECT_EQ(early->Name(), "r");

    // A container may be taken out from between others. The second call finds it gone and says so
    // without throwing.
    EXPECT_TRUE(ActiveContainer::Remove(*middle));
    EXPECT_FALSE(ActiveContainer::Remove(*middle));
    EXPECT_EQ(&ActiveContainer::Container(), top.get());
    EXPECT_EQ(ActiveContainer::Resolve<IName>()->Name(), "r");
    // The bridge inside Other had found "m" and has to let go of it, though middle still keeps
    // that container alive.
    EXPECT_EQ(ActiveContainer::Resolve<IOther>()->NameFound(), "r");
    EXPECT_THROW(ActiveContainer::Push(top), Exceptions::InjectionAlreadyAdded);
}

TEST_F(ActiveContainerTest, ABridgeOutlivesItsContainer) {
    Push(BucketBuilder().Add<IName, Named<'r'>>());
    auto match = Push(BucketBuilder().Add<IName, Named<'m'>>());
    const auto bridge = ActiveContainer::Resolve<IName>();
    EXPECT_EQ(bridge->Name(), "m");
    ActiveContainer::Remove(*match);
    // Removal alone cuts the bridge off, while match still owns the container. The next use looks
    // the name up again and reaches the root.
    EXPECT_FALSE(bridge.HasService());
    match.reset();
    EXPECT_EQ(bridge->Name(), "r");
    ActiveContainer::RemoveAll();
    EXPECT_THROW(bridge.Service(), Exceptions::LazyInjectionIsMissingInjector);
}

TEST_F(ActiveContainerTest, AnIsolatedInjectorAnswersFromItsOwn) {
    Push(BucketBuilder().Add<IName, Named<'r'>>());
    const BucketBuilder own = BucketBuilder().Add<IName, Named<'i'>>();
    // An injector is isolated by default and uses its own bucket. Without isolation the active
    // containers answer, so "r" beats its own "i".
    EXPECT_EQ(Injector::Create(own.Create())->Resolve<IName>()->Name(), "i");
    EXPECT_EQ(Injector::Create(own.Create(), {.isolated = false})->Resolve<IName>()->Name(), "r");
}

template <char Letter>
struct Ending : Named<Letter>, engine::IDisposable {
    ~Ending() override { journal += std::string("~") + Letter + " "; }
    void Dispose() override {
        // Other services must still be reachable while this one is disposed of. A "! " in the
        // journal would show that they were not.
        journal += std::string(1, Letter) + (ActiveContainer::Container().Resolve<IOther>() ? " " : "! ");
        // Thrown after the entry is written, so the test can see whether the remaining services
        // still get their turn.
        if (Letter == 'a') throw std::runtime_error("a failed");
    }
};
struct IEndingB : IService {};
// Registered as IEndingB, so the callback below needs a dynamic cast to reach its name.
struct EndingB : IEndingB, Ending<'b'> {};

TEST_F(ActiveContainerTest, AScopeEndsAllItsServicesInOrderAndOnce) {
    Push(BucketBuilder().Add<IName, Named<'r'>>().Add<IOther, Other>());
    std::string made;
    // The scope makes itself the active container; no Push is needed. The callback is told of
    // services as they are made.
    auto scope = std::make_unique<DisposableDependencyContainer>(
        BucketBuilder().Add<IEndingB, EndingB>().Add<IName, Ending<'a'>>().Create(),
        Injector::ServiceCallback::Free(
            [&](const auto& service) { made += std::dynamic_pointer_cast<IName>(service)->Name(); }));
    EXPECT_EQ(ActiveContainer::Resolve<IName>()->Name(), "a");
    // The false asks for the service at once. The bridge is not used, yet "b" appears in made.
    const auto b = ActiveContainer::Resolve<IEndingB>({}, false);
    EXPECT_EQ(made, "ab");

    EXPECT_EQ(MessageOf<std::runtime_error>([&] { scope->Dispose(); }), "a failed");
    // Services end in the order they were made, a before b, not in that of the bucket. Both are
    // disposed of before either is destroyed, and the exception from a comes out only after that.
    EXPECT_EQ(journal, "a b ~a ~b ");
    EXPECT_FALSE(b.HasService());
    EXPECT_EQ(ActiveContainer::Resolve<IName>()->Name(), "r");
    // Neither a second Dispose nor the destructor may end the services again, so the journal stays
    // the same.
    scope->Dispose();
    scope.reset();
    EXPECT_EQ(journal, "a b ~a ~b ");

    // One that is simply dropped ends as well.
    scope = std::make_unique<DisposableDependencyContainer>(BucketBuilder().Add<IEndingB, EndingB>().Create());
    ActiveContainer::Resolve<IEndingB>({}, false);
    scope.reset();
    EXPECT_EQ(journal, "a b ~a ~b b ~b ");
}

struct Facade : IServiceContainer {};
struct LaunchService : ILaunchService {
    // Reports back at once, so Load has finished its work when it returns.
    void Launch(engine::Delegate<void()> onFinished) override { onFinished(); }
    BucketBuilder BuildBucket() override { return BucketBuilder().Add<IOther, Other>(); }
};
struct GameLoader : Loader {
    Bucket CreateBucket() override { return bucket.Create(); }
    // Needs services from two buckets: IOther comes from the launch service and its IName from the
    // loader's own. The "r" in the journal shows that both were in place by then.
    void ResolveNonLazyServices() override { journal += ActiveContainer::Resolve<IOther>()->NameFound(); }
    BucketBuilder bucket =
        BucketBuilder().Add<IServiceContainer, Facade>().Add<ILaunchService, LaunchService>().Add<IName, Named<'r'>>();
};

TEST_F(ActiveContainerTest, TheLoaderBringsUpTheRoot) {
    GameLoader().Load();
    EXPECT_EQ(journal, "r");
    const auto& root = dynamic_cast<RootDependencyContainer&>(ActiveContainer::Container());
    EXPECT_EQ(&root.Services.Service(), &ActiveContainer::Resolve<IServiceContainer>().Service());
    ActiveContainer::RemoveAll();

    GameLoader twice;
    // The launch service brings IOther as well, so its bucket clashes with this one.
    twice.bucket.Add<IOther, Other>();
    EXPECT_THROW(twice.Load(), Exceptions::DuplicateServiceImplemenattion);
    // The failed load leaves a container active.
    EXPECT_TRUE(ActiveContainer::HasContainers());
}

struct Row : engine::Component, ISpawnable {
    static void Describe(ClassBuilder<Row>& type) { type.Base<Component>(); }
    // Tells whether the object had a parent at the time of this call.
    void Created() override { journal += Object().Parent() ? "child " : "root "; }
    void OnSpawned() override { journal += Object().Parent()->Name(); }
};

TEST_F(ActiveContainerTest, InstantiatesWithTheScaleOfTheTemplate) {
    test_support::TestApplication app;
    auto& list = engine::SceneObject::Create("list");
    list.Transform().SetLocalScale({2, 2, 2});
    list.Transform().SetLocalPosition({10, 0, 0});
    auto& original = engine::SceneObject::Create("row");
    original.Add<Row>();
    original.Transform().SetLocalScale({3, 3, 3});
    original.Transform().SetLocalPosition({4, 0, 0});
    // Drops the entry that making the template itself left behind.
    journal.clear();

    EXPECT_THROW(ActiveContainer::Instantiate(&original), Exceptions::NoActiveContainer);
    Push({});
    auto& row = ActiveContainer::Instantiate(&original, &list);
    // The copy is created without a parent and attached to the list before OnSpawned.
    EXPECT_EQ(journal, "root list");
    EXPECT_EQ(row.Transform().LocalScale(), engine::Vec3(3, 3, 3));
    // By default the copy keeps the template's world position, although its parent stands at 10.
    EXPECT_EQ(row.Transform().Position(), engine::Vec3(4, 0, 0));
    const engine::Vec3 place{1, 0, 0};
    // A place is local to the parent unless told otherwise: 10 + 2 * 1 = 12. The false in the next
    // call makes it a world position.
    EXPECT_EQ(ActiveContainer::Instantiate(&original, &list, place).Transform().Position(), engine::Vec3(12, 0, 0));
    EXPECT_EQ(ActiveContainer::Instantiate(&original, &list, place, false).Transform().Position(), place);
    // Here the template's local position is kept instead of its world position.
    EXPECT_EQ(ActiveContainer::Instantiate(&original, &list, {}, true, false).Transform().LocalPosition(),
              engine::Vec3(4, 0, 0));

    // A Ref to a destroyed object counts as null, which the next call must notice.
    const engine::Ref<engine::SceneObject> gone(&original);
    original.DestroyNow();
    EXPECT_EQ(MessageOf<Exceptions::CanNotSpawnNullTemplate>([&] { ActiveContainer::Instantiate(gone); }),
              "Would you be so kind to give a non null template? Just say'in...");
}

}  // namespace
}  // namespace KestrowLib::IOC
