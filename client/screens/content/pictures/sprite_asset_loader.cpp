/*
 * Finds sprite atlases by tag and remembers them without owning them. LoadAtlasAsync asks the
 * cache first, then the addressable content, then the asset bundles, and notes what it found for
 * the next caller. RequestAtlas runs the same search and reports through a delegate.
 */
#include "client/screens/content/pictures/sprite_asset_loader.h"

#include <map>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/container_extensions.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/content/addressables/addressable_loader.h"
#include "client/screens/content/bundles/asset_bundle_manager.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::Sprites {

namespace {

/// None when no content has that label, or it can't be had.
engine::Task<SpriteAssetLoader::Atlas> LoadFromContent(std::string label) {
    using namespace Addressable;
    const auto loader = KestrowLib::IOC::ActiveContainer::Resolve<Service::IAddressableLoaderService>();
    // One request only, so its answer is the element at 0 below.
    const std::vector<KestrowLib::TravelResources> wanted{{.tags = {label}}};
    try {
        const auto found = co_await loader->LoadLocations(wanted);
        const auto& locations = found.at(0).Data()->Data()->Locations;
        const auto atlases = co_await loader->LoadAssetsAsync<engine::SpriteCollection>(locations);
        if (!atlases.empty()) co_return atlases.front();
    } catch (const std::exception& error) {
        // Only a warning, and no exception leaves here, because the caller still tries the bundles
        // after an empty result.
        Diagnostics::CoreLogger::Sprites().Warning()("The content '{0}' can't be loaded: {1}", label, error.what());
    }
    co_return nullptr;
}

}  // namespace

/// Ends with the application.
struct SpriteAssetLoader::Cache {
    std::map<std::string, std::weak_ptr<const engine::SpriteCollection>> atlases;
};

SpriteAssetLoader::Cache& SpriteAssetLoader::TheCache() { return engine::Application::Current().Get<Cache>(); }

SpriteAssetLoader::Atlas SpriteAssetLoader::TryGetAtlasFromCache(const std::string& tag) {
    // An unknown tag and an atlas that has died both give null.
    return Containers::GetOrDefault(TheCache().atlases, tag).lock();
}

// The tag is taken by value, since the coroutine can outlive the caller's string.
engine::Task<SpriteAssetLoader::Atlas> SpriteAssetLoader::LoadAtlasAsync(std::string tag) {
    Atlas atlas = TryGetAtlasFromCache(tag);
    if (atlas) co_return atlas;
    using namespace KestrowLib;
    const bool isSmall = ScreenUtils::GetPlatformQuality() == SpriteAtlasQuality::LD;
    // On low quality "modes" becomes "modes@LD".
    const std::string variant = isSmall ? tag + "@LD" : tag;
    atlas = co_await LoadFromContent(variant);
    auto* const bundles = AssetBundleManager::Instance();
    if (!atlas && bundles) atlas = co_await bundles->LoadAtlasAsync(tag, variant);
    if (atlas) {
        // Entries of dead atlases go before one is added, so the map doesn't fill up with them.
        std::erase_if(TheCache().atlases, [](const auto& entry) { return entry.second.expired(); });
        // Stored under the plain tag, not the variant, as that is what lookups use.
        TheCache().atlases[tag] = atlas;
    } else {
        Diagnostics::CoreLogger::Sprites().Error()("Failed to load SpriteAtlas with tag '{0}'", variant);
    }
    co_return atlas;
}

void SpriteAssetLoader::RequestAtlas(const std::string& tag, engine::Delegate<void(const Atlas&)> onLoaded) {
    const auto task = LoadAtlasAsync(tag);
    task.OnDone([task, onLoaded] {
        // A task that failed calls nobody, but an atlas that wasn't found is a success with null,
        // so receivers must check for it.
        if (task.Status() == engine::TaskStatus::Succeeded) onLoaded(task.Result());
    });
}

}  // namespace Kestrow::SDK::Sprites
