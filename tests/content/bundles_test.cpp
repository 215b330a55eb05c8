/*
 * Checks content bundles from the single file up to the download. The first fixture packs files
 * into a bundle and opens it, or reads the strings and lists that describe bundles. The second
 * writes folders for the test server, turns them into items, lets the manager fetch them and then
 * asks it for their content. An opened bundle lives in the manager and a stored one on the disk,
 * and these are emptied separately: UnloadAll for the first, BundleStore::Clear for the second.
 * Counting requests shows from where a bundle came.
 */
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/content/addressables/addressable_loader.h"
#include "client/screens/content/bundles/asset_bundle_manager.h"
#include "client/screens/content/bundles/bundle_descriptor.h"
#include "client/screens/content/bundles/bundle_settings.h"
#include "client/screens/content/bundles/bundle_store.h"
#include "client/screens/content/bundles/game_bundle_helper.h"
#include "client/screens/content/pictures/sprite_binding.h"
#include "client/servers/settings/server/asset_bundle_server_settings.h"
#include "client/subsystems.h"
#include "engine/assets/packaged_files.h"
#include "engine/assets/text_asset.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/render/screen.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/scene_reader.h"
#include "sandbox/content/bundle_folder.h"
#include "tests/content/content_test.h"

namespace KestrowLib {
namespace {

using engine::ContentBundle;
using engine::SceneObject;
using engine::SpriteCollection;
using Settings::BundleItem;
using Settings::BundleType;
using test_support::ContentTest;
using testing::ElementsAre;
using testing::HasSubstr;

// Serves as a template and as a scene alike.
constexpr char Card[] = R"({"objects": [{"name": "Card", "children": [{"name": "Title"}]}]})";

class ContentBundleTest : public ContentTest {
protected:
    std::shared_ptr<ContentBundle> Open(const ContentBundle::Files& files, const std::string& name = "shop") {
        return OpenBytes(ContentBundle::Pack(files), name);
    }
    std::shared_ptr<ContentBundle> OpenBytes(const std::string& bytes, const std::string& name = "shop") {
        // Each opening overwrites the same file, even while an earlier bundle from it is still in
        // use.
        Write(folder / "x.bundle", bytes);
        // Otherwise a message from an earlier opening could be taken for this one's.
        problem.clear();
        return ContentBundle::Open(folder / "x.bundle", name, &problem);
    }
    std::string problem;
};

TEST_F(ContentBundleTest, ItsFilesStandBehindThePackagedOnes) {
    // The same path as in the bundle, so that the name of the object shows which file was taken:
    // the bundle itself gives "Card", the assets give "Packaged".
    AddAsset("templates/shop/card.json", R"({"objects": [{"name": "Packaged"}]})");
    const std::string list = R"({"objects": [{"name": "List", "children": [{"template": "templates/shop/row"}]}]})";
    auto shop = Open({{"templates/shop/card.json", Card},
                      {"templates/shop/row.json", R"({"objects": [{"name": "Row"}]})"},
                      {"templates/shop/list.json", list},
                      {"scenes/Shop.json", Card},
                      {"texts/about.txt", "About"}});
    ASSERT_TRUE(shop) << problem;
    // A bundle finds its files without folder or ending, and in any case of letters.
    EXPECT_EQ(shop->Load<SceneObject>("CARD")->Name(), "Card");
    EXPECT_EQ(shop->Load<SceneObject>("about"), nullptr) << "it is of another kind";
    EXPECT_EQ(shop->Load<engine::TextAsset>("about.txt")->text, "About");
    // Card, row and list. The scene has objects too, but doesn't count as a template.
    EXPECT_EQ(shop->LoadAll<SceneObject>().size(), 3u);
    EXPECT_THAT(shop->Scenes(), ElementsAre("Shop"));

    auto& assets = application->Assets();
    EXPECT_EQ(assets.Load<SceneObject>("templates/shop/card")->Name(), "Packaged");
    // The row exists only in the bundle, so a template named inside another one is found there
    // too.
    EXPECT_TRUE(assets.Load<SceneObject>("templates/shop/list")->FindChild("Row"));
    EXPECT_TRUE(application->Scenes().LoadAdditive("Shop"));

    // Held beyond the life of its bundle, for the last check.
    const auto used = shop->Load<SceneObject>("card");
    auto newer = Open({{"templates/shop/card.json", R"({"objects": [{"name": "New"}]})"}});
    EXPECT_EQ(newer->Load<SceneObject>("card")->Name(), "New") << "though the old one is still in use";
    // The files can be found as long as their bundle is held, so both bundles have to go before
    // the row is gone.
    shop.reset();
    newer.reset();
    EXPECT_FALSE(engine::PackagedFileExists("templates/shop/row.json"));
    EXPECT_EQ(used->Name(), "Card") << "what is in use stays";
}

TEST_F(ContentBundleTest, OnlyAWholeBundleIsOne) {
    const std::string whole = ContentBundle::Pack({{"texts/a.txt", "first"}, {"texts/b.txt", "second"}});
    ASSERT_TRUE(OpenBytes(whole)) << problem;
    // Starts with the empty file and ends one byte short of the whole.
    for (std::size_t length = 0; length < whole.size(); ++length)
        ASSERT_FALSE(OpenBytes(whole.substr(0, length))) << length;
    for (std::size_t at = 0; at < whole.size(); ++at) {
        std::string damaged = whole;
        // Flips a single bit, as from 'a' to 'e'. Done to each byte in turn, this shows that no
        // part of the file is left unchecked.
        damaged[at] = char(damaged[at] ^ 4);
        ASSERT_FALSE(OpenBytes(damaged)) << at;
    }
    EXPECT_FALSE(OpenBytes(whole + "more"));
    // Already packing refuses paths that climb out, start at the root, lack a folder or a file
    // name, or hold an empty part, a colon or a backslash.
    for (const char* path : {"../x.txt", "texts/../../x", "/texts/x", "settings/pass_phrase.txt", "texts", "texts/",
                             "texts//x", "texts/a:b", "texts\\x"})
        EXPECT_THROW(ContentBundle::Pack({{path, ""}}), engine::EngineException) << path;
}

TEST_F(ContentBundleTest, SpritesComeByNameAndOnlyFromWithinTheirPicture) {
    // The picture is 8 by 8. "coin" ends at 4 and 6 and fits, "outside" would reach from 6 to 10,
    // "short" lacks its size, and 7 is no sprite at all. The bad entries are dropped and the
    // bundle still opens.
    const std::string definition = R"({"texture": "definition", "pixelsPerUnit": 2, "sprites": [
        {"name": "coin", "rect": [1, 2, 3, 4], "pivot": [0, 1]},
        {"name": "outside", "rect": [6, 0, 4, 4]}, {"name": "short", "rect": [1, 2]}, 7]})";
    auto shop = Open({{"collections/definition.json", definition}, {"collections/definition.png", Png(8, 8)}});
    ASSERT_TRUE(shop) << problem;
    const auto coin = engine::FindBundledSprite("coin");
    ASSERT_TRUE(coin);
    EXPECT_EQ(coin->rect, (engine::Rect{1, 2, 3, 4}));
    EXPECT_EQ(coin->pixelsPerUnit, 2);
    EXPECT_FALSE(engine::FindBundledSprite("outside"));
    EXPECT_EQ(shop->Load<SpriteCollection>("definition")->Definitions().size(), 1u);
}

TEST_F(ContentBundleTest, ABundleStringSaysWhereItLies) {
    const struct {
        int width;
        const char* text;
        const char* name;
        const char* remote;
        int version;
    } items[] = {{1280, "ui@1a2b@7@Collection", "ui@2x", "http://h/c/ui@1a2b/7/1a2b@2x.bundle", 7},
                 {900, "ui@1a2c@7@collection", "ui@1x", "http://h/c/ui@1a2c/7/1a2c@1x.bundle", 7},
                 {1920, "atlas@9f@3@SpriteAtlas", "atlas@HD", "http://h/c/atlas@9f/3/9f@HD.bundle", 3},
                 {1920, "atlas@9f@3@SpriteAtlasNoPlatforms", "atlas", "http://h/c/atlas@9f/3/9f.bundle", 3},
                 {900, "both@9@3@Scene, ShoutBank", "both", "http://h/c/both@9/3/9.bundle", 3},
                 {900, "sounds@77@x", "sounds", "http://h/c/sounds@77/0/77.bundle", 0}};
    for (const auto& expected : items) {
        // Has to come before the parsing, as the suffix follows from the width.
        application->Get<engine::Screen>().Set(expected.width, 500, 0);
        BundleItem item;
        item.Parse("http://h/c", expected.text);
        EXPECT_EQ(item.Name(), expected.name);
        EXPECT_EQ(item.URL(), expected.remote);
        EXPECT_EQ(item.Version(), expected.version);
        EXPECT_EQ(item.FolderName, item.Name() + "@" + item.GUID());
    }
    // A preinstalled bundle ignores the server's address and lies among the packaged assets,
    // without its version in the path.
    BundleItem packaged;
    packaged.Parse("http://h/c", "ui@1a2b@7@CollectionNoPlatformsPreInstalled");
    EXPECT_EQ(packaged.URL(), folder / "assets/bundles/ui@1a2b/1a2b.bundle");

    // Too few parts, too many, or a name or GUID that would lead to another folder once it is part
    // of a path.
    for (const char* text : {"ui@1", "ui@1@2@3@4", "..@1@2", "ui@../../x@2", "ui@a/b@2", "ui@a\\b@2"})
        EXPECT_THROW(BundleItem().Parse("", text), Settings::InvalidBundleString) << text;
    EXPECT_THROW(BundleItem().Parse("", "ui@1@2@Hologram"), engine::EngineException);
}

TEST_F(ContentBundleTest, MasterBundlesKeepWhatIsRight) {
    Settings::BundleInventory inventory;
    inventory.Bundles = {"a@1@1", "no bundle", "b@2@1@Hologram", "c@3@1"};
    // Indices into Bundles. Of the lobby's, 5 and -1 are out of range, 1 can't be parsed and 2 has
    // an unknown type, which leaves "a" and "c".
    inventory.Masters = {{"lobby", {0, 5, 1, 2, 3, -1}}, {"game", {3}}};
    const auto lobby = inventory.TryGetMasterBundle("lobby", "");
    ASSERT_EQ(lobby->Bundles.size(), 2u);
    EXPECT_EQ(lobby->Bundles[1]->BaseName(), "c");
    EXPECT_EQ(lobby->Bundles[1]->URL(), "");
    EXPECT_FALSE(inventory.TryGetMasterBundle("shop", ""));

    EXPECT_EQ(inventory.TryGetMasterBundle("lobby", "http://h"), lobby) << "as it was found first";
    EXPECT_EQ(lobby->Bundles[1]->URL(), "http://h/c@3/1/3.bundle") << "but with the address that is known by now";
    // The last argument asks for a new object in place of the remembered one.
    EXPECT_NE(inventory.TryGetMasterBundle("lobby", "http://h", true), lobby);
}

TEST_F(ContentBundleTest, KnowsTheBundlesOfItsBuild) {
    // Nothing is registered yet, which gives nothing instead of an error. This isn't remembered
    // either: the same call finds the list below.
    EXPECT_FALSE(BundleSettings::GetCollectionIds());
    engine::TypeRegistry::Instance().Add<BundleSettings>();
    // Ids are made lower case, and empty or repeated ones fall out: "A", "", "A", "b" gives "a",
    // "b".
    AddAsset("settings/BundleSettings.json", R"({"class": "BundleSettings",
        "CollectionSettings": {"CollectionIdList": ["A", "", "A", "b"]},
        "BundleMetaData": [{"guid": ""}, {"guid": "1A", "version": 2}]})");
    EXPECT_THAT(*BundleSettings::GetCollectionIds(), ElementsAre("a", "b"));
    EXPECT_EQ(BundleSettings::GetInstance().FindBundleMeta("1a"), 1);
    // The first entry has an empty GUID, but an empty GUID is never a match.
    EXPECT_EQ(BundleSettings::GetInstance().FindBundleMeta(""), -1);
}

/// Bundles from the content server, made of folders.
class AssetBundlesTest : public ContentTest {
protected:
    using Bundles = AssetBundleManager::BundleList;

    // Looked up at each use, so that no reference is kept across a restart.
    static AssetBundleManager& Manager() { return *AssetBundleManager::Instance(); }

    // Files written under one name gather in one bundle. Changed content makes a new version of
    // it, so items have to be read again afterwards.
    void ServeBundle(const std::string& name, const std::string& file, const std::string& content,
                     const std::string& description = "{\"masters\": [\"lobby\"]}") {
        Write(folder / ("server/bundles/" + name + "/" + file), content);
        Write(folder / ("server/bundles/" + name + "/bundle.json"), description);
    }
    /// As the inventory says now.
    Bundles Items() {
        Bundles items;
        // Reads the folders at each call, so an item taken earlier still describes the earlier
        // state.
        for (const auto& bundle : sandbox::BundleFolders(folder / "server/bundles"))
            items.push_back(BundleItem::GetOrCreateBundle(backend.Url("/content"), bundle.BundleString()));
        return items;
    }
    // Only starts the batch. Its end is added to finished, as an empty text when all went well.
    // With preload the bundles are stored but not opened.
    void Download(const Bundles& bundles, bool preload = false) {
        AssetBundleManager::DownloadAssetBundlesStatic(
            bundles, preload, {*this, [this](const std::string& error, bool) { finished.push_back(error); }},
            {*this, [this](float value) { progress.push_back(value); }});
    }
    std::string Load(const Bundles& bundles, bool preload = false) {
        finished.clear();
        progress.clear();
        Download(bundles, preload);
        EXPECT_TRUE(Until([&] { return !finished.empty(); }));
        // A timeout gets a text of its own, since an empty one would mean success.
        return finished.empty() ? "no answer" : finished.front();
    }

    std::vector<std::string> finished;
    std::vector<float> progress;
};

TEST_F(AssetBundlesTest, ComeOnceAndThenFromTheDisk) {
    ServeBundle("shop", "templates/card.json", Card);
    ServeBundle("theme", "templates/theme.json", Card);
    // An empty batch also ends, and reports its full progress once.
    EXPECT_EQ(Load({}), "");
    EXPECT_THAT(progress, ElementsAre(1.f));
    EXPECT_EQ(Load(Items(), true), "");
    EXPECT_FALSE(Manager().HasAssetBundle("shop")) << "it was only to be stored";
    EXPECT_EQ(Load(Items()), "");
    // Progress never goes back, and reaches 1 only at the very end.
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
    EXPECT_EQ(progress.back(), 1);
    EXPECT_EQ(std::count(progress.begin(), progress.end(), 1.f), 1);
    EXPECT_EQ(Manager().LoadFromBundle<SceneObject>("shop", "card")->Name(), "Card");
    EXPECT_TRUE(engine::PackagedFileExists("templates/card.json"));
    EXPECT_EQ(Load(Items()), "") << "they are there";

    Manager().UnLoadAssetBundle(*Items()[0]);
    // A name that isn't loaded is passed over.
    Manager().UnLoadAssetBundle("never loaded");
    EXPECT_FALSE(engine::PackagedFileExists("templates/card.json"));
    Restart();
    EXPECT_EQ(Load(Items()), "");
    // One request for each of the two bundles, both from the preload. What came later, even after
    // the restart, was read from the disk.
    EXPECT_EQ(Requests("*.bundle"), 2);

    // Only "shop" changes, so "theme" still comes from the disk and the count goes from 2 to 3.
    ServeBundle("shop", "templates/card.json", R"({"objects": [{"name": "New"}]})");
    Manager().UnloadAll();
    EXPECT_EQ(Load(Items()), "");
    EXPECT_EQ(Requests("*.bundle"), 3) << "a new version is a new download";
    EXPECT_EQ(Manager().LoadFromBundle<SceneObject>("shop", "card")->Name(), "New");
    Manager().UnloadAll();
    // With memory and disk both empty, the two bundles are fetched again: 3 + 2 = 5.
    BundleStore::Clear();
    EXPECT_EQ(Load(Items()), "");
    EXPECT_EQ(Requests("*.bundle"), 5);
}

TEST_F(AssetBundlesTest, ADamagedOneIsFetchedUntilItIsWhole) {
    ServeBundle("shop", "templates/card.json", Card);
    using Kind = CallMishap::Kind;
    for (const CallMishap& mishap :
         {CallMishap{.kind = Kind::Misstated, .bytes = 60}, CallMishap{.kind = Kind::WebPage},
          CallMishap{.kind = Kind::Cut, .bytes = 60}, CallMishap{.kind = Kind::Dropped}}) {
        // Disk, memory and the count must all be empty, or the bundle would come without a request
        // or the count would be wrong.
        BundleStore::Clear();
        Manager().UnloadAll();
        Faults().ForgetRequests();
        // The mishap strikes one request only. The second brings the whole bundle, hence two
        // requests and a single good answer.
        Faults().Set("*.bundle", mishap, 1);
        finished.clear();
        Download(Items());
        // A fixed time instead of waiting for the first answer, so that a second report would be
        // noticed.
        Pass(4);
        EXPECT_THAT(finished, ElementsAre("")) << int(mishap.kind);
        EXPECT_EQ(Requests("*.bundle"), 2);
    }
    // On the disk, too.
    const auto item = Items()[0];
    // Without this the bundle would still be open, and the damaged file would never be read.
    Manager().UnloadAll();
    Write(BundleStore::PathOf(item->URL(), item->Version()), "BUNDLE 1 and no more");
    EXPECT_EQ(Load(Items()), "");
    EXPECT_TRUE(Manager().HasAssetBundle("shop"));
}

TEST_F(AssetBundlesTest, ComeWithoutADisk) {
    ServeBundle("shop", "templates/card.json", Card);
    // The store can't make its folder here. Preloading still ends without an error, and the real
    // load manages without the stored file.
    Write(folder / "data/bundle_cache", "a file in place of the folder");
    EXPECT_EQ(Load(Items(), true), "") << "the game can start";
    EXPECT_EQ(Load(Items()), "");
    EXPECT_EQ(Manager().LoadFromBundle<SceneObject>("shop", "card")->Name(), "Card");
}

TEST_F(AssetBundlesTest, WhatCantComeIsToldAtOnce) {
    for (const char* name : {"a", "b"}) ServeBundle(name, "texts/x.txt", name);
    Bundles all = Items();
    // One claims to be preinstalled but isn't among the packaged files, the other has no address
    // to come from.
    for (const char* text : {"packaged@1@1@PreInstalled", "homeless@2@1"}) {
        const auto missing = std::make_shared<BundleItem>();
        missing->Parse("", text);
        EXPECT_NE(Load({missing}), "") << text;
        // Puts them in the middle, as a, homeless, packaged, b, so that a failure comes after a
        // good bundle has been begun.
        all.insert(all.begin() + 1, missing);
    }
    int steps = 0;
    finished.clear();
    Manager().StartRoutine(Manager().DownloadAssetBundles(
        all, false, {*this, [this](const std::string& error, bool) { finished.push_back(error); }}, {},
        {*this, [&] { ++steps; }}));
    // No time has passed since the start: the error is there before "a" has come.
    ASSERT_EQ(finished.size(), 1u);
    const int stepsOfTheBatch = steps;
    // "a" arrives after its batch has ended, and must not count as a step of it any more.
    ASSERT_TRUE(Until([&] { return Manager().HasAssetBundle("a"); }));
    EXPECT_EQ(steps, stepsOfTheBatch) << "whoever tries again counts anew";
}

TEST_F(AssetBundlesTest, OneBatchAfterTheOther) {
    for (const char* name : {"a", "b", "c"}) ServeBundle(name, "texts/x.txt", name);
    const Bundles all = Items();
    // Refused at every try, so "b" never comes until the faults are cleared.
    Faults().Set("*/b@*", {.kind = CallMishap::Kind::Refused, .status = 403});
    Download(all);
    // Waits behind the first batch. The cancelling ends the one that runs, and this one then ends
    // well because it names only "a".
    Download({all[0]});
    Manager().CancelDownload();
    ASSERT_TRUE(Until([&] { return finished.size() == 2; }));
    EXPECT_NE(finished[0], "");
    EXPECT_EQ(finished[1], "") << "late bundles of the first batch don't count for the second";
    // Lets the downloads of the cancelled batch run out before looking at what came.
    Settle();
    EXPECT_TRUE(Manager().HasAssetBundle("c")) << "what had begun comes all the same";
    EXPECT_FALSE(Manager().HasAssetBundle("b"));

    Faults().Clear();
    Manager().UnloadAll();
    EXPECT_EQ(Load({all[0], all[0], all[1]}), "") << "also with one of them named twice";

    // Whoever runs a batch may die.
    finished.clear();
    Manager().UnloadAll();
    SceneObject& owner = SceneObject::Create("Owner");
    // Nothing may arrive before the owner is gone. The disk is cleared for the same reason, as the
    // bundles would otherwise come from there.
    Faults().Set("*.bundle", {.kind = CallMishap::Kind::Stalled});
    BundleStore::Clear();
    owner.Add<engine::Component>().StartRoutine(Manager().DownloadAssetBundles(
        all, false, {*this, [this](const std::string& error, bool) { finished.push_back(error); }}));
    // Destroys at once, not at the end of the frame, so the answer has to be there on the next
    // line, exactly once and with an error.
    owner.DestroyNow();
    ASSERT_EQ(finished.size(), 1u);
    EXPECT_NE(finished[0], "");
    Faults().Clear();
    finished.clear();
    // An empty batch answers at once only if the dead one no longer holds the manager.
    Download({});
    EXPECT_EQ(finished.size(), 1u) << "the manager is free again";
}

TEST_F(AssetBundlesTest, GivesSpritesAndAtlases) {
    const std::string svg =
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10"><rect width="20" height="10"/></svg>)";
    ServeBundle("season", "sprites/coin.svg", svg, "{\"type\": \"Collection\"}");
    ServeBundle("faces", "sprites/smile.svg", svg, "{\"type\": \"SpriteAtlas\"}");
    ASSERT_EQ(Load(Items()), "");
    // An empty or unknown name gives nothing, and no error.
    EXPECT_EQ(Manager().LoadCollection(""), nullptr);
    EXPECT_EQ(Manager().LoadCollection("none"), nullptr);
    const auto season = Manager().LoadCollection("season");
    ASSERT_TRUE(season && season->Contains("coin"));
    EXPECT_EQ(season->Find("coin")->Size(), (engine::Vec2{20, 10})) << "however detailed its picture is";
    // The collection is kept: asking again gives the same object, and the case of the name doesn't
    // matter.
    EXPECT_EQ(Manager().LoadCollection("season"), season);
    EXPECT_TRUE(Manager().HasCollection("SEASON"));

    // The name of an atlas bundle carries the suffix of the screen's quality. At low quality the
    // test names that variant itself, otherwise it leaves the choice open.
    const bool isSmall = ScreenUtils::GetPlatformQuality() == SpriteAtlasQuality::LD;
    const auto none = Manager().LoadAtlasAsync("");
    const auto faces = Manager().LoadAtlasAsync("faces", isSmall ? "faces@LD" : "");
    // Asked for without waiting for the first request. Both must end with the same atlas, not with
    // two copies.
    const auto again = Manager().LoadAtlasAsync("faces");
    ASSERT_TRUE(Until([&] { return again.IsDone(); }));
    EXPECT_EQ(none.Result(), nullptr);
    ASSERT_TRUE(faces.Result() && faces.Result()->Contains("smile"));
    EXPECT_EQ(again.Result(), faces.Result());
    EXPECT_FALSE(Manager().HasAssetBundle("faces")) << "the atlas needs it no longer";
}

TEST_F(AssetBundlesTest, DressSpritesByName) {
    RegisterTypes();
    using Kestrow::SDK::Addressable::Service::AddressableLoaderService;
    IOC::ActiveContainer::Inject<Kestrow::SDK::Addressable::Service::IAddressableLoaderService>(
        std::make_shared<AddressableLoaderService>());
    // Both pictures go into one bundle, so that Bob's can be shown later without another download.
    for (const char* name : {"smile", "frown"})
        ServeBundle("faces", std::string("sprites/") + name + ".svg",
                    R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10"/>)",
                    "{\"type\": \"SpriteAtlas\"}");
    ASSERT_EQ(Load(Items()), "");
    AddAsset("scenes/faces.json", R"({"objects": [
        {"name": "Ann", "components": [{"class": "SpriteRenderer"},
                                       {"class": "SpriteBinding", "atlasTag": "faces", "spriteName": "smile"}]},
        {"name": "Bob", "components": [{"class": "SpriteRenderer"}, {"class": "SpriteBinding", "atlasTag": "faces"}]}]})");
    const auto scene = application->Scenes().LoadNow("faces");
    // Gives an empty name where there is no sprite, so that waiting and taking away can be checked
    // alike.
    const auto shown = [&](const char* name) {
        const auto& sprite = scene->Find(name)->Get<engine::SpriteRenderer>()->Sprite();
        return sprite ? sprite->name : "";
    };
    EXPECT_TRUE(Until([&] { return shown("Ann") == "smile"; }));
    auto* const bob = scene->Find("Bob")->Get<Kestrow::SDK::Sprites::SpriteBinding>();
    EXPECT_FALSE(bob->IsEnabled()) << "nobody has said what it is to show";
    bob->Refresh("frown");
    EXPECT_EQ(shown("Bob"), "frown") << "at once, for the atlas is there";
    // An unknown name takes the old picture away instead of leaving "frown".
    bob->Refresh("none");
    EXPECT_EQ(shown("Bob"), "");
}

TEST_F(AssetBundlesTest, HaveAnimationsAndMaterialsByName) {
    RegisterTypes();
    AddAsset("clips/wave.json", R"({"class": "AnimationClip", "length": 2})");
    AddAsset("bundle.json", R"({"objects": [
        {"name": "Bundle", "components": [{"class": "BundleDescriptor", "Animations": ["clips/wave"]}]}]})");
    const auto bundle = engine::LoadTemplate("bundle");
    auto& descriptor = *bundle->Get<BundleDescriptor>();
    // The empty entry comes first, so the search has to step over it before it finds "Snow".
    descriptor.Materials = {nullptr, std::make_shared<engine::Material>(nullptr, "Snow")};
    ASSERT_TRUE(descriptor.FindAnimation("Wave"));
    EXPECT_EQ(descriptor.FindAnimation("Wave")->Length, 2);
    EXPECT_EQ(descriptor.FindMaterial("snow"), descriptor.Materials[1]);
    // "wave" is an animation, and the two lists are searched apart.
    EXPECT_FALSE(descriptor.FindMaterial("wave"));
}

}  // namespace
}  // namespace KestrowLib
