/*
 * Steps a TestApplication frame by frame and checks what components, transforms and scene files
 * do. A Witness writes each hook it gets into one shared trace, and the tests take that trace
 * after a call or a step, which also empties it. The trace is static and outlives a test, so the
 * fixture clears it before each one. Other tests build trees by hand or from JSON added as assets,
 * then compare places, references, sizes and the error lines the application has gathered.
 */
#include <gmock/gmock.h>

#include "engine/scene/rect_transform.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

using test_support::TestApplication;

std::vector<std::string>& Trace() {
    static std::vector<std::string> trace;
    return trace;
}

// The exchange leaves an empty list behind, so each call gives only the hooks since the last one,
// joined by blanks as in "a.created a.on".
std::string TakeTrace() {
    std::string all;
    for (const std::string& entry : std::exchange(Trace(), {})) all += (all.empty() ? "" : " ") + entry;
    return all;
}

/// Writes down every hook.
class Witness : public Component {
public:
    // The names given here are the keys by which scene files set the fields. A Ref field is
    // written there as a path, and place as the name of a template. onFrame isn't registered, so
    // only code can set it.
    static void Describe(ClassBuilder<Witness>& type) {
        type.Base<Component>()
            .Field("speed", &Witness::speed)
            .Field("target", &Witness::target)
            .Field("friends", &Witness::friends)
            .Field("place", &Witness::place);
    }
    float speed = 0;
    Ref<SceneObject> target;
    std::vector<Ref<Witness>> friends;
    std::shared_ptr<const SceneObject> place;
    std::function<void()> onFrame;

protected:
    void Note(const std::string& what) { Trace().push_back(Object().Name() + "." + what); }
    void Created() override { Note("created"); }
    void EnabledChanged(bool on) override { Note(on ? "on" : "off"); }
    void FirstFrame() override { Note("first"); }
    // The note comes first, so the trace shows the frame even when onFrame throws or destroys the
    // object. Nothing of the object is used after the call.
    void Frame() override {
        Note("frame");
        if (onFrame) onFrame();
    }
    void LateFrame() override { Note("late"); }
    void PauseChanged(bool paused) override { Note(paused ? "pause" : "resume"); }
    void Destroyed() override { Note("destroyed"); }
};

class Scenes : public testing::Test {
protected:
    Scenes() {
        // Scene files name their components by class, so Witness has to be registered before a
        // test loads one.
        TypeRegistry::Instance().Add(TypeOf<Witness>());
        Trace().clear();
    }
    TestApplication app;
};

/// A window that has no size yet, a turned page in it, and a row on that.
TEST_F(Scenes, PlacesOfOneTreeDontNeedTheWorld) {
    SceneObject& window = SceneObject::Create("window");
    SceneObject& page = SceneObject::Create("page", window);
    SceneObject& row = SceneObject::Create("row", page);
    SceneObject& knob = SceneObject::Create("knob", window);
    // A scale of zero flattens everything in the window to one point of the world. A way through
    // world space and back couldn't be undone, so To has to work within the tree the two
    // transforms share.
    window.Transform().SetLocalScale({});
    page.Transform().SetLocalPosition({100, 50, 0});
    page.Transform().SetAngle(90);
    row.Transform().SetLocalPosition({10, 0, 0});
    row.Transform().SetLocalScale({2, 2, 1});
    const auto expectNear = [](Vec3 place, Vec3 wanted) { EXPECT_LT((place - wanted).Length(), 1e-3f); };
    // Row to window: (1, 0) doubled is (2, 0), moved by the row's place (12, 0), turned by 90
    // degrees (0, 12), and moved by the page's place (100, 62).
    expectNear(row.Transform().To(window.Transform()).TransformPoint({1, 0, 0}), {100, 62, 0});
    expectNear(window.Transform().To(row.Transform()).TransformPoint({100, 62, 0}), {1, 0, 0});
    // The knob is a child of the window, so its local position is the same point as seen from the
    // window.
    knob.Transform().SetPositionIn(row.Transform(), {1, 0, 0});
    expectNear(knob.Transform().LocalPosition(), {100, 62, 0});
    {
        // While an OwnSpace lives, Position and WorldScale are measured from its transform instead
        // of from the world. The row's origin (10, 0) is turned to (0, 10) and lands at (100, 60)
        // in the window.
        const OwnSpace outer(window.Transform());
        expectNear(row.Transform().Position(), {100, 60, 0});
        {
            // Spaces nest: the inner one counts until its block ends, then the outer one holds
            // again.
            const OwnSpace inner(page.Transform());
            expectNear(row.Transform().Position(), {10, 0, 0});
            EXPECT_EQ(row.Transform().WorldScale(), Vec3(2, 2, 1));
        }
        expectNear(row.Transform().Position(), {100, 60, 0});
    }
    // Without an OwnSpace the window's zero scale counts again and pulls the row to the origin.
    expectNear(row.Transform().Position(), {});
}

TEST_F(Scenes, HooksRunInOrder) {
    SceneObject& object = SceneObject::Create("a");
    object.Add<Witness>();
    // Created and EnabledChanged run inside Add, before any step.
    EXPECT_EQ(TakeTrace(), "a.created a.on");
    app.Step();
    EXPECT_EQ(TakeTrace(), "a.first a.frame a.late");
    object.SetActive(false);
    app.Step();
    EXPECT_EQ(TakeTrace(), "a.off");
    object.SetActive(true);
    // Destroy only marks the object: it still gets its frame and late hooks in the next step, and
    // goes after them. There is no second "first", because FirstFrame runs once and not at each
    // waking.
    object.Destroy();
    app.Step();
    EXPECT_EQ(TakeTrace(), "a.on a.frame a.late a.off a.destroyed");
    app.Step();
    EXPECT_EQ(TakeTrace(), "");
}

TEST_F(Scenes, AnInactiveObjectIsCreatedWhenItWakes) {
    SceneObject& parent = SceneObject::Create("p");
    parent.SetActive(false);
    // A component added below an inactive parent gets no hook at all, not even Created. Both hooks
    // are made up for inside the parent's SetActive, without a step.
    SceneObject::Create("c", parent).Add<Witness>();
    app.Step();
    EXPECT_EQ(TakeTrace(), "");
    parent.SetActive(true);
    EXPECT_EQ(TakeTrace(), "c.created c.on");
}

TEST_F(Scenes, DestroyedObjectsReadAsNoneEvenInsideTheirOwnHook) {
    SceneObject& object = SceneObject::Create("a");
    Witness& witness = object.Add<Witness>();
    const Ref<SceneObject> ref(&object);
    witness.onFrame = [&] {
        // DestroyNow runs the off and destroyed hooks before it returns, in the middle of the
        // object's own Frame, and no late hook follows. The reference reads as none from then on,
        // but WasSet still tells it from one that never pointed anywhere.
        object.DestroyNow();
        EXPECT_FALSE(ref);
    };
    app.Step();
    EXPECT_EQ(TakeTrace(), "a.created a.on a.first a.frame a.off a.destroyed");
    EXPECT_TRUE(ref.WasSet());
    app.Step();
}

TEST_F(Scenes, WhatTheDeadReleaseMayDestroyOthers) {
    SceneObject& held = SceneObject::Create("held");
    held.Add<Witness>();
    SceneObject& holder = SceneObject::Create("holder");
    const auto release = [](SceneObject* object) { object->DestroyNow(); };
    // The closure owns the held object through a pointer whose deleter destroys it. So held goes
    // when the holder's component is released, which is while the scenes are busy clearing away
    // the dead.
    holder.Add<Witness>().onFrame = [owned = std::shared_ptr<SceneObject>(&held, release)] {};
    app.Step();
    holder.Destroy();
    app.Step();
    // What the steps before wrote is dropped, since the order doesn't matter here. The last step
    // has to be silent: neither object may get another hook.
    TakeTrace();
    app.Step();
    EXPECT_EQ(TakeTrace(), "");
}

TEST_F(Scenes, AFailingHookEndsAloneAndIsLogged) {
    SceneObject::Create("bad").Add<Witness>().onFrame = [] { throw std::runtime_error("oops"); };
    SceneObject::Create("good").Add<Witness>();
    app.Step();
    // An exception ends only the hook that threw. The other object gets its frame in the same
    // step, and the bad one still gets its late hook.
    EXPECT_NE(TakeTrace().find("good.frame bad.late good.late"), std::string::npos);
    ASSERT_EQ(app.errors.size(), 1u);
    EXPECT_EQ(app.errors[0], "'bad', Witness.Frame: oops");
}

TEST_F(Scenes, CopiesPointIntoThemselves) {
    SceneObject& original = SceneObject::Create("tree");
    SceneObject& child = SceneObject::Create("leaf", original);
    SceneObject& outside = SceneObject::Create("outside");
    Witness& witness = original.Add<Witness>();
    Witness& leaf = child.Add<Witness>();
    witness.speed = 3;
    witness.target = &child;
    witness.friends = {&leaf};
    leaf.target = &outside;

    // The outside object serves as the parent of the copy. References to objects or components
    // within the copied tree must lead to their copies, while a reference to something outside
    // keeps its target.
    SceneObject& copy = app->Scenes().Clone(original, &outside);
    auto& copied = *copy.Get<Witness>();
    EXPECT_EQ(copied.speed, 3);
    EXPECT_EQ(copied.target.Get(), copy.FindChild("leaf"));
    EXPECT_EQ(copied.friends[0].Get(), copy.FindChild("leaf")->Get<Witness>());
    EXPECT_EQ(copied.friends[0]->target.Get(), &outside);
}

TEST_F(Scenes, CopiesFillTheirNewParent) {
    SceneObject& original = SceneObject::Create("template");
    auto& filling = original.MakeTransform<RectTransform>();
    filling.SetAnchorMin({0, 0});
    filling.SetAnchorMax({1, 1});
    filling.SetSizeDelta({-10, 0});
    SceneObject& screen = SceneObject::Create("screen");
    screen.MakeTransform<RectTransform>().SetSizeDelta({300, 200});
    // The anchors span the whole parent and the size delta is added to that: 300 - 10 = 290 wide
    // and 200 + 0 = 200 high. The template itself has no parent, so the size can only come from
    // the new one.
    const SceneObject& copy = app->Scenes().Clone(original, &screen);
    EXPECT_EQ(dynamic_cast<const RectTransform&>(copy.Transform()).Size(), (Vec2{290, 200}));
}

TEST_F(Scenes, LoadingReplacesAllButPersistentObjects) {
    app.AddAsset("scenes/next.json", R"({"objects": [
        {"name": "first", "components": [{"class": "Witness", "speed": 2, "target": "/second/inner"}]},
        {"name": "second", "active": false, "children": [{"name": "inner", "position": [1, 2]}]}]})");
    SceneObject::Create("old").Add<Witness>();
    SceneObject& kept = SceneObject::Create("kept");
    kept.MakePersistent();
    // Drops the created and on hooks of the old object, so that the trace below begins with the
    // load.
    TakeTrace();
    // Load only asks for the change. The old scene still runs its whole frame in the next step and
    // is replaced after it, so the new objects are created and switched on in that step but get no
    // frame yet.
    const auto operation = app->Scenes().Load("next");
    EXPECT_FALSE(operation->IsDone());
    app.Step();
    EXPECT_TRUE(operation->IsDone());
    EXPECT_EQ(TakeTrace(), "old.first old.frame old.late old.off old.destroyed first.created first.on");
    const auto& witness = *app->Scenes().FindFirst<Witness>();
    EXPECT_EQ(witness.speed, 2);
    // The target stands later in the file than the component that names it, and below an inactive
    // object, so references are resolved once all objects exist.
    EXPECT_EQ(witness.target->Path(), "second/inner");
    EXPECT_EQ(app->Scenes().FindObject("kept"), &kept);
    EXPECT_EQ(app->Scenes().Active().Name(), "next");
    // A scene that isn't there gives a null operation at once.
    EXPECT_FALSE(app->Scenes().Load("missing"));
}

TEST_F(Scenes, ObjectsAreFoundByTheEndOfTheirPath) {
    // Builds Shop/Footer/Play and Lobby/Footer/Play, so "Play" and "Footer/Play" each fit two
    // objects and the first tree wins.
    for (const char* name : {"Shop", "Lobby"})
        SceneObject::Create("Play", SceneObject::Create("Footer", SceneObject::Create(name)));
    const auto find = [&](const char* path) {
        const SceneObject* found = app->Scenes().FindObject(path);
        return found ? found->Path() : "";
    };
    EXPECT_EQ(find("Play"), "Shop/Footer/Play");
    EXPECT_EQ(find("Lobby/Footer/Play"), "Lobby/Footer/Play");
    EXPECT_EQ(find("/Lobby/Footer"), "Lobby/Footer");
    // A leading slash ties the path to a root, which Footer isn't. A path can't leave out a level,
    // end in a slash or name more levels than there are.
    for (const char* missing : {"", "/", "/Footer/Play", "Lobby/Play", "Play/", "Other/Lobby/Footer/Play"})
        EXPECT_EQ(find(missing), "") << missing;
    app->Scenes().FindObject("Shop")->SetActive(false);
    // With the Shop inactive, the same ending finds the object in the Lobby.
    EXPECT_EQ(find("Footer/Play"), "Lobby/Footer/Play");
}

TEST_F(Scenes, TemplatesAreCopiedAndChanged) {
    app.AddAsset("templates/pawn.json", R"({"objects": [{"name": "pawn", "components": [{"class": "Witness",
        "speed": 5, "target": "body"}], "children": [{"name": "body"}]}]})");
    app.AddAsset("scenes/board.json", R"({"objects": [{"name": "red", "template": "templates/pawn",
        "components": [{"class": "Witness", "place": "templates/pawn"}]}]})");
    // The scene names Witness again for an object that has one from its template. That changes the
    // one it has instead of adding a second: speed stays 5, and place is added.
    Scene* scene = app->Scenes().LoadNow("board");
    const auto witnesses = scene->Find("red")->GetAll<Witness>();
    ASSERT_EQ(witnesses.size(), 1u);
    EXPECT_EQ(witnesses[0]->speed, 5);
    // The target "body" is looked up from the object itself, so it leads to the body of the copy
    // and not to that of the template.
    EXPECT_EQ(witnesses[0]->target.Get(), scene->Find("red/body"));
    // A pointer to a const SceneObject gets the template itself, not a copy of it in the scene, so
    // its name is still "pawn".
    EXPECT_EQ(witnesses[0]->place->Name(), "pawn");
    EXPECT_TRUE(app.errors.empty());
}

TEST_F(Scenes, WrongFilesGiveOneClearLine) {
    // Each file has one mistake and must give exactly one line, with the path to the value that is
    // wrong. The last file breaks off in the middle; its null message means that only the number
    // of lines is checked.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"objects": [{"name": "a", "components": [{"class": "Wtness"}]}]})",
         "scenes/x.json: a.components[0]: there is no component class 'Wtness'"},
        {R"({"objects": [{"name": "a", "components": [{"class": "Witness", "speed": "fast"}]}]})",
         "scenes/x.json: a.Witness.speed: the value doesn't fit the type float"},
        {R"({"objects": [{"name": "a", "components": [{"class": "Witness", "target": "b/c"}]}]})",
         "scenes/x.json: a.Witness.target: there is no SceneObject at 'b/c'"},
        {"{\n\"objects\": [", nullptr}};
    for (const auto& [file, message] : cases) {
        app.errors.clear();
        app.AddAsset("scenes/x.json", file);
        // Even a file with mistakes gives a scene.
        EXPECT_TRUE(app->Scenes().LoadNow("x"));
        ASSERT_EQ(app.errors.size(), 1u) << file;
        if (message) {
            EXPECT_EQ(app.errors[0], message);
        }
    }
}

TEST_F(Scenes, PlacesAreKeptWhenTheParentChanges) {
    SceneObject& parent = SceneObject::Create("p");
    parent.Transform().SetLocalPosition({10, 0});
    parent.Transform().SetAngle(90);
    parent.Transform().SetLocalScale({2, 2, 0});  // flat, as many sprites are
    SceneObject& child = SceneObject::Create("c");
    child.Transform().SetLocalPosition({10, 4});
    child.SetParent(&parent);
    // The child is (0, 4) away from its new parent. Turned back by 90 degrees that is (4, 0), and
    // halved by the scale (2, 0). The zero scale in z has no inverse and mustn't spoil x and y.
    EXPECT_NEAR(child.Transform().LocalPosition().x, 2, 1e-4);
    EXPECT_NEAR(child.Transform().Position().y, 4, 1e-4);
    const auto version = child.Transform().Version();
    parent.Transform().SetLocalPosition({0, 0});
    // The child's version changes though only its parent was moved, so whoever keeps something
    // worked out from the place can compare versions.
    EXPECT_NE(child.Transform().Version(), version);
    EXPECT_NEAR(child.Transform().Position().x, 0, 1e-4);
}

TEST_F(Scenes, RectanglesFollowTheirAnchors) {
    SceneObject& canvas = SceneObject::Create("canvas");
    auto& outer = canvas.MakeTransform<RectTransform>();
    outer.SetSizeDelta({720, 1280});
    auto& bar = SceneObject::Create("bar", canvas).MakeTransform<RectTransform>();
    bar.SetAnchorMin({0, 1});
    bar.SetAnchorMax({1, 1});
    bar.SetPivot({0.5f, 1});
    bar.SetSizeDelta({-40, 100});
    bar.SetAnchoredPosition({0, -10});
    // The canvas grows after the bar was set up, so the bar has to follow. Its width is 1080 - 40
    // = 1040. The upper edge lies at 2340 / 2 = 1170 above the middle of the canvas, and 10 below
    // that is 1160.
    outer.SetSizeDelta({1080, 2340});
    EXPECT_EQ(bar.Size(), (Vec2{1040, 100}));
    EXPECT_EQ(bar.LocalPosition().Xy(), (Vec2{0, 1160}));

    app.AddAsset(
        "templates/line.json",
        R"({"objects": [{"name": "line", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 0], "size": [0, 9]}}]})");
    app.AddAsset("scenes/list.json", R"({"objects": [{"name": "list", "rect": {"size": [300, 50]},
        "children": [{"template": "templates/line"}]}]})");
    // The line has no width of its own: it takes the 300 of the list it is put into, plus 0.
    const auto& line = *app->Scenes().LoadNow("list")->Find("list")->Children().front();
    EXPECT_EQ(dynamic_cast<const RectTransform&>(line.Transform()).Size(), (Vec2{300, 9}));
}

}  // namespace
}  // namespace engine
