#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "client/base/core/ioc/service_bridge.h"
#include "client/screens/content/downloads/i_downloader_service.h"
#include "engine/math/vec.h"

namespace engine {
class SpriteRenderer;
struct Sprite;
}  // namespace engine

namespace Kestrow::SDK::Services::Http {

/// A renderer that shows a downloaded picture, and the picture's texture for as long as it does.
class RemoteGraphic {
public:
    using TextureHandle = Graphics::TextureHandle;

    RemoteGraphic() = default;
    RemoteGraphic(engine::SpriteRenderer& renderer, TextureHandle texture)
        : renderer_(&renderer), texture_(std::move(texture)) {}

    void SetSprite(std::shared_ptr<const engine::Sprite> sprite);
    /// On a canvas from its anchors, else below its parent.
    void SetPosition(engine::Vec2 position);
    /// Shows nothing and gives the texture back.
    void Clear();

private:
    engine::Ref<engine::SpriteRenderer> renderer_;
    TextureHandle texture_;
};

/// Fetches the pictures of one component, of which only the one that was asked for last counts: answers to earlier
/// requests are dropped, however late they come.
class SpriteDownloader : public virtual engine::Tracked {
public:
    using CacheType = KestrowLib::CacheType;
    using FileType = KestrowLib::FileType;
    using TextureHandle = Graphics::TextureHandle;
    using Finished = engine::Delegate<void(bool success)>;
    using Downloaded = engine::Delegate<void(bool success, const TextureHandle& texture, const Finished& onFinished)>;

    /// Before it nothing is fetched, and nobody is called.
    void Initialize(FileType downloadPriority, CacheType cacheType, engine::Value cacheValue);
    /// The owner shows the texture and calls onFinished itself. Without a resource, and for the one that is shown or on
    /// its way unless `force` is set, onFinished is called with false at once.
    void SetSprite(const std::string& remoteResource, Downloaded onDownloaded, Finished onFinished, bool force = false);
    /// It has come, or is on its way.
    bool HasAskedFor(const std::string& remoteResource) const;
    /// The next request for the same resource fetches it again.
    void ClearCachedResource() { resource_.clear(); }
    /// Nobody is called for what is on its way.
    void DropAnswers() { ++nounce_; }
    /// Shows the whole texture around the middle of its parent.
    void SwitchRemoteSprite(const std::shared_ptr<engine::Texture>& texture, RemoteGraphic& target) const;

private:
    KestrowLib::IOC::ServiceBridge<IDownloaderService> downloader_;
    std::string resource_;
    std::uint32_t nounce_ = 0;
    bool initialized_ = false;
    FileType downloadPriority_ = FileType::texture;
    CacheType cacheType_ = CacheType::ExpireTime;
    engine::Value cacheValue_;
};

}  // namespace Kestrow::SDK::Services::Http
