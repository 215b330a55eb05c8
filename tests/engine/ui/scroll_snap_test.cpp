#include "engine/ui/scroll_snap.h"

#include <gmock/gmock.h>

#include "engine/input/touch.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

/// A row of panels, 200 wide, on a screen of 500 by 500 units.
class ScrollSnapTest : public testing::Test, public virtual Tracked {
protected:
    ScrollSnapTest() {
        app->Get<Screen>().Set(500, 500, 0);
        SceneObject& camera = SceneObject::Create("camera");
        camera.SetTag("MainCamera");
        camera.Add<Camera>().SetHalfHeight(250);
        SceneObject& object = SceneObject::Create("row");
        object.MakeTransform<RectTransform>().SetSizeDelta({500, 500});
        object.Add<TouchArea>();
        auto& area = object.Add<ScrollArea>();
        area.Horizontal = true;
        area.Vertical = false;
        content = &SceneObject::Create("panels", object);
        auto& rectangle = content->MakeTransform<RectTransform>();
        rectangle.SetAnchorMin({0, 0.5f});
        rectangle.SetAnchorMax({0, 0.5f});
        rectangle.SetPivot({0, 0.5f});
        rectangle.SetSizeDelta({500, 200});
        area.SetContent(rectangle);
        row = &object.Add<ScrollSnap>();
        row->OnPanelChanged({*this, [this](int panel) { told.push_back(panel); }});
    }
    ~ScrollSnapTest() override { app->Scenes().Clear(); }

    void Show(int panels) {
        while (!content->Children().empty()) content->Children().front()->DestroyNow();
        for (int i = 0; i < panels; ++i) {
            SceneObject& panel = SceneObject::Create("panel", *content);
            panel.MakeTransform<RectTransform>().SetSizeDelta({200, 200});
            panel.Add<CanvasGroup>();
            panel.Add<TouchArea>();
        }
        told.clear();
        row->Refresh();
        app.Step();
    }
    /// The finger leaves while it still moves.
    void Flick(float way) {
        auto& input = app->Get<Input>();
        input.Press(0, {250, 250});
        app.Step();
        for (int i = 1; i <= 5; ++i) {
            input.Move(0, {250 + way * float(i) / 5, 250});
            app.Step();
        }
        input.Release(0, {250 + way, 250});
        app.Step(90);
    }
    void Tap(float x) {
        auto& input = app->Get<Input>();
        input.Press(0, {x, 250});
        app.Step();
        input.Release(0, {x, 250});
        app.Step(90);
    }
    float PlaceOf(int panel) const { return content->Children()[std::size_t(panel)]->Transform().Position().x; }

    test_support::TestApplication app;
    Ref<SceneObject> content;
    Ref<ScrollSnap> row;
    std::vector<int> told;
};

TEST_F(ScrollSnapTest, RestsWithOnePanelInTheMiddle) {
    Show(3);
    EXPECT_THAT(told, testing::ElementsAre(0));
    Flick(-150);
    EXPECT_EQ(row->Panel(), 1);
    EXPECT_NEAR(PlaceOf(1), 0, 0.1f);
    Flick(-70);  // not far enough, but thrown
    EXPECT_EQ(row->Panel(), 2);
    Flick(-150);  // there is no other
    EXPECT_EQ(row->Panel(), 2);
    EXPECT_NEAR(PlaceOf(2), 0, 0.1f);
    Flick(150);
    EXPECT_EQ(row->Panel(), 1);
    EXPECT_THAT(told, testing::ElementsAre(0, 1, 2, 1));
}

TEST_F(ScrollSnapTest, BringsTheNeighbourThatIsTapped) {
    Show(3);
    Tap(480);  // the edge of the next panel
    EXPECT_EQ(row->Panel(), 1);
    Tap(250);
    EXPECT_EQ(row->Panel(), 1);
    Tap(20);
    EXPECT_EQ(row->Panel(), 0);
}

/// Other panels, one, none, and a screen that was turned.
TEST_F(ScrollSnapTest, BeginsAnewWithOtherPanels) {
    Show(3);
    row->GoTo(2);
    app.Step(90);
    Show(1);
    EXPECT_EQ(row->Panel(), 0);
    EXPECT_NEAR(PlaceOf(0), 0, 0.1f);
    Flick(-150);
    EXPECT_NEAR(PlaceOf(0), 0, 0.1f);
    Show(0);
    EXPECT_EQ(row->Panel(), -1);
    Flick(-150);
    Show(3);
    row->GoTo(1);
    app.Step(90);
    static_cast<RectTransform&>(row->Transform()).SetSizeDelta({900, 500});
    app.Step(2);
    EXPECT_EQ(row->Panel(), 1);
    EXPECT_NEAR(PlaceOf(1), 0, 0.1f);
}

}  // namespace
}  // namespace engine
