#include "client/screens/content/scene_content.h"

#include "client/screens/content/addressables/addressable_loader.h"
#include "client/screens/content/pictures/remote_atlas_manager.h"
#include "client/servers/settings/i_settings_definition.h"
#include "client/servers/settings/server/asset_bundle_server_settings.h"
#include "engine/data/json.h"
#include "tests/content/content_test.h"
#include "tests/support/services.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Addressable::AddressableDeployMode;
using Kestrow::SDK::Addressable::Core::AddressableLoader;
using Kestrow::SDK::Addressable::Service::AddressableLoaderService;
using test_support::ContentTest;
using testing::ElementsAre;
using testing::IsEmpty;

class Definition : public ISettingsDefinition {
public:
    std::string SectionName() const override { return "server"; }

private:
    void InitializeSettings() override {}
    void StartSync(SyncSettingsState, OnFinished, const engine::Table&) override {}
    std::shared_ptr<MetaData> CreateMetaData() const override { return nullptr; }
};

/// What travels ask for, from the content that the sandbox serves by itself.
class SceneContentTest : public ContentTest {
protected:
    SceneContentTest() {
        RegisterTypes();
        std::filesystem::copy("sandbox/data", folder / "server", std::filesystem::copy_options::recursive);
        AddAsset("settings/AddressableRuntimeSettings.json",
                 R"({"class": "AddressableRuntimeSettings", "playerVersion": "12", "isEnabled": true})");
        AddAsset("settings/ProjectSettingsRuntimeAsset.json",
                 R"({"class": "ProjectSettingsRuntimeAsset", "environment": "Android"})");
        Prepare();
    }
    void Prepare() {
        IOC::ActiveContainer::Inject<Kestrow::SDK::Addressable::Service::IAddressableLoaderService>(
            std::make_shared<AddressableLoaderService>());
        SceneContent::Start();
    }
    void SetUpLabels(const std::string& hash) {
        bool isDone = false;
        AddressableLoader::Setup(AddressableDeployMode::Pro, backend.Url("/content/"), hash,
                                 {*this, [&] { isDone = true; }});
        EXPECT_TRUE(Until([&] { return isDone; }));
    }
    template <class T>
    T Await(const engine::Task<T>& task) {
        EXPECT_TRUE(Until([&] { return task.IsDone(); }));
        return task.Result();
    }
    static ITravelContent& Content() { return ITravelContent::Current(); }
};

TEST_F(SceneContentTest, ATravelBringsTheBundlesOfItsScene) {
    const auto inventory = backend.Url("/content/bundle_inventory.json");
    std::optional<std::string> document;
    DownloadController::Instance()->DownloadTextFile(inventory, CacheType::None, {},
                                                     {*this, [&](bool, const std::string& text) { document = text; }});
    ASSERT_TRUE(Until([&] { return document.has_value(); }));
    Definition definition;
    Settings::AssetBundleServerSettings settings;
    settings.Initialize(definition);
    settings.Deserialize(*engine::ParseJson(*document)->If<engine::Table>());
    settings.SetExternalSource(inventory);

    const auto bundles = Content().BundlesOf("Lobby");
    EXPECT_THAT(bundles, ElementsAre("winter", "winter_scene", "winter_sounds"));
    EXPECT_THAT(Content().BundlesOf("nothing"), IsEmpty());
    float progress = 0;
    int steps = 0;
    const ITravelContent::Progress steppers{{*this, [&](float value) { progress = value; }}, {*this, [&] { ++steps; }}};
    EXPECT_EQ(Await(Content().LoadBundles(bundles, steppers)), "");
    EXPECT_EQ(steps, 3);
    EXPECT_TRUE(application->Scenes().LoadAdditive("WinterScene"));
    EXPECT_TRUE(engine::FindBundledSprite("fir"));
    EXPECT_EQ(AssetBundleManager::Instance()->LoadAllFromBundle<engine::AudioClip>("winter_sounds").size(), 2u);
    Content().UnloadBundles(bundles);
    EXPECT_FALSE(engine::FindBundledSprite("fir"));
}

TEST_F(SceneContentTest, FindsContentByItsLabels) {
    SetUpLabels("a1");
    EXPECT_EQ(AddressableLoader::RuntimeRemotePath(), backend.Url("/content/addressables/PRO/ludo/Android/12"));
    EXPECT_EQ(AddressableLoader::RuntimeRemotePathPostFix(), "hash=a1");
    const struct {
        std::vector<std::string> tags;
        std::int32_t mode;
        std::size_t found;
    } cases[] = {{{"winter"}, 0, 5},
                 {{"nothing", "winter"}, 0, 0},
                 {{"nothing", "winter"}, 1, 5},
                 {{"winter", "WinterScene"}, 2, 1},
                 {{}, 1, 0}};
    for (const auto& [tags, mode, found] : cases) {
        const auto locations = Await(AddressableLoader().LoadLocations({{.tags = tags, .mode = mode}}));
        ASSERT_EQ(locations.size(), 1u);
        EXPECT_EQ(locations[0].Data()->Data()->Locations.size(), found) << mode;
    }
    auto loaded = Await(Content().LoadResources({{.tags = {"winter"}, .loadInTravel = true}}));
    ASSERT_EQ(loaded.size(), 1u);
    EXPECT_THAT(loaded[0]->PrimaryKeys(), testing::Contains("winterscene"));
    EXPECT_TRUE(application->Scenes().LoadAdditive("WinterScene"));
    loaded.clear();
    EXPECT_FALSE(engine::FindBundledSprite("fir")) << "nobody holds it any more";
}

/// The season's atlas, from the folder of the season and that for all the others.
TEST_F(SceneContentTest, DressesFromTwoFolders) {
    const auto describe = [this](const std::string& folder, const std::string& sprite) {
        Serve(folder + "/atlas_data.json", R"({"collectionName": "x", "spriteDefinitions": [{"spriteName": ")" +
                                               sprite +
                                               R"(", "uvs": [{"x": 0, "y": 0}, {}, {}, {"x": 0.5, "y": 1}]}]})");
    };
    const auto hasDressed = [this](const std::string& sprite) {
        bool isThere = false;
        RemoteAtlasManager::RequestSprite(sprite, {*this, [&](const auto&) { isThere = true; }});
        return isThere;
    };
    const auto load = [&](const std::string& folder, const std::string& fallback) {
        const auto task = Content().LoadRemoteAtlas(folder, fallback);
        EXPECT_TRUE(Until([&] { return task.IsDone(); }));
    };
    Faults().Set("*missing*", {.kind = CallMishap::Kind::Refused, .status = 403});
    Faults().Set("*winter/atlas/*", {.kind = CallMishap::Kind::Refused, .status = 403});
    describe("winter", "snow");
    describe("usual", "sand");
    Serve("usual/atlas.png", Png(8, 4));
    load("missing", "missing too");
    load("winter", "usual");
    EXPECT_FALSE(hasDressed("snow")) << "the other folder's picture is cut in other places";
    EXPECT_TRUE(hasDressed("sand"));
    load("missing", "");
    EXPECT_TRUE(hasDressed("sand")) << "the former one stays";
    Content().ReleaseSceneContent();
    EXPECT_FALSE(hasDressed("sand"));
}

/// Each visit to a table asks for sprites, which a season without an atlas never brings.
TEST_F(SceneContentTest, WaitsOnlyForThoseWhoAreThere) {
    const auto picture = std::make_shared<int>();
    const auto request = [&](const engine::Tracked& owner) {
        RemoteAtlasManager::RequestSprite("sand", {owner, [picture](const auto&) {}});
    };
    request(engine::SceneObject::Create("Frame"));
    request(*this);
    EXPECT_EQ(picture.use_count(), 3);
    application->Scenes().FindObject("Frame")->DestroyNow();
    request(*this);
    EXPECT_EQ(picture.use_count(), 3);
}

TEST_F(SceneContentTest, KeepsTheLastCatalogueAndGoesOnWithoutOne) {
    SetUpLabels("a1");
    Restart();
    Prepare();
    SetUpLabels("a1");
    EXPECT_EQ(Requests("*catalog.json"), 1) << "it has this one";
    Faults().Set("*", {.kind = CallMishap::Kind::Refused, .status = 403});
    SetUpLabels("a2");
    EXPECT_EQ(Requests("*catalog.json"), 2);
    EXPECT_EQ(Await(AddressableLoader().LoadLocations({{.tags = {"winter"}}}))[0].Data()->Data()->Locations.size(), 5u);
    const auto failing = Content().LoadResources({{.tags = {"winter"}}});
    EXPECT_TRUE(Until([&] { return failing.IsDone(); }));
    EXPECT_THROW(failing.Result(), engine::EngineException);
    Faults().Clear();
    SetUpLabels("a2");
    EXPECT_EQ(Requests("*catalog.json"), 3);
}

}  // namespace
}  // namespace KestrowLib
