#include "client/base/core/ioc/bucket.h"
#include "client/base/core/neighbours/i_avatar_cache.h"
#include "client/screens/content/addressables/addressable_content_logger.h"
#include "client/screens/content/addressables/addressable_loader.h"
#include "client/screens/content/bundles/bundle_descriptor.h"
#include "client/screens/content/bundles/bundle_settings.h"
#include "client/screens/content/bundles/local_bundle_cache.h"
#include "client/screens/content/downloads/download_controller.h"
#include "client/screens/content/downloads/i_downloader_service.h"
#include "client/screens/content/pictures/avatar_address.h"
#include "client/screens/content/pictures/avatar_remote_image.h"
#include "client/screens/content/pictures/remote_atlas_image_binding.h"
#include "client/screens/content/pictures/remote_sprite_renderer.h"
#include "client/screens/content/pictures/sprite_binding.h"
#include "client/screens/content/resources/redirector.h"
#include "client/screens/content/scene_content.h"
#include "client/screens/content/start_content.h"
#include "client/screens/content/texts/locale_font_loader.h"
#include "client/screens/content/texts/locale_settings.h"
#include "client/screens/content/texts/locales_adapter.h"
#include "client/screens/content/texts/localized_sprite.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

/// Whoever shows one of them loads it anew.
class AvatarCache : public KestrowLib::IAvatarCache {
public:
    void Forget(std::int64_t kestrowId, const std::string& avatarEndpoint) override {
        for (const std::string& url : KestrowLib::AvatarAddress::All(kestrowId, avatarEndpoint))
            if (auto* downloads = KestrowLib::DownloadController::Instance()) downloads->ClearFromCache(url);
    }
};

void AddTypes(engine::TypeRegistry& types) {
    types.Add<KestrowLib::Settings::Project::LocaleSettings, LocalizedSprite,
              Kestrow::SDK::Localization::LocaleFontLoader>();
    types.Add<KestrowLib::BundleDescriptor, KestrowLib::BundleSettings, KestrowLib::Settings::LocalBundleCache,
              Kestrow::SDK::Addressable::Core::Settings::AddressableRuntimeSettings>();
    using namespace Kestrow::SDK;
    types.Add<KestrowLib::AvatarRemoteImage, UI::RemoteImage, Sprites::RemoteAtlasImageBinding,
              Sprites::RemoteSpriteRenderer, Sprites::SpriteBinding>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    KestrowLib::Redirector::Start();  // the settings are read through it
    KestrowLib::SceneContent::Start();
    services.Add<Kestrow::SDK::Core::Localization::ILocalizationService, KestrowLib::LocalesAdapter>();
    using namespace Kestrow::SDK::Services::Http;
    using namespace Kestrow::SDK::Addressable::Service;
    services.Add<IDownloaderService, DownloadControllerProxy>()
        .Add<IAddressableLoaderService, AddressableLoaderService>()
        .Add<KestrowLib::IStartContent, KestrowLib::StartContent>();
}

void StartServices() {
    Kestrow::SDK::Addressable::AddressableContentLogger::Instance();  // administrators see it before it says anything
    static AvatarCache avatars;
    if (!KestrowLib::IAvatarCache::HasCurrent()) KestrowLib::IAvatarCache::SetCurrent(&avatars);
}

}  // namespace

const Subsystem Subsystems::Content{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
