#pragma once

#include <string>

#include "client/base/core/behaviour/actor.h"
#include "client/screens/content/pictures/sprite_downloader.h"
#include "client/shell/neighbours/i_start_content.h"
#include "engine/render/sprite_renderer.h"

namespace Kestrow::SDK::Sprites {

/// Lays a picture from outside over the sprite beside it, outside of canvases: a background, say.
///   {"class": "SpriteRenderer", "sprite": "table"}, {"class": "RemoteSpriteRenderer", "FullScreen": true}
///   background_->SetSprite(theme.Background);
class RemoteSpriteRenderer : public Behaviour::Actor, public KestrowLib::IRemotePicture {
public:
    using Finished = engine::Delegate<void(bool success)>;

    static void Describe(engine::ClassBuilder<RemoteSpriteRenderer>& type);

    /// Tells whether the picture shows, once it is fully there. False also for the one that is shown already, or on its
    /// way.
    virtual void SetSprite(const std::string& remoteResource, Finished onFinished = {});

    void ShowPicture(const std::string& path, engine::Delegate<void(bool)> onShown) override {
        SetSprite(path, std::move(onShown));
    }
    float FadeSeconds() const override { return fadeTime_; }

protected:
    void OnAwake() override;
    void OnDie() override;

private:
    using TextureHandle = Graphics::TextureHandle;

    void OnDownloaded(bool success, const TextureHandle& texture, const Finished& onFinished);
    engine::Vec2 ScaleFor(engine::Vec2 picture) const;
    void Fade(const Finished& onFinished);
    void HideOriginal();

    bool hideOriginalSprite_ = true;
    float fadeTime_ = 1;
    std::int32_t addSortingOrder_ = 0;
    std::int32_t downloadPriority_ = std::int32_t(KestrowLib::FileType::texture);
    KestrowLib::CacheType cacheType_ = KestrowLib::CacheType::ExpireTime;
    engine::Value cacheValue_{3600};
    bool uniformScale_ = true;
    bool scaleToFit_ = false;
    bool fullScreen_ = false;
    float opacity_ = -1;  // below 0: 1

    engine::Ref<engine::SpriteRenderer> original_, remote_;
    Services::Http::RemoteGraphic graphic_;
    Services::Http::SpriteDownloader downloader_;
};

}  // namespace Kestrow::SDK::Sprites
