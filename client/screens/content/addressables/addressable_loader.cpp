/*
 * Works out where the catalogue of this build lies, brings it up to date and looks content up in
 * it by labels. Setup builds the remote path, passes it to AddressableContent and starts
 * SetUpCatalog, which downloads only if the hashes differ and then calls back. LoadLocations is
 * useful after that, for it searches the catalogue as it stands and downloads nothing; the bundles
 * are opened later, by LoadAssetsAsync.
 */
#include "client/screens/content/addressables/addressable_loader.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/screens/content/addressables/addressable_content_logger.h"
#include "client/servers/settings/project_settings.h"

namespace Kestrow::SDK::Addressable::Core {

namespace {

/// "Android"
std::string EnvironmentName() {
    return Extensions::EnumExtensions::ToString(KestrowLib::ProjectSettings::Environment());
}

struct RemotePath {
    std::string path, postFix;
};
// Kept with the application, so both getters read what Setup wrote last.
RemotePath& TheRemotePath() { return engine::Application::Current().Get<RemotePath>(); }

}  // namespace

const std::string& AddressableLoader::RuntimeRemotePath() { return TheRemotePath().path; }
const std::string& AddressableLoader::RuntimeRemotePathPostFix() { return TheRemotePath().postFix; }

void AddressableLoader::Setup(AddressableDeployMode env, const std::string& host, const std::string& hash,
                              engine::Delegate<void()> completed) {
    using Settings::AddressableRuntimeSettings;
    // Without a player version no path can be built. The callback comes at once then, and the
    // remote path and the catalogue are left as they were.
    if (!AddressableRuntimeSettings::IsEnabled() || AddressableRuntimeSettings::PlayerVersion().empty()) {
        AddressableContentLogger::AddressableContent().Warning()(
            "No player version set for build, addressables wont work");
        return Extensions::SafeInvoke(completed);
    }
    const auto& project = KestrowLib::IProjectSettings::Current();
    // One slash at the end is dropped, as the next part brings its own: "content/" and "content"
    // both lead to "content/addressables/PRO/…".
    const std::string folder = host.ends_with('/') ? host.substr(0, host.size() - 1) : host;
    TheRemotePath() = {folder + "/addressables/" + (env == AddressableDeployMode::Pro ? "PRO" : "PRE") + "/" +
                           project.GetGameName() + "/" + EnvironmentName() + "/" +
                           AddressableRuntimeSettings::PlayerVersion(),
                       "hash=" + hash};
    AddressableContentLogger::AddressableContent().Info()("RemotePath: {0}, PostFix: {1}", RuntimeRemotePath(),
                                                          RuntimeRemotePathPostFix());
    // Has to come before SetUpCatalog, which relies on the path and the hashes set here.
    AddressableContent::Current().Initialize(RuntimeRemotePath(), hash);
    // Not awaited: Setup can return while the catalogue is still on its way, and only the callback
    // tells that it is done.
    SetUpCatalog(std::move(completed));
}

engine::Task<> AddressableLoader::SetUpCatalog(engine::Delegate<void()> completed) {
    if (AddressableContent::Current().IsUpdateRequired()) {
        const auto update = AddressableContent::Current().UpdateCatalog();
        try {
            co_await update;
            AddressableContentLogger::AddressableContent().Info()("Catalog updated");
        } catch (const engine::OperationCanceledException&) {
            // Caught apart from the other failures, so that it isn't logged as one; the callback
            // is not called then.
            throw;  // the game ends
        } catch (const std::exception& error) {
            // What Initialize read from the device stays in use, and the callback still comes.
            AddressableContentLogger::AddressableContent().Error()("The catalogue can't be updated: {0}", error.what());
        }
    } else {
        AddressableContentLogger::AddressableContent().Info()("No catalog updated required, content stays the same");
    }
    Extensions::SafeInvoke(completed);
}

engine::Task<std::vector<ResourceLocationsHandle>> AddressableLoader::LoadLocations(
    std::vector<KestrowLib::TravelResources> locations, engine::CancellationToken token) {
    token.ThrowIfCancelled();
    std::vector<ResourceLocationsHandle> handles;
    for (KestrowLib::TravelResources& wanted : locations) {
        const auto found = std::make_shared<FoundLocations>();
        // The number follows the order of MergeMode: 0 is UseFirst, 1 Union, 2 Intersection. The
        // tags are read here before the request is moved away below.
        found->Locations = AddressableContent::Current().Find(wanted.tags, MergeMode(wanted.mode));
        found->Wanted = std::move(wanted);
        // A request that found nothing gets a handle too, so that handles[i] belongs to
        // locations[i].
        handles.push_back(
            ResourceLocationsHandle::MakeShareable(std::make_shared<ResourceLocationsSharedPointer>(found)));
    }
    co_return handles;
}

void AddressableLoader::InvokeAutoLoads(engine::SceneObject& object) {
    // LoadAssetsAsync calls this ahead of its own callback, so the components have been told by
    // then.
    for (auto* component : object.GetAll<IAutoLoadAsset>()) component->OnLoaded();
}

}  // namespace Kestrow::SDK::Addressable::Core

namespace Kestrow::SDK::Addressable::Core::Settings {

void AddressableRuntimeSettings::Describe(engine::ClassBuilder<AddressableRuntimeSettings>& type) {
    type.Base<DataAsset>()
        .Field("playerVersion", &AddressableRuntimeSettings::playerVersion_)
        .Field("isEnabled", &AddressableRuntimeSettings::isEnabled_);
}

}  // namespace Kestrow::SDK::Addressable::Core::Settings
