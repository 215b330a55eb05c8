#include "client/screens/content/scene_content.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/screens/content/addressables/addressable_loader.h"
#include "client/screens/content/bundles/game_bundle_helper.h"
#include "client/screens/content/pictures/remote_atlas_manager.h"
#include "engine/culture/culture.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Addressable::Core::AddressableContent;
using Kestrow::SDK::Addressable::Core::ResourceLocationsHandle;
using Kestrow::SDK::Addressable::Service::IAddressableLoaderService;

struct LoadedLocations : ITravelLocations {
    ResourceLocationsHandle handle;
    std::vector<std::shared_ptr<engine::SceneObject>> templates;

    std::vector<std::string> PrimaryKeys() const override {
        std::vector<std::string> keys;
        for (const auto& location : handle.Data()->Data()->Locations)
            keys.push_back(engine::Culture::Invariant().ToLower(location.PrimaryKey));
        return keys;
    }
};

/// What a batch tells of all its bundles, for somebody who counts them one by one.
struct BundleSteps {
    ITravelContent::Progress progress;
    float count;
    float done = 0;
};

}  // namespace

void SceneContent::Start() { SetCurrent(&engine::Application::Current().Get<SceneContent>()); }

ITravelContent::Names SceneContent::BundlesOf(const std::string& masterBundle) const {
    Names names;
    const auto master = GameBundleHelper::FindMasterBundleWithName(masterBundle);
    if (!master) return names;
    for (const auto& bundle : master->Bundles) {
        items_[bundle->BaseName()] = bundle;
        names.push_back(bundle->BaseName());
    }
    return names;
}

engine::Task<std::string> SceneContent::LoadBundles(Names bundles, Progress progress) {
    AssetBundleManager* const manager = AssetBundleManager::Instance();
    if (!manager) throw engine::OperationCanceledException();
    AssetBundleManager::BundleList items;
    for (const std::string& name : bundles)
        if (const auto item = items_.find(name); item != items_.end()) items.push_back(item->second);

    engine::CompletionSource<std::string> answered;
    const auto steps = std::make_shared<BundleSteps>(BundleSteps{std::move(progress), float(items.size())});
    const AssetBundleManager::Finished onFinished(
        *this, [answered](const std::string& error, bool) mutable { answered.Complete(error); });
    const AssetBundleManager::Progress onUpdate(
        *this, [steps](float all) { steps->progress.onProgress(std::max(all * steps->count - steps->done, 0.f)); });
    const engine::Delegate<void()> onStep(*this, [steps] {
        ++steps->done;
        steps->progress.onBundle();
    });
    manager->StartRoutine(manager->DownloadAssetBundles(std::move(items), false, onFinished, onUpdate, onStep));
    const std::string error = co_await answered.Task();
    co_return error;
}

void SceneContent::UnloadBundles(const Names& bundles) {
    AssetBundleManager* const manager = AssetBundleManager::Instance();
    for (const std::string& name : bundles)
        if (const auto item = items_.find(name); manager && item != items_.end())
            manager->UnLoadAssetBundle(*item->second);
}

engine::Task<ITravelContent::Locations> SceneContent::LoadResources(std::vector<TravelResources> resources) {
    auto& loader = IOC::ActiveContainer::Resolve<IAddressableLoaderService>().Service();
    const auto found = co_await loader.LoadLocations(std::move(resources));
    Locations loaded;
    for (const ResourceLocationsHandle& handle : found) {
        const auto entry = std::make_shared<LoadedLocations>();
        entry->handle = handle;
        const auto& content = *handle.Data()->Data();
        if (content.Wanted.loadInTravel)
            entry->templates = co_await loader.LoadAssetsAsync<engine::SceneObject>(content.Locations);
        else
            co_await AddressableContent::Current().DownloadDependencies(content.Locations);
        loaded.push_back(entry);
    }
    co_return loaded;
}

engine::Task<> SceneContent::LoadRemoteAtlas(std::string path, std::string fallbackPath) {
    auto* const atlas = RemoteAtlasManager::Instance();
    return atlas ? atlas->LoadRemoteAtlas(std::move(path), std::move(fallbackPath)) : engine::Task<>::Done();
}

engine::Task<> SceneContent::OpenSoundBanks(Names bundles, Locations locations) {
    std::vector<std::shared_ptr<engine::SceneObject>> templates;
    for (const auto& location : locations)
        if (const auto loaded = std::dynamic_pointer_cast<LoadedLocations>(location))
            templates.insert(templates.end(), loaded->templates.begin(), loaded->templates.end());
    return ISceneSounds::Current().Open(std::move(bundles), std::move(templates));
}

void SceneContent::ReleaseSceneContent() {
    ISceneSounds::Current().Release();
    if (auto* const atlas = RemoteAtlasManager::Instance()) atlas->ClearCachedData();
}

}  // namespace KestrowLib
