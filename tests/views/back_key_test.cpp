#include <gtest/gtest.h>

#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/views/generic_popup.h"
#include "client/screens/views/legacy_popup_view.h"
#include "engine/input/input.h"
#include "tests/support/started_game.h"

namespace Kestrow::SDK::Views {
namespace {

using KestrowLib::IPopups;
using KestrowLib::PopupGeneric;

/// The whole game, in its lobby.
class BackKey : public testing::Test {
protected:
    void SetUp() override {
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
    }
    void Ask() {
        GenericPopup::GenericPopupParams question;
        question.Title = "A question";
        const auto request = Views().CreateViewRequest<GenericPopup>();
        request->AddViewParameter(GenericPopup::PARAMS_KEY, question);
        request->Execute(Views());
        game.Run(1);
        ASSERT_TRUE(IsAsking());
    }
    IUIViewService& Views() { return game.Get<IUIViewService>(); }
    bool IsAsking() { return Views().IsViewOpen<GenericPopup>(); }
    void Press() {
        game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
        game.Run(1);
    }

    test_support::StartedGame game;
};

TEST_F(BackKey, IsForTheQuestionAlsoWhenAScreenOpensBelowItLater) {
    for (const char* screen : {"PopupInbox", "PopupMatchListing"}) {  // a view and an older popup
        SCOPED_TRACE(screen);
        Ask();
        ASSERT_TRUE(IPopups::Current().Open({.popup = screen}));
        game.Run(1);
        Press();
        EXPECT_FALSE(IsAsking());
        EXPECT_TRUE(IPopups::Current().IsOpen(screen));
        Press();
        EXPECT_FALSE(IPopups::Current().IsOpen(screen));
    }
}

TEST_F(BackKey, IsForAPopupThatAViewHostsInFrontOfTheQuestion) {
    Ask();
    Views().CreateViewRequest<LegacySpritePopupView, PopupGeneric>()->Execute(Views());
    game.Run(1);
    const auto isHosted = [this] { return Views().IsViewOpen<LegacySpritePopupView, PopupGeneric>(); };
    ASSERT_TRUE(isHosted());
    Press();
    EXPECT_FALSE(isHosted());
    EXPECT_TRUE(IsAsking());
}

}  // namespace
}  // namespace Kestrow::SDK::Views
