#include <gtest/gtest.h>

#include "client/features/adverts/ad_service.h"
#include "client/features/game_client/game_client.h"
#include "client/features/online/analytics/chat_events.h"
#include "client/features/online/analytics/kestrow_analytics.h"
#include "client/features/online/analytics/tutorial_events.h"
#include "client/features/online/providers/attribution_library.h"
#include "client/features/online/providers/player_analytics_library.h"
#include "client/features/online/providers/player_analytics_provider.h"
#include "client/features/online/push/push_messaging.h"
#include "client/servers/native/keyboard.h"
#include "client/shell/app/game_controller.h"
#include "engine/data/json.h"
#include "engine/ports/edit_box.h"
#include "engine/ports/system_port.h"
#include "tests/support/started_game.h"

namespace Kestrow::SDK::Analytics {
namespace {

using engine::Table;
using engine::Value;
using KestrowLib::IOC::ActiveContainer;
using test_support::StartedGame;

struct Measurements : PlayerAnalytics::IPlayerAnalyticsLibrary {
    engine::Task<bool> IsConsentRequired() override { return engine::Task<bool>::Done(false); }
    void RefuseConsent() override {}
    void Start(const Configuration& configuration) override {
        users.push_back(configuration.UserId);
        isOn = true;
    }
    bool HasStarted() const override { return isOn; }
    void Stop(const Table& extraParams) override {
        ends.push_back(extraParams);
        isOn = false;
    }
    void Record(const AnalyticsEvent& event) override { events.push_back(event); }
    void SetSessionId(const std::string&) override {}
    void SetClock(std::function<engine::DateTime()> newClock) override { clock = std::move(newClock); }

    const Table* Find(const std::string& name) const {
        const auto found = std::ranges::find(events, name, &AnalyticsEvent::EventName);
        return found == events.end() ? nullptr : &found->Parameters;
    }
    bool isOn = false;
    std::vector<std::string> users;
    std::vector<Table> ends;
    std::vector<AnalyticsEvent> events;
    std::function<engine::DateTime()> clock;
};

struct Advertisers : Attribution::IAttributionLibrary {
    void Start(const Configuration&, engine::Ref<Attribution::AttributionCallbacks> to) override { callbacks = to; }
    void SetCustomerUserId(const std::string& id) override { calls.push_back("user " + id); }
    void UpdateUninstallToken(const std::string& token) override { calls.push_back("token " + token); }
    void ReportEvent(const std::string& name, const Table& values) override {
        calls.push_back(name + engine::WriteJson(values).value());
    }
    engine::Ref<Attribution::AttributionCallbacks> callbacks;
    std::vector<std::string> calls;
};

/// Shows nothing, and says that the player has left it.
struct SkippedVideos : engine::VideoAds {
    void Start(const std::string&, bool) override {}
    State StateOf(const std::string&) const override { return State::Ready; }
    void Show(const std::string&, engine::Delegate<void()> began, engine::Delegate<void(Result)> ended) override {
        began();
        ended(Result::Skipped);
    }
    std::string Version() const override { return "7"; }
};

/// The player has nothing against being followed.
struct FollowedDevice : engine::SystemPort {
    void FindAdvertisingId(std::function<void(const AdvertisingId&)> done) override { done({"ad-1", true, ""}); }
};

struct ProvidersTest : testing::Test {
    ProvidersTest() {
        engine::SystemPort::SetCurrent(std::make_shared<FollowedDevice>());
        game.ChangeServerProperties(R"("options": {)", R"("enable_predictive_segments": true,)");
        const auto usual = test_support::StandIns::inject;
        test_support::StandIns::inject = [this, usual] {
            usual();
            ActiveContainer::Inject<PlayerAnalytics::IPlayerAnalyticsLibrary>(measurements);
            ActiveContainer::Inject<Attribution::IAttributionLibrary>(advertisers);
        };
        engine::VideoAds::SetCurrent(std::make_shared<SkippedVideos>());
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        Wait();
    }
    ~ProvidersTest() override {
        engine::VideoAds::SetCurrent(nullptr);
        engine::SystemPort::SetCurrent(nullptr);
    }
    void Wait() { game.Run(0.5); }

    StartedGame game;
    std::shared_ptr<Measurements> measurements = std::make_shared<Measurements>();
    std::shared_ptr<Advertisers> advertisers = std::make_shared<Advertisers>();
};

/// What happened before the library was there comes after it, and nothing says who plays.
TEST_F(ProvidersTest, MeasureAPlayerWithoutANameFromTheLoginOn) {
    const std::string account = std::to_string(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    EXPECT_EQ(measurements->users, std::vector{account});
    const auto login = std::ranges::find_if(measurements->events, [](const AnalyticsEvent& event) {
        return event.Parameters["uiType"] == Value("login_end");
    });
    ASSERT_NE(login, measurements->events.end());
    EXPECT_TRUE(login->Parameters.Contains("platform"));
    EXPECT_EQ(login->Parameters["userType"], Value(std::stoll(account) % 2 != 0 ? "A" : "B"));
    EXPECT_FALSE(login->Parameters.Contains("uiLocation"));
    ASSERT_TRUE(measurements->clock);

    KestrowLib::GameController::Instance()->OnLoginCompleted.InvokeSafe();
    EXPECT_EQ(measurements->users.size(), 1u);
    const std::string name = KestrowLib::IGameClient::Current().GetPlayerName();
    ASSERT_FALSE(name.empty());
    for (const AnalyticsEvent& event : measurements->events)
        for (const auto& [key, value] : event.Parameters) {
            const auto* const text = value.If<std::string>();
            EXPECT_FALSE(text && (*text == account || text->find(name) != std::string::npos)) << event.EventName << key;
        }
}

/// Somebody else plays on this device from now on.
struct OtherPlayer : KestrowLib::IGameClient {
    OtherPlayer() { SetCurrent(this); }
    ~OtherPlayer() override { SetCurrent(KestrowLib::GameClient::Get()); }
    std::int64_t GetPlayerKestrowId() const override { return 42; }
};

TEST_F(ProvidersTest, TellPlayersOfOneDeviceApart) {
    const OtherPlayer other;
    KestrowLib::GameController::Instance()->OnLoginCompleted.InvokeSafe();
    Wait();
    ASSERT_EQ(measurements->users.size(), 2u);
    EXPECT_EQ(measurements->users.back(), "42");
    ASSERT_EQ(measurements->ends.size(), 1u);
    EXPECT_TRUE(measurements->ends[0].IsEmpty()) << "the coins of the one are none of the other's";
    EXPECT_EQ(advertisers->calls.back(), "user 42");
    const auto isPrediction = [](const AnalyticsEvent& event) { return event.EventName == "predictionStarted"; };
    EXPECT_EQ(std::ranges::count_if(measurements->events, isPrediction), 2) << "one for each";
}

/// Hours of play would otherwise arrive as one flood.
TEST_F(ProvidersTest, SendTheNewestOfWhatHasWaited) {
    constexpr int Newest = int(PlayerAnalytics::PlayerAnalyticsProvider::MaxPending);
    PlayerAnalytics::PlayerAnalyticsProvider late;
    late.Init();
    for (int i = 0; i < 3 * Newest; ++i) late.RegisterEvent({"step", {{"number", i}}});
    KestrowLib::GameController::Instance()->OnLoginCompleted.InvokeSafe();
    Wait();
    std::vector<std::int64_t> sent;
    for (const AnalyticsEvent& event : measurements->events)
        if (event.EventName == "step") sent.push_back(event.Parameters["number"].ToInt64());
    ASSERT_FALSE(sent.empty());
    EXPECT_LE(int(sent.size()), Newest);
    EXPECT_GE(sent.front(), 2 * Newest);
    EXPECT_EQ(sent.back(), 3 * Newest - 1);
}

TEST_F(ProvidersTest, ForetellByWhatAdvertisersKnow) {
    const Table* const prediction = measurements->Find("predictionStarted");
    ASSERT_TRUE(prediction);
    EXPECT_EQ((*prediction)["advertisingId"], Value("ad-1"));
    EXPECT_EQ((*prediction)["limitedTracking"], Value(false));
    EXPECT_EQ((*prediction)["adsGameId"], Value("sandbox"));
}

/// Who can't be reached any more has removed the game.
TEST_F(ProvidersTest, HandOverTheFirstAddressForMessages) {
    auto& messaging = game.Get<Services::OnlineSystem::IOnlineSystemMessaging>();
    const auto count = [this] {
        return std::ranges::count_if(advertisers->calls, [](const auto& call) { return call.starts_with("token "); });
    };
    ASSERT_FALSE(messaging.TokenData().Token.empty());
    EXPECT_EQ(std::ranges::count(advertisers->calls, "token " + messaging.TokenData().Token), 1);
    messaging.OnTokenReceived.InvokeSafe("another");
    EXPECT_EQ(count(), 1);
}

TEST_F(ProvidersTest, HearWhatBecomesOfAVideo) {
    using namespace KestrowLib;
    AdService::Current().RequestAd(AdZone::AeroBox);
    Wait();
    AdService::Current().OnRewarded.InvokeSafe(AdTicket{}, std::vector<BenefitWrapper>(1));
    const Table *request = measurements->Find("adRequest"), *show = measurements->Find("adShow"),
                *closed = measurements->Find("adClosed"), *reward = measurements->Find("adReward");
    ASSERT_TRUE(request && show && closed && reward);
    EXPECT_EQ((*request)["adType"], Value("rewarded"));
    EXPECT_EQ((*request)["adID"], (*closed)["adID"]);
    EXPECT_EQ((*show)["adRequestTimeMs"], Value(std::int64_t(0)));
    EXPECT_EQ((*closed)["adStatus"], Value("skipped"));
    EXPECT_FALSE(reward->Contains("adProvider"));
    EXPECT_EQ((*reward)["rewardName"], Value("aerobox"));
}

TEST_F(ProvidersTest, HearHowMuchIsSaidInAChat) {
    KestrowLib::Analytics::PublicChatUIAnalyticsEvent chat;
    chat.Register();
    EXPECT_FALSE(measurements->Find("chatPublic"));
    chat.IncrementMessageCount();
    chat.IncrementMessageCount();
    chat.IncrementStickersCount();
    chat.Register();
    const Table* const told = measurements->Find("chatPublic");
    ASSERT_TRUE(told);
    EXPECT_EQ((*told)["messagesCount"], Value(2));
    EXPECT_EQ((*told)["stickersCount"], Value(1));
}

TEST_F(ProvidersTest, TellWhichAdvertisementBroughtThePlayer) {
    using Calls = std::vector<std::string>;
    const std::string user = "user " + std::to_string(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    KestrowLib::GameController::Instance()->OnLoginCompleted.InvokeSafe();
    EXPECT_EQ(std::ranges::count(advertisers->calls, user), 1);
    advertisers->calls.clear();
    KestrowLib::GameClient::Get()->OnFriendsInvited.InvokeSafe(3);
    EXPECT_EQ(advertisers->calls, Calls{R"(invite{"amount":"3"})"});

    struct Listener : engine::Tracked {
        void OnLink(const Attribution::AttributionDeferredDeepLinkEvent& event) { campaign = event.Data["campaign"]; }
        Value campaign;
    } listener;
    KestrowLib::Events::GlobalEventManager::AddListener<&Listener::OnLink>(&listener);
    ASSERT_TRUE(advertisers->callbacks);
    advertisers->callbacks->onConversionDataSuccess("no data");
    EXPECT_EQ(listener.campaign, Value());
    advertisers->callbacks->onConversionDataSuccess(R"({"campaign": "summer"})");
    EXPECT_EQ(listener.campaign, Value("summer"));
}

TEST(TutorialEvents, LeaveOutVersions) {
    using Events = TandrelRudivirod::Application::Analytics::ZuruvevTutorialAnalyticsEvents;
    EXPECT_EQ(Events::ConvertToAnalyticsNomenclature("Step1.V2.Roll", '.'), "step1_roll");
    EXPECT_EQ(Events::ConvertToAnalyticsNomenclature("V2.Intro.Roll", '.'), "_intro_roll");
    EXPECT_EQ(Events::ConvertToAnalyticsNomenclature("Intro", '.'), "intro");
}

/// The player writes what the test says.
struct Box : engine::EditBox {
    explicit Box(Events events) : events(std::move(events)) {}
    void Show(bool) override {}
    void Focus(bool focused) override { events.focused(focused); }
    void SetText(const std::string& text) override { events.changed(text); }
    void Move(const engine::Rect&) override {}
    Events events;
};

TEST(KeyboardTest, AnswersEachQuestionOnce) {
    using KestrowLib::UI::Keyboard;
    using Type = KestrowLib::UI::KeyboardReturnType;
    test_support::TestApplication app;
    std::weak_ptr<Box> box;
    engine::EditBox::SetMaker([&](const engine::EditBox::Options&, engine::EditBox::Events events) {
        const auto made = std::make_shared<Box>(std::move(events));
        box = made;
        return made;
    });
    std::vector<std::pair<Type, int>> answers;
    const auto ask = [&] {
        const auto answer = [&](Type type, int number) { answers.emplace_back(type, number); };
        Keyboard::InputNumbersRange(5, 1, 10, Keyboard::OnNumberCompleted::Free(answer));
    };
    for (const char* const text : {"10", "11", "ten"}) {
        ask();
        const auto written = box.lock();
        ask();  // is ignored
        EXPECT_EQ(box.lock(), written);
        written->events.ready();
        written->SetText(text);
        written->events.returned();
    }
    ask();
    Keyboard::Close();
    Keyboard::Close();
    ask();
    box.lock()->Focus(false);
    EXPECT_FALSE(Keyboard::IsOpen());
    EXPECT_EQ(answers, (std::vector<std::pair<Type, int>>{{Type::Submit, 10},
                                                          {Type::WrongInput, -1},
                                                          {Type::WrongInput, -1},
                                                          {Type::ForcedClose, -1},
                                                          {Type::Cancel, -1}}));
    app.Step(2);
    EXPECT_TRUE(box.expired());
    engine::EditBox::SetMaker({});
}

}  // namespace
}  // namespace Kestrow::SDK::Analytics
