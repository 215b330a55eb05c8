#include "client/servers/settings/server/server_settings_manager.h"

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/ioc/bucket.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/servers/settings/server/asset_bundle_server_settings.h"
#include "client/servers/settings/server/backend_service_endpoint_settings.h"
#include "client/servers/settings/server/connection_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/data/json.h"
#include "engine/web/web.h"
#include "sandbox/backend/backend.h"
#include "sandbox/game_server/game_server.h"
#include "tests/settings/settings_test.h"
#include "tests/support/console_capture.h"

namespace KestrowLib::Settings {
namespace {

using engine::Table;
using sandbox::CallMishap;

class ServerSettingsTest : public test_support::SettingsTest, public KestrowLib::IProjectSettings, public ILocales {
protected:
    ServerSettingsTest() {
        KestrowLib::IProjectSettings::SetCurrent(this);
        ILocales::SetCurrent(this);
        addServices = [](IOC::BucketBuilder& services) {
            services.Add<IServerSettingsManager, DefaultServerSettingsManager>(false);
        };
        Say({{"game", Table{{"review_version", 7},
                            {"sources", Table{{"bundle_inventory", backend.Url("/content/inventory.json")}}}}},
             {"connection", Table{{"server_reconnect_time", 45}}},
             {"endpoints", Table{{"web", "https://web.example"}}}});
    }
    std::string GetGameHost() const override { return host; }
    std::string GetGameName() const override { return "rudivirod"; }
    engine::Culture CI() const override { return *engine::Culture::Find("es-ES"); }
    std::string GetDeviceLabel() const override { return "ANDROID"; }
    std::string GetGameVersionLabel() const override { return build; }

    /// What the backend answers from here on.
    void Say(const Table& properties) { Write("global_properties.json", properties); }
    void Write(const std::string& file, const Table& content) {
        std::filesystem::create_directories(folder / "server/content");
        test_support::WriteFile(folder / ("server/" + file), engine::WriteJson(content).value());
    }

    /// Starts the game anew and has it ask for the settings; answers whether that went well.
    bool StartGame() {
        Restart();
        Events::GlobalEventManager::AddListener<&ServerSettingsTest::OnSynced>(this);
        synced.reset();
        bool isReady = false;
        IOC::ActiveContainer::Resolve<IServerSettingsManager>()->InitializeSettingsFromServer(
            {*this, [&] { isReady = true; }});
        for (int i = 1; i <= 20'000 && !(isReady && synced); ++i) {
            backend.Update();
            Step();
            if (i % 100 == 0) engine::Web::Current().WaitForActivity(std::chrono::milliseconds(10));
        }
        EXPECT_TRUE(isReady && synced);
        return synced.value_or(false);
    }
    void OnSynced(const ServerSettingsSyncedEvent& event) { synced = event.Success; }

    /// From a document of its own: the only one that it names.
    static std::string Bundles() {
        const auto& bundles = AssetBundleServerSettings::Current().Inventory.Bundles;
        return bundles.empty() ? "" : bundles.front();
    }

    /// Of the latest call for the properties.
    std::string SentChecksum() const {
        const auto* checksum = backend.Calls().back().query["checksum"].If<std::string>();
        return checksum ? *checksum : "";
    }

    const Table inventory{{"inventory", Table{{"bundles", engine::ValueList{"a@1@2"}}}}};
    test_support::ConsoleCapture console;
    sandbox::GameServer game{{.listens = false}};
    sandbox::BackendOptions options{.data = folder / "server"};
    sandbox::Backend backend{game, options};
    std::string host = backend.Url("");
    std::string build = "v1";
    std::optional<bool> synced;
};

TEST_F(ServerSettingsTest, ComeOnceAreThenUnchangedAndServeWithoutAServer) {
    Write("content/inventory.json", inventory);
    const auto expectSettings = [&] {
        EXPECT_EQ(DefaultGameServerSettings::Current().ReviewVersion, 7);
        EXPECT_EQ(ConnectionSettings::Current().ServerReconnectTime, 45);
        EXPECT_EQ(IBackendEndpoints::Current().Endpoints()["web"], engine::Value("https://web.example"));
        EXPECT_EQ(Bundles(), "a@1@2");
        EXPECT_EQ(AssetBundleServerSettings::Current().ExternalSource(), backend.Url("/content/inventory.json"));
    };
    EXPECT_TRUE(StartGame());
    EXPECT_EQ(backend.Calls().front().query, (Table{{"category", "native"},
                                                    {"subcategory", "ANDROID"},
                                                    {"gameName", "rudivirod"},
                                                    {"gameVersion", "0"},
                                                    {"locale", "es_ES"}}));
    expectSettings();

    EXPECT_TRUE(StartGame());
    EXPECT_EQ(SentChecksum().size(), 40u);
    EXPECT_EQ(backend.Calls().size(), 3u) << "nothing but the question whether there is something new";
    expectSettings();

    build = "v2";
    EXPECT_TRUE(StartGame());
    EXPECT_EQ(backend.Calls().size(), 5u) << "it may read more of them than the one before";
    EXPECT_TRUE(StartGame());
    EXPECT_EQ(SentChecksum().size(), 40u);

    host = "http://127.0.0.1:1";
    EXPECT_FALSE(StartGame());
    expectSettings();

    host = backend.Url("");
    Say({{"endpoints", Table()}});
    EXPECT_TRUE(StartGame());
    EXPECT_EQ(DefaultGameServerSettings::Current().ReviewVersion, -1) << "what the server leaves out has its default";
    EXPECT_TRUE(DefaultGameServerSettings::Current().BetSpriteSegments.empty());
    EXPECT_EQ(Bundles(), "") << "its source has no address any more";
}

TEST_F(ServerSettingsTest, WhatIsNoAnswerChangesNothing) {
    ASSERT_TRUE(StartGame());
    const Table newer{{"connection", Table{{"server_reconnect_time", 99}}}};
    Say(newer);
    const struct {
        CallMishap mishap;
        bool success;
    } cases[] = {
        {{.kind = CallMishap::Kind::WebPage}, false},
        {{.kind = CallMishap::Kind::Refused, .status = 503}, false},
        {{.kind = CallMishap::Kind::RefusedWithoutBody, .status = 200}, true},
        {{.kind = CallMishap::Kind::Cut}, false},
    };
    for (const auto& [mishap, success] : cases) {
        backend.Options().mishap = [&](const sandbox::BackendCall&) { return mishap; };
        EXPECT_EQ(StartGame(), success) << int(mishap.kind);
        EXPECT_EQ(ConnectionSettings::Current().ServerReconnectTime, 45) << int(mishap.kind);
    }
    backend.Options().mishap = {};
    EXPECT_TRUE(StartGame());
    EXPECT_EQ(ConnectionSettings::Current().ServerReconnectTime, 99);
}

/// A group that can't stand what the server says.
struct Fragile : SettingsGroup<Fragile> {
    static void Describe(ClassBuilder<Fragile>& type) { type.With(NameAttribute("fragile")).With(SettingAttribute()); }
    void Deserialize(const Table& hash) override {
        if (hash.Contains("unreadable")) throw engine::EngineException("What is that?");
        isUnwritable = hash.Contains("unwritable");
    }
    Table Serialize(bool) const override {
        return isUnwritable ? throw engine::EngineException("How is that written?") : Table();
    }
    bool isUnwritable = false;
};
struct FragileDefinition : ServerSettingsDefinition {
    void InitializeSettings() override {
        ServerSettingsDefinition::InitializeSettings();
        RegisterSettingsGroup<Fragile>();
    }
};

TEST_F(ServerSettingsTest, EndWithoutSuccessWhenAGroupFails) {
    addServices = [](IOC::BucketBuilder& services) {
        services.Add<IServerSettingsManager, ServerSettingsManager<FragileDefinition>>(false);
    };
    for (const char* fault : {"unreadable", "unwritable"}) {
        Say({{"connection", Table{{"server_reconnect_time", 99}}}, {"fragile", Table{{fault, true}}}});
        EXPECT_FALSE(StartGame()) << fault;
    }
    Say({{"connection", Table{{"server_reconnect_time", 99}}}});
    EXPECT_TRUE(StartGame());
    EXPECT_EQ(ConnectionSettings::Current().ServerReconnectTime, 99);
}

TEST_F(ServerSettingsTest, AnExternalDocumentThatFailsIsAskedForAgain) {
    EXPECT_TRUE(StartGame()) << "the game goes on without it";
    EXPECT_EQ(Bundles(), "");
    Write("content/inventory.json", inventory);
    EXPECT_TRUE(StartGame());
    EXPECT_EQ(Bundles(), "a@1@2");
}

}  // namespace
}  // namespace KestrowLib::Settings
