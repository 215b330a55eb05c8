/*
 * Pins down the edge cases of the collection helpers: lists of weak references, bounded queues and
 * caches, pools, intervals, comparisons, and free functions that search, fold or call with an
 * object that may be absent. Most tests build a container of their own and check what it returns
 * or which callback it fires. The list, string and table pools and the current game controller are
 * reached through static calls, so their state outlives a single call and the order of requests in
 * a test matters.
 */
#include <gmock/gmock.h>

#include <thread>

#include "client/base/util/collections/class_ext.h"
#include "client/base/util/collections/comparison.h"
#include "client/base/util/collections/dictionary_extensions.h"
#include "client/base/util/collections/enumerable_ext.h"
#include "client/base/util/collections/fixed_sized_queue.h"
#include "client/base/util/collections/hash_pool.h"
#include "client/base/util/collections/interval.h"
#include "client/base/util/collections/light_weight_list.h"
#include "client/base/util/collections/list_extensions.h"
#include "client/base/util/collections/lru_cache.h"
#include "client/base/util/collections/object_pool.h"
#include "client/base/util/collections/type_extensions.h"
#include "client/base/util/collections/weak_list.h"
#include "tests/support/console_capture.h"

namespace KestrowLib {
namespace {

using namespace Kestrow::SDK;

TEST(WeakList, HoldsEachLivingObjectOnce) {
    Containers::WeakList<engine::Tracked> list;
    engine::Tracked first, third;
    auto second = std::make_unique<engine::Tracked>();
    // Add skips what is already listed and skips null, so four adds with a repeat and one null
    // leave three entries.
    for (engine::Tracked* item : {&first, second.get(), &third, &first}) list.Add(item);
    list.Add(nullptr);
    EXPECT_EQ(list.Count(), 3);

    // Reading by index and counting leave the dead entry in place, so the count stays 3. IndexOf
    // removes it, which moves the third object from index 2 to 1.
    second.reset();
    EXPECT_FALSE(list.Contains(nullptr));
    EXPECT_FALSE(list[1]);
    EXPECT_EQ(list.Count(), 3);
    EXPECT_EQ(list.IndexOf(&third), 1) << "the dead one before it is gone";
    EXPECT_EQ(list.Count(), 2);

    {
        engine::Tracked last;
        // Unlike Add, Insert takes an object that is already listed. An index equal to the count
        // appends, as 3 does here, while 5 lies beyond the four entries and throws.
        list.Insert(0, &third);
        list.Insert(3, &last);
        EXPECT_THROW(list.Insert(5, &last), std::out_of_range);
    }
    // The object inserted last died with its block, so CopyTo skips it and writes three pointers
    // from index 1 on. Slots 0 and 4 keep their null.
    engine::Tracked* living[5] = {};
    list.CopyTo(living, 1);
    EXPECT_THAT(living, testing::ElementsAre(nullptr, &third, &first, &third, nullptr));

    int visits = 0;
    // The callback removes an entry during the walk, and one object is listed twice. ForEach must
    // still make three visits and neither skip nor repeat an entry.
    list.ForEach([&](engine::Tracked& item) {
        ++visits;
        list.Remove(&item);
    });
    EXPECT_EQ(visits, 3);
    EXPECT_EQ(list.Count(), 0);
}

TEST(WeakList, IsFilledFromSeveralThreads) {
    Containers::WeakList<engine::Tracked> list;
    std::vector<engine::Tracked> items(2000);
    // One thread takes the even indices and the other the odd ones, so no object is added twice
    // and a count below 2000 would mean a lost Add.
    const auto add = [&](std::size_t from) {
        for (std::size_t i = from; i < items.size(); i += 2) list.Add(&items[i]);
    };
    std::thread other(add, 1);
    add(0);
    other.join();
    EXPECT_EQ(list.Count(), 2000);
}

TEST(LightWeightList, AnswersWhatItGivesAway) {
    Containers::LightWeightList<int> list;
    // While the list is empty, both removals return a default value instead of throwing, whatever
    // the index. Once it holds items, a bad index throws, as the end of the test shows.
    EXPECT_EQ(list.RemoveAt(5), 0);
    EXPECT_EQ(list.RemoveEnd(), 0);
    list.AddStart(2);
    // Insert takes the value first and the index second. The list grows to 1, 2, 3, 2; Remove(2)
    // takes the first 2 and RemoveAt(1) the 3, which leaves 1, 2.
    list.Insert(3, 1);
    list.AddStart(1);
    list.Add(2);
    EXPECT_EQ(list.Remove(9), 0);
    EXPECT_EQ(list.Remove(2), 2);
    EXPECT_EQ(list.RemoveAt(1), 3);
    EXPECT_EQ(list.First(), 1);
    EXPECT_EQ(list.Last(), 2);
    for (const int index : {-1, 2}) {
        try {
            list.RemoveAt(index);
            ADD_FAILURE() << index;
        } catch (const std::out_of_range& error) {
            EXPECT_EQ(error.what(), std::to_string(index) + " was not in range of [0..2)");
        }
    }
}

TEST(FixedSizedQueue, KeepsTheNewest) {
    FixedSizedQueue<int> queue(3);
    for (int i = 1; i <= 5; ++i) queue.Enqueue(i);
    EXPECT_EQ(std::vector<int>(queue.begin(), queue.end()), (std::vector<int>{3, 4, 5}));
    // Shrinking drops the oldest items, so 5 remains of 3, 4, 5. A queue of size 0 accepts Enqueue
    // but keeps nothing.
    queue.SetSize(1);
    EXPECT_EQ(*queue.begin(), 5);
    queue.SetSize(0);
    queue.Enqueue(6);
    EXPECT_EQ(queue.Count(), 0u);
}

// An item with a size of its own, which the cache limited by size counts against its limit.
struct Download {
    int GetSize() const { return size; }
    int size;
};

TEST(LRUCache, DropsWhatWasUsedLeastRecently) {
    std::string dropped;
    Containers::LRUCache<char> cache(2, [&](char& item) { dropped += item; });
    cache.AddToCache("a", 'a');
    cache.AddToCache("b", 'b');
    // Reading a makes b the least recently used, so b is the one to go when c arrives.
    EXPECT_EQ(*cache.GetFromCache("a"), 'a');
    cache.AddToCache("c", 'c');
    EXPECT_EQ(dropped, "b");
    cache.AddToCache("a", 'A');
    cache.AddToCache("d", 'd');
    EXPECT_EQ(dropped, "bc") << "a replaced item is dropped in silence and counts as used";
    // The first removal reports A and the second finds nothing. Clear reports nothing at all, so d
    // is gone without showing up in the text.
    cache.RemoveFromCache("a");
    cache.RemoveFromCache("a");
    cache.Clear();
    EXPECT_EQ(dropped, "bcA");
    EXPECT_FALSE(cache.GetFromCache("d"));
}

TEST(LRUCache, StaysBelowASizeAsWell) {
    std::vector<int> dropped;
    Containers::LRUCache<Download, Containers::SizeConstraint> cache(100,
                                                                     [&](Download& d) { dropped.push_back(d.size); });
    // The total has to stay below 100, not just reach it: 40 + 50 + 10 is exactly 100, so the
    // oldest item goes. An item of 100 can never fit, so it pushes out the others and then itself.
    for (const int size : {40, 50, 10}) cache.AddToCache(std::to_string(size), {size});
    EXPECT_EQ(dropped, (std::vector<int>{40}));
    cache.AddToCache("huge", {100});
    EXPECT_EQ(dropped, (std::vector<int>{40, 50, 10, 100}));
}

TEST(ObjectPool, HandsOutWhatCameBackLast) {
    std::vector<int>* room = nullptr;
    {
        // The handle gives its list back at the end of the block. The next request then receives
        // the same vector, already emptied.
        const auto list = Caching::ListPool<int>::Request();
        list->push_back(1);
        room = list.get();
    }
    const auto again = Caching::ListPool<int>::Request();
    EXPECT_EQ(again.get(), room);
    EXPECT_TRUE(again->empty());
    // The list is still held by the handle above, so this request has to produce a different one.
    EXPECT_NE(Caching::ListPool<int>::Request().get(), room);
    *Caching::StringPool::Request() = "used";
    EXPECT_EQ(*Caching::StringPool::Request(), "");

    int handedOut = 0;
    // The callback runs on each request, not just on creation. The first handle is discarded at
    // once, so the second request reuses its object and numbers it 2.
    auto pool = std::make_unique<Caching::ObjectPool<int>>(nullptr, [&](int& object) { object = ++handedOut; });
    pool->Request();
    const auto outlives = pool->Request();
    EXPECT_EQ(*outlives, 2);
    EXPECT_EQ(pool->Count(), 1);
    // The remaining handle is destroyed after the pool, so giving its object back must not touch
    // the pool.
    pool.reset();
}

TEST(HashPool, TakesATableBackOnceAndEmptiesIt) {
    using Caching::HashPool;
    const engine::Table* room = nullptr;
    {
        Caching::HashtableDisposable table = HashPool::RequestDisposable();
        room = &*table;
        table->Set("a", 1);
        // An explicit Dispose returns the table early and a second one throws. The destructor that
        // runs afterwards has to stay quiet about a table already returned.
        table.Dispose();
        EXPECT_THROW(table.Dispose(), Caching::DuplicatedObjectException);
    }
    const auto again = HashPool::Request();
    EXPECT_EQ(again.get(), room);
    EXPECT_TRUE(again->IsEmpty());
    EXPECT_THROW(HashPool::Empty.Add("a", 1), engine::EngineException);
    EXPECT_TRUE(HashPool::Empty.IsEmpty());
}

TEST(Interval, ClosedEndsBelongToIt) {
    using enum IntervalBounds;
    EXPECT_TRUE(Interval(0, 9).Contains(9));
    EXPECT_FALSE(Interval(0, 9).Contains(10));
    // Both ends are closed unless bounds are given; an open upper end excludes 9 itself.
    EXPECT_TRUE(Interval(0, 9, Closed, Open).Contains(0));
    EXPECT_FALSE(Interval(0, 9, Closed, Open).Contains(9));
    EXPECT_EQ(Interval(0, 99999, Closed, Open).ToString(), "[0..99999)");
}

TEST(Comparison, TheFirstThatDecidesWins) {
    EXPECT_TRUE(Comparison::Of(false, true).IsLT());
    // The right side counts only when the left is a tie, as 1 and 1 are. The ~ reverses a result,
    // so 2 against 1 becomes "less" and the pair after it is ignored.
    EXPECT_TRUE((Comparison::Of(1, 1) | Comparison::Of(2, 3)).IsLT());
    EXPECT_TRUE((~Comparison::Of(2, 1) | Comparison::Of(3, 2)).IsLT());
    EXPECT_TRUE(Comparison::On(&std::string::size)(std::string("b"), std::string("aa")).IsLT());
}

TEST(Lists, FindAndPick) {
    using namespace Extensions::EnumerableExt;
    EXPECT_EQ(IndexOf(std::vector<int>{1, 2, 2}, 2), 1);
    EXPECT_EQ(IndexOf(std::vector<int>{}, 2), -1);
    // NAN == NAN is false, so this holds only if IndexOf does not rely on plain ==.
    EXPECT_EQ(IndexOf(std::vector<float>{1, NAN}, NAN), 1);
    const std::vector<std::string> words = {"three", "two", "one"};
    // "two" and "one" are equally short; the earlier one wins.
    EXPECT_EQ(MinOnOrDef(words, "", &std::string::size), "two");
    EXPECT_EQ(MinByOrDef(std::vector<int>{5}, 0, Comparison::Of<int>), 5);
    EXPECT_EQ(MinByOrDef(std::vector<int>{}, 7, Comparison::Of<int>), 7);
    engine::Random random(1);
    EXPECT_EQ(PickRandom(std::vector<int>{}, random), 0);
    EXPECT_EQ(PickRandom(std::vector<int>{7}, random), 7);

    using namespace Kestrow::SDK::Extensions;
    // Empty strings are dropped along with the repeats, and the first occurrences keep their
    // order.
    EXPECT_EQ(ListExtensions::RemoveDuplicates<std::string>({"b", "", "a", "b"}), (std::vector<std::string>{"b", "a"}));
    // The default replaces a value of the wrong type, an index out of range and, for a number,
    // null. For a string, null counts as a value and reads as empty, so "x" is not used.
    EXPECT_EQ(ListExtensions::GetOrDefault({1, "x"}, 1, 5), 5);
    EXPECT_EQ(ListExtensions::GetOrDefault({1, "x"}, -1, 5), 5);
    EXPECT_EQ(ListExtensions::GetOrDefault({nullptr}, 0, 5), 5);
    EXPECT_EQ(ListExtensions::GetOrDefault<std::string>({nullptr}, 0, "x"), "");

    std::vector<std::string> names = {"p", "q", "r"};
    ListExtensions::CastAll({"x", nullptr}, names);
    EXPECT_EQ(names, (std::vector<std::string>{"x", ""}));
    // The 5 is no string and stops the conversion, but "y" has been written by then: a failed
    // CastAll leaves the target changed.
    EXPECT_THROW(ListExtensions::CastAll({"y", 5, "z"}, names), engine::InvalidCastException);
    EXPECT_EQ(names[0], "y");
}

TEST(Dictionaries, TellWhatTheyCantRead) {
    using Kestrow::SDK::Extensions::DictionaryExtensions::Get;
    const std::map<std::string, std::string> parameters = {{"time", "soon"}, {"skip", "5"}};
    test_support::ConsoleCapture console;
    EXPECT_EQ(Get(parameters, "skip", -1), 5);
    EXPECT_TRUE(console.Take().empty());
    EXPECT_EQ(Get(parameters, "time", -1), -1);
    const auto lines = console.Take();
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_THAT(lines[0].text, testing::HasSubstr("Failed to get key 'time' from hash with error: "));
}

TEST(Lists, AreWalkedInOtherWays) {
    using namespace Extensions::EnumerableExt;
    // This also declares a null pointer to a list. NullToEmpty turns it into an empty list, so the
    // fold returns its seed "-".
    const std::vector<std::string> words = {"a", "b"}, none, *const missing = nullptr;
    const auto join = [](std::string acc, int index, const std::string& word) {
        return acc + std::to_string(index) + ":" + word;
    };
    EXPECT_EQ(Aggregate(words, std::string(), join), "0:a1:b");
    EXPECT_EQ(Aggregate(NullToEmpty(&words), std::string(), join), "0:a1:b");
    EXPECT_EQ(Aggregate(NullToEmpty(missing), std::string("-"), join), "-");
    EXPECT_TRUE(IsNotNullNorEmpty(&words));
    EXPECT_FALSE(IsNotNullNorEmpty(&none) || IsNotNullNorEmpty(missing));

    std::string all;
    for (const std::string& word : EnumerableUtils::Cons("x", words)) all += word;
    for (const std::string& word : EnumerableUtils::Cons("y", none)) all += word;
    EXPECT_EQ(all, "xaby");
}

// With a virtual base, only dynamic_cast leads from engine::Tracked back to this class;
// static_cast would not compile.
struct Lobby : virtual engine::Tracked {};
class Controller : public IGameController {
public:
    engine::Tracked* GetCurrentScene() const override { return &lobby; }
    // Mutable because the const getter above returns a pointer through which the scene may be
    // changed.
    mutable Lobby lobby;
};

TEST(ClassExt, CallsOnlyWithWhatIsThere) {
    using namespace Extensions::ClassExt;
    auto lobby = std::make_unique<Lobby>();
    const engine::Ref<Lobby> ref(lobby.get());
    int calls = 0;
    const auto count = [&](Lobby&) { return ++calls; };
    EXPECT_EQ(Map(ref, count), 1);
    EXPECT_EQ(NullChain(ref, count), 2);
    // A callback without a result makes Map return the reference itself.
    EXPECT_EQ(Map(ref, [&](Lobby&) { ++calls; }), ref);
    EXPECT_TRUE(With<Lobby>(lobby.get(), count));
    EXPECT_FALSE(With<Containers::LRUCache<int>>(lobby.get(), [&](auto&) { ++calls; }));
    // With true, only the exact class counts, not a class derived from it.
    EXPECT_FALSE(Kestrow::SDK::Extensions::TypeExtensions::IsA<engine::Tracked>(*lobby, true));
    EXPECT_TRUE(Kestrow::SDK::Extensions::TypeExtensions::IsA<engine::Tracked>(*lobby));
    lobby.reset();
    EXPECT_EQ(Map(ref, count), std::nullopt);
    // For a dead object NullChain returns a default value where Map returns no value. Neither
    // calls the callback, so the count stays at 4.
    EXPECT_EQ(NullChain(ref, count), 0);
    EXPECT_EQ(calls, 4);

    const auto half = [](int n) { return n % 2 ? std::nullopt : std::optional(n / 2); };
    EXPECT_EQ(Then(6, half), 3);
    EXPECT_EQ(Then(std::nullopt, half), std::nullopt);
}

TEST(ClassExt, ReachesTheSceneOfItsClassOnly) {
    const auto run = [](Lobby&) {};
    // Has to run before a controller is set, since it checks the answer when there is no current
    // scene.
    EXPECT_FALSE(Extensions::ClassExt::WithScene<Lobby>(run));
    Controller controller;
    IGameController::SetCurrent(&controller);
    EXPECT_TRUE(Extensions::ClassExt::WithScene<Lobby>(run));
    EXPECT_FALSE(Extensions::ClassExt::WithScene<Controller>([](Controller&) {}));
}

}  // namespace
}  // namespace KestrowLib
