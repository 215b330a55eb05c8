/*
 * Checks a binder that writes a number property to the text label on the same scene object. Both
 * component classes are registered before the scene's JSON is loaded, because the scene names them
 * by class. The test then moves the binder from one property to another, reads the label along the
 * way and ends with the destruction of the object.
 */
#include "client/base/core/behaviour/rx_binders.h"

#include <gtest/gtest.h>

#include "tests/support/test_application.h"

namespace Kestrow::SDK::React {
namespace {

using engine::SceneObject;

TEST(RxBinders, ShowOnePropertyOnALabelOfTheirScene) {
    test_support::TestApplication app;
    engine::TypeRegistry::Instance().Add(engine::TypeOf<RxLongToTextLabelBinder>());
    engine::TypeRegistry::Instance().Add(engine::TypeOf<engine::TextRenderer>());
    app.AddAsset("scenes/pet.json", R"({"objects": [{"name": "coins", "components": [
        {"class": "TextRenderer"}, {"class": "RxLongToTextLabelBinder", "value": "/coins"}]}]})");
    SceneObject& coins = *app->Scenes().LoadNow("pet")->Find("coins");
    auto& binder = *coins.Get<RxLongToTextLabelBinder>();
    const auto& label = *coins.Get<engine::TextRenderer>();

    auto first = std::make_unique<RxProperty<std::int64_t>>(12000);
    RxProperty<std::int64_t> second(7);
    binder.Bind(*first);
    binder.Bind(*first);
    EXPECT_EQ(label.Text(), "12k");
    binder.Bind(second);
    first->SetValue(1);
    // The former property changes and dies after the rebinding, and the label must still show 7.
    first.reset();
    EXPECT_EQ(label.Text(), "7");
    second.SetValue(8);
    EXPECT_EQ(label.Text(), "8");
    // A direct write changes the label alone: GetValue goes on reading the bound property, which
    // is still 8.
    binder.SetValue(12345);
    EXPECT_EQ(label.Text(), "12345");
    EXPECT_EQ(binder.GetValue(), 8);

    // Somebody who hears of a change first corrects it: the label gets the older value last, until it is shown again.
    RxProperty<std::int64_t>::Observer keepBelowTen = RxProperty<std::int64_t>::Observer::Free([&](std::int64_t value) {
        if (value > 10) second.SetValue(10);
    });
    second.Subscribe(keepBelowTen);
    second.SetValue(12);
    EXPECT_EQ(binder.GetValue(), 10);
    coins.SetActive(false);
    coins.SetActive(true);
    EXPECT_EQ(label.Text(), "10");

    coins.DestroyNow();
    // The property outlives the binder, so this change must not reach the destroyed object.
    second.SetValue(9);
}

}  // namespace
}  // namespace Kestrow::SDK::React
