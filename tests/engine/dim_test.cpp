/*
 * Draws a small scene of red things behind a blue dim and checks, at chosen places, which colour
 * is seen and which object a touch would reach. The fixture builds a lobby canvas and, in front of
 * it, a tutorial canvas with the dim; tests then bring things forward, either by raising them with
 * a Lift or by having the dim leave a hole. ColorAt runs a whole frame before it looks, TouchedAt
 * asks about the present state, so the order of the two calls matters.
 */
#include "engine/render/dim.h"

#include "engine/app/application.h"
#include "engine/input/touch.h"
#include "engine/render/canvas.h"
#include "engine/render/raised.h"
#include "engine/render/render_system.h"
#include "engine/render/screen.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"
#include "tests/support/allocations.h"
#include "tests/support/graphics.h"

namespace engine {
namespace {

constexpr std::uint32_t Red = 0xFF0000, Blue = 0x0000FF;

/// A blue dim in front of red things, 64 units wide on 64 pixels, with (0, 0) in the middle.
class DimTest : public test_support::GraphicsTest {
protected:
    void SetUp() override {
        GraphicsTest::SetUp();
        // A skip in the base ends only the base's SetUp, so this one has to leave by itself before
        // it uses the device.
        if (IsSkipped()) return;
        drawing_ = std::make_unique<RenderSystem>(*device);
        app_.Get<Screen>().Set(64, 64, 0);
        SceneObject& camera = SceneObject::Create("camera");
        camera.SetTag("MainCamera");
        // Half of 64, so that one world unit covers one pixel.
        camera.Add<Camera>().SetHalfHeight(32);

        lobby_ = &MakeCanvas("lobby", "UI");
        SceneObject& tutorial = MakeCanvas("tutorial", "Overlay Tutorial");
        dim_ = &MakeBox("dim", {}, {64, 64}, tutorial).Add<Dim>();
        dim_->SetColor(Color::Hex(Blue));
        dim_->SetMargin(0);
        dim_->SetRadius(8);
        dim_->SetSoftness(1);
    }

    static SceneObject& MakeCanvas(const char* name, const char* layer) {
        SceneObject& object = SceneObject::Create(name);
        Canvas& canvas = object.Add<Canvas>();
        // The same size as the screen, which makes a canvas unit a pixel as well.
        canvas.SetReferenceSize({64, 64});
        canvas.SetSortingLayer(layer);
        canvas.Fit();
        return object;
    }

    static SceneObject& MakeBox(const char* name, Vec2 place, Vec2 size, SceneObject& parent) {
        SceneObject& object = SceneObject::Create(name, parent);
        auto& rectangle = object.MakeTransform<RectTransform>();
        rectangle.SetSizeDelta(size);
        rectangle.SetAnchoredPosition(place);
        object.Add<TouchArea>();
        return object;
    }
    static SceneObject& MakeRed(SceneObject& object) {
        // Works for objects with or without a renderer, so boxes and plain parts can both be
        // coloured.
        object.GetOrAdd<ShapeRenderer>().SetColor(Color::Hex(Red));
        return object;
    }

    std::uint32_t ColorAt(Vec2 place) {
        // The step comes first so that objects moved since the last frame are in their new places
        // when drawn. The picture is captured before it is presented, and adding 32 moves the
        // origin from the middle to the corner.
        app_.Step(0.02);
        drawing_->DrawFrame();
        const Image picture = device->Capture();
        device->Present();
        return test_support::PixelAt(picture, int(place.x) + 32, int(place.y) + 32);
    }
    std::string TouchedAt(Vec2 place) {
        const TouchArea* area = app_.Get<TouchSystem>().FindUnder(place + Vec2{32, 32});
        return area ? area->Object().Name() : "";
    }

    // Declared before drawing_, and so destroyed after it: members go in reverse order.
    Application app_{{.assets = "assets"}};
    std::unique_ptr<RenderSystem> drawing_;
    SceneObject* lobby_ = nullptr;
    Dim* dim_ = nullptr;
};

TEST_F(DimTest, WhatIsRaisedIsSeenAndTouchedInFrontAndThenBackInItsPlace) {
    SceneObject& button = MakeRed(MakeBox("button", {-16, 0}, {16, 16}, *lobby_));

    SceneObject& pawn = SceneObject::Create("pawn");  // as on a board: parts with layers of their own
    pawn.Transform().SetPosition({16, 0, 0});
    const auto addPart = [&](const char* name, const char* layer, std::uint32_t color) {
        SceneObject& part = SceneObject::Create(name, pawn);
        part.Add<ShapeRenderer>().SetSize({16, 16});
        part.Get<ShapeRenderer>()->SetColor(Color::Hex(color));
        part.Get<ShapeRenderer>()->SetSortingLayer(layer);
        part.Add<TouchArea>();
    };
    // The two parts lie on the same spot in different layers. Raised together they must keep their
    // order, so red has to win over the green shadow.
    addPart("figure", "FrontFX", Red);
    addPart("shadow", "Background", 0x00FF00);

    for (const auto& [object, place, name] :
         {std::tuple(&button, Vec2{-16, 0}, "button"), std::tuple(&pawn, Vec2{16, 0}, "figure")}) {
        EXPECT_EQ(ColorAt(place), Blue);
        EXPECT_EQ(TouchedAt(place), "dim");
        Lift first(*object, "Overlay Tutorial", 1), second(*object, "Overlay Tutorial", 2);
        EXPECT_EQ(ColorAt(place), Red);
        EXPECT_EQ(TouchedAt(place), name);
        // The object stays raised as long as one of its lifts remains, whichever ends first.
        second = {};
        EXPECT_EQ(ColorAt(place), Red);
        EXPECT_EQ(TouchedAt(place), name);
        first = {};
        // Asked before the next ColorAt, so touches must follow the end of the lift without
        // waiting for a frame.
        EXPECT_EQ(TouchedAt(place), "dim");
        EXPECT_EQ(ColorAt(place), Blue);
    }

    // Outlives its button, so its destructor must cope with an object that is gone.
    Lift late(button, "Overlay Tutorial", 1);
    button.DestroyNow();
}

TEST_F(DimTest, ItsHoleFollowsTheObjectAndLetsTouchesThrough) {
    SceneObject& button = MakeRed(MakeBox("button", {-16, 0}, {20, 20}, *lobby_));
    dim_->ShowThrough(&button);
    for (const Vec2 place : {Vec2{-16, 0}, Vec2{0, 16}, Vec2{28, 28}}) {  // the last one reaches over the edge
        static_cast<RectTransform&>(button.Transform()).SetAnchoredPosition(place);
        EXPECT_EQ(ColorAt(place), Red);
        EXPECT_EQ(TouchedAt(place), "button");
        // The hole reaches 10 units from the middle, so 14 is outside. (-9.9, -9.9) lies within
        // the square, but about 11.2 from the centre of the corner's circle at (-2, -2), beyond
        // the radius of 8.
        for (const Vec2 beside : {Vec2{-14, 0}, Vec2{0, -14}, Vec2{-14, -14}, Vec2{-9.9f, -9.9f}})
            EXPECT_EQ(ColorAt(place + beside), Blue) << beside.x << ", " << beside.y;
        EXPECT_EQ(TouchedAt(place + Vec2{-14, 0}), "dim");
    }
    Lift up(button, "Overlay Tutorial", 1);
    // Counted after the lift is made. The button moves in each frame, so the hole is worked out
    // anew, and that must not allocate.
    const auto before = test_support::AllocationCount();
    for (int frame = 0; frame < 60; ++frame) {
        static_cast<RectTransform&>(button.Transform()).SetAnchoredPosition({float(frame % 30), 0});
        app_.Step(0.02);
        drawing_->DrawFrame();
    }
    EXPECT_EQ(test_support::AllocationCount(), before);
    button.SetActive(false);
    EXPECT_EQ(ColorAt({28, 28}), Blue);
    EXPECT_EQ(TouchedAt({28, 28}), "dim");

    SceneObject& figure = SceneObject::Create("figure");  // not on a canvas: as large as its parts
    figure.Transform().SetPosition({-16, -16, 0});
    // Two parts 12 wide at 6 to either side of x = -16 span -28 to -4; the hole must take in both.
    for (const float x : {-6.f, 6.f}) {
        SceneObject& part = SceneObject::Create("part", figure);
        part.Transform().SetLocalPosition({x, 0, 0});
        MakeRed(part).Get<ShapeRenderer>()->SetSize({12, 12});
    }
    dim_->ShowThrough(&figure);
    EXPECT_EQ(ColorAt({-24, -16}), Red);
    EXPECT_EQ(ColorAt({-8, -16}), Red);
    EXPECT_EQ(ColorAt({-16, 0}), Blue);
    figure.DestroyNow();
    // Once its object is destroyed, the hole closes.
    EXPECT_EQ(ColorAt({-16, -16}), Blue);
}

}  // namespace
}  // namespace engine
