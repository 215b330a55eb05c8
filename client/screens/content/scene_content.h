#pragma once

#include <map>

#include "client/screens/content/bundles/asset_bundle_manager.h"
#include "client/shell/neighbours/i_travel_content.h"

namespace KestrowLib {

/// Who plays the sounds of scenes, as far as their content is concerned.
class ISceneSounds : public Neighbour<ISceneSounds> {
public:
    /// The sound banks of these bundles, and those among the templates, can be played until Release.
    virtual engine::Task<> Open(std::vector<std::string> /*bundles*/,
                                std::vector<std::shared_ptr<engine::SceneObject>> /*templates*/) {
        return engine::Task<>::Done();
    }
    virtual void Release() {}
};

/// What travels ask for: bundles by their names, content by its labels.
class SceneContent : public ITravelContent {
public:
    /// From now on travels bring content along.
    static void Start();

    Names BundlesOf(const std::string& masterBundle) const override;
    engine::Task<std::string> LoadBundles(Names bundles, Progress progress) override;
    void UnloadBundles(const Names& bundles) override;
    engine::Task<Locations> LoadResources(std::vector<TravelResources> resources) override;
    engine::Task<> LoadRemoteAtlas(std::string path, std::string fallbackPath) override;
    engine::Task<> OpenSoundBanks(Names bundles, Locations locations) override;
    void ReleaseSceneContent() override;
    void DumpLoaded() const override { AssetBundleManager::DumpLoadedAssetBundles(); }

private:
    mutable std::map<std::string, std::shared_ptr<Settings::BundleItem>> items_;  ///< by base name, as last asked for
};

}  // namespace KestrowLib
