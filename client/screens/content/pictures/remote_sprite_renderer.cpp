/*
 * Downloads a picture and lays it over the sprite renderer of the same object, on a child renderer
 * created for the first picture and reused after that. SetSprite hands the request to the
 * downloader, whose answer comes back to OnDownloaded; that scales, sorts and enables the child,
 * then starts the fade. The original sprite is hidden only at the end, so that it fills the view
 * until the picture covers it. The picture's texture is held by graphic_ until the next picture or
 * OnDie.
 */
#include "client/screens/content/pictures/remote_sprite_renderer.h"

#include <algorithm>

#include "client/base/util/engine/screen_utils.h"
#include "engine/anim/tween.h"
#include "engine/gfx/texture.h"

namespace Kestrow::SDK::Sprites {

using engine::Vec2;

void RemoteSpriteRenderer::Describe(engine::ClassBuilder<RemoteSpriteRenderer>& type) {
    using Self = RemoteSpriteRenderer;
    type.Base<Actor>()
        .Field("HideOriginalSprite", &Self::hideOriginalSprite_)
        .Field("fadeTime", &Self::fadeTime_)
        .Field("AddSortingOrderValue", &Self::addSortingOrder_)
        .Field("DownloadPriority", &Self::downloadPriority_)
        .Field("CacheType", &Self::cacheType_)
        .Field("Cachevalue", &Self::cacheValue_)
        .Field("UniformScale", &Self::uniformScale_)
        .Field("ScaleToFit", &Self::scaleToFit_)
        .Field("FullScreen", &Self::fullScreen_)
        .Field("RemoteSpriteOpacity", &Self::opacity_);
}

void RemoteSpriteRenderer::OnAwake() {
    Actor::OnAwake();
    original_ = Get<engine::SpriteRenderer>();
    // Until this has run the downloader ignores requests, so a SetSprite before the object awakes
    // fetches nothing and calls nobody.
    downloader_.Initialize(KestrowLib::FileType(downloadPriority_), cacheType_, cacheValue_);
}

void RemoteSpriteRenderer::OnDie() {
    graphic_.Clear();
    Actor::OnDie();
}

void RemoteSpriteRenderer::SetSprite(const std::string& remoteResource, Finished onFinished) {
    downloader_.SetSprite(remoteResource,
                          Services::Http::SpriteDownloader::Downloaded::Of<&RemoteSpriteRenderer::OnDownloaded>(this),
                          std::move(onFinished));
}

void RemoteSpriteRenderer::OnDownloaded(bool success, const TextureHandle& texture, const Finished& onFinished) {
    if (!success) return onFinished(false);
    if (!remote_) remote_ = &engine::SceneObject::Create("Remote", Object()).Add<engine::SpriteRenderer>();
    const auto& data = texture.Data()->Data();
    // Has to come before SwitchRemoteSprite, which sets sprite and position through graphic_.
    graphic_ = Services::Http::RemoteGraphic(*remote_, texture);
    downloader_.SwitchRemoteSprite(data, graphic_);
    const Vec2 scale = ScaleFor({float(data->Width()), float(data->Height())});
    remote_->Transform().SetLocalScale({scale.x, scale.y, 0});
    if (original_) {
        remote_->SetSortingLayer(original_->SortingLayer());
        remote_->SetSortingOrder(original_->SortingOrder() + addSortingOrder_);
    }
    remote_->SetEnabled(true);
    Fade(onFinished);
}

/// Below its object, whose own scale counts besides.
Vec2 RemoteSpriteRenderer::ScaleFor(Vec2 picture) const {
    // Without either flag the picture keeps its own size, even when fullScreen_ is set.
    if (!uniformScale_ && !scaleToFit_) return {1, 1};
    Vec2 target = picture;
    if (fullScreen_)
        target = KestrowLib::ScreenUtils::GetScreenRect().Size() * engine::Sprite().pixelsPerUnit;
    else if (original_ && original_->Sprite())
        target = original_->Sprite()->Size() * engine::Sprite().pixelsPerUnit;
    const Vec2 scale{target.x / picture.x, target.y / picture.y};
    if (!uniformScale_) return scale;
    // The smaller factor fits the picture inside the target, the larger one covers it. A picture
    // of 200 x 100 for a target of 400 x 400 has the factors 2 and 4: fitted it becomes 400 x 200,
    // covering 800 x 400.
    const float both = scaleToFit_ ? std::min(scale.x, scale.y) : std::max(scale.x, scale.y);
    return {both, both};
}

void RemoteSpriteRenderer::Fade(const Finished& onFinished) {
    remote_->SetColor({1, 1, 1, fadeTime_ > 0 ? 0.f : 1.f});
    if (fadeTime_ <= 0) {
        onFinished(true);
        return HideOriginal();
    }
    engine::FadeTo(*remote_, opacity_ < 0 ? 1 : opacity_, fadeTime_)
        .OnComplete([self = engine::Ref<RemoteSpriteRenderer>(this), onFinished] {
            onFinished(true);
            // The object may have died during the fade or in onFinished, hence the check after the
            // call.
            if (self) self->HideOriginal();
        });
}

void RemoteSpriteRenderer::HideOriginal() {
    if (hideOriginalSprite_ && original_) original_->SetAlpha(0);
}

}  // namespace Kestrow::SDK::Sprites
