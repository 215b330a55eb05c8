#include <gmock/gmock.h>

#include <algorithm>

#include "client/screens/legacy_ui/menus/i_menu_destinations.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/rect_transform.h"
#include "tests/support/started_game.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// As large as everything else, however the phone is held, and all of it in view.
TEST(Options, AreArrangedAnewWhenThePhoneIsTurned) {
    test_support::StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(1);
    ASSERT_TRUE(game.Tap("Options"));
    ASSERT_TRUE(game.Until([&] { return game.app->Scenes().Find("options") != nullptr; }));
    game.Run(0.5);  // some of them are hidden first
    const auto everyButton = game.app->Scenes().Find("options")->Find("Options/Card/Main")->Children();
    for (const auto& button : everyButton) button->SetActive(true);
    for (const auto& [width, height] : {std::pair(1280, 720), {720, 1280}, {2340, 1080}}) {
        SCOPED_TRACE(width);
        game.app->Get<engine::Screen>().Set(width, height, 0);
        game.Run(0.5);
        const auto& card = static_cast<const engine::RectTransform&>(
            game.app->Scenes().Find("options")->Find("Options/Card")->Transform());
        const engine::Rect view = engine::Camera::Main()->WorldView();
        const engine::Vec2 size = card.Size() * card.WorldScale().x;
        EXPECT_EQ(card.LocalScale().x, 1);
        EXPECT_TRUE(size.x <= view.width && size.y <= view.height);
        for (const char* list : {"Top", "Main"})
            for (const auto& button : card.Object().FindChild(list)->Children()) {
                const auto& place = static_cast<const engine::RectTransform&>(button->Transform());
                const engine::Vec3 end = card.InverseTransformPoint(place.TransformPoint({0, place.LocalRect().y}));
                EXPECT_TRUE(!button->IsActive() || end.y > card.LocalRect().y) << button->Name();
                const auto* const words = button->FindChild("Label");
                EXPECT_GT(words ? words->Transform().AsRect()->Size().x : 1'000, 130) << button->Name();
            }
    }
    game.app->Scenes().Find("options")->Find("Options")->DestroyNow();

    // The older screens' menu has its own.
    for (int tap = 0; tap < 2; ++tap) {
        KestrowLib::IMenuDestinations::Current().Open("options");
        game.Run(0.5);
    }
    const auto isOwn = [](const auto& scene) { return scene->Name() == "configuration"; };
    EXPECT_EQ(std::ranges::count_if(game.app->Scenes().Scenes(), isOwn), 1);
    EXPECT_THAT(game.app.errors, testing::IsEmpty());
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
