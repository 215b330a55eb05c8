#include <gmock/gmock.h>

#include "client/match/board/pieces/board_items_ordering_service.h"
#include "client/screens/fx/sequences/animation_sequence_service.h"
#include "tests/board/board_test.h"

namespace TandrelRudivirod::Presentation {
namespace {

using namespace Kestrow::SDK::Animation;

class Sequences : public test_support::BoardTest {
protected:
    Sequences() {
        RegisterTypes();
        app.AddAsset("templates/blow.json", R"({"objects": [{"name": "Blow", "components": [
            {"class": "AnimationSequence", "director": "."}, {"class": "PlayableDirector"},
            {"class": "ChangeSortingLayerTrack", "group": "Victim",
             "clips": [{"duration": 1, "sortingLayer": "FrontFX", "sortingOrder": 7}]}]}]})");
        app.AddAsset("sequences/own.json", R"({"class": "AnimationSequencesAsset",
            "sequences": [{"sequenceName": "Blow", "director": "templates/blow"}]})");
        service.Initialize(app->Assets().Load<const AnimationSequencesAsset>("sequences/own"));
    }
    static SceneObject& Figure(const char* name) {
        SceneObject& figure = SceneObject::Create(name);
        figure.Add<engine::SpriteRenderer>().SetSortingLayer("Actors");
        return figure;
    }
    void Play(const char* name, AnimationSequenceEndActions end = AnimationSequenceEndActions::Deactivate) {
        service.PlaySequence(name, end, {1, 2, 0}, engine::Delegate<void()>::Free([this] { ++ended; }));
    }

    test_support::BoardStage stage;
    IAnimationSequenceService& service = stage.Get<IAnimationSequenceService>();
    int ended = 0;
};

TEST_F(Sequences, LiftWhoTakesPartAndPutThemBack) {
    SceneObject &first = Figure("First"), &second = Figure("Second");
    const auto layerOf = [](const SceneObject& object) { return object.Get<engine::SpriteRenderer>()->SortingLayer(); };
    service.SetActors({{"Victim", &first}});
    service.SetActors({{"Victim", &second}});
    Play("Blow");
    app.Step(10);
    EXPECT_EQ(layerOf(first), "Actors") << "another one has its part";
    EXPECT_EQ(layerOf(second), "FrontFX");
    app.Step(100);
    EXPECT_EQ(layerOf(second), "Actors");
    EXPECT_EQ(ended, 1);

    const SceneObject* played = app->Scenes().FindObject("Blow", true);
    EXPECT_FALSE(played->IsActive());
    Play("Blow");
    app.Step(10);
    Play("Blow");
    EXPECT_EQ(ended, 2) << "whoever waits for one that begins anew waits no longer";
    app.Step(100);
    EXPECT_EQ(ended, 3);
    EXPECT_EQ(app->Scenes().FindObject("Blow", true), played) << "it was kept";
    Play("Unknown");
    EXPECT_EQ(ended, 4);
}

TEST_F(Sequences, SortWhatStandsOnTheBoard) {
    auto& order = stage.Get<IBoardItemsOrderingService>();
    int told = 0;
    order.OnReordered.AddListener(engine::Delegate<void()>::Free([&told] { ++told; }));
    const auto add = [&](const char* name, float y) -> engine::Transform& {
        engine::Transform& item = SceneObject::Create(name).Transform();
        item.SetPosition({0, y, 0});
        order.AddItem(item);
        return item;
    };
    auto& low = add("Low", 1);
    EXPECT_EQ(told, 0);
    auto &high = add("High", 3), &asLow = add("AsLow", 1);
    EXPECT_EQ(told, 2);
    EXPECT_THAT((std::vector{order.GetSortingOrder(high), order.GetSortingOrder(asLow), order.GetSortingOrder(low)}),
                testing::ElementsAre(0, 1, 2));
    order.RemoveItem(high);
    EXPECT_EQ(order.GetSortingOrder(high), -1);
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
