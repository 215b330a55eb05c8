#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/screens/content/downloads/shared_content.h"
#include "client/servers/settings/server/bundle_item.h"
#include "engine/gfx/sprite_collection.h"

namespace KestrowLib {

/// The bundles of content that are loaded, by their base names, and the way to get more:
///   const auto master = GameBundleHelper::GetMasterBundle("lobby");
///   master->DownloadLoad(false, {*this, [this](const std::string& error, bool) { … }});
///   AssetBundleManager::Instance()->LoadFromBundle<engine::SceneObject>("shop", "card");
/// Scenes, templates and sprites of a loaded bundle are also found by everybody who looks for packaged ones.
/// A bundle is loaded until it is unloaded here. What was made from it lives on with its users.
class AssetBundleManager : public PersistentSingleton<AssetBundleManager, ReuseSceneObject> {
public:
    using BundleType = Settings::BundleType;
    using BundleItem = Settings::BundleItem;
    using BundleList = std::vector<std::shared_ptr<BundleItem>>;

    using Finished = engine::Delegate<void(const std::string& error, bool cancelled)>;
    using Progress = engine::Delegate<void(float)>;

    struct AssetBundleRef {
        std::shared_ptr<BundleItem> Config;
        Kestrow::SDK::Bundles::AssetBundleHandle Handle;
        std::vector<std::shared_ptr<engine::SceneObject>> Templates;  ///< those whose components are in use

        engine::ContentBundle& Bundle() const { return *Handle.Data()->Data(); }
    };

    /// Bundles that come and go as one.
    class MasterBundleConfig : public virtual engine::Tracked {
    public:
        explicit MasterBundleConfig(std::shared_ptr<Settings::MasterBundleItem> masterBundle)
            : masterBundle_(std::move(masterBundle)) {}
        /// None for none.
        static std::shared_ptr<MasterBundleConfig> CreateOrNull(std::shared_ptr<Settings::MasterBundleItem> item) {
            return item ? std::make_shared<MasterBundleConfig>(std::move(item)) : nullptr;
        }

        const std::string& Name() const { return masterBundle_->Name; }
        const AssetBundleManager::BundleList& BundleList() const { return masterBundle_->Bundles; }
        void DownloadLoad(bool preload, Finished onFinished, Progress onUpdate = {}) const;
        void Unload();

    private:
        std::shared_ptr<Settings::MasterBundleItem> masterBundle_;
    };
    using MasterBundle = std::shared_ptr<MasterBundleConfig>;

    ~AssetBundleManager() override;

    /// Everybody who wants to know of registered master bundles.
    Kestrow::SDK::React::Event<const MasterBundle&> OnMasterBundleLoaded, OnMasterBundleUnloaded;

    /// Loads them, or with `preload` only fetches their files. The error is that of the last one that failed, empty
    /// when none did. A batch waits for the one before. Bundles that a failed batch has begun come all the same.
    /// To be run by a component of the caller; when that dies, onFinished is called too.
    engine::Routine DownloadAssetBundles(BundleList bundles, bool preload, Finished onFinished, Progress onUpdate = {},
                                         engine::Delegate<void()> onStepFinished = {});
    static void DownloadAssetBundlesStatic(BundleList bundles, bool preload, Finished onFinished,
                                           Progress onUpdate = {});
    /// A batch always runs to its end: this changes nothing.
    void CancelDownload() {}
    static void SleepDownloadController();
    static void WakeupDownloadController();

    // By base names.

    const AssetBundleRef* GetAssetBundle(const std::string& name) const;
    const AssetBundleRef* GetAssetBundle(const BundleItem& item) const { return GetAssetBundle(item.BaseName()); }
    bool HasAssetBundle(const std::string& name) const { return GetAssetBundle(name) != nullptr; }
    bool HasAssetBundle(const BundleItem& item) const { return HasAssetBundle(item.BaseName()); }
    /// In any case of letters.
    bool HasCollection(const std::string& collectionName) const;

    /// None for a bundle that isn't loaded, and for an asset that it lacks. Names of assets ignore case.
    template <class T>
    std::shared_ptr<T> LoadFromBundle(const std::string& bundleName, const std::string& assetName) const {
        const AssetBundleRef* bundle = GetAssetBundle(bundleName);
        return bundle ? bundle->Bundle().template Load<T>(assetName) : nullptr;
    }
    /// In the next frame.
    template <class T>
    engine::Task<std::shared_ptr<T>> LoadFromBundleAsync(std::string bundleName, std::string assetName) const {
        co_await engine::NextFrame();
        co_return LoadFromBundle<T>(bundleName, assetName);
    }
    template <class T>
    std::vector<std::shared_ptr<T>> LoadAllFromBundle(const std::string& name) const {
        const AssetBundleRef* bundle = GetAssetBundle(name);
        return bundle ? bundle->Bundle().template LoadAll<T>() : std::vector<std::shared_ptr<T>>();
    }
    /// The one that bears the bundle's name.
    template <class T = engine::SceneObject>
    std::shared_ptr<T> GetAssetFromBundle(const std::string& name) const {
        return LoadFromBundle<T>(name, name);
    }
    /// A component of a template, which lives until the bundle is unloaded.
    template <class T>
    T* LoadComponentFromBundle(const std::string& bundleName, const std::string& assetName) {
        engine::SceneObject* const object = HoldTemplate(bundleName, assetName);
        return object ? object->Get<T>() : nullptr;
    }
    /// The same for the template that bears the bundle's name. Throws an engine::EngineException when several do.
    template <class T>
    T* LoadAssetBundle(const std::string& bundleName) {
        return LoadComponentFromBundle<T>(bundleName, bundleName);
    }

    /// The sprites of a collection's bundle, held until it is unloaded.
    std::shared_ptr<const engine::SpriteCollection> LoadCollection(const std::string& name);
    std::shared_ptr<const engine::SpriteCollection> LoadCollection(const BundleItem& item) {
        return LoadCollection(item.BaseName());
    }
    /// The same for an atlas, one after another. Its bundle is unloaded at once, the atlas when its item is.
    engine::Task<std::shared_ptr<const engine::SpriteCollection>> LoadAtlasAsync(
        std::string name, std::string nameWithQualityVariant = {});

    /// Nothing happens for one that isn't loaded.
    void UnLoadAssetBundle(const BundleItem& item);
    void UnLoadAssetBundle(const std::string& name);
    void UnloadAll();
    /// Writes to the log what is loaded, if the category AssetBundles is on.
    static void DumpLoadedAssetBundles();

    void RegisterMasterBundle(const MasterBundle& bundle);
    void UnregisterMasterBundle(const MasterBundle& bundle);
    const std::vector<MasterBundle>& MasterBundles() const { return masterBundles_; }

    // Where bundles lie.

    static std::string GetBundleFileName(const std::string& name) { return name + ".bundle"; }
    /// The folder of the bundles that came with the game.
    static std::string LocalPath();
    /// The address of older bundles. Those of an inventory lie beside it.
    static std::string RemoteURL();

protected:
    void OnAwake() override;

private:
    struct Batch;
    engine::Routine DownloadAssetBundle(std::shared_ptr<BundleItem> bundle, bool preload, std::shared_ptr<Batch> batch,
                                        std::size_t index);
    std::string Take(const std::shared_ptr<BundleItem>& bundle, bool preload, const std::string& error,
                     const Kestrow::SDK::Bundles::AssetBundleHandle& handle);
    engine::SceneObject* HoldTemplate(const std::string& bundleName, const std::string& assetName);

    std::map<std::string, AssetBundleRef> activeBundles_;
    std::map<std::string, std::shared_ptr<const engine::SpriteCollection>> collections_, atlases_;
    std::vector<MasterBundle> masterBundles_;
    int maxActiveBundleDownloads_ = 1;
    bool isDownloading_ = false;
    bool isLoadingAtlas_ = false;
};

}  // namespace KestrowLib
