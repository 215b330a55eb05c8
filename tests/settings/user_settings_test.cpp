#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/compression_helper.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_backend_endpoints.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/servers/settings/settings_group.h"
#include "client/servers/settings/travel_blocks.h"
#include "client/servers/settings/user_settings_manager.h"
#include "sandbox/backend/backend.h"
#include "sandbox/game_server/game_server.h"
#include "tests/settings/settings_test.h"
#include "tests/support/console_capture.h"

namespace KestrowLib {
namespace {

using engine::Table;
using Events::GlobalEventManager;

struct AudioChangedEvent : BaseSettingsChangedEvent<class Audio> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};
class Audio : public SettingsGroup<Audio, AudioChangedEvent> {
public:
    static void Describe(ClassBuilder<Audio>& type) {
        type.With(NameAttribute("audio"))
            .With(SettingAttribute(true))
            .Field("volume", &Audio::volume_)
            .Field("theme", &Audio::theme_, HashableField("").Named("Theme"));
    }
    std::int32_t Volume() const { return volume_; }
    void SetVolume(std::int32_t volume, bool force = false) { SetProperty(volume_, volume, force); }
    void SetTheme(const std::string& theme) { SetProperty(theme_, theme); }

private:
    std::int32_t volume_ = 5;
    std::string theme_;
};

/// The same for a number that nobody hears of.
template <int Kind>
class Number : public SettingsGroup<Number<Kind>> {
public:
    static void Describe(engine::ClassBuilder<Number>& type) {
        using namespace Kestrow::SDK::Serialization;
        constexpr const char* Names[] = {"missions", "store", "chat"};
        type.With(NameAttribute(Names[Kind]))
            .With(Kind == 2 ? SettingAttribute() : SettingAttribute(true, Names[Kind]))
            .Field("value", &Number::value_);
    }
    std::int32_t Value() const { return value_; }
    void SetValue(std::int32_t value) { this->SetProperty(value_, value); }

private:
    std::int32_t value_ = 0;
};
using Missions = Number<0>;
using StoreInFlight = Number<1>;
using Chat = Number<2>;

class Definition : public UserSettingsDefinition {
protected:
    void InitializeSettings() override {
        RegisterSettingsGroup<Audio>();
        RegisterSettingsGroup<Missions>();
        RegisterSettingsGroup<StoreInFlight>();
        RegisterSettingsGroup<Chat>();
    }
};

class Identity : public IConnectionDataProvider {
public:
    std::string SessionId() const override { return {}; }
    std::string CountryCode() const override { return {}; }
    std::string KestrowDeviceId() const override { return {}; }
    std::string GetCachedAuthTokenString() const override { return token; }
    std::string token;
};

/// Players who log in on several devices, and the backend between them.
class UserSettingsTest : public test_support::SettingsTest,
                         public IBackendEndpoints,
                         public IProjectSettings,
                         public IGameClient {
protected:
    UserSettingsTest() {
        addServices = [](IOC::BucketBuilder& services) {
            services.Add<IUserSettingsManager, UserSettingsManager<Definition>>(false);
        };
        IBackendEndpoints::SetCurrent(this);
        IProjectSettings::SetCurrent(this);
        IGameClient::SetCurrent(this);
        UseDevice("phone");
    }

    Table Endpoints() const override { return {{"web", backend.Url("/web")}}; }
    std::string GetGameName() const override { return "ludo"; }
    std::int32_t GetGameId() const override { return 7; }
    std::int64_t GetPlayerKestrowId() const override { return account; }

    /// Starts the game there; what the other one had in memory is saved, as when a game ends.
    void UseDevice(const std::string& name) {
        Prefs::Save(true);
        End();
        device = name;
        Start();
        IOC::ActiveContainer::Inject<IConnectionDataProvider>(identity);
        IOC::ActiveContainer::Resolve<IUserSettingsManager>(std::nullopt, false);
        GlobalEventManager::AddListener(Events::EventDelegate<SyncCompleteEvent>::Free(
            [this](const auto& event) { results.push_back(event.Success); }));
    }
    /// False when something didn't get through.
    bool LogIn(const std::string& player) {
        const sandbox::PlayerRecord& record = backend.Players().Find(player);
        identity->token = record.token;
        account = record.account;
        results.clear();
        GlobalEventManager::TriggerEvent(Events::AppLoginEvent());
        EXPECT_TRUE(TravelBlocks::IsAny()) << "nobody leaves before the settings are there";
        Wait();
        EXPECT_EQ(results.size(), 1u);
        return !results.empty() && results.front();
    }
    void Travel() {
        GlobalEventManager::TriggerEvent(Events::AppLifeCycleTravelStartedEvent());
        Wait();
        GlobalEventManager::TriggerEvent(Events::AppLifeCycleTravelCompletedEvent());
        Wait();
    }
    void Wait() {
        for (int i = 0; i < 500; ++i) {
            backend.Update();
            Step();
        }
    }
    /// Any method unless told.
    void Refuse(const std::string& method = "") {
        backend.Options().mishap = [this, method](const sandbox::BackendCall& call) {
            using Kind = sandbox::CallMishap::Kind;
            ++calls;
            return sandbox::CallMishap{.kind = method.empty() || call.method == method ? Kind::Refused : Kind::None};
        };
    }
    /// Answers again; what it has refused isn't tried again at once.
    void Recover() {
        backend.Options().mishap = {};
        application->Step(3);
    }
    /// What the backend keeps for the player under that name, as JSON.
    std::string Stored(const std::string& player, const std::string& bucket) {
        const auto* settings = backend.Players().Find(player).settings["7/ludo"].If<Table>();
        const auto* text = settings ? (*settings)[bucket].If<std::string>() : nullptr;
        return text ? Kestrow::SDK::Compression::CompressionHelper::Decompress(*text).value_or("") : "";
    }

    test_support::ConsoleCapture console;
    sandbox::GameServer game{{.listens = false}};
    sandbox::Backend backend{game};
    std::shared_ptr<Identity> identity = std::make_shared<Identity>();
    std::int64_t account = 0;
    std::vector<bool> results;
    int calls = 0;  ///< to a backend that refuses some
};

TEST_F(UserSettingsTest, FollowThePlayerToEveryDevice) {
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_EQ(Stored("ada", "prefs#2"), "") << "nothing has changed, nothing is sent";
    Audio::Instance()->SetVolume(1);
    Travel();
    EXPECT_EQ(Stored("ada", "prefs#2"), R"({"metadata":{"nounce":1},"audio":{"volume":1}})");

    UseDevice("tablet");
    EXPECT_EQ(Audio::Instance()->Volume(), 5);
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_EQ(Audio::Instance()->Volume(), 1);
    Audio::Instance()->SetVolume(2);
    Travel();

    // Each device has seen one change of its own since: the copies must not look alike.
    UseDevice("phone");
    EXPECT_EQ(Audio::Instance()->Volume(), 1);
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_EQ(Audio::Instance()->Volume(), 2);
    Audio::Instance()->SetVolume(3);
    Travel();
    UseDevice("tablet");
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_EQ(Audio::Instance()->Volume(), 3);
}

TEST_F(UserSettingsTest, BelongToTheirAccount) {
    Audio::Instance()->SetVolume(1);
    EXPECT_TRUE(LogIn("ada")) << "the first player keeps what was set before the login";
    Travel();
    StoreInFlight::Instance()->SetValue(9);
    Missions::Instance()->SetValue(4);
    Chat::Instance()->SetValue(6);
    Travel();

    EXPECT_TRUE(LogIn("bob"));
    EXPECT_EQ(Audio::Instance()->Volume(), 5);
    EXPECT_EQ(Missions::Instance()->Value(), 0);
    EXPECT_EQ(StoreInFlight::Instance()->Value(), 9) << "a purchase is finished by whoever plays";
    EXPECT_EQ(Chat::Instance()->Value(), 6) << "belongs to the device";
    Audio::Instance()->SetVolume(8);
    Travel();
    EXPECT_THAT(Stored("bob", "prefs#2"), testing::HasSubstr(R"({"volume":8})"));
    EXPECT_EQ(Stored("bob", "missions#2"), "");

    UseDevice("phone");
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_EQ(Audio::Instance()->Volume(), 1);
    EXPECT_EQ(Missions::Instance()->Value(), 4);
}

/// The missions of that account come before the login to it, and are saved at once.
TEST_F(UserSettingsTest, OfTheAccountThatAGuestJoinsStay) {
    EXPECT_TRUE(LogIn("ada"));
    Missions::Instance()->SetValue(4);
    Travel();
    UseDevice("tablet");
    EXPECT_TRUE(LogIn("guest"));
    Missions::Instance()->SetValue(1);
    Travel();
    identity->token = backend.Players().Find("ada").token;
    ConnectionEvents::OnPostMerge.InvokeSafe();
    Missions::Instance()->SetValue(2);
    Travel();
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_EQ(Missions::Instance()->Value(), 4);
}

TEST_F(UserSettingsTest, AreSentAgainUntilTheyArrive) {
    EXPECT_TRUE(LogIn("ada"));
    Refuse("POST");
    Audio::Instance()->SetVolume(1);
    Travel();
    EXPECT_EQ(Stored("ada", "prefs#2"), "");
    Recover();
    Travel();
    EXPECT_NE(Stored("ada", "prefs#2"), "");

    Refuse("POST");
    Missions::Instance()->SetValue(4);
    Travel();
    UseDevice("phone");
    EXPECT_FALSE(LogIn("ada"));
    backend.Options().mishap = {};
    UseDevice("phone");
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_THAT(Stored("ada", "missions#2"), testing::HasSubstr(R"({"value":4})"));

    Refuse("GET");
    EXPECT_FALSE(LogIn("ada"));
    EXPECT_EQ(Missions::Instance()->Value(), 4);
    for (const auto& line : console.Lines()) EXPECT_THAT(line.text, testing::Not(testing::HasSubstr("volume")));
}

TEST_F(UserSettingsTest, NeverReplaceACopyThatNobodyHasLookedAt) {
    EXPECT_TRUE(LogIn("ada"));
    for (const int volume : {1, 2}) {
        Audio::Instance()->SetVolume(volume);
        Travel();
    }
    UseDevice("tablet");
    Refuse("GET");
    EXPECT_FALSE(LogIn("ada"));
    Audio::Instance()->SetVolume(7);
    Travel();
    EXPECT_THAT(Stored("ada", "prefs#2"), testing::HasSubstr(R"({"volume":2})"));
    Recover();
    Travel();
    EXPECT_THAT(Stored("ada", "prefs#2"), testing::HasSubstr(R"({"volume":2})"));
    EXPECT_EQ(Audio::Instance()->Volume(), 2) << "it has seen more changes";
    Audio::Instance()->SetVolume(3);
    Travel();
    EXPECT_THAT(Stored("ada", "prefs#2"), testing::HasSubstr(R"({"volume":3})"));
}

TEST_F(UserSettingsTest, ComeWithATravelWhenTheLoginMissedThem) {
    EXPECT_TRUE(LogIn("ada"));
    Audio::Instance()->SetVolume(1);
    Travel();
    UseDevice("tablet");
    Refuse("GET");
    EXPECT_FALSE(LogIn("ada"));
    Travel();
    EXPECT_EQ(Audio::Instance()->Volume(), 5);

    int told = 0;
    GlobalEventManager::AddListener(Events::EventDelegate<AudioChangedEvent>::Free([&](const auto&) { ++told; }));
    Recover();
    Travel();
    EXPECT_EQ(Audio::Instance()->Volume(), 1);
    EXPECT_EQ(told, 1) << "whoever plays the music has to know";
}

TEST_F(UserSettingsTest, PausesAreNoChanges) {
    EXPECT_TRUE(LogIn("ada"));
    Audio::Instance()->SetVolume(1);
    Travel();
    UseDevice("tablet");
    EXPECT_TRUE(LogIn("ada"));
    for (const int volume : {2, 3}) {
        Audio::Instance()->SetVolume(volume);
        Travel();
    }
    UseDevice("phone");
    Audio::Instance()->SetVolume(7);
    for (int i = 0; i < 3; ++i) {
        Chat::Instance()->SetValue(i + 1);  // a change elsewhere is none here either
        application->Pause(true);
        application->Pause(false);
    }
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_EQ(Audio::Instance()->Volume(), 3) << "it has seen more changes";
}

/// Whoever puts the phone away at the results of a match may take up the tablet.
TEST_F(UserSettingsTest, AreOnTheNextDeviceThoughThisOneWasOnlyPutAway) {
    const auto takeUp = [&](const char* name) {
        application->Pause(true);
        Wait();
        UseDevice(name);
        EXPECT_TRUE(LogIn("ada"));
    };
    EXPECT_TRUE(LogIn("ada"));
    Missions::Instance()->SetValue(1);
    takeUp("tablet");
    EXPECT_EQ(Missions::Instance()->Value(), 1);
    Missions::Instance()->SetValue(8);
    GlobalEventManager::TriggerEvent(Events::AppLifeCycleTravelStartedEvent());
    Missions::Instance()->SetValue(2);  // while the last change is on its way
    takeUp("phone");
    EXPECT_EQ(Missions::Instance()->Value(), 2);

    // A phone that was only asleep doesn't put its own copy in the place of what was done meanwhile, even if it had no
    // line when it was put away.
    for (const bool hasLine : {true, false}) {
        Missions::Instance()->SetValue(hasLine ? 3 : 5);
        if (!hasLine) Refuse();
        application->Pause(true);
        Wait();
        Recover();
        const std::string ofTablet = R"({"metadata":{"nounce":9},"missions":{"value":4}})";
        backend.Players().Find("ada").settings["7/ludo"].If<Table>()->Set(
            "missions#2", Kestrow::SDK::Compression::CompressionHelper::Compress(ofTablet));
        for (const bool isPutAway : {false, true, false}) {  // after a glance at it, before there was a login
            application->Pause(isPutAway);
            Wait();
            EXPECT_EQ(Stored("ada", "missions#2"), ofTablet) << hasLine << isPutAway;
        }
    }
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_EQ(Missions::Instance()->Value(), 4) << "the login finds out whose copy is newer";
}

/// It gives up the line as it wakes up, and asks for the missions of a new day before there was a login.
TEST_F(UserSettingsTest, AreNotUndoneByADeviceThatWakesUpAndChangesThem) {
    EXPECT_TRUE(LogIn("ada"));
    Missions::Instance()->SetValue(1);
    application->Pause(true);
    Wait();
    const std::string ofTablet = R"({"metadata":{"nounce":2},"missions":{"value":4}})";
    backend.Players().Find("ada").settings["7/ludo"].If<Table>()->Set(
        "missions#2", Kestrow::SDK::Compression::CompressionHelper::Compress(ofTablet));
    application->Pause(false);
    ConnectionEvents::OnLostConnection.InvokeSafe();
    Wait();
    Missions::Instance()->SetValue(2);
    Travel();
    EXPECT_EQ(Stored("ada", "missions#2"), ofTablet);
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_EQ(Missions::Instance()->Value(), 4) << "though both have changed them once";

    ConnectionEvents::OnLostConnection.InvokeSafe();
    Missions::Instance()->SetValue(5);
    Travel();
    EXPECT_THAT(Stored("ada", "missions#2"), testing::HasSubstr(R"({"value":5})")) << "the next login may be another's";
}

/// The last change waits for the end of a save as the phone falls asleep. It must not leave as soon as that wakes up.
TEST_F(UserSettingsTest, AreNotUndoneByADeviceThatFellAsleepWhileItSaved) {
    EXPECT_TRUE(LogIn("ada"));
    Missions::Instance()->SetValue(1);
    Travel();
    Refuse();
    Missions::Instance()->SetValue(2);
    GlobalEventManager::TriggerEvent(Events::AppLifeCycleTravelStartedEvent());
    Missions::Instance()->SetValue(3);
    application->Pause(true);
    const std::string ofTablet = R"({"metadata":{"nounce":9},"missions":{"value":4}})";
    backend.Players().Find("ada").settings["7/ludo"].If<Table>()->Set(
        "missions#2", Kestrow::SDK::Compression::CompressionHelper::Compress(ofTablet));
    application->Pause(false);
    for (calls = 0; calls == 0; Step()) backend.Update();
    Recover();
    Wait();
    EXPECT_EQ(Stored("ada", "missions#2"), ofTablet);
}

TEST_F(UserSettingsTest, OutliveAGameThatEndsInTheBackground) {
    EXPECT_TRUE(LogIn("ada"));
    Missions::Instance()->SetValue(4);
    application->Pause(true);
    UseDevice("phone");
    EXPECT_EQ(Missions::Instance()->Value(), 4);
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_THAT(Stored("ada", "missions#2"), testing::HasSubstr(R"({"value":4})"));
}

TEST_F(UserSettingsTest, OfEarlierVersionsAreReadAndNotReplaced) {
    backend.Players().Find("ada").settings.Set(
        "7/ludo", Table{{"prefs", Table{{"metadata", R"({"nounce": 3})"}, {"audio", Table{{"volume", 2}}}}},
                        {"missions#2", "something of a later version"}});
    Missions::Instance()->SetValue(4);
    Chat::Instance()->SetValue(6);
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_EQ(Audio::Instance()->Volume(), 2);
    EXPECT_EQ(Missions::Instance()->Value(), 4) << "what can't be read changes nothing";
    Audio::Instance()->SetVolume(3);
    Travel();
    EXPECT_THAT(Stored("ada", "prefs#2"), testing::HasSubstr(R"({"nounce":4})"));
    const Table settings = *backend.Players().Find("ada").settings["7/ludo"].If<Table>();
    EXPECT_TRUE(settings["prefs"].IsTable()) << "the device's own groups stay on the device";
    EXPECT_EQ(settings["missions#2"], engine::Value("something of a later version"));
    UseDevice("phone");
    EXPECT_EQ(Chat::Instance()->Value(), 6);
}

TEST_F(UserSettingsTest, OfLaterVersionsComeBackToThem) {
    const std::string later = R"({"metadata":{"nounce":5},"audio":{"volume":2,"theme":"sea","bass":3},"lights":[1]})";
    backend.Players().Find("ada").settings.Set(
        "7/ludo", Table{{"prefs#2", Kestrow::SDK::Compression::CompressionHelper::Compress(later)}});
    EXPECT_TRUE(LogIn("ada"));
    Audio::Instance()->SetTheme("");
    Travel();
    EXPECT_EQ(Stored("ada", "prefs#2"), R"({"metadata":{"nounce":6},"audio":{"volume":2,"bass":3},"lights":[1]})");
}

TEST_F(UserSettingsTest, AreWrittenOverADamagedCopy) {
    const auto damage = [&] {
        Table& settings = *backend.Players().Find("ada").settings["7/ludo"].If<Table>();
        std::string text = *settings["prefs#2"].If<std::string>();
        settings.Set("prefs#2", text.substr(0, text.size() / 2));
        EXPECT_EQ(Stored("ada", "prefs#2").find(R"("volume":1})"), std::string::npos);
    };
    EXPECT_TRUE(LogIn("ada"));
    Audio::Instance()->SetVolume(1);
    Travel();
    damage();
    UseDevice("phone");
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_THAT(Stored("ada", "prefs#2"), testing::HasSubstr(R"({"volume":1})"));

    damage();
    UseDevice("tablet");
    EXPECT_TRUE(LogIn("ada"));
    Audio::Instance()->SetVolume(2);
    Travel();
    EXPECT_THAT(Stored("ada", "prefs#2"), testing::HasSubstr(R"({"volume":2})"));
}

/// Answers when the test wants it to.
struct HeldProvider : IUserSettingsProvider {
    void Push(const std::string& bucket, const Table&, OnPushed onFinished) override {
        pushes.push_back(bucket);
        onFinished(true);
    }
    void Pull(const std::string& bucket, OnPulled onFinished) override { pulls.emplace_back(bucket, onFinished); }
    void Answer(const Table& answer, std::vector<std::pair<std::string, OnPulled>> asked) {
        for (const auto& [bucket, onFinished] : asked) onFinished(true, answer, bucket);
    }
    std::vector<std::string> pushes;
    std::vector<std::pair<std::string, OnPulled>> pulls;
};

TEST_F(UserSettingsTest, OfAnotherPlayerAreIgnoredHoweverLateTheyCome) {
    const auto provider = std::make_shared<HeldProvider>();
    IOC::ActiveContainer::Inject<IUserSettingsProvider>(provider);
    account = 1;
    GlobalEventManager::TriggerEvent(Events::AppLoginEvent());
    const auto askedForAda = std::exchange(provider->pulls, {});
    account = 2;
    GlobalEventManager::TriggerEvent(Events::AppLoginEvent());
    provider->Answer({{"metadata", Table{{"nounce", 9}}}, {"audio", Table{{"volume", 1}}}}, askedForAda);
    EXPECT_EQ(Audio::Instance()->Volume(), 5);
    provider->Answer({}, std::exchange(provider->pulls, {}));
    EXPECT_EQ(Audio::Instance()->Volume(), 5);
    EXPECT_THAT(provider->pushes, testing::IsEmpty());
}

TEST_F(UserSettingsTest, AreAskedForOnceWhileTheBackendIsSilent) {
    const auto provider = std::make_shared<HeldProvider>();
    IOC::ActiveContainer::Inject<IUserSettingsProvider>(provider);
    account = 1;
    GlobalEventManager::TriggerEvent(Events::AppLoginEvent());
    application->Step(6);
    EXPECT_FALSE(TravelBlocks::IsAny()) << "the game goes on without them";
    const std::size_t asked = provider->pulls.size();
    Missions::Instance()->SetValue(4);
    for (int i = 0; i < 3; ++i) Travel();
    EXPECT_EQ(provider->pulls.size(), asked);
    provider->Answer({}, std::exchange(provider->pulls, {}));
    Travel();
    EXPECT_THAT(provider->pushes, testing::ElementsAre("missions#2"));
}

TEST_F(UserSettingsTest, LeaveABackendInPeaceThatRefusesThem) {
    const auto countCalls = [&] { return std::exchange(calls, 0); };
    EXPECT_TRUE(LogIn("ada"));
    Refuse();
    Missions::Instance()->SetValue(1);
    countCalls();
    for (int i = 0; i < 5; ++i) Travel();
    EXPECT_EQ(countCalls(), 1) << "to send it";
    Missions::Instance()->SetValue(2);
    Travel();
    EXPECT_EQ(countCalls(), 1) << "a change is worth a try";

    EXPECT_FALSE(LogIn("ada"));
    countCalls();
    Missions::Instance()->SetValue(4);
    for (int i = 0; i < 5; ++i) Travel();
    EXPECT_EQ(countCalls(), 0);
    application->Step(3);
    for (int i = 0; i < 5; ++i) Travel();
    EXPECT_EQ(countCalls(), 3) << "once for each bucket";

    UseDevice("phone");
    EXPECT_EQ(Missions::Instance()->Value(), 4) << "kept here all the same";
    backend.Options().mishap = {};
    EXPECT_TRUE(LogIn("ada"));
    EXPECT_THAT(Stored("ada", "missions#2"), testing::HasSubstr(R"({"value":4})"));
}

TEST_F(UserSettingsTest, CountTheChangesOfEachBucket) {
    Prefs::Set("user.config.metadata", Table{{"nounce", 4}});  // earlier versions had one count for all
    UseDevice("phone");
    EXPECT_TRUE(LogIn("ada"));
    Audio::Instance()->SetVolume(1);
    Travel();
    Audio::Instance()->SetVolume(2);
    Missions::Instance()->SetValue(3);
    application->Pause(true);  // stored by this, sent by the next one: still one change
    application->Pause(false);
    Travel();
    UseDevice("phone");
    EXPECT_TRUE(LogIn("ada"));
    Audio::Instance()->SetVolume(3);
    Travel();
    EXPECT_THAT(Stored("ada", "prefs#2"), testing::HasSubstr(R"({"nounce":7})"));
    EXPECT_THAT(Stored("ada", "missions#2"), testing::HasSubstr(R"({"nounce":5})"));
}

/// One sync that is refused, one that is overtaken.
TEST_F(UserSettingsTest, TheNewestSynchronisationCounts) {
    EXPECT_TRUE(LogIn("ada"));
    IUserSettingsManager& manager = IOC::ActiveContainer::Resolve<IUserSettingsManager>().Service();
    std::vector<std::string> ends;
    const auto onEnd = ISettingsManager::OnFinished::Free([&](bool success) {
        ends.push_back(std::string(success ? "done" : "refused") + (TravelBlocks::IsAny() ? ", others run" : ""));
    });
    manager.SyncSettings(SyncSettingsState::CompleteSync, onEnd);
    manager.SyncSettings(SyncSettingsState::SaveOnly, onEnd);
    manager.SyncSettings(SyncSettingsState::CompleteSync, onEnd);
    Wait();
    EXPECT_THAT(ends, testing::ElementsAre("refused, others run", "done, others run", "done"));

    // A travel that starts meanwhile saves at its end.
    Audio::Instance()->SetVolume(1);
    manager.SyncSettings(SyncSettingsState::CompleteSync);
    GlobalEventManager::TriggerEvent(Events::AppLifeCycleTravelStartedEvent());
    Wait();
    EXPECT_EQ(Stored("ada", "prefs#2"), "");
    GlobalEventManager::TriggerEvent(Events::AppLifeCycleTravelCompletedEvent());
    Wait();
    EXPECT_NE(Stored("ada", "prefs#2"), "");
}

TEST_F(UserSettingsTest, EndsEvenWhenItCanNotStart) {
    IBackendEndpoints::SetCurrent(nullptr);
    GlobalEventManager::TriggerEvent(Events::AppLoginEvent());
    EXPECT_FALSE(TravelBlocks::IsAny());
    Step();
    EXPECT_THAT(results, testing::ElementsAre(false));
}

TEST_F(UserSettingsTest, GroupsTellOfTheirChangesOnceAFrame) {
    std::vector<std::set<std::string>> changes;
    int all = 0;
    GlobalEventManager::AddListener(Events::EventDelegate<AudioChangedEvent>::Free(
        [&](const AudioChangedEvent& event) { changes.push_back(event.Value->ChangedProperties()); }));
    GlobalEventManager::AddListener(Events::EventDelegate<GlobalSettingsChangedEvent>::Free(
        [&](const GlobalSettingsChangedEvent& event) { all += event.Name == "audio"; }));
    Audio& audio = *Audio::Instance();
    audio.SetVolume(5);
    Step(2);
    EXPECT_FALSE(audio.IsDirty());
    EXPECT_EQ(all, 0);

    audio.SetVolume(6);
    audio.SetTheme("night");
    Missions::Instance()->SetValue(1);
    Step(2);
    EXPECT_THAT(changes, testing::ElementsAre(std::set<std::string>{"theme", "volume"}));
    EXPECT_EQ(all, 1);
    EXPECT_TRUE(Missions::Instance()->IsDirty());
    audio.SetVolume(6, true);
    Step(2);
    EXPECT_EQ(all, 2);
}

}  // namespace
}  // namespace KestrowLib
