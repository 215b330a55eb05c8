#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"
#include "engine/tasks/task.h"
#include "engine/types/type_of.h"

namespace KestrowLib {

/// Content that is found by labels: all that have one of them (mode 1), all of them (2), or that of the first (0).
struct TravelResources {
    std::vector<std::string> tags;
    std::int32_t mode = 0;
    /// The bundle's templates are loaded during the travel, not only downloaded.
    bool loadInTravel = false;

    static void Describe(engine::ClassBuilder<TravelResources>& type);
    friend bool operator==(const TravelResources&, const TravelResources&) = default;
};

/// What was found under such labels. Holds it until it is dropped.
class ITravelLocations {
public:
    virtual ~ITravelLocations() = default;
    /// In lower case.
    virtual std::vector<std::string> PrimaryKeys() const = 0;
};

/// The content that comes and goes with the scenes. Until somebody downloads content there is none, and nothing to wait
/// for. Bundles go by their names.
class ITravelContent : public Neighbour<ITravelContent> {
public:
    using Names = std::vector<std::string>;
    using Locations = std::vector<std::shared_ptr<ITravelLocations>>;

    struct Progress {
        engine::Delegate<void(float)> onProgress;  ///< in bundles, since the last one; several come at once
        engine::Delegate<void()> onBundle;         ///< another one is there
    };

    /// The bundles that a master bundle consists of; none for an unknown one.
    virtual Names BundlesOf(const std::string& /*masterBundle*/) const { return {}; }
    /// The bundles that are packaged for a scene, for builds that download none.
    virtual Names PackagedBundlesOf(const std::string& /*scene*/) const { return {}; }
    /// Downloads what is missing and loads them all. Ends with the error for the player, or with nothing.
    virtual engine::Task<std::string> LoadBundles(Names /*bundles*/, Progress) {
        return engine::Task<std::string>::Done(std::string());
    }
    /// With all that was loaded from them.
    virtual void UnloadBundles(const Names&) {}

    /// Looks the labels up, downloads what stands under them and loads what is meant for the travel. Fails with an
    /// exception.
    virtual engine::Task<Locations> LoadResources(std::vector<TravelResources>) {
        return engine::Task<Locations>::Done(Locations());
    }
    virtual engine::Task<> LoadRemoteAtlas(std::string /*path*/, std::string /*fallbackPath*/) {
        return engine::Task<>::Done();
    }

    /// The sounds of these bundles and locations can be played from now on, until ReleaseSceneContent.
    virtual engine::Task<> OpenSoundBanks(Names /*bundles*/, Locations) { return engine::Task<>::Done(); }
    /// The old scene is gone: lets go of its sound banks, its atlas and what else was shared by its objects.
    virtual void ReleaseSceneContent() {}
    /// Writes what is loaded to the log.
    virtual void DumpLoaded() const {}
};

}  // namespace KestrowLib
