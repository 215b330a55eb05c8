#include "client/screens/content/pictures/remote_image.h"

#include "client/base/core/jobs/task_runner.h"
#include "engine/anim/tween.h"
#include "engine/gfx/texture.h"
#include "engine/render/canvas.h"
#include "engine/scene/rect_transform.h"

namespace Kestrow::SDK::UI {
namespace {

using engine::Color;
using engine::RectTransform;
using engine::SceneObject;
using engine::Vec2;

constexpr Color TransparentWhite{1, 1, 1, 0};
constexpr float ReleaseSeconds = 1, SecondsOfPatience = 0.3f;

void MoveBelow(const engine::Ref<SceneObject>& object, SceneObject& parent) {
    if (object) object->SetParent(&parent, false);
}

}  // namespace

Vec2 SizeFor(AspectMode mode, float ratio, Vec2 parent) {
    const bool isParentWider = parent.x > parent.y * ratio;
    switch (mode) {
        case AspectMode::WidthControlsHeight:
            return {parent.x, parent.x / ratio};
        case AspectMode::HeightControlsWidth:
            return {parent.y * ratio, parent.y};
        case AspectMode::FitInParent:
            return isParentWider ? Vec2{parent.y * ratio, parent.y} : Vec2{parent.x, parent.x / ratio};
        case AspectMode::EnvelopeParent:
            return isParentWider ? Vec2{parent.x, parent.x / ratio} : Vec2{parent.y * ratio, parent.y};
        default:
            return parent;
    }
}

std::vector<engine::EnumValue> EnumNames(AspectMode*) {
    return {
        {"None", 0}, {"WidthControlsHeight", 1}, {"HeightControlsWidth", 2}, {"FitInParent", 3}, {"EnvelopeParent", 4}};
}

void RemoteImage::Describe(engine::ClassBuilder<RemoteImage>& type) {
    using Self = RemoteImage;
    type.Base<Actor>()
        .Field("HideOriginalSprite", &Self::hideOriginalSprite_)
        .Field("fadeTime", &Self::fadeTime_)
        .Field("DownloadPriority", &Self::downloadPriority_)
        .Field("CacheType", &Self::cacheType_)
        .Field("Cachevalue", &Self::cacheValue_)
        .Field("AspectMode", &Self::aspectMode_)
        .Field("UseCustomImageAspectRatio", &Self::useCustomAspectRatio_)
        .Field("CustomAspectRatio", &Self::customAspectRatio_)
        .Field("UseParentTransformValues", &Self::useParentTransformValues_)
        .Field("PreserveAspect", &Self::preserveAspect_)
        .Field("MaskTemplate", &Self::maskTemplate_)
        .Field("ComplementaryImage", &Self::complementaryImage_)
        .Field("SkipIfSame", &Self::skipIfSame_)
        .Field("hideOnDisable", &Self::hideOnDisable_)
        .Field("resource", &Self::resource_)
        .Field("remoteImageOpacity", &Self::opacity_);
}

void RemoteImage::Initialize() {
    downloader_.Initialize(KestrowLib::FileType(downloadPriority_), cacheType_, cacheValue_);
}

void RemoteImage::OnAwake() {
    Actor::OnAwake();
    Initialize();
    if (resource_.empty() || !current_.empty()) return;
    current_ = resource_;
    tornOff_ = true;
}

void RemoteImage::OnActiveChanged(bool isActive) {
    Actor::OnActiveChanged(isActive);
    if (isActive) {
        if (std::exchange(tornOff_, std::nullopt).value_or(false) && !current_.empty()) {
            SetSprite(std::string(current_));
            isComingBack_ = true;
        }
    } else if (hideOnDisable_ && !current_.empty() && !tornOff_.value_or(false)) {
        tornOff_ = false;
        const auto release = [this, time = ++timesOff_] {
            if (time == timesOff_) Release();  // else it has been on since
        };
        KestrowLib::TaskRunner::QueueOnMainThread({*this, release}, ReleaseSeconds);
    }
}

void RemoteImage::SetSprite(const std::string& remoteResource, Finished onFinished, bool force) {
    if (skipIfSame_ && remoteResource == lastResource_ && remoteResource == current_) return onFinished(false);
    current_ = remoteResource;
    force |= std::exchange(isComingBack_, false);  // nobody has heard of that one
    const auto finish = [this, remoteResource, onFinished](bool success) {
        if (picture_ && picture_->Sprite() && !picture_->IsEnabled()) {
            picture_->SetEnabled(true);
            EndFade();
        }
        if (success) lastResource_ = remoteResource;
        onFinished(success);
    };
    downloader_.SetSprite(remoteResource,
                          Services::Http::SpriteDownloader::Downloaded::Of<&RemoteImage::OnDownloaded>(this),
                          {*this, finish}, force);
}

void RemoteImage::SetSpriteFallback(const std::string& remoteResource, const std::string& fallbackResource,
                                    Finished onFinished, bool force) {
    if (!force && !isComingBack_ && downloader_.HasAskedFor(remoteResource))
        return onFinished(false);  // which doesn't mean it failed
    const auto onFirst = [this, fallbackResource, onFinished, force](bool success) {
        if (success) return onFinished(true);
        SetSprite(fallbackResource, onFinished, force);
    };
    SetSprite(remoteResource, {*this, onFirst}, force);
}

void RemoteImage::SwitchTo(const std::string& remoteResource) {
    if (remoteResource != current_) ShowParent();
    SetSprite(remoteResource);
}

void RemoteImage::ChangeTo(const std::string& remoteResource, Finished onFinished, bool force) {
    const auto hide = [this, remoteResource, change = ++changes_] {
        if (change == changes_) HideUnless(remoteResource);
    };
    SetSprite(remoteResource, std::move(onFinished), force);
    if (seen_ != remoteResource) KestrowLib::TaskRunner::QueueOnMainThread({*this, hide}, SecondsOfPatience);
}

void RemoteImage::HideUnless(const std::string& remoteResource) {
    if (seen_ == remoteResource || !picture_) return;
    engine::KillTweensOf(*picture_);
    picture_->SetColor(TransparentWhite);
    ShowPlaceholder();
}

void RemoteImage::OnDownloaded(bool success, const TextureHandle& texture, const Finished& onFinished) {
    isComingBack_ = false;
    if (!success) {
        current_ = lastResource_;
        if (maskTemplate_ && !picture_) Object().GetOrAdd<engine::Mask>();
        return onFinished(false);
    }
    tornOff_.reset();  // nothing is missing any more, though the object may still be off
    const auto& data = texture.Data()->Data();
    aspectRatio_ = useCustomAspectRatio_ ? customAspectRatio_ : float(data->Width()) / float(data->Height());
    CreatePicture();
    graphic_ = Services::Http::RemoteGraphic(*picture_, texture);
    seen_ = current_;
    downloader_.SwitchRemoteSprite(data, graphic_);
    fittedFor_ = {};
    Fit();
    SetEnabled(true);
    Fade(onFinished);
}

void RemoteImage::CreatePicture() {
    if (picture_ && !picture_->Sprite()) {  // given back meanwhile
        picture_->SetEnabled(true);
        return;
    }
    if (oldPicture_) oldPicture_->Object().Destroy();
    if (picture_) engine::KillTweensOf(*picture_);
    oldPicture_ = picture_;
    SceneObject& object = SceneObject::Create(Object().Name(), Object());
    object.SetSiblingIndex(0);
    object.MakeTransform<RectTransform>();
    picture_ = &object.Add<engine::SpriteRenderer>();
    MoveBelow(complementaryImage_, object);
    if (!maskTemplate_) return;
    if (auto* mask = Get<engine::Mask>()) SceneObject::Destroy(*mask);
    object.Add<engine::Mask>();
    MoveBelow(maskTemplate_, object);
}

void RemoteImage::LateFrame() { Fit(); }

void RemoteImage::Fit() {
    const auto* area = Transform().AsRect();
    if (!picture_ || !area || area->Size() == fittedFor_) return;
    fittedFor_ = area->Size();
    auto& rectangle = static_cast<RectTransform&>(picture_->Transform());
    const AspectMode inParent = preserveAspect_ ? AspectMode::FitInParent : AspectMode::None;
    rectangle.SetSize(SizeFor(useParentTransformValues_ ? inParent : aspectMode_, aspectRatio_, fittedFor_));
}

void RemoteImage::Fade(const Finished& onFinished) {
    picture_->SetColor(TransparentWhite);
    if (fadeTime_ <= 0) {
        picture_->SetAlpha(1);
        onFinished(true);
        return EndFade();
    }
    if (oldPicture_) engine::FadeTo(*oldPicture_, 0, fadeTime_);
    engine::FadeTo(*picture_, opacity_ < 0 ? 1 : opacity_, fadeTime_)
        .OnComplete([self = engine::Ref<RemoteImage>(this), onFinished] {
            onFinished(true);
            if (self) self->EndFade();
        });
}

void RemoteImage::EndFade() {
    if (oldPicture_) oldPicture_->Object().Destroy();
    oldPicture_ = nullptr;
    if (hideOriginalSprite_) HidePlaceholder();
}

void RemoteImage::HidePlaceholder() {
    auto* const placeholder = Get<engine::SpriteRenderer>();
    if (!placeholder || placeholderColor_) return;
    placeholderColor_ = placeholder->Color();
    placeholder->SetColor({0, 0, 0, 0});
}

void RemoteImage::ShowPlaceholder() {
    auto* const placeholder = Get<engine::SpriteRenderer>();
    if (placeholder && placeholderColor_) placeholder->SetColor(*placeholderColor_);
    placeholderColor_.reset();
}

void RemoteImage::Clear() {
    Release();
    if (picture_) picture_->SetEnabled(false);
    ShowPlaceholder();
}

void RemoteImage::Release() {
    if (Object().IsActiveInHierarchy() || tornOff_.value_or(false)) return;
    tornOff_ = true;
    GiveBack();
}

void RemoteImage::GiveBack() {
    graphic_.Clear();
    ShowPlaceholder();
    lastResource_.clear();
    seen_.clear();
    downloader_.ClearCachedResource();
}

void RemoteImage::ShowParent() {
    if (picture_) engine::KillTweensOf(*picture_);
    if (oldPicture_) oldPicture_->Object().Destroy();
    downloader_.DropAnswers();
    GiveBack();
    current_.clear();
}

void RemoteImage::OnDie() {
    graphic_.Clear();
    Actor::OnDie();
}

}  // namespace Kestrow::SDK::UI
