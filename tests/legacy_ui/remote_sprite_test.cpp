#include <gmock/gmock.h>

#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "tests/support/game_screen.h"
#include "tests/support/picture_downloads.h"

namespace KestrowLib {
namespace {

class RemoteSprites : public testing::Test {
protected:
    RemoteSprites() {
        IOC::ActiveContainer::Inject<Kestrow::SDK::Services::Http::IDownloaderService>(downloads);
        engine::SceneObject& object = engine::SceneObject::Create("Banner");
        object.Add<engine::SpriteRenderer>().SetSprite(screen.app.Assets().Load<const engine::Sprite>("card"));
        sprite = &object.Add<RemoteSprite>();
        screen.Step();
    }
    RemoteSprite::Finished Hear(const std::string& name) {
        return {*sprite, [this, name](bool success) { heard.push_back(name + (success ? " shows" : " doesn't")); }};
    }
    /// The picture's size on the screen; none while the template's own sprite is shown.
    engine::Vec2 Shown() const {
        if (sprite->OriginalSprite().IsEnabled()) return {};
        return sprite->GetChildSprite("RenderSprite")->WorldBounds().size.Xy();
    }

    test_support::GameScreen screen;
    std::shared_ptr<test_support::PictureDownloads> downloads = std::make_shared<test_support::PictureDownloads>();
    RemoteSprite* sprite = nullptr;
    std::vector<std::string> heard;
};

TEST_F(RemoteSprites, ShowTheNewestRequestOverTheWholePlace) {
    const engine::Vec2 place = sprite->OriginalSprite().WorldBounds().size.Xy();
    sprite->SetSprite("a", Hear("a"));
    sprite->SetSprite("b", Hear("b"));
    EXPECT_EQ(Shown().x, 0);
    downloads->Answer(1, 40, 20);
    downloads->Answer(0);
    sprite->SetSprite("B", Hear("B"));
    EXPECT_THAT(heard, testing::ElementsAre("b shows", "B doesn't"));
    EXPECT_NEAR(Shown().y, place.y, 0.1);
    EXPECT_NEAR(Shown().x, place.y * 2, 0.1);
}

TEST_F(RemoteSprites, CanHaveAWheelThatTurnsUntilTheyAreThere) {
    sprite->SetSpinner(SpinnerType::Default);
    const engine::SceneObject* const wheel = sprite->GetChildSceneObject("Spinner");
    ASSERT_TRUE(wheel);
    EXPECT_FALSE(wheel->IsActive());
    sprite->SetSprite("a");
    EXPECT_TRUE(wheel->IsActive());
    downloads->Answer(0);
    EXPECT_FALSE(wheel->IsActive());
}

TEST_F(RemoteSprites, TryTheFallbackLanguage) {
    sprite->SetSpriteLocale("logo", "es", Hear("logo"));
    downloads->Answer(0, 0);
    ASSERT_EQ(downloads->asked.size(), 2u);
    EXPECT_EQ(downloads->asked[0].first, "logo/es");
    downloads->Answer(1);
    EXPECT_THAT(heard, testing::ElementsAre("logo shows"));
    EXPECT_GT(Shown().x, 0);
}

TEST_F(RemoteSprites, KeepTheirLanguageWhenTheyAreAskedForAgain) {
    sprite->SetSpriteLocale("logo", "es");
    sprite->SetSpriteLocale("logo", "es");
    downloads->Answer(0);
    sprite->SetSpriteLocale("logo", "es");
    EXPECT_EQ(downloads->asked.size(), 1u);
    EXPECT_EQ(sprite->Resource(), "logo/es");
}

/// A row of a list that is used again.
TEST_F(RemoteSprites, DontShowTheOneBeforeBesideANewName) {
    sprite->SetSprite("Ann");
    downloads->Answer(0);
    ASSERT_GT(Shown().x, 0);
    sprite->SetSprite("Bob", Hear("Bob"));
    EXPECT_EQ(Shown().x, 0);
    sprite->Clear(false, false);  // nobody has this row now
    downloads->Answer(1);
    EXPECT_EQ(Shown().x, 0);
    EXPECT_THAT(heard, testing::IsEmpty());

    sprite->SetSprite("Eve");
    sprite->ClearNounce();  // the same player again, in another row
    sprite->SetSprite("Eve", Hear("Eve"));
    downloads->Answer(2);
    downloads->Answer(3);
    EXPECT_GT(Shown().x, 0);
    EXPECT_THAT(heard, testing::ElementsAre("Eve shows"));
}

TEST_F(RemoteSprites, GiveTheirTextureBackWhileTheyAreOff) {
    sprite->SetSprite("a");
    const auto texture = downloads->Answer(0);
    for (int i = 0; i < 2; ++i) {
        sprite->Object().SetActive(false);
        screen.Run(0.7);
        EXPECT_FALSE(texture.expired()) << "only after a whole second";
        sprite->Object().SetActive(true);
    }
    sprite->Object().SetActive(false);
    screen.Run(1.5);
    EXPECT_TRUE(texture.expired());
    sprite->Object().SetActive(true);
    ASSERT_EQ(downloads->asked.size(), 2u);
    downloads->Answer(1);
    EXPECT_GT(Shown().x, 0);

    sprite->Object().SetActive(false);
    screen.Run(1.5);
    sprite->SetSprite("b");
    downloads->Answer(2);
    sprite->Object().SetActive(true);
    EXPECT_EQ(downloads->asked.size(), 3u) << "it has come already, while nobody saw it";
    EXPECT_GT(Shown().x, 0);
}

}  // namespace
}  // namespace KestrowLib
