/*
 * Downloads asset bundles in batches, keeps the loaded ones in a table by base name and hands out
 * templates, sprite collections and atlases from them. DownloadAssetBundles runs one batch at a
 * time; its bundles get routines of their own, whose results pass through Take into
 * Batch::Complete, while the batch looks once a frame whether any are left. Collections and
 * atlases are cached in tables beside the bundles. Master bundles are registered groups that are
 * loaded and unloaded by the same methods.
 */
#include "client/screens/content/bundles/asset_bundle_manager.h"

#include <algorithm>
#include <numeric>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/text/path_utils.h"
#include "client/base/util/text/uri_utils.h"
#include "client/screens/content/bundles/local_bundle_cache.h"
#include "client/screens/content/downloads/download_controller.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "engine/culture/culture.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using engine::SpriteCollection;
using Kestrow::SDK::Bundles::AssetBundleHandle;
using Kestrow::SDK::Extensions::SafeInvoke;

namespace {
constexpr auto BundleLog = CommonLogCategories::AssetBundles;
}

/// What is left of a batch. Late bundles of one that has ended count for nobody.
struct AssetBundleManager::Batch {
    Finished onFinished;
    Progress onUpdate;
    engine::Delegate<void()> onStepFinished;
    std::vector<float> progress;  ///< of each bundle
    int active = 0;
    int left = 0;
    std::string error{};

    void NotifyUpdateProgress(std::size_t index, float newProgress) {
        progress[index] = newProgress;
        // Bundles count alike whatever their size: one finished and one half done give (1 + 0.5) /
        // 2 = 0.75.
        const float sum = std::accumulate(progress.begin(), progress.end(), 0.f);
        // The whole of it is told once, when nothing has failed.
        if (left > 0) SafeInvoke(onUpdate, std::min(sum / float(progress.size()), 0.999f));
    }
    void Complete(std::size_t index, const std::string& bundleError) {
        // A failed bundle counts as finished too; only the error tells the difference.
        progress[index] = 1;
        if (!bundleError.empty()) error = bundleError;
        // Asked before counting down, so that the last bundle is still reported as a step, with
        // left at 1. Once the batch has ended left is 0 and sinks below it, which keeps late
        // bundles silent.
        if (left > 0) SafeInvoke(onStepFinished);
        --left;
        --active;
    }
};

void AssetBundleManager::OnAwake() {
    PersistentSingleton::OnAwake();
    // A setting of 0 or less counts as 1.
    maxActiveBundleDownloads_ = std::max(1, Settings::DownloaderSettings::Current().MaxActiveBundleDownloads);
}

AssetBundleManager::~AssetBundleManager() { EndWatch(); }

// Batches.

engine::Routine AssetBundleManager::DownloadAssetBundles(BundleList bundles, bool preload, Finished onFinished,
                                                         Progress onUpdate, engine::Delegate<void()> onStepFinished) {
    // Shared, because the routines and callbacks of the bundles hold it and may outlive this
    // routine.
    const auto batch = std::make_shared<Batch>(Batch{std::move(onFinished), std::move(onUpdate),
                                                     std::move(onStepFinished), std::vector<float>(bundles.size())});
    batch->left = int(bundles.size());
    /// The batch answers and gives the manager back, however it ends.
    struct End {
        AssetBundleManager& manager;
        std::shared_ptr<Batch> batch;
        bool ownsManager = false;
        ~End() {
            // Given back before onFinished, so that a batch started from there finds the manager
            // free. A batch dropped while it waited for its turn never owned the manager and
            // leaves it to the one that does.
            if (ownsManager) manager.isDownloading_ = false;
            // Bundles left over without an error mean that the routine was dropped before it
            // reached its end.
            if (batch->left > 0 && batch->error.empty()) batch->error = "The download was given up";
            SafeInvoke(batch->onFinished, batch->error, false);
        }
    } end{*this, batch};
    while (isDownloading_) co_await engine::NextFrame();
    // There is no co_await between seeing the flag down and raising it, so another waiting batch
    // can't slip in between.
    isDownloading_ = end.ownsManager = true;

    // An error stops further bundles from being started. An empty list passes straight through and
    // ends as a success.
    for (std::size_t i = 0; i < bundles.size() && batch->error.empty(); ++i) {
        if (batch->active >= maxActiveBundleDownloads_) co_await engine::NextFrame();
        ++batch->active;
        StartRoutine(DownloadAssetBundle(bundles[i], preload, batch, i));
    }
    // Bundles already started are not waited for after such an error: with left at 0 they finish
    // on their own, unheard.
    if (!batch->error.empty()) batch->left = 0;
    while (batch->left > 0) co_await engine::NextFrame();
    if (batch->error.empty()) SafeInvoke(batch->onUpdate, 1.f);
    batch->left = 0;
}

void AssetBundleManager::DownloadAssetBundlesStatic(BundleList bundles, bool preload, Finished onFinished,
                                                    Progress onUpdate) {
    // Without a manager nothing starts, and neither callback is called.
    if (AssetBundleManager* manager = Instance())
        manager->StartRoutine(
            manager->DownloadAssetBundles(std::move(bundles), preload, std::move(onFinished), std::move(onUpdate)));
}

engine::Routine AssetBundleManager::DownloadAssetBundle(std::shared_ptr<BundleItem> bundle, bool preload,
                                                        std::shared_ptr<Batch> batch, std::size_t index) {
    // There is nothing to fetch, but the batch must still hear of it, or it would wait for this
    // bundle for good.
    if (HasAssetBundle(*bundle)) {
        batch->Complete(index, "");
        co_return;
    }
    KWLog::L(BundleLog)("Downloading: {0} [{1}] v.{2}", bundle->Name(), bundle->URL(), bundle->Version());
    // Holds the bundle and the batch by shared pointer, since this routine may end before the
    // answer comes.
    const DownloadController::AssetBundleCompletion onCompleted(
        *this, [this, bundle, preload, batch, index](const std::string& error, const AssetBundleHandle& handle) {
            batch->Complete(index, Take(bundle, preload, error, handle));
        });
    const Progress onUpdate(*this, [bundle, batch, index](float progress) {
        KWLog::D(BundleLog)("Downloading {0} v.{1} => {2}%", bundle->Name(), bundle->Version(), progress * 100);
        batch->NotifyUpdateProgress(index, progress);
    });
    auto* const downloads = DownloadController::Instance();
    // A bundle that can't be asked for fails through the same callback, so that Take logs it and
    // the batch counts it down.
    if (!downloads || bundle->URL().empty())
        onCompleted(downloads ? "There is no address for the bundle " + bundle->Name() : "The game ends", {});
    else
        downloads->DownloadAssetBundle(bundle->URL(), bundle->Version(), preload, onCompleted, onUpdate);
}

/// Answers what went wrong.
std::string AssetBundleManager::Take(const std::shared_ptr<BundleItem>& bundle, bool preload, const std::string& error,
                                     const AssetBundleHandle& handle) {
    // A preload may succeed without a handle, as nothing is put in the table for it; a normal load
    // without a valid one is a failure.
    if (!error.empty() || (!preload && !handle.IsValid())) {
        const std::string reason = error.empty() ? "It has no content" : error;
        KWLog::E(BundleLog)("Failed to download bundle: {0} [{1}] v.{2} ({3})", bundle->Name(), bundle->URL(),
                            bundle->Version(), reason);
        UnLoadAssetBundle(bundle->BaseName());
        return reason;
    }
    KWLog::L(BundleLog)("Bundle downloaded {0} v.{1}", bundle->Name(), bundle->Version());
    // Done for preloads as well, hence before they leave below.
    if (auto* known = Settings::LocalBundleCache::Instance()) known->AddBundle(*bundle);
    // Another download may have loaded the bundle in the meantime. The one in the table stays
    // then, with the templates held from it.
    if (preload || HasAssetBundle(*bundle)) return {};
    const auto& loaded = activeBundles_[bundle->BaseName()] = {bundle, handle, {}};
    loaded.Bundle().Join(bundle->Name());
    return {};
}

void AssetBundleManager::SleepDownloadController() {
    if (auto* downloads = DownloadController::Instance()) downloads->Sleep();
}
void AssetBundleManager::WakeupDownloadController() {
    if (auto* downloads = DownloadController::Instance()) downloads->Wakeup();
}

// What is loaded.

const AssetBundleManager::AssetBundleRef* AssetBundleManager::GetAssetBundle(const std::string& name) const {
    const auto bundle = activeBundles_.find(name);
    return bundle == activeBundles_.end() ? nullptr : &bundle->second;
}

bool AssetBundleManager::HasCollection(const std::string& collectionName) const {
    // The invariant culture lowers letters alike on every device; by Turkish rules, for one, "I"
    // would not become "i".
    return HasAssetBundle(engine::Culture::Invariant().ToLower(collectionName));
}

engine::SceneObject* AssetBundleManager::HoldTemplate(const std::string& bundleName, const std::string& assetName) {
    const auto bundle = activeBundles_.find(bundleName);
    if (bundle == activeBundles_.end()) return nullptr;
    const auto found = bundle->second.Bundle().LoadAll<engine::SceneObject>(assetName);
    // All matches are loaded so that a name used twice is noticed, instead of one of them being
    // picked by chance.
    if (found.size() > 1)
        throw engine::EngineException("The bundle " + bundleName + " has several templates named " + assetName);
    if (found.empty()) return nullptr;
    auto& held = bundle->second.Templates;
    // The caller gets a bare pointer, so the table's entry holds the template until the bundle is
    // unloaded. Asking again adds no second holder.
    if (std::ranges::find(held, found.front()) == held.end()) held.push_back(found.front());
    return found.front().get();
}

std::shared_ptr<const SpriteCollection> AssetBundleManager::LoadCollection(const std::string& name) {
    if (name.empty()) return nullptr;
    if (const auto known = collections_.find(name); known != collections_.end()) return known->second;
    const auto collection = LoadFromBundle<SpriteCollection>(name, "definition");
    if (!collection) {
        // A miss isn't cached, so a later call looks again, for instance once the bundle has been
        // loaded.
        KWLog::W(BundleLog)("Missing definition for collection: {0}", name);
        return nullptr;
    }
    collection->SetName(name);
    return collections_[name] = collection;
}

engine::Task<std::shared_ptr<const SpriteCollection>> AssetBundleManager::LoadAtlasAsync(
    std::string name, std::string nameWithQualityVariant) {
    while (isLoadingAtlas_) co_await engine::NextFrame();
    struct Turn {
        bool& isTaken;
        // Taken here and given back by the destructor, so that an early return or an exception
        // lets the next caller in as well.
        explicit Turn(bool& taken) : isTaken(taken) { isTaken = true; }
        ~Turn() { isTaken = false; }
    } turn(isLoadingAtlas_);
    if (name.empty()) co_return nullptr;
    // Looked up only after the wait, as the caller before may have loaded this very atlas.
    if (const auto known = atlases_.find(name); known != atlases_.end()) co_return known->second;
    const auto atlas = co_await LoadFromBundleAsync<SpriteCollection>(
        name, nameWithQualityVariant.empty() ? name : nameWithQualityVariant);
    if (!atlas) {
        KWLog::W(BundleLog)("Missing atlas bundle: {0}", name);
        co_return nullptr;
    }
    atlases_[name] = atlas;
    // The cache holds the atlas now, so its bundle can leave the table. This is the overload by
    // name: the one for a BundleItem may also take the atlas out of the cache.
    UnLoadAssetBundle(name);
    co_return atlas;
}

void AssetBundleManager::UnLoadAssetBundle(const BundleItem& item) {
    // The caches have pointers of their own, so dropping the bundle alone would leave its
    // collection or atlas in them.
    if (item.CheckType(BundleType::Collection)) collections_.erase(item.BaseName());
    if (item.CheckType(BundleType::SpriteAtlas)) atlases_.erase(item.BaseName());
    UnLoadAssetBundle(item.BaseName());
}

// A name that isn't in the table changes nothing.
void AssetBundleManager::UnLoadAssetBundle(const std::string& name) {
    // Out of the table first: what ends with it may ask for it.
    const auto unloaded = activeBundles_.extract(name);
}

// The table is empty before its old contents end at the closing brace, for the same reason as
// above. Cached collections and atlases stay.
void AssetBundleManager::UnloadAll() { const auto unloaded = std::exchange(activeBundles_, {}); }

void AssetBundleManager::DumpLoadedAssetBundles() {
    const AssetBundleManager* manager = Instance();
    // The text is only put together when the log will take it.
    if (!manager || !KWLog::IsEnabled(BundleLog)) return;
    std::string text = "Asset Bundle Manager Dump\nLoaded bundles\n";
    for (const auto& [name, bundle] : manager->activeBundles_)
        text += " - " + bundle.Config->Name() + " (" + bundle.Config->GUID() + ")\n";
    KWLog::L(BundleLog)("{0}", text);
}

// Master bundles.

void AssetBundleManager::MasterBundleConfig::DownloadLoad(bool preload, Finished onFinished, Progress onUpdate) const {
    DownloadAssetBundlesStatic(BundleList(), preload, std::move(onFinished), std::move(onUpdate));
}

void AssetBundleManager::MasterBundleConfig::Unload() {
    AssetBundleManager* manager = Instance();
    if (!manager) return;
    const auto isThis = [this](const MasterBundle& bundle) { return bundle.get() == this; };
    const auto registered = std::ranges::find_if(manager->masterBundles_, isThis);
    // A copy is passed, because UnregisterMasterBundle takes a reference, erases from the very
    // list this element lies in and then still needs the bundle for its event.
    if (registered != manager->masterBundles_.end()) manager->UnregisterMasterBundle(MasterBundle(*registered));
    // Also done for a group that was never registered.
    for (const auto& bundle : BundleList()) manager->UnLoadAssetBundle(*bundle);
}

void AssetBundleManager::RegisterMasterBundle(const MasterBundle& bundle) {
    if (std::ranges::find(masterBundles_, bundle) == masterBundles_.end()) masterBundles_.push_back(bundle);
    // Told on a repeated registration too, though the list keeps a single entry.
    OnMasterBundleLoaded.Invoke(bundle);
}

void AssetBundleManager::UnregisterMasterBundle(const MasterBundle& bundle) {
    // Only a bundle that was in the list is announced as unloaded.
    if (std::erase(masterBundles_, bundle) > 0) OnMasterBundleUnloaded.Invoke(bundle);
}

std::string AssetBundleManager::LocalPath() {
    return Utils::CombinePaths({engine::Application::Current().Settings().assets, "bundles"});
}

// The name of the game and the label of the device come last, so that bundles made for different
// ones lie apart.
std::string AssetBundleManager::RemoteURL() {
    return Utils::CombineURL({Kestrow::SDK::UriExtensions::UriUtils::GetCDNUrl(), "unity/bundles",
                              IProjectSettings::Current().GetGameName(), IProjectSettings::Current().GetDeviceLabel()});
}

}  // namespace KestrowLib
