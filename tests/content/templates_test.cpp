/*
 * Checks the way from an asset path to a live object: project redirects, then string references,
 * then spawning, then pools. Each test adds its assets as JSON text and reads the outcome through
 * return values and callbacks. Asynchronous loads finish in application->Step(0), so what is
 * expected before and after that call differs. SceneTravel::PreLoadScene plays a scene change,
 * which makes the spawner drop its templates and ends pools that are not persistent. Redirector,
 * spawner and pools are reached through static calls, so what one step leaves in them is still
 * there for the next.
 */
#include "client/base/core/neighbours/i_redirector.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/screens/content/resources/redirector.h"
#include "client/screens/content/templates/scene_object_pool.h"
#include "client/screens/content/templates/template_spawner.h"
#include "client/servers/settings/project/resource_settings.h"
#include "engine/assets/content_bundle.h"
#include "engine/assets/text_asset.h"
#include "tests/content/content_test.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;
using test_support::ContentTest;
using testing::ElementsAre;

// Counts the pool's calls, so a test can tell one hand-over from two. The spawn test also uses it
// as a component that its template lacks.
class Row : public engine::Component, public IPooledSceneObject {
public:
    void OnRequested() override { ++requested; }
    void OnReturned() override { ++returned; }
    int requested = 0, returned = 0;
};

class TemplatesTest : public ContentTest {
protected:
    // Replaces the project's redirects. The settings object dies when this returns, so Deserialize
    // itself has to pass the entries on to Redirector; an empty list clears the earlier ones.
    static void UseRedirectors(const std::vector<std::pair<std::string, std::string>>& entries) {
        engine::ValueList list;
        for (const auto& [from, to] : entries) list.push_back(engine::Table{{"original", from}, {"redirector", to}});
        Settings::ResourceSettings settings;
        settings.Deserialize({{"redirectors", list}});
    }
    // The asset is stored with its extension but loaded without it, as the engine's asset paths
    // leave it out.
    std::shared_ptr<SceneObject> Template(const std::string& path) {
        AddAsset(path + ".json", R"({"objects": [{"name": "Row"}]})");
        return application->Assets().Load<SceneObject>(path);
    }
    static SceneObjectPool& Pools() { return *SceneObjectPool::Instance(); }
};

TEST_F(TemplatesTest, PathsLeadWhereTheProjectSaysTheyDo) {
    AddAsset("menus/shopnew.json", R"({"objects": [{"name": "New"}]})");
    AddAsset("ludo/Menus/Own.txt", "own");
    Redirector::Start();
    // The entries mix whole paths, folders ending in a slash and a scene. Both sprites/ and
    // sprites/icons/ fit a path below, and the earlier one wins although it is shorter, so "never"
    // must not turn up.
    UseRedirectors({{"Menus/Shop", "menus/shopnew"},
                    {"Sprites/", "sprites_hd/"},
                    {"sprites/icons/", "never"},
                    {"Menus/Scenes/Lobby", "Other"},
                    {"menus/round", "Sprites/round"}});
    // Whole paths match in any case and give a lower-case target, which then goes through the
    // folder rules: menus/round becomes sprites/round and so sprites_hd/round. Folder rules
    // compare case exactly, so Sprites/coin stays as it is, and they replace each occurrence, so
    // sprites/icons/sprites/a changes in two places. The scene entry has no effect on Redirect.
    const std::pair<const char*, const char*> paths[] = {{"menus/SHOP", "menus/shopnew"},
                                                         {"sprites/coin", "sprites_hd/coin"},
                                                         {"Sprites/coin", "Sprites/coin"},
                                                         {"sprites/icons/sprites/a", "sprites_hd/icons/sprites_hd/a"},
                                                         {"menus/round", "sprites_hd/round"},
                                                         {"Menus/Scenes/Lobby", "Menus/Scenes/Lobby"},
                                                         {"", ""}};
    // The second round asks for paths that were answered before, so a remembered answer must equal
    // the computed one.
    for (int round = 0; round < 2; ++round)
        for (const auto& [path, result] : paths) EXPECT_EQ(Redirector::Redirect(path), result) << path;
    EXPECT_EQ(IRedirector::Current().Redirect("menus/SHOP"), "menus/shopnew");
    // Scene redirects also ignore case and come out in lower case, while a scene without an entry
    // keeps its spelling.
    EXPECT_EQ(Redirector::RedirectScene("menus/scenes/lobby"), "other");
    EXPECT_EQ(Redirector::RedirectScene("Game"), "Game");
    EXPECT_TRUE(Redirector::Exists("MENUS/Shop"));
    EXPECT_FALSE(Redirector::Exists("menus/card"));
    EXPECT_EQ(Redirector::LoadResource("Menus/SHOP")->Name(), "New");
    // The file lies at ludo/Menus/Own.txt, so the Game variants look below the ludo folder and
    // disregard case.
    EXPECT_TRUE(Redirector::GameExists("menus/own"));
    EXPECT_EQ(Redirector::LoadResourceGame<engine::TextAsset>("menus/own")->text, "own");
    EXPECT_EQ(Redirector::LoadResource("menus/none"), nullptr);

    UseRedirectors({});
    EXPECT_EQ(Redirector::Redirect("menus/SHOP"), "menus/SHOP") << "what was remembered is forgotten";

    // The flag says whether a leading ludo folder is kept. It is not added where it was missing:
    // Menus/X with true stays Menus/X. Backslashes become slashes, and Assets/Resources/ is cut
    // off with either flag.
    EXPECT_EQ(Redirector::NormalizePath("Assets/Resources/Ludo/Menus/X", false), "Menus/X");
    EXPECT_EQ(Redirector::NormalizePath("Assets\\Resources\\ludo\\Menus\\X", true), "ludo/Menus/X");
    EXPECT_EQ(Redirector::NormalizePath("ludo/Menus/X", false), "Menus/X");
    EXPECT_EQ(Redirector::NormalizePath("Menus/X", true), "Menus/X");
}

TEST_F(TemplatesTest, AReferenceFindsItsAssetWhereverItLies) {
    AddAsset("menus/card.json", R"({"objects": [{"name": "Packaged"}]})");
    const auto card = StringAssetRef::CreateOrNull("Assets/Resources/menus/card", StringAssetRefType::Resources);
    ASSERT_TRUE(card);
    std::vector<std::string> names;
    const engine::Delegate<void(std::shared_ptr<SceneObject>)> onLoaded(
        *this, [&](std::shared_ptr<SceneObject> object) { names.push_back(object ? object->Name() : "none"); });
    // The first call has nothing to return yet and answers through the delegate during the next
    // step. Once the asset is held, the same call returns it directly.
    EXPECT_EQ(card->LoadObjectAsync<SceneObject>(onLoaded), nullptr);
    EXPECT_TRUE(names.empty());
    application->Step(0);
    EXPECT_THAT(names, ElementsAre("card")) << "it bears the name of its file";
    EXPECT_TRUE(card->LoadObjectAsync<SceneObject>(onLoaded)) << "now it is held";
    // Asking for the held asset as another type gives null but leaves it loaded.
    EXPECT_EQ(card->GetLoadedAsset<engine::TextAsset>(), nullptr);
    EXPECT_TRUE(card->IsLoaded());
    card->UnloadObject();
    EXPECT_FALSE(card->IsLoaded());

    EXPECT_FALSE(StringAssetRef::CreateOrNull("menus/none", StringAssetRefType::Resources));
    EXPECT_FALSE(StringAssetRef::CreateOrNull("menus/card", StringAssetRefType::AssetDatabase));
    // Unlike a missing resource, a bundle that is not there still gets its reference. Only the
    // load fails, and it hands null to the delegate at once, without a step.
    const auto bundled = StringAssetRef::CreateOrNull("Shop:Card", StringAssetRefType::Bundles);
    ASSERT_TRUE(bundled);
    // Bundle and asset are split at the colon and put in lower case. In the path form further down
    // the folder and the extension go too, so x/Card.json gives card.
    EXPECT_EQ(bundled->GetBundleAndAssetName().bundle, "shop");
    EXPECT_EQ(bundled->GetBundleAndAssetName().asset, "card");
    EXPECT_EQ(bundled->LoadObject<SceneObject>(onLoaded), nullptr) << "nothing is downloaded for it";
    EXPECT_EQ(names.back(), "none");
    EXPECT_EQ(StringAssetRef("x/Card.json", StringAssetRefType::Bundles).GetBundleAndAssetName().asset, "card");
    EXPECT_EQ(*card, StringAssetRef("Assets/Resources/menus/card", StringAssetRefType::Resources));
}

TEST_F(TemplatesTest, SpawnsWithWhatWasAskedFor) {
    AddAsset("menus/card.json", R"({"objects": [{"name": "Card"}]})");
    SceneObject& parent = SceneObject::Create("Parent");
    constexpr auto Type = StringAssetRefType::Resources;
    int answers = 0;
    // A success adds 1 and a failure 100, so one number holds both counts: 201 means one object
    // and two nulls.
    const auto count = [&](bool isThere) { answers += isThere ? 1 : 100; };
    const TemplateSpawner::Spawned<SceneObject> onObject(*this, [&](SceneObject* object) { count(object); });
    TemplateSpawner::Spawn("menus/card", Type, &parent, onObject);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(parent.Children().size(), 1u);
    // Without a Row the callback gets null, and the instance must not stay behind under the
    // parent, so the child count remains 1.
    TemplateSpawner::Spawn<Row>("menus/card", Type, &parent, {*this, [&](Row* row) { count(row); }});
    EXPECT_EQ(answers, 101) << "it has no such component";
    EXPECT_EQ(parent.Children().size(), 1u);
    TemplateSpawner::Spawn("menus/none", Type, &parent, onObject);
    EXPECT_EQ(answers, 201);
    // Load has to hold back an exception from the callback, both when the asset exists and when it
    // does not.
    const auto fail = [](std::shared_ptr<SceneObject>) { throw std::runtime_error("no room"); };
    for (const char* path : {"menus/card", "menus/none"})
        EXPECT_NO_THROW(TemplateSpawner::Load(path, Type, TemplateSpawner::Loaded::Free(fail)));

    answers = 0;
    // The spawns above have left the template loaded. Dropping it makes the next call wait for a
    // real load, which keeps the path busy for the two calls after it.
    SceneTravel::PreLoadScene("Lobby", "Game");  // lets go of the templates
    EXPECT_TRUE(TemplateSpawner::SpawnAsyncUnique("menus/card", Type, &parent, onObject));
    EXPECT_FALSE(TemplateSpawner::SpawnAsyncUnique("menus/card", Type, &parent, onObject));
    EXPECT_FALSE(TemplateSpawner::SpawnUnique("menus/card", Type, &parent, onObject));
    // A scene change must not lose a load that is under way: the callback still comes once, with
    // an object, and then the path is free again.
    SceneTravel::PreLoadScene("Lobby", "Game");  // in the middle of it
    application->Step(0);
    EXPECT_EQ(answers, 1);
    EXPECT_TRUE(TemplateSpawner::SpawnUnique("menus/card", Type, &parent, onObject));
    EXPECT_TRUE(TemplateSpawner::SpawnUnique("menus/none", Type, &parent, onObject));
    EXPECT_TRUE(TemplateSpawner::SpawnUnique("menus/none", Type, &parent, onObject)) << "a failure frees it too";

    answers = 0;
    SceneTravel::PreLoadScene("Game", "Lobby");
    TemplateSpawner::SpawnAsync("menus/card", Type, &parent, onObject);
    // With the parent gone before the load ends the caller still gets its one answer, a null.
    parent.DestroyNow();
    application->Step(0);
    EXPECT_EQ(answers, 100) << "nobody wants it any more";
}

TEST_F(TemplatesTest, PoolsGrowAsTheyAreTold) {
    const auto row = Template("menus/row");
    // The first number is what a fixed pool holds, the second is the limit for AutoGrow, where 0
    // means no limit. Of six requests, {2, 3, AutoGrow} answers three and gives null for the rest;
    // adding OverSize serves those as well.
    const struct {
        PoolConfig config;
        int given;
    } cases[] = {{{2, 3, PoolBehaviorType::AutoGrow}, 3},
                 {{2, 3, PoolBehaviorType::AutoGrow | PoolBehaviorType::OverSize}, 6},
                 {{0, 0, PoolBehaviorType::AutoGrow}, 6},
                 {{2, -1, PoolBehaviorType::FixedSize}, 2},
                 {{1, 1, PoolBehaviorType::Default}, 6}};
    for (const auto& [config, given] : cases) {
        const auto pool = Pools().InitPool(row.get(), config);
        std::vector<SceneObject*> objects;
        for (int i = 0; i < 6; ++i)
            if (SceneObject* object = pool->Request()) objects.push_back(object);
        EXPECT_EQ(int(objects.size()), given);
        // More objects given out than the pool counts means that the last one is extra. A pool
        // that counts 3 has 3 < 6 with OverSize, so Return refuses it; without OverSize 3 < 3 is
        // false and it goes back.
        const bool isOversize = pool->Size() < objects.size();
        EXPECT_EQ(pool->Return(objects.back()), !isOversize) << "an extra object isn't taken back";
        EXPECT_FALSE(pool->Return(nullptr));
        // Only the first removal succeeds. The pool can still be asked for its size afterwards,
        // and it is empty after the step.
        EXPECT_TRUE(Pools().RemovePool(pool));
        EXPECT_FALSE(Pools().RemovePool(pool));
        application->Step(0);
        EXPECT_EQ(pool->Size(), 0u);
    }
    EXPECT_EQ(Pools().InitPool(nullptr, {1, 1, PoolBehaviorType::Default}), nullptr);
    EXPECT_EQ(Pools().InitPool("menus/none", StringAssetRefType::Resources, {1, 1, PoolBehaviorType::Default}),
              nullptr);
}

TEST_F(TemplatesTest, PoolsHandOutTheOldestAndEndWithTheirScene) {
    SceneObject& original = SceneObject::Create("Row");
    original.Add<Row>();
    const auto pool = Pools().InitPool(&original, {2, 0, PoolBehaviorType::AutoGrow});
    SceneObject& list = SceneObject::Create("List");
    // A plain Request hands the object out inactive, under the given parent and with its hook
    // already called.
    SceneObject* const first = pool->Request(&list);
    EXPECT_FALSE(first->IsActive());
    EXPECT_EQ(first->Parent(), &list);
    EXPECT_EQ(first->Get<Row>()->requested, 1);
    SceneObject* const second = pool->Request(list, {1, 2, 0}, true);
    EXPECT_NE(second, first);
    EXPECT_TRUE(pool->Return(first));
    EXPECT_TRUE(pool->Return(first)) << "a second time changes nothing";
    EXPECT_EQ(first->Get<Row>()->returned, 1);
    EXPECT_TRUE(pool->Return(second));
    // Returned objects are reused in the order they came back: first was returned before second.
    EXPECT_EQ(pool->Request(), first);
    // This one dies while it waits in the pool. As the limit is 0, the pool is free to make
    // another in its place.
    second->DestroyNow();
    EXPECT_NE(pool->Request(), nullptr) << "a dead one is passed over";

    // It shares its template with the pool above, so the lookup after the scene change must find
    // this one and not the ended one.
    const auto persistent =
        Pools().InitPool(&original, {1, 0, PoolBehaviorType::AutoGrow | PoolBehaviorType::Persistent});
    // A raw pointer cannot tell that its object has died, so the check after the scene change
    // needs a Ref.
    const engine::Ref<SceneObject> used = first;
    SceneTravel::PreLoadScene("Lobby", "Game");
    application->Step(0);
    EXPECT_FALSE(used) << "also those that were handed out";
    EXPECT_EQ(Pools().GetPoolByTemplate(&original), persistent);
    EXPECT_NE(persistent->Request(), nullptr);
}

}  // namespace
}  // namespace KestrowLib
