#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/subsystems.h"
#include "engine/gfx/texture.h"
#include "engine/render/sprite_renderer.h"
#include "tests/content/content_test.h"

namespace KestrowLib {
namespace {

/// A row of a list with a place for a picture.
class NodePictures : public test_support::ContentTest {
protected:
    NodePictures() {
        DownloadController::Instance()->Initialize("Lobby");
        holder.Add<engine::SpriteRenderer>().SetSprite(placeholder);
        holder.Get<engine::SpriteRenderer>()->SetSize({40, 40});
        for (const auto& [name, width] : {std::pair("wide", 8), {"narrow", 4}})
            Serve(std::string(name) + ".png", Png(width, 4));
    }
    void Ask(const std::string& name) {
        row.DownloadImage(backend.Url("/content/" + name + ".png"), &holder, {},
                          {row, [this, name](bool isShown, engine::SceneObject*) {
                               heard.push_back(name + (isShown ? " shows" : " doesn't"));
                           }});
    }
    const engine::Sprite* Shown() { return holder.Get<engine::SpriteRenderer>()->Sprite().get(); }

    std::shared_ptr<const engine::Sprite> placeholder = engine::Sprite::Whole(engine::Texture::White());
    Node& row = engine::SceneObject::Create("Row").Add<Node>();
    engine::SceneObject& holder = engine::SceneObject::Create("Picture", row.Object());
    std::vector<std::string> heard;
};

TEST_F(NodePictures, BelongToWhatTheRowStandsForNow) {
    Ask("wide");
    ASSERT_TRUE(Until([&] { return heard.size() == 1; }));
    EXPECT_EQ(Shown()->texture->Width(), 8);
    const engine::Vec3 scale = holder.Transform().LocalScale();

    Ask("narrow");
    EXPECT_EQ(Shown(), placeholder.get()) << "the former one has gone before the new one comes";
    Ask("wide");
    ASSERT_TRUE(Until([&] { return heard.size() == 3; }));
    EXPECT_EQ(Shown()->texture->Width(), 8);
    EXPECT_EQ(holder.Transform().LocalScale(), scale);
    EXPECT_THAT(heard, testing::UnorderedElementsAre("wide shows", "narrow doesn't", "wide shows"));

    Faults().Set("*", {.kind = CallMishap::Kind::Refused, .status = 403});
    Ask("none");
    ASSERT_TRUE(Until([&] { return heard.size() == 4; }));
    EXPECT_EQ(Shown(), placeholder.get());
}

/// Where the place keeps them, too, wide ones were stretched.
TEST_F(NodePictures, KeepTheirProportions) {
    RegisterTypes();
    AddAsset("templates/place.json", R"({"objects": [{"name": "Place", "rect": {"size": [40, 40]},
        "components": [{"class": "SpriteRenderer", "keepAspect": true}]}]})");
    const auto place = application->Assets().Load<engine::SceneObject>("templates/place");
    for (engine::SceneObject* const each : {&holder, &application->Scenes().Clone(*place)}) {
        const auto& shown = *each->Get<engine::SpriteRenderer>();
        row.DownloadImage(backend.Url("/content/wide.png"), each);
        ASSERT_TRUE(Until([&] { return shown.Sprite() && shown.Sprite()->texture->Width() == 8; }));
        const engine::Vec2 size = shown.LocalBounds().Size() * each->Transform().LocalScale().Xy();
        EXPECT_FLOAT_EQ(size.x, size.y * 2);
    }
}

class Faces : public test_support::ContentTest {
protected:
    std::string GetGameHost() const override { return backend.Url("/content"); }
};

/// Not every server names a service for them.
TEST_F(Faces, ComeFromTheGamesHostWhereNothingElseHasThem) {
    DownloadController::Instance()->Initialize("Lobby");
    auto& avatar = engine::SceneObject::Create("Avatar").Add<Avatar>();
    for (int i = 0; i < 2; ++i) avatar.InitImage(77, {});
    Settle();
    EXPECT_EQ(Requests("api/game/0/user/77/picture"), 1);
}

/// The next player at a seat that is faded.
TEST_F(Faces, KeepTheColorOfTheirPlace) {
    DownloadController::Instance()->Initialize("Lobby");
    Serve("face.png", Png(8, 4));
    auto& avatar = engine::SceneObject::Create("Avatar").Add<Avatar>();
    const engine::Color faded{0.5f, 0.5f, 0.5f, 0.5f};
    for (const int player : {1, 2}) {
        engine::SceneObject* picture = nullptr;
        avatar.InitImage(backend.Url("/content/face.png"), {.position = {3, 4, 0}}, 100, player,
                         Avatar::Completed::Free([&](bool, engine::SceneObject* shown) { picture = shown; }));
        ASSERT_TRUE(Until([&] { return picture != nullptr; }));
        auto& renderer = *picture->Get<engine::SpriteRenderer>();
        if (player == 2) EXPECT_EQ(renderer.Color(), faded);
        renderer.SetColor(faded);
    }
}

}  // namespace
}  // namespace KestrowLib
