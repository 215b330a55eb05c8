/*
 * Fetches pictures for one component and puts them on a renderer. SpriteDownloader numbers its
 * requests and passes on the answer to the latest one; the owner then builds a RemoteGraphic with
 * the texture and has SwitchRemoteSprite fill it. Initialize must come first.
 */
#include "client/screens/content/pictures/sprite_downloader.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/text/string_extensions.h"
#include "engine/gfx/texture.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"

namespace Kestrow::SDK::Services::Http {

void RemoteGraphic::SetSprite(std::shared_ptr<const engine::Sprite> sprite) {
    if (renderer_) renderer_->SetSprite(std::move(sprite));
}

void RemoteGraphic::SetPosition(engine::Vec2 position) {
    if (!renderer_) return;
    if (auto* rectangle = renderer_->Transform().AsRect())
        rectangle->SetAnchoredPosition(position);
    else
        renderer_->Transform().SetLocalPosition({position.x, position.y, 0});
}

void RemoteGraphic::Clear() {
    if (renderer_) {
        // The sprite is taken off the renderer before the texture is given back, so that nothing
        // draws with it afterwards. The texture goes even when the renderer is already gone.
        renderer_->SetSprite(nullptr);
        renderer_->SetEnabled(false);
    }
    texture_ = {};
}

void SpriteDownloader::Initialize(FileType downloadPriority, CacheType cacheType, engine::Value cacheValue) {
    // The service is resolved once; further calls change only the settings for later requests.
    if (!initialized_) downloader_ = KestrowLib::IOC::ActiveContainer::Resolve<IDownloaderService>();
    initialized_ = true;
    downloadPriority_ = downloadPriority;
    cacheType_ = cacheType;
    cacheValue_ = std::move(cacheValue);
}

bool SpriteDownloader::HasAskedFor(const std::string& remoteResource) const {
    return !remoteResource.empty() && Extensions::StringExtensions::EqualsIgnoreCase(resource_, remoteResource);
}

void SpriteDownloader::SetSprite(const std::string& remoteResource, Downloaded onDownloaded, Finished onFinished,
                                 bool force) {
    if (!initialized_) return;
    // An empty resource is refused even with force, which only lifts the check for the same one.
    if (remoteResource.empty() || (!force && HasAskedFor(remoteResource))) return onFinished(false);
    // Set before the download starts, so that a failed answer finds it and can clear it.
    resource_ = remoteResource;
    const auto onAnswer = [this, remoteResource, onDownloaded, onFinished, request = ++nounce_](
                              bool success, const TextureHandle& texture) {
        const bool isThere = success && texture.IsValid();
        if (!isThere)
            Diagnostics::CoreLogger::Core().Warning()("Failed to download remote resource: {0}", remoteResource);
        // With A as request 1 and B as request 2, A's answer finds nounce_ at 2 and ends here.
        // DropAnswers uses the same check by counting on without a request.
        if (request != nounce_) return;
        if (!isThere) resource_.clear();  // another try may go better
        onDownloaded(isThere, isThere ? texture : TextureHandle(), onFinished);
    };
    downloader_->DownloadImage(remoteResource, cacheType_, cacheValue_, {*this, onAnswer}, false, downloadPriority_);
}

void SpriteDownloader::SwitchRemoteSprite(const std::shared_ptr<engine::Texture>& texture,
                                          RemoteGraphic& target) const {
    if (!initialized_ || !texture) return;
    target.SetSprite(engine::Sprite::Whole(texture));
    target.SetPosition({});
}

}  // namespace Kestrow::SDK::Services::Http
