#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/accounts/guest_restrictions.h"
#include "client/features/accounts/login_popups.h"
#include "client/features/accounts/popup_change_nick.h"
#include "client/features/accounts/sign_up_popups.h"
#include "client/features/accounts/social_actions.h"
#include "client/screens/legacy_ui/popups/popup_error.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/input/input.h"
#include "engine/render/text_renderer.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

class Accounts : public testing::Test {
protected:
    Accounts() {
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        game.Run(2);
    }
    test_support::StartedGame game;
};

TEST_F(Accounts, AreMadeForAnAddressOrANumber) {
    Node::OpenPopup<PopupSignUp>();
    game.Run(1);
    auto* const form = Node::FindPopup<PopupSignUp>();
    ASSERT_TRUE(form);
    const struct {
        const char *address, *name, *kept;
        bool isRefused;
    } cases[] = {{"ada@mail", "Ada", "ada@mail", true},
                 {"ada@mail.com", "\u00c9", "ada@mail.com", true},
                 {"ada@mail.com", "Ada", "ada@mail.com", false},
                 {"600100200", "Ada", "34-600100200", false}};
    for (const auto& [address, name, kept, isRefused] : cases) {
        form->GetChildWidget<InputField>("TextFieldMail")->SetText(address);
        form->GetChildWidget<InputField>("TextFieldName")->SetText(name);
        Button& create = *form->GetChildButton("ButtonCreate");
        create.OnTouched(create);
        game.Run(1);
        EXPECT_EQ(form->EmailOrPhone(), kept);
        EXPECT_EQ(Node::IsPopupOpen<PopupError>(), isRefused) << address << name;
        Node::ClosePopup<PopupError>();
        game.Run(1);
    }
}

TEST_F(Accounts, KnowHowOftenTheirNameCanStillChange) {
    const auto init = [](PopupChangeNick& popup) { popup.Init(2); };
    Node::OpenPopup<PopupChangeNick>(engine::Delegate<void(PopupChangeNick&)>::Free(init));
    game.Run(1);
    EXPECT_EQ(Node::FindPopup<PopupChangeNick>()->GetChildLabel("LabelAmount")->Text(), "2");
}

TEST_F(Accounts, AreAskedWhetherANewNameIsWorthItsPrice) {
    game.server.People().Find(IGameClient::Current().GetPlayerKestrowId())->nickname = "Somebody";
    const auto init = [](PopupChangeNick& popup) { popup.Init(PopupChangeNick::Unknown); };
    Node::OpenPopup<PopupChangeNick>(engine::Delegate<void(PopupChangeNick&)>::Free(init));
    game.Run(1);
    auto* const popup = Node::FindPopup<PopupChangeNick>();
    ASSERT_TRUE(popup);
    const struct {
        const char *button, *cost, *currency;
    } offers[] = {{"ButtonBuyCoins", "LabelCostCoins", "coin"}, {"ButtonBuyCredits", "LabelCostCredits", "credit"}};
    for (const auto& [button, cost, currency] : offers) {
        popup->GetChildButton(button)->OnTouched(*popup->GetChildButton(button));
        game.Run(1);
        auto* const question = Node::FindPopup<PopupGeneric>();
        ASSERT_TRUE(question);
        EXPECT_THAT(question->GetChildLabel("LabelDesc")->Text(),
                    testing::HasSubstr(popup->GetChildLabel(cost)->Text() + " " + currency));
        question->Close();
        game.Run(1);
    }
}

TEST_F(Accounts, OfTheNetworkOutliveFaultyActions) {
    int done = 0;
    const auto action = [&done] {
        ++done;
        throw std::runtime_error("faulty");
    };
    EXPECT_NO_THROW(FacebookController::Current().CheckScopeAndRun("", engine::Delegate<void()>::Free(action)));
    EXPECT_EQ(done, 1);
}

TEST_F(Accounts, AreToldWhatTheNetworkHasToShare) {
    FacebookController::Current().CheckScopeAndRun("email,user_friends", {}, {}, {.verify = true});
    game.Run(1);
    const auto* const question = Node::FindPopup<PopupSystem>();
    ASSERT_TRUE(question);
    EXPECT_THAT(question->GetChildLabel("LabelText")->Text(), testing::EndsWith(": your e-mail address, your friends"));
}

TEST_F(Accounts, AreToldOfTheirConnectionUntilTheyAccept) {
    const auto init = [](PopupConnection& popup) { popup.Init("Connection", "It was lost.", 1); };
    Node::OpenPopup<PopupConnection>(engine::Delegate<void(PopupConnection&)>::Free(init));
    game.Run(1);
    game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
    game.Run(1);
    auto* const popup = Node::FindPopup<PopupConnection>();
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->GetChildLabel("LabelAccept")->Text(), ILocales::Current().Get("Generic.Accept"));
    Button& accept = *popup->GetChildButton("ButtonAccept");
    accept.OnTouched(accept);
    game.Run(1);
    EXPECT_FALSE(Node::IsPopupOpen<PopupConnection>());
}

/// Whoever has come by another network is no guest, and only has to link this one.
TEST(GuestMessages, AreForGuests) {
    for (const auto& [login, reminder] :
         {std::pair("Guest", "GuestLogin.LoginReminder"), std::pair("Google", "PopupSystem.FacebookLoginReminder")}) {
        test_support::StartedGame game(false);
        game.Start();
        ASSERT_TRUE(game.Until([&] {
            if (!game.player->question.empty()) game.player->Answer(0);
            if (game.IsIn("LoginScene")) game.Tap(login);
            return game.IsIn("LobbyScene");
        }));
        FacebookController::Current().EnsureLoggedIn({}, "", "PopupSystem.FacebookLoginReminder");
        ASSERT_TRUE(game.Until([] { return Node::FindPopup<PopupSystem>() != nullptr; }));
        EXPECT_EQ(Node::FindPopup<PopupSystem>()->GetChildLabel("LabelText")->Text(),
                  ILocales::Current().Get(reminder));
    }
}

/// Popups lie below the picture of the start.
TEST(GuestMessages, AreSeenWhileTheGameStarts) {
    test_support::StartedGame game;
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("EntryScene"); }));
    ASSERT_TRUE(SplashScreen::IsSplashVisible());
    std::optional<bool> answer;
    const auto answered = [&answer](bool accepted) { answer = accepted; };
    GuestUIControler::ShowGuestMessage(GuestUIMessages::FacebookMergeAdvice,
                                       GuestUIControler::OnAnswered::Free(answered), true);
    EXPECT_EQ(game.player->question, ILocales::Current().Get("GuestLogin.FacebookMergeAdvice"));
    game.player->Answer(1);
    EXPECT_EQ(answer, std::optional(false));
}

}  // namespace
}  // namespace KestrowLib
