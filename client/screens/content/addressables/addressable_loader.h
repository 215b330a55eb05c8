#pragma once

#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/screens/content/addressables/addressable_content.h"
#include "client/servers/settings/base_settings.h"
#include "client/shell/neighbours/i_travel_content.h"

namespace Kestrow::SDK::Addressable {

namespace Core::Settings {

/// Whether this build takes content by labels, and the version of the player that its catalogue is made for.
class AddressableRuntimeSettings : public KestrowLib::BaseSettings<AddressableRuntimeSettings> {
public:
    static void Describe(engine::ClassBuilder<AddressableRuntimeSettings>& type);
    static const std::string& PlayerVersion() { return GetInstance().playerVersion_; }
    static bool IsEnabled() { return GetInstance().isEnabled_; }

private:
    std::string playerVersion_;
    bool isEnabled_ = false;
};

}  // namespace Core::Settings

enum class AddressableDeployMode { Pre, Pro };

namespace Core {

/// A component that wants to know when its template was loaded by labels.
class IAutoLoadAsset {
public:
    virtual ~IAutoLoadAsset() = default;
    virtual void OnLoaded() = 0;
};

/// What was found under some labels.
struct FoundLocations : virtual engine::Tracked {
    KestrowLib::TravelResources Wanted;
    ResourceLocationList Locations;
};
/// Holds the bundles that the content lies in, as far as they were opened.
using ResourceLocationsSharedPointer = SharedPointers::SharedPointer<std::shared_ptr<FoundLocations>>;
using ResourceLocationsHandle = SharedPointers::SharedPointerHandle<ResourceLocationsSharedPointer>;

/// Content by labels:
///   const auto found = co_await loader_->LoadLocations({{.tags = {"shop"}, .mode = 1}});
///   const auto cards = co_await loader_->LoadAssetsAsync<engine::SceneObject>(found[0].Data()->Data()->Locations);
/// It stays loaded while the handles of its locations are held.
class AddressableLoader : public virtual engine::Tracked {
public:
    /// Where the content of this build lies, and what the address of its catalogue ends with. Empty before Setup.
    static const std::string& RuntimeRemotePath();
    static const std::string& RuntimeRemotePathPostFix();

    /// Fetches the catalogue if there is a new one. Always calls back: without a catalogue the game goes on with the
    /// one it had, or with none.
    static void Setup(AddressableDeployMode env, const std::string& host, const std::string& hash,
                      engine::Delegate<void()> completed);

    /// A handle for each, in order.
    virtual engine::Task<std::vector<ResourceLocationsHandle>> LoadLocations(
        std::vector<KestrowLib::TravelResources> locations, engine::CancellationToken token = {});

    /// What of it is a T. Throws an engine::EngineException when some of it can't be had: then nothing of it stays.
    template <class T>
    engine::Task<std::vector<std::shared_ptr<T>>> LoadAssetsAsync(
        ResourceLocationList locations, engine::Delegate<void(const std::shared_ptr<T>&)> callback = {},
        bool invokeAutoLoads = false, engine::CancellationToken token = {}) {
        co_await AddressableContent::Current().DownloadDependencies(locations, token);
        std::vector<std::shared_ptr<T>> assets;
        for (const ResourceLocation& location : locations) {
            const auto asset = location.Bundle->Content()->LoadAt<T>(location.Asset);
            if (!asset) continue;
            if constexpr (std::is_same_v<T, engine::SceneObject>)
                if (invokeAutoLoads) InvokeAutoLoads(*asset);
            assets.push_back(asset);
            callback(asset);
        }
        co_return assets;
    }
    static void InvokeAutoLoads(engine::SceneObject& object);

private:
    static engine::Task<> SetUpCatalog(engine::Delegate<void()> completed);
};

}  // namespace Core

namespace Service {

class IAddressableLoaderService : public KestrowLib::IOC::IService, public Core::AddressableLoader {};
class AddressableLoaderService : public IAddressableLoaderService {};

}  // namespace Service
}  // namespace Kestrow::SDK::Addressable
