#include "client/screens/content/start_content.h"

#include "client/screens/content/addressables/addressable_loader.h"
#include "client/screens/content/bundles/bundle_store.h"
#include "client/screens/content/bundles/game_bundle_helper.h"
#include "client/screens/content/downloads/download_controller.h"

namespace KestrowLib {

void StartContent::Initialize(const std::string& scene) {
    if (auto* downloads = DownloadController::Instance()) downloads->Initialize(scene);
}

void StartContent::ForgetBundles() { BundleStore::Clear(); }

bool StartContent::HasMasterBundle(const std::string& name) const {
    return GameBundleHelper::GetMasterBundle(name) != nullptr;
}

/// An earlier copy goes first; what is still shown from it stays.
void StartContent::PreloadMasterBundle(const std::string& name, engine::Delegate<void(float)> onProgress,
                                       engine::Delegate<void(const std::string& error, bool cancelled)> onFinished) {
    const auto bundle = GameBundleHelper::GetMasterBundle(name);
    bundle->Unload();
    bundle->DownloadLoad(true, std::move(onFinished), std::move(onProgress));
}

std::string StartContent::PlayerVersion() const {
    using Settings = Kestrow::SDK::Addressable::Core::Settings::AddressableRuntimeSettings;
    return Settings::IsEnabled() ? Settings::PlayerVersion() : "";
}

void StartContent::SetUpAddressables(DeployMode mode, const std::string& url, const std::string& hash,
                                     engine::Delegate<void()> onFinished) {
    using namespace Kestrow::SDK::Addressable;
    const auto environment = mode == DeployMode::Pre ? AddressableDeployMode::Pre : AddressableDeployMode::Pro;
    Core::AddressableLoader::Setup(environment, url, hash, std::move(onFinished));
}

void StartContent::PreloadPicture(const std::string& path, engine::Delegate<void(bool)> onFinished) {
    auto* downloads = DownloadController::Instance();
    if (!downloads) return onFinished(false);
    const auto onLoaded = [onFinished](bool isThere, const DownloadController::TextureHandle&) { onFinished(isThere); };
    downloads->DownloadImage(path, CacheType::Version, {}, DownloadController::ImageCompletion::Free(onLoaded));
}

}  // namespace KestrowLib
