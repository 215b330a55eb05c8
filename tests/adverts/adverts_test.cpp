#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/adverts/ad_service.h"
#include "client/features/adverts/ad_stats.h"
#include "client/features/adverts/advertising_id.h"
#include "client/features/campaigns/engine/host.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "client/features/rewards/wheel/popup_daily_bonus_roulette.h"
#include "sandbox/goods/goods.h"
#include "sandbox/minigames/minigames.h"
#include "sandbox/rewards/chests.h"
#include "tests/rewards/rewards_game.h"
#include "tests/support/read_toasts.h"

namespace {

using namespace KestrowLib;
using engine::VideoAds;

/// Ends its videos when the test says so.
struct Network : VideoAds {
    void Start(const std::string&, bool) override { ++starts; }
    State StateOf(const std::string&) const override { return state; }
    void Show(const std::string&, engine::Delegate<void()> began, engine::Delegate<void(Result)> onEnded) override {
        ++shows;
        began();
        ended = onEnded;
    }
    std::string Version() const override { return "test"; }

    int starts = 0, shows = 0;
    State state = State::Ready;
    engine::Delegate<void(Result)> ended;
};

class AdvertsGame : public RewardsGame {
public:
    AdvertsGame() { VideoAds::SetCurrent(network); }
    ~AdvertsGame() override { VideoAds::SetCurrent(nullptr); }
    /// Whether it was shown.
    bool WatchForCoins(VideoAds::Result result) {
        backend.Options().campaigns = "campaigns.json";
        const int shown = network->shows;
        ICampaigns::Current().KnockDecisionPoint("OPEN_AD");
        if (!Until([&] { return network->shows > shown; }, 5)) return false;
        network->ended(result);
        Wait(2);
        return true;
    }

    /// As soon as it is there.
    bool Touch(const char* button) {
        const auto isShown = [&] {
            const auto* const object = app->Scenes().FindObject(button);
            return object && object->IsActiveInHierarchy();
        };
        return Until(isShown, 10) && Tap(button);
    }

    Minigames::ExtraBonusMinigame* Wheel() {
        const auto popups = app->Scenes().FindAll<PopupDailyBonusRoulette>();
        return popups.empty() ? nullptr : &popups.front()->Minigame();
    }
    /// On the wheel that costs money.
    bool AsksForFreeSpin() {
        ExtraBonus::TryOpenVipRoulette(true);
        return Until([this] { return Wheel() && Wheel()->IsInitialized(); }, 10) && Touch("ButtonVideo");
    }

    std::shared_ptr<Network> network = std::make_shared<Network>();
};

TEST(AdvertsTest, PayForWhatWasSeenToTheEnd) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(3);
    EXPECT_EQ(game.network->starts, 1);
    const std::int64_t coins = game.Account().coins;
    std::set<std::string> points;
    AdService::Current().OnFinished.AddListener(
        {game, [&](const AdShowResult& result) { points.insert(result.Ticket.AdPoint()); }});
    ASSERT_TRUE(game.WatchForCoins(VideoAds::Result::Skipped));
    ASSERT_TRUE(game.WatchForCoins(VideoAds::Result::Failed));
    EXPECT_EQ(game.Account().coins, coins);
    ASSERT_TRUE(game.WatchForCoins(VideoAds::Result::Finished));
    EXPECT_EQ(game.Account().coins, coins + 50);
    EXPECT_FALSE(game.WatchForCoins(VideoAds::Result::Finished)) << "it would pay nothing before tomorrow";
    game.Sleep(1);
    EXPECT_TRUE(game.WatchForCoins(VideoAds::Result::Finished));
    EXPECT_EQ(game.Account().coins, coins + 100);
    EXPECT_EQ(AdStatsUserSettings::CountRequested(), 4);
    EXPECT_EQ(points, std::set<std::string>{"CampaignCommand_OPEN_AD"}) << "by the moment that wanted them";
    game.network->state = VideoAds::State::NoFill;
    EXPECT_FALSE(game.WatchForCoins(VideoAds::Result::Finished));
}

TEST(AdvertsTest, ComeOneAtATimeAndEndWhateverHappens) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const auto first = AdService::Current().RequestAd(AdZone::AeroBox);
    const auto second = AdService::Current().RequestAd(AdZone::AeroBox);
    EXPECT_TRUE(second.IsDone());
    EXPECT_FALSE(first.IsDone());
    EXPECT_FALSE(AdService::Current().IsPlacementReady());
    EXPECT_TRUE(game.Until([&] { return first.IsDone(); }, AdService::LONGEST_SHOW + 5)) << "nobody said that it ended";
    EXPECT_EQ(first.Result().Code, AdShowResultCode::Failed);
    EXPECT_TRUE(AdService::Current().IsPlacementReady());
}

TEST(AdvertsTest, GoOnAfterACall) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const auto show = AdService::Current().RequestAd(AdZone::AeroBox);
    game.app->Pause(true);
    game.app.Step(10, 60);
    game.app->Pause(false);
    game.app.Step(1, 60);
    EXPECT_FALSE(show.IsDone());
    game.network->ended(VideoAds::Result::Finished);
    EXPECT_TRUE(game.Until([&] { return show.IsDone(); }, 1));
    EXPECT_EQ(show.Result().Code, AdShowResultCode::Finished);
}

/// What was earned counts by the time a campaign hears of the end.
TEST(AdvertsTest, TellWhoeverHasAskedBeforeAllOthers) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    std::vector<std::string> told;
    AdService::Current().OnFinished.AddListener({game, [&](const AdShowResult&) { told.push_back("others"); }});
    const auto ask = [](std::vector<std::string>* log) -> engine::Task<> {
        co_await AdService::Current().RequestAd(AdZone::AeroBox);
        log->push_back("who has asked");
    };
    const engine::Task<> asked = ask(&told);
    game.network->ended(VideoAds::Result::Finished);
    ASSERT_TRUE(game.Until([&] { return told.size() == 2; }, 1));
    EXPECT_EQ(told.front(), "who has asked");
}

TEST(AdvertsTest, TicketsTellWhatStatisticsAndCampaignsNeed) {
    AdShowResult result{.Ticket = {.Placement = AdPlacement::Rewarded, .KestrowId = 42, .Timestamp = 500}};
    using engine::Table;
    const Table ticket{{"adshowdata", Table{{"adplacement", "rewarded"}}}, {"kestrowid", "42"}, {"timestamp", "500"}};
    EXPECT_EQ(result.ToHash(), (Table{{"adticket", ticket}}));
    result.Ticket.AdCount = 3;
    EXPECT_EQ(result.Ticket.AdId(), "NTAwXzQyXzNfQWVyb0JveA==");
    EXPECT_EQ(result.Ticket.AdPoint(), "AeroBox");
    result.Ticket.Zone = AdZone::CampaignCommand;
    result.Ticket.DecisionPoint = "LOBBY";
    EXPECT_EQ(result.Ticket.AdPoint(), "CampaignCommand_LOBBY");
}

TEST(AdvertsTest, TheDeviceIsAskedOnceWhoItIsAndMayRefuse) {
    struct Device : engine::SystemPort {
        void FindAdvertisingId(std::function<void(const AdvertisingId&)> done) override { waiting.push_back(done); }
        std::vector<std::function<void(const AdvertisingId&)>> waiting;
    };
    for (const bool mayTrack : {true, false}) {
        test_support::TestApplication app;
        const auto device = std::make_shared<Device>();
        const auto real = engine::SystemPort::SetCurrent(device);
        KestrowLib::IOC::ActiveContainer::Push(
            std::make_shared<KestrowLib::IOC::DependencyContainer>(KestrowLib::IOC::Bucket()));
        AdvertisingIdService service;
        const auto first = service.RequestAdvertisingIdentifier("LoginToS");
        const auto second = service.RequestAdvertisingIdentifier("Campaigns");
        ASSERT_EQ(device->waiting.size(), 1u);
        device->waiting.front()({.id = "device-7", .mayTrack = mayTrack, .error = {}});
        EXPECT_EQ(first.Result(), mayTrack ? "device-7" : "0");
        EXPECT_EQ(second.Result(), first.Result());
        KestrowLib::IOC::ActiveContainer::RemoveAll();
        engine::SystemPort::SetCurrent(real);
    }
}

/// One call after the video fails; the next try takes the spin that is paid for.
TEST(AdvertsTest, OneVideoPaysForOneSpinOfTheWheelHoweverManyTriesItTakes) {
    AdvertsGame game;
    game.backend.Options().campaigns = "campaigns.json";
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    game.backend.Faults().Set("*/video/double", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500}, 1);
    ASSERT_TRUE(game.AsksForFreeSpin());
    ASSERT_TRUE(game.Until([&] { return game.network->shows == 1; }, 5));
    game.network->ended(VideoAds::Result::Finished);
    ASSERT_TRUE(game.Until([&] { return !game.Wheel(); }));
    EXPECT_FALSE(game.Until([&] { return game.Wheel(); }, 3));
    ASSERT_TRUE(game.AsksForFreeSpin());
    EXPECT_TRUE(game.Until([&] { return game.Wheel() && game.Wheel()->IsAdRoulette(); }));
    EXPECT_EQ(game.network->shows, 1);
    EXPECT_FALSE(ExtraBonus::IsVideoUnpaid());
}

/// The device remembers the video, and the backend the ticket that it gave for it.
TEST(AdvertsTest, AVideoPaysForItsSpinThoughTheGameEndsInBetween) {
    AdvertsGame game;
    game.backend.Options().campaigns = "campaigns.json";
    const auto tickets = [&] { return game.backend.Goods().Count(game.Record(), 63); };
    game.Start();
    int videos = 0;
    for (const int frames : {1, 3, 6, 40}) {
        SCOPED_TRACE(frames);
        ASSERT_TRUE(game.ComesToLobby());
        game.Wait(2);
        ASSERT_TRUE(game.AsksForFreeSpin());
        ASSERT_TRUE(game.Until([&] { return game.network->shows == videos + 1; }, 5));
        ++videos;
        game.network->ended(VideoAds::Result::Finished);
        game.Wait(0.02 * frames);  // the video is told in the first one
        game.Kill();
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        game.Wait(2);
        ASSERT_TRUE(game.AsksForFreeSpin());
        ASSERT_TRUE(game.Until([&] { return game.Wheel() && game.Wheel()->IsAdRoulette(); }));
        EXPECT_EQ(game.network->shows, videos);
        EXPECT_EQ(tickets(), 1);
        const auto turns = [&] {  // it takes a touch only once it is ready
            game.Tap("SpinButton");
            return game.Wheel()->IsPlaying();
        };
        ASSERT_TRUE(game.Until(turns));
        ASSERT_TRUE(game.Until([&] { return tickets() == 0; }));
        IPopups::Current().Close("PopupDailyBonusRoulette");
    }
}

/// The call that brings them fails, or only its answer gets lost.
TEST(FreeCoinsTest, AreForOneVideoHoweverManyCallsItTakes) {
    AdvertsGame game;
    test_support::ReadToasts toasts;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    using Kind = sandbox::CallMishap::Kind;
    for (const Kind kind : {Kind::Refused, Kind::WebPage, Kind::Cut}) {
        SCOPED_TRACE(int(kind));
        const std::int64_t coins = game.Account().coins;
        toasts.said.clear();
        game.backend.Faults().Set("*/periodicAction/*", {.kind = kind}, 1);
        ASSERT_TRUE(game.WatchForCoins(VideoAds::Result::Finished));
        EXPECT_EQ(toasts.said, ILocales::Current().Get("LostAnswer.Later"));
        EXPECT_FALSE(kind == Kind::Refused && game.WatchForCoins(VideoAds::Result::Finished)) << "one is enough";
        EXPECT_TRUE(game.Until([&] { return game.Account().coins == coins + 50; }, 60));
        game.Wait(60);
        EXPECT_EQ(game.Account().coins, coins + 50);
        game.Sleep(1);
    }
}

TEST(FreeCoinsTest, AreForOneVideoThoughTheGameEndsInBetween) {
    AdvertsGame game;
    game.Start();
    int videos = 0;
    for (const int frames : {1, 3, 6, 40}) {
        SCOPED_TRACE(frames);
        ASSERT_TRUE(game.ComesToLobby());
        game.Wait(2);
        const std::int64_t coins = game.Account().coins;
        game.backend.Options().campaigns = "campaigns.json";
        ICampaigns::Current().KnockDecisionPoint("OPEN_AD");
        ASSERT_TRUE(game.Until([&] { return game.network->shows == videos + 1; }, 5));
        ++videos;
        game.network->ended(VideoAds::Result::Finished);
        game.Wait(0.02 * frames);
        game.Kill();
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        game.Wait(2);
        ICampaigns::Current().KnockDecisionPoint("OPEN_AD");
        EXPECT_TRUE(game.Until([&] { return game.Account().coins == coins + 50; }, 40));
        game.Wait(20);
        EXPECT_EQ(game.Account().coins, coins + 50);
        EXPECT_EQ(game.network->shows, videos);
        game.Sleep(1);
    }
}

/// A guest plays meanwhile, who gets nothing of it.
TEST(FreeCoinsTest, WaitForWhoHasEarnedThem) {
    AdvertsGame game;
    game.Start();
    const auto logsIn = [&](const char* button) {
        IConnectionStateService::Current().FullDisconnect(false);
        if (!game.Until([&] { return game.IsIn("LoginScene"); })) return false;
        game.Wait(0.5);
        if (!game.Tap(button)) return false;
        if (game.Until([&] { return !game.player->question.empty(); }, 2)) game.player->Answer(0);
        if (!game.ComesToLobby()) return false;
        game.Wait(2);
        return true;
    };
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(logsIn("Facebook"));
    const std::int64_t coins = game.Account().coins;
    game.backend.Faults().Set("*/periodicAction/*", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
    ASSERT_TRUE(game.WatchForCoins(VideoAds::Result::Finished));
    ASSERT_TRUE(logsIn("Guest"));
    const std::int64_t ofGuest = game.Account().coins;
    game.Wait(60);
    EXPECT_EQ(game.Account().coins, ofGuest);
    ASSERT_TRUE(logsIn("Facebook"));
    EXPECT_TRUE(game.Until([&] { return game.Account().coins == coins + 50; }, 60));
}

TEST(AeroBoxTest, FliesAsLongAsItsVideoPays) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    const auto sendBox = [&] {
        using Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor;
        game.Get<ICampaignManagerCommandProcessor>().ProcessCommand("show.aerobox",
                                                                    {{"delayMinInSec", 1}, {"delayMaxInSec", 1}}, {});
    };
    const auto isThere = [&](const char* name) { return game.app->Scenes().FindObject(name) != nullptr; };
    game.backend.Goods().Grant(game.Record(), {sandbox::ChestItem});
    ASSERT_TRUE(game.Until([&] { return isThere("PopupPromo"); }, 5));
    game.Wait(1);
    IPopups::Current().Close("PopupPromo");
    sendBox();
    ASSERT_TRUE(game.Until([&] { return isThere("AeroWidget"); }, 3));
    EXPECT_TRUE(game.Until([&] { return !isThere("AeroWidget"); }, 60)) << "nobody wanted it";
    sendBox();
    ASSERT_TRUE(game.Touch("AeroWidget"));
    ASSERT_TRUE(game.Touch("ButtonWatchVideo"));
    const std::int64_t coins = game.Account().coins;
    game.network->ended(VideoAds::Result::Skipped);
    game.Wait(1);
    EXPECT_EQ(game.Account().coins, coins);
    ASSERT_TRUE(game.Tap("ButtonWatchVideo"));
    constexpr std::int64_t HalfAnHour = 1'800'000;  // the time of its mission is over before the video is
    game.server.Options().clockStart += HalfAnHour;
    game.app.wallClock->now += HalfAnHour;
    game.network->ended(VideoAds::Result::Finished);
    EXPECT_TRUE(game.Until([&] { return !isThere("PopupWatchVideo"); }, 5));
    EXPECT_EQ(game.Account().coins, coins + 100);
    const auto& screens = IPopups::Current();
    ASSERT_TRUE(game.Until([&] { return screens.IsOpen("PopupPromo"); }, 5)) << "the chest that was left closed";
    IPopups::Current().Close("PopupPromo");
    ASSERT_TRUE(game.Until([&] { return !screens.IsOpen("PopupPromo"); }, 5));
    sendBox();
    EXPECT_FALSE(game.Until([&] { return isThere("AeroWidget"); }, 3)) << "it would bring nothing";
}

TEST(AeroBoxTest, RestsOnceTheVideosOfTheDayHavePaid) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    const auto comes = [&](int videos) {
        const std::int64_t today = game.server.Options().UnixTime() / 86'400'000;
        sandbox::Kept(game.Record().more, "missions").Set("claims", engine::Table{{"day", today}, {"watchad", videos}});
        using Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor;
        game.Get<ICampaignManagerCommandProcessor>().ProcessCommand("show.aerobox",
                                                                    {{"delayMinInSec", 1}, {"delayMaxInSec", 1}}, {});
        return game.Until([&] { return game.app->Scenes().FindObject("AeroWidget") != nullptr; }, 3);
    };
    EXPECT_FALSE(comes(10));
    EXPECT_TRUE(comes(9));
}

TEST(WheelVideoTest, PaysForASpinOfAnotherWheel) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    game.backend.Options().campaigns = "campaigns.json";
    ExtraBonus::TryOpenVipRoulette(true);
    ASSERT_TRUE(game.Touch("ButtonVideo"));
    ASSERT_TRUE(game.Until([&] { return game.network->shows == 1; }, 5));
    int rewards = 0;
    AdService::Current().OnRewarded.AddListener({game, [&](const auto&, const auto&) { ++rewards; }});
    game.network->ended(VideoAds::Result::Finished);
    const auto isFree = [&] {
        const auto wheels = game.app->Scenes().FindAll<PopupDailyBonusRoulette>();
        return !wheels.empty() && wheels.front()->Minigame().IsAdRoulette();
    };
    ASSERT_TRUE(game.Until(isFree, 10));
    EXPECT_EQ(rewards, 1);
    game.Wait(5);
    const std::int64_t coins = game.Account().coins;
    game.backend.Minigames().nextResults = {0};  // 1,000 coins
    ASSERT_TRUE(game.Tap("SpinButton"));
    EXPECT_TRUE(game.Until([&] { return game.Account().coins == coins + 1'000; }, 5));
}

TEST(WheelVideoTest, IsToldToCampaignsWhenItsWheelClosesAlsoForATicketThatWasKept) {
    AdvertsGame game;
    game.backend.Options().campaigns = "campaigns.json";
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    const auto opens = [&] {
        game.backend.Goods().Grant(game.Record(), {63});
        return game.AsksForFreeSpin() && game.Until([&] { return game.Wheel() && game.Wheel()->IsAdRoulette(); });
    };
    const auto timesTold = [&] {
        return std::ranges::count_if(game.backend.Calls(), [](const sandbox::BackendCall& call) {
            return call.query["decisionPoint"] == engine::Value("CLOSE_EXTRA_BONUS_AD_REWARD");
        });
    };
    ASSERT_TRUE(opens());
    IPopups::Current().Close("PopupDailyBonusRoulette");
    ASSERT_TRUE(game.Until([&] { return timesTold() == 1; }, 5));

    ASSERT_TRUE(opens());
    game.SitDown();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("GameScene"); }));
    game.Wait(3);
    EXPECT_EQ(timesTold(), 1) << "what it brings would cover the match";
}

TEST(AeroBoxTest, SaysWhyThereIsNoVideo) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const test_support::ReadToasts reader;
    ASSERT_TRUE(IPopups::Current().Open({.popup = "PopupWatchVideo"}));
    ASSERT_TRUE(game.Touch("ButtonWatchVideo"));
    game.network->state = VideoAds::State::Waiting;  // for the next one
    game.network->ended(VideoAds::Result::Failed);
    game.Wait(0.5);
    EXPECT_EQ(reader.said, "There is no video just now. Please try again later.");
    ASSERT_TRUE(game.Tap("ButtonWatchVideo"));
    EXPECT_EQ(reader.said, "Videos can't be shown just now.");
}

TEST(WheelVideoTest, SaysWhenItPaysNothingAnyMore) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    game.backend.Options().campaigns = "campaigns.json";
    const std::int64_t today = game.server.Options().UnixTime() / 86'400'000;
    game.Record().more.Set("adverts", engine::Table{{"day", today}, {"tickets", 5}});
    const test_support::ReadToasts reader;
    ExtraBonus::TryOpenVipRoulette(true);
    ASSERT_TRUE(game.Touch("ButtonVideo"));
    ASSERT_TRUE(game.Until([&] { return game.network->shows == 1; }, 5));
    game.network->ended(VideoAds::Result::Finished);
    EXPECT_TRUE(game.Until([&] { return !reader.said.empty(); }, 5));
    EXPECT_EQ(reader.said, "You've had today's spins for videos. Come back tomorrow!");
}

/// A campaign says which wheel the video pays for.
TEST(WheelVideoTest, SaysWhenNoWheelComes) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    ExtraBonus::TryOpenVipRoulette(true);
    ASSERT_TRUE(game.Touch("ButtonVideo"));
    ASSERT_TRUE(game.Until([&] { return game.network->shows == 1; }, 5));
    game.backend.Faults().Set("*/campaign/*", {.kind = sandbox::CallMishap::Kind::Refused});
    game.network->ended(VideoAds::Result::Finished);
    EXPECT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupSystem"); }, 5));
}

/// A campaign shows it, and the backend knows none just now.
TEST(FreeCoinsTest, SayWhenTheirVideoDoesntCome) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    const test_support::ReadToasts reader;
    IPopups::Current().Open({.popup = "PopupFreeCoins", .data = {{"ad", true}}});
    ASSERT_TRUE(game.Touch("ButtonVideo"));
    EXPECT_TRUE(game.Until([&] { return !reader.said.empty(); }, 5));
    EXPECT_EQ(reader.said, "There is no video just now. Please try again later.");
    EXPECT_EQ(game.network->shows, 0);
}

TEST(FreeCoinsTest, OfferWhatPaysAtTheMoment) {
    AdvertsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    const auto isShown = [&](const char* button) {
        const auto* const object = game.app->Scenes().FindObject(button);
        return object && object->IsActive();
    };
    ASSERT_TRUE(Doors::Current().Open("freeCoins"));
    EXPECT_TRUE(game.Until([&] { return isShown("ButtonShare"); }, 5));
    EXPECT_TRUE(isShown("ButtonVideo"));
    game.server.Tell(game.Account(), "lobby.haveRewardAction", {{"d", "social.dailyGift"}});
    game.Wait(0.5);
    EXPECT_TRUE(isShown("ButtonShare")) << "that was about something else";
    game.server.Tell(game.Account(), "lobby.haveRewardAction", {{"d", "social.share"}});
    EXPECT_TRUE(game.Until([&] { return !isShown("ButtonShare"); }, 5));
}

}  // namespace
