#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/views/generic_popup.h"
#include "client/screens/views/legacy_popup_view.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "tests/support/drawn_game.h"

namespace Kestrow::SDK::Views {
namespace {

using KestrowLib::Button;
using KestrowLib::Popup;
using KestrowLib::PopupGeneric;
using KestrowLib::PopupSystem;
using testing::ElementsAre;
using testing::IsEmpty;

class OlderPopupsInViews : public testing::Test, public virtual engine::Tracked {
protected:
    OlderPopupsInViews() {
        game.app->Get<engine::Screen>().Set(720, 1280, 0);
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        Run(2);
    }
    void Run(double seconds) { game.Run(seconds); }
    template <class T>
    void Open(const std::function<void(T&)>& init) {
        const auto closed = [this](Popup& popup) { log.push_back(popup.GetType().Name() + " closed"); };
        Views()
            .CreateViewRequest<LegacySpritePopupView, T>()
            ->AddViewParameter("InitAction", LegacyPopupAction::Free([init](Popup& p) { init(dynamic_cast<T&>(p)); }))
            .AddViewParameter("CloseAction", LegacyPopupAction(*this, closed))
            .Execute(Views());
        Run(1);
    }
    /// Who gets a touch in the middle of the screen.
    std::string Front() {
        const engine::TouchArea* const area = game.app->Get<engine::TouchSystem>().FindUnder({360, 640});
        return area ? area->Object().Name() : "";
    }
    IUIViewService& Views() { return game.Get<IUIViewService>(); }

    std::vector<std::string> log;
    test_support::StartedGame game;
};

TEST_F(OlderPopupsInViews, AreStackedInFrontOfTheNewerOnes) {
    const GenericPopup::GenericPopupParams question{.Title = "Below"};
    Views().CreateViewRequest<GenericPopup>()->AddViewParameter(GenericPopup::PARAMS_KEY, question).Execute(Views());
    Run(1);
    const std::string view = Front();
    Open<PopupGeneric>([](PopupGeneric& popup) { popup.Init("First", "", 1); });
    EXPECT_EQ(Front(), "PopupGeneric");
    Open<PopupSystem>([](PopupSystem& popup) { popup.Init("Second", {.type = PopupSystem::SimpleMessage}); });
    EXPECT_EQ(Front(), "PopupSystem");
    EXPECT_EQ(Views().GetActiveViewsCountOfType<LegacySpritePopupView>(), 2);

    KestrowLib::NodePopups::FindPopup<PopupSystem>()->Close();
    Run(1);
    EXPECT_EQ(Front(), "PopupGeneric");
    EXPECT_TRUE((Views().IsViewOpen<LegacySpritePopupView, PopupGeneric>()));
    Button& accept = *KestrowLib::NodePopups::FindPopup<PopupGeneric>()->ButtonAccept();
    accept.OnTouched(accept);
    Run(1);
    EXPECT_EQ(Front(), view);
    EXPECT_THAT(log, ElementsAre("PopupSystem closed", "PopupGeneric closed"));
    EXPECT_TRUE(Views().IsViewOpen<GenericPopup>());
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(OlderPopupsInViews, StandBeforeAPictureOfTheScreen) {
    engine::Camera& screen = *engine::Camera::Main();
    Open<PopupGeneric>([](PopupGeneric& popup) { popup.Init("First", "", 1); });
    EXPECT_TRUE(screen.Target());
    EXPECT_NE(engine::Camera::Main(), &screen);
    const auto first = screen.Target();
    Open<PopupSystem>([](PopupSystem& popup) { popup.Init("Second", {.type = PopupSystem::SimpleMessage}); });
    EXPECT_EQ(screen.Target(), first);
    const GenericPopup::GenericPopupParams question{.Title = "Above"};
    Views().CreateViewRequest<GenericPopup>()->AddViewParameter(GenericPopup::PARAMS_KEY, question).Execute(Views());
    Run(1);
    EXPECT_EQ(Front(), "View") << "a newer view comes over them";
    Views().CloseView<GenericPopup>();
    Run(1);

    KestrowLib::NodePopups::FindPopup<PopupGeneric>()->Close();  // the one below
    Run(1);
    EXPECT_TRUE(screen.Target());
    ASSERT_TRUE(engine::Camera::Main());
    EXPECT_EQ(Front(), "PopupSystem");
    KestrowLib::NodePopups::FindPopup<PopupSystem>()->Close();
    Run(1);
    EXPECT_FALSE(screen.Target());
    EXPECT_EQ(engine::Camera::Main(), &screen);
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(OlderPopupsInViews, TakeTouchesAlsoOverAPlainDim) {
    const auto init = [](Popup& popup) { dynamic_cast<PopupGeneric&>(popup).Init("Plain", "", 1); };
    Views()
        .CreateViewRequest<LegacyPopupView, PopupGeneric>()
        ->AddViewParameter("InitAction", LegacyPopupAction::Free(init))
        .Execute(Views());
    Run(1);
    EXPECT_EQ(Front(), "PopupGeneric");
    Button& accept = *KestrowLib::NodePopups::FindPopup<PopupGeneric>()->ButtonAccept();
    accept.OnTouched(accept);
    Run(1);
    EXPECT_FALSE((Views().IsViewOpen<LegacyPopupView, PopupGeneric>()));
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(OlderPopupsInViews, FailWithoutATemplate) {
    Views()
        .CreateViewRequest<LegacySpritePopupView, PopupGeneric>()
        ->AddViewParameter("PopupPath", std::string("Prefabs/Nowhere"))
        .Execute(Views());
    Run(1);
    EXPECT_FALSE((Views().IsViewOpen<LegacySpritePopupView, PopupGeneric>()));
    Open<PopupGeneric>([](PopupGeneric& popup) { popup.Init("Next", "", 1); });
    EXPECT_TRUE((Views().IsViewOpen<LegacySpritePopupView, PopupGeneric>())) << "others still open";
}

/// By a finger, also when so many popups have been opened that their places begin from below again.
TEST(OlderPopups, AnswerInFrontOfNewerScreens) {
    test_support::DrawnGame game(360, 640, "en-GB");
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    for (const int depth : {0, 30000}) {
        KestrowLib::PopupStack::Current().depth = depth;
        KestrowLib::IPopups::Current().Open({.popup = "WidgetFriendList"});
        game.Run(1);
        for (const char* const text : {"A word from the server", "another after it"}) {
            KestrowLib::NodePopups::ShowMessage(text);
            game.Run(1);
            game.Picture();  // older widgets take touches where they are seen
            const auto* const message = KestrowLib::NodePopups::FindPopup<PopupSystem>();
            ASSERT_TRUE(message);
            const auto& button = *message->Object().GetAllInTree<Button>().front();
            const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(button.Transform().Position());
            game.app->Get<engine::Input>().Press(0, place);
            game.Run(0.1);
            game.app->Get<engine::Input>().Release(0, place);
            game.Run(1);
            EXPECT_FALSE(KestrowLib::NodePopups::FindPopup<PopupSystem>()) << text << depth;
        }
        KestrowLib::IPopups::Current().Close("WidgetFriendList");
        game.Run(1);
    }
}

}  // namespace
}  // namespace Kestrow::SDK::Views
