#include <gtest/gtest.h>

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/community/inbox/user_inbox_settings.h"
#include "client/features/lobby/doors.h"
#include "client/screens/views/kit/button.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/data/json.h"
#include "sandbox/rewards/gifts.h"
#include "tests/support/read_toasts.h"
#include "tests/support/started_game.h"

namespace KestrowLib::Settings {
namespace {

using engine::Table;
using MessageHandle = InboxMessageItem::MessageHandle;

struct InboxTest : testing::Test {
    InboxTest() {
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
    }
    std::int64_t Player() { return IGameClient::Current().GetPlayerKestrowId(); }
    std::int64_t Coins() { return game.server.People().Find(Player())->coins; }
    UserInboxSettings& Inbox() { return *UserInboxSettings::Instance(); }
    void Add(const std::string& id, Table data, std::int64_t player = 0) {
        data.Set("idUser", player ? player : Player());
        Inbox().AddInboxMessage(std::make_shared<MessageHandle>(id, std::move(data)));
    }
    std::string Ids() {
        std::string ids;
        for (const auto& message : UserInboxSettings::Messages()) ids += message->Id();
        return ids;
    }
    bool AllIsDone() {
        return game.Until([this] { return std::ranges::none_of(UserInboxSettings::Messages(), IsUnderWay); }, 200);
    }
    static bool IsUnderWay(const std::shared_ptr<InboxMessageItem>& message) {
        return UserInboxSettings::Instance()->IsUnderWay(*message);
    }

    test_support::StartedGame game;
};

TEST_F(InboxTest, KeepsEachMessageForItsPlayerOverARestart) {
    Add("a", {{"title", "first"}, {"kwPromo", "one"}, {"campaignData", Table{{"Page", 3}}}});
    Add("a", {{"title", "again"}});
    Add("b", {}, Player() + 1);
    Add("c", {});
    Add("", {});
    // What lies on the device is all that the next start has.
    Inbox().Deserialize({});
    EXPECT_EQ(Ids(), "");
    Inbox().LoadFromPrefs();
    EXPECT_EQ(Ids(), "ac");
    const auto message = UserInboxSettings::Messages()[0];
    EXPECT_EQ(message->LocaleTitle(), "first");
    EXPECT_EQ(UserInboxSettings::Messages()[1]->LocaleTitle(), "There is news");
    EXPECT_EQ((*message->Handle()->Data["campaignData"].If<Table>())["Page"].ToInt64(), 3);
    EXPECT_EQ(Doors::Current().Badge("post"), 2);
}

TEST_F(InboxTest, TakesWhatComesDuringAMatchWithoutDisturbingIt) {
    game.SitDown();
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene"); }));
    game.Run(2);
    const auto buttons = [this] { return game.app->Scenes().FindAll<Kestrow::SDK::UI::Button>().size(); };
    const std::size_t before = buttons();
    const Table message{{"idUser", std::to_string(Player())}, {"showOnOpen", "true"}, {"title", "Hello"}};
    game.server.Tell(*game.server.People().Find(Player()), "sandbox.push",
                     {{"id", "a"}, {"data", *engine::WriteJson(message)}, {"opened", false}});
    EXPECT_TRUE(game.Until([this] { return Ids() == "a"; }));
    game.Run(1);
    EXPECT_EQ(buttons(), before);
    EXPECT_TRUE(game.IsIn("GameScene"));
}

/// Who has wanted to open it may have logged out before its turn.
TEST_F(InboxTest, OpensNothingForAnotherPlayer) {
    const auto handle =
        std::make_shared<MessageHandle>("b", Table{{"idUser", Player() + 1}, {"title", "other"}, {"kwPromo", "one"}});
    Inbox().AddInboxMessage(handle);
    const std::int64_t coins = Coins();
    Inbox().CallToAction({std::make_shared<InboxMessageItem>(handle)});
    game.Run(1);
    EXPECT_EQ(Coins(), coins);
    EXPECT_NE(Inbox().Serialize()["messages"].If<std::string>()->find("b-push"), std::string::npos);
}

TEST_F(InboxTest, LeavesOutWhatNobodyCanReadAnyMore) {
    Add("a", {{"title", "first"}});
    Table stored = Inbox().Serialize();
    Table messages = engine::ParseJsonTable(*stored["messages"].If<std::string>()).value();
    messages.Set("b-push", Table{{"handleclass", "engine.SceneObject"}, {"id", "b"}, {"data", Table{}}});
    messages.Set("c-push", "nonsense");
    stored.Set("messages", messages);
    Inbox().Deserialize(stored);
    EXPECT_EQ(Ids(), "a");
}

TEST_F(InboxTest, OpensAllOneAfterTheOtherAndEachOnce) {
    const std::int64_t before = Coins();
    Add("a", {{"kwPromo", "one"}});
    Add("b", {{"title", "Hello"}});
    Add("c", {{"kwPromo", "two"}});
    int finished = 0;
    const auto onFinished = engine::Delegate<void()>::Free([&finished] { ++finished; });
    Inbox().BulkCallToAction([](const auto& message) { return message.Id() == "x"; }, onFinished);
    Inbox().BulkCallToAction([](const auto& message) { return !message.Handle()->HasGift(); }, onFinished);
    ASSERT_TRUE(AllIsDone());
    EXPECT_EQ(Ids(), "ac");
    EXPECT_EQ(finished, 1) << "there is no letter x";
    Inbox().BulkCallToAction({}, onFinished);
    Inbox().BulkCallToAction({}, onFinished);
    EXPECT_EQ(finished, 1);
    ASSERT_TRUE(game.Until([&finished] { return finished == 3; }, 200));
    EXPECT_EQ(Ids(), "");
    EXPECT_EQ(Coins(), before + 2 * sandbox::Gifts::UsualCoins);
    EXPECT_EQ(std::ranges::count_if(game.backend.Calls(),
                                    [](const auto& call) { return call.path.find("/promo/") != call.path.npos; }),
              2);
    Inbox().LoadFromPrefs();
    EXPECT_EQ(Ids(), "");
}

TEST_F(InboxTest, TellsOfAFewWhenHundredsAreOpened) {
    struct Toasts : IToasts {
        int presents = 0, problems = 0;
        Toasts() { SetCurrent(this); }
        ~Toasts() override { SetCurrent(nullptr); }
        void FireInfoToast(const std::string&, const std::string&) override { ++presents; }
        void FireErrorToast(const std::string&, const std::string&) override { ++problems; }
    } toasts;
    for (int i = 0; i < 10; ++i) Add("letter " + std::to_string(i), {{"kwPromo", "present " + std::to_string(i)}});
    game.backend.Faults().Set("*/promo/*", {.kind = sandbox::CallMishap::Kind::Refused, .status = 503});
    Inbox().BulkCallToAction();
    ASSERT_TRUE(AllIsDone());
    EXPECT_EQ(toasts.problems, 3);
    game.backend.Faults().Clear();
    Inbox().BulkCallToAction();
    ASSERT_TRUE(AllIsDone());
    EXPECT_EQ(toasts.presents, 3);
    EXPECT_EQ(Ids(), "");
}

/// Whenever somebody ends the game, each present is the player's or still in a letter on the device.
TEST_F(InboxTest, LosesNoPresentWhereverTheGameEnds) {
    const std::vector<std::string> presents{"present one", "present two", "present three"};
    for (const std::string& present : presents) Add(present, {{"kwPromo", present}});
    const auto kept = [&] {
        const std::string device = test_support::ReadFile(game.app.folder / "data/preferences.json");
        return std::ranges::count_if(presents, [&](const auto& each) { return device.find(each) != device.npos; });
    };
    EXPECT_EQ(kept(), 3);
    const std::int64_t before = Coins();
    Inbox().CallToAction(UserInboxSettings::Messages());
    int frames = 0;
    for (; kept() > 0 && frames < 1'000; ++frames) {
        ASSERT_GE(kept() + (Coins() - before) / sandbox::Gifts::UsualCoins, 3) << frames;
        game.ServeAll();
        game.app.Step();
    }
    EXPECT_GE(frames, 3);
    EXPECT_EQ(Coins(), before + 3 * sandbox::Gifts::UsualCoins);
}

/// The gift is the player's, and the game doesn't hear of it: because the line fails, or because somebody ends it.
TEST_F(InboxTest, GivesAPresentOnceWhenTheAnswerIsLost) {
    const std::int64_t before = Coins();
    const test_support::ReadToasts toasts;
    Add("a", {{"kwPromo", "one"}});
    Add("b", {{"kwPromo", "two"}});
    game.backend.Faults().Set("/web/game/1/promo/*", {.kind = sandbox::CallMishap::Kind::Failed}, 1);
    Inbox().CallToAction(UserInboxSettings::Messages());
    ASSERT_TRUE(game.Until([&] { return Coins() > before; }));
    Inbox().LoadFromPrefs();
    EXPECT_EQ(Ids(), "ab");
    ASSERT_TRUE(AllIsDone());
    EXPECT_EQ(Ids(), "a");
    Inbox().CallToAction(UserInboxSettings::Messages());
    ASSERT_TRUE(AllIsDone());
    EXPECT_EQ(Ids(), "");
    EXPECT_EQ(toasts.said, ILocales::Current().Get("Inbox.Collected")) << "nobody else has had it";
    EXPECT_EQ(Coins(), before + 2 * sandbox::Gifts::UsualCoins);
}

}  // namespace
}  // namespace KestrowLib::Settings
