/*
 * Loads assets and scenes from JSON texts and checks what they do once they are linked. A file
 * names its type under "class" and refers to other files by name, so the tests first add the files
 * and then load the one that ties them together. The state assets yield a runnable graph, while
 * variables, collections and events tell their listeners of changes, either through code or
 * through calls described in a file. Problems that are not thrown are gathered in
 * application.errors, which several tests compare in full.
 */
#include <gtest/gtest.h>

#include "client/base/core/statemachine/data/assets.h"
#include "client/base/core/statemachine/data/quest.h"
#include "client/base/core/statemachine/dda/kinds.h"
#include "client/subsystems.h"
#include "tests/support/test_application.h"

namespace {

using namespace Kestrow::SDK::GameFramework::DDA;
using KestrowLib::States::DataStateAsset;
using KestrowLib::States::Quest;

class StateAssetsTest : public testing::Test {
protected:
    // Has to happen before the first load, which looks up the "class" of a file among the
    // registered types.
    StateAssetsTest() { RegisterTypes(); }

    // The text is always stored under the same file name, so the loaded asset is called "asset",
    // as the message about a read-only variable shows.
    template <class T>
    std::shared_ptr<T> Load(const std::string& text) {
        application.AddAsset("asset.json", text);
        return application->Assets().Load<T>("asset");
    }

    test_support::TestApplication application;
};

TEST_F(StateAssetsTest, AGraphOfStatesComesFromFiles) {
    application.AddAsset("a.json", R"({"class": "AtomAsset", "atomName": "a"})");
    // The file name and the atom name differ here. Transitions list files, hence "b2" among the
    // atoms of "win", while the atom itself is called "b".
    application.AddAsset("b2.json", R"({"class": "AtomCounterAsset", "atomName": "b", "count": 2})");
    application.AddAsset("won.json", R"({"class": "DataStateAsset", "stateName": "won", "completion": "Accepted"})");
    application.AddAsset("win.json", R"({"class": "MatchAllTransitionAsset", "transitionName": "win", "target": "won",
                                         "atoms": ["a", "b2"], "IgnoreUnknown": true})");
    const auto start =
        Load<DataStateAsset>(R"({"class": "DataStateAsset", "stateName": "start", "transitions": ["win"]})");
    ASSERT_EQ(application.errors, std::vector<std::string>());
    using namespace KestrowLib::States;
    // The x in the middle belongs to no atom of the transition and is passed over thanks to
    // IgnoreUnknown. The run takes a, skips x, takes b and ends at index 3.
    const Atoms inputs = {application->Assets().Load<AtomAsset>("a")->Atom(), std::make_shared<Atom>("x"),
                          application->Assets().Load<AtomAsset>("b2")->Atom()};
    const auto result = start->State().Run(inputs, 0, -1);
    EXPECT_EQ(result.completion, StateCompletion::Accepted);
    EXPECT_EQ(result.lastIndex, 3);
    // Started at index 1 the a is already behind, so the transition does not open.
    EXPECT_EQ(application->Assets().Load<TransitionAsset>("win")->Transition().Eval(inputs, 1).state, nullptr);
}

TEST_F(StateAssetsTest, AGraphWithMissingPartsIsRefused) {
    application.AddAsset("won.json", R"({"class": "DataStateAsset", "stateName": "won"})");
    // The first variant lacks an atom, the second its target. The asset itself loads in both
    // cases; the gap is found only when State puts the graph together.
    for (const std::string transition : {R"("atoms": ["gone"], "target": "won")", R"("target": "gone")"}) {
        application.AddAsset("win.json", R"({"class": "SimpleTransitionAsset", )" + transition + "}");
        const auto start = Load<DataStateAsset>(R"({"class": "DataStateAsset", "transitions": ["win"]})");
        EXPECT_THROW(start->State(), engine::EngineException) << transition;
    }
    // Here the transition file itself is missing, one step earlier than in the loop.
    const auto start = Load<DataStateAsset>(R"({"class": "DataStateAsset", "transitions": ["gone"]})");
    EXPECT_THROW(start->State(), engine::EngineException);
}

TEST_F(StateAssetsTest, QuestsLieInTheirFolderAndOnlyInTheGame) {
    application.AddAsset("jump.json", R"({"class": "DataDrivenStateAtomAsset", "Atom": {"uniqueId": "jump"}})");
    application.AddAsset("Quests/daily/one.json", R"({"class": "Quest", "Inputs": ["jump"], "Blacklist": true})");
    // The path is relative to the folder Quests and has no extension.
    const auto quest = Quest::LoadQuest("daily/one");
    ASSERT_TRUE(quest);
    EXPECT_TRUE(quest->Blacklist());
    EXPECT_EQ(quest->Inputs().at(0)->Atom().uniqueId, "jump");
    // The same quest was found a moment ago, so only the end of play can be the reason that
    // nothing comes back.
    engine::Application::SetPlaying(false);
    EXPECT_FALSE(Quest::LoadQuest("daily/one"));
}

// Notes the values in the order they arrive, so that a test can compare the whole history.
template <class T>
struct Listener : Kestrow::SDK::DDA::IGameEventListener<T> {
    void OnInvoked(T value) override { heard.push_back(value); }
    std::vector<T> heard;
};

TEST_F(StateAssetsTest, AVariableTellsWhatChangedWithinItsLimits) {
    const auto energy = Load<ByteVariable>(
        R"({"class": "ByteVariable", "rawValue": 15, "isClampable": true, "minValue": 10, "maxValue": 20})");
    std::vector<int> edited;
    energy->EditorEvent.AddListener(
        engine::Delegate<void(std::uint8_t)>::Free([&](std::uint8_t value) { edited.push_back(value); }));
    // The value does change from 15 to 16, but the editor event stays silent until a listener has
    // been added to the variable.
    energy->SetValue(16);
    EXPECT_TRUE(edited.empty()) << "nobody ever listened to the variable";

    Listener<std::uint8_t> listener, once;
    energy->AddListener(&listener);
    energy->AddListenerOnce(&once);
    // 200 is clamped to 20 and announced. Setting 20 again changes nothing and is not announced,
    // and 1 is clamped to 10. The listener thus hears 20 and 10, and the one added for a single
    // time only the 20.
    energy->SetValue(200);
    energy->SetValue(20);
    energy->SetValue(1);
    EXPECT_EQ(listener.heard, (std::vector<std::uint8_t>{20, 10}));
    EXPECT_EQ(once.heard, (std::vector<std::uint8_t>{20}));
    EXPECT_TRUE(energy->RemoveListener(&listener));
    EXPECT_FALSE(energy->Contains(&listener));
    // The editor event goes on after the last listener has left: having been listened to once is
    // enough.
    energy->SetValue(11);
    EXPECT_EQ(edited, (std::vector<int>{20, 10, 11}));
}

TEST_F(StateAssetsTest, ReadOnlyValuesStayAsTheyAre) {
    const auto flag = Load<BoolVariable>(R"({"class": "BoolVariable", "isReadOnly": true})");
    // Checks the exact message as well as the type. A change that goes through without an
    // exception counts as a failure.
    const auto expectRefusal = [](auto change, const std::string& message) {
        try {
            change();
            ADD_FAILURE();
        } catch (const Kestrow::SDK::DDA::ReadOnlyException& error) {
            EXPECT_EQ(error.what(), message);
        }
    };
    expectRefusal([&] { flag->SetValue(true); }, "Variable 'asset' is readonly.");
    EXPECT_FALSE(flag->Value());

    application.AddAsset("flags.json", R"({"class": "BoolCollection", "isReadOnly": true, "list": [true]})");
    const auto flags = application->Assets().Load<BoolCollection>("flags");
    expectRefusal([&] { flags->Add(false); }, "Collection 'flags' is readonly.");
    // The refused item must not have been added before the exception was thrown.
    EXPECT_EQ(flags->List(), std::deque<bool>{true});
}

TEST_F(StateAssetsTest, ACollectionTellsOfItemsThatComeAndGo) {
    BoolCollection flags;
    Listener<bool> listener;
    std::size_t size = 0;
    flags.AddListener(&listener);
    using Collection = Kestrow::SDK::DDA::BaseCollection<bool>;
    // The editor event passes the whole collection, while a listener gets the single item.
    flags.EditorEvent.AddListener(
        engine::Delegate<void(const Collection&)>::Free([&](const Collection& all) { size = all.List().size(); }));
    flags.Add(true);
    EXPECT_TRUE(flags.AddUnique(false));
    EXPECT_FALSE(flags.AddUnique(false));
    EXPECT_EQ(size, 2u);
    // Insert and RemoveAt tell the listener nothing; only Add, AddUnique and Remove are heard,
    // which leaves three entries.
    flags.Insert(0, true);
    flags.RemoveAt(0);
    EXPECT_TRUE(flags.Remove(true));
    EXPECT_FALSE(flags.Remove(true));
    EXPECT_EQ(listener.heard, (std::vector<bool>{true, false, true}));
    flags.Insert(0, true);
    flags.Add(true);
    // The argument refers to an item inside the list, which is now true, false, true. Once that
    // item is erased its neighbour, a true, moves into its place, so the value has to be kept
    // before erasing for the listener to hear false.
    flags.Remove(flags.List()[1]);
    EXPECT_EQ(listener.heard.back(), false) << "the item that went, not the one in its place";
    // Clear takes away the listeners and not the items: two items are left, the next Add makes
    // them three, and the count of things heard stays at five.
    flags.Clear();
    flags.Add(true);
    EXPECT_EQ(listener.heard.size(), 5u);
    EXPECT_EQ(flags.List().size(), 3u);
}

TEST_F(StateAssetsTest, AListenerComponentHearsWhileItIsEnabled) {
    application.AddAsset("won.json", R"({"class": "VoidGameEvent", "isSafeInvoke": true})");
    application.AddAsset("scenes/s.json", R"({"objects": [{"name": "ear", "components":
        [{"class": "VoidGameEventListener", "gameEvent": "won"}]}]})");
    application->Scenes().LoadNow("s");
    auto* ear = application->Scenes().FindObject("ear")->Get<VoidGameEventListener>();
    int heard = 0;
    ear->EditorEvent.AddListener(engine::Delegate<void()>::Free([&] {
        // Throws on the second call only. With isSafeInvoke set, the exception ends up among the
        // errors and does not reach the Invoke in this test.
        if (++heard == 2) throw std::runtime_error("deaf");
    }));
    const auto won = application->Assets().Load<VoidGameEvent>("won");
    won->Invoke();
    won->Invoke();
    ear->SetEnabled(false);
    // A disabled component is no longer called, so the count stays at 2.
    won->Invoke();
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(application.errors.size(), 2u);
}

TEST_F(StateAssetsTest, AssetsCallOneAnother) {
    application.AddAsset("dark.json", R"({"class": "BoolGameEvent"})");
    // The file wires the variable to another asset: a new value is handed on to the invoke of
    // "dark".
    const auto night =
        Load<BoolVariable>(R"({"class": "BoolVariable", "editorEvent": [{"asset": "dark", "member": "invoke"}]})");
    Listener<bool> ownListener, listener;
    // Needed although nothing is checked on it: without a listener on the variable its editor
    // event would not fire.
    night->AddListener(&ownListener);
    application->Assets().Load<BoolGameEvent>("dark")->AddListener(&listener);
    night->SetValue(true);
    EXPECT_EQ(listener.heard, std::vector<bool>{true});
    EXPECT_EQ(application.errors, std::vector<std::string>());
}

class Door : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<Door>& type) {
        // Open takes no argument and locked can only be set, having no getter. An event can call
        // both by name.
        type.Base<Component>().Operation("open", &Door::Open).Property("locked", nullptr, &Door::SetLocked);
    }
    void Open() { log += "open "; }
    void SetLocked(bool locked) { log += locked ? "locked " : "unlocked "; }
    std::string log;
};

TEST_F(StateAssetsTest, ASceneFileSaysWhatAnEventCalls) {
    // The scene can only create a Door from its "class" once the type is registered.
    engine::TypeRegistry::Instance().Add<Door>();
    application.AddAsset("ring.json", R"({"class": "VoidGameEvent"})");
    application.AddAsset("night.json", R"({"class": "BoolGameEvent"})");
    // Targets are given by name and found within the same copy of the template, so the two houses
    // below do not open each other's doors.
    application.AddAsset("house.json", R"({"objects": [{"name": "house", "components": [
            {"class": "VoidGameEventListener", "gameEvent": "ring", "editorEvent": [{"target": "door", "member": "open"}]},
            {"class": "BoolGameEventListener", "gameEvent": "night", "editorEvent": [
                {"target": "door", "member": "locked"}, {"target": "lamp", "member": "active"},
                {"target": "door", "member": "open"}, {"target": "lamp", "member": "colour"}]}],
        "children": [{"name": "door", "components": [{"class": "Door"}]}, {"name": "lamp", "active": false}]}]})");
    application.AddAsset("scenes/s.json", R"({"objects": [{"name": "first", "template": "house"},
                                                          {"name": "second", "template": "house"}]})");
    application->Scenes().LoadNow("s");
    auto* house = application->Scenes().FindObject("second");
    // Destroys one of the targets before the events fire. The second house then skips its lamp
    // without an error, and its door is still called.
    house->FindChild("lamp")->DestroyNow();
    application->Assets().Load<VoidGameEvent>("ring")->Invoke();
    application->Assets().Load<BoolGameEvent>("night")->Invoke(true);
    // The ring opens the door. The night event carries true, which locks it and then calls open,
    // where the value is dropped.
    EXPECT_EQ(house->FindChild("door")->Get<Door>()->log, "open locked open ");
    house = application->Scenes().FindObject("first");
    EXPECT_EQ(house->FindChild("door")->Get<Door>()->log, "open locked open ");
    EXPECT_TRUE(house->FindChild("lamp")->IsActive());
    // Only the lamp of the first house is left to complain about the unknown "colour".
    EXPECT_EQ(application.errors, std::vector<std::string>{"'first/lamp' has no 'colour' for an event of type bool"});
}

}  // namespace
