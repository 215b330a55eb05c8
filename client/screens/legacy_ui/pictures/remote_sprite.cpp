#include "client/screens/legacy_ui/pictures/remote_sprite.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/jobs/task_runner.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_sprite_toolkit.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/engine/render_utils.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/base/util/engine/transform_ext.h"
#include "client/base/util/text/string_extensions.h"
#include "client/screens/content/resources/redirector.h"
#include "client/screens/content/texts/locale_codes.h"
#include "client/screens/content/texts/locales.h"
#include "client/screens/legacy_ui/masking/masking_group.h"
#include "client/screens/legacy_ui/widgets/spinner.h"
#include "engine/anim/tween.h"
#include "engine/gfx/texture.h"

namespace KestrowLib {
namespace {

using engine::Vec2;
using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;

constexpr float TearOffSeconds = 1;

}  // namespace

std::vector<engine::EnumValue> EnumNames(GameRemoteSprite::SpriteType*) {
    return {{"SmallIcon", 0}, {"LargeIcon", 1}, {"MoreGames", 2}};
}

void RemoteSprite::Describe(engine::ClassBuilder<RemoteSprite>& type) {
    using Self = RemoteSprite;
    type.Base<Node>()
        .Field("HideOriginalSprite", &Self::hideOriginalSprite_)
        .Field("AnimFadeTimeWhenShowing", &Self::fadeTime_)
        .Field("AddSortingOrderValue", &Self::addSortingOrder_)
        .Field("DownloadPriority", &Self::downloadPriority_)
        .Field("CacheType", &Self::cacheType_)
        .Field("Cachevalue", &Self::cacheValue_)
        .Field("UniformScale", &Self::uniformScale_)
        .Field("ScaleToFit", &Self::scaleToFit_)
        .Field("ScaleToFitBelow4x", &Self::scaleToFitBelow4x_)
        .Field("FullScreen", &Self::fullScreen_)
        .Field("Spinner", &Self::spinnerType_)
        .Field("SpinnerScale", &Self::spinnerScale_);
}

// Its life.

void RemoteSprite::OnAwake() {
    Node::OnAwake();
    downloader_.Initialize(FileType(downloadPriority_), cacheType_, cacheValue_);
    if (spinnerType_ != SpinnerType::None) CreateSpinner();
    ShowSpinner(false);
}

void RemoteSprite::SetDownload(FileType priority, CacheType cacheType) {
    downloadPriority_ = std::int32_t(priority);
    SetCaching(cacheType, cacheValue_);
}

void RemoteSprite::SetCaching(CacheType cacheType, engine::Value cacheValue) {
    cacheType_ = cacheType;
    cacheValue_ = std::move(cacheValue);
    downloader_.Initialize(FileType(downloadPriority_), cacheType_, cacheValue_);
}

void RemoteSprite::SetSpinner(SpinnerType type) {
    spinnerType_ = type;
    if (type != SpinnerType::None) CreateSpinner();
    ShowSpinner(false);
}

void RemoteSprite::CreateSpinner() {
    spinner_ = GetChildWidget<Spinner>("Spinner");
    if (spinner_) return;
    const auto original = Redirector::LoadResource(ProjectSettings::GetSpinner(spinnerType_));
    if (!original) return;
    engine::SceneObject& object = InstantiateObject(*original, &Object());
    object.SetName("Spinner");
    object.Transform().SetLocalScale({spinnerScale_, spinnerScale_, spinnerScale_});
    Extensions::MiscExt::SetSortingLayerRecursively(object, Extensions::MiscExt::GetSortingLayer(Object()));
    Extensions::MiscExt::SetSortingOrderRecursively(object, Extensions::MiscExt::GetSortingOrder(Object()) + 1);
    spinner_ = object.Get<Spinner>();
}

void RemoteSprite::ShowSpinner(bool show) {
    if (!spinner_) return;
    spinner_->Object().SetActive(show);
    show ? spinner_->Play() : spinner_->Stop();
}

void RemoteSprite::OnStart() {
    Node::OnStart();
    AddEventListener<&RemoteSprite::RefreshSprite>(this);
}

void RemoteSprite::OnDie() {
    Node::OnDie();
    Clear(true, false);
}

void RemoteSprite::OnActiveChanged(bool enabled) {
    Node::OnActiveChanged(enabled);
    if (resource_.empty()) return;
    if (enabled) {
        if (std::exchange(tornOff_, std::nullopt).value_or(false)) Reload();
    } else if (!tornOff_.value_or(false)) {
        tornOff_ = false;
        TaskRunner::QueueOnMainThread({*this, [this, time = ++timesOff_] { TearOff(time); }}, TearOffSeconds);
    }
}

void RemoteSprite::TearOff(int timeOff) {
    if (timeOff != timesOff_) return;  // it has been on since
    if (IsActiveInHierarchy() || tornOff_.value_or(true) || !picture_) return;
    tornOff_ = true;
    picture_->SetSprite(nullptr);
    picture_->SetEnabled(false);
    texture_ = {};
}

void RemoteSprite::Reload() {
    const std::string resource = std::exchange(resource_, {});
    downloader_.ClearCachedResource();
    Request(resource);
}

void RemoteSprite::RefreshSprite(const OnDownloadCacheCleared& event) {
    if (event.IsOf(resource_)) Reload();
}

// Requests.

bool RemoteSprite::HasAskedFor(const std::string& resource) const {
    return !resource.empty() && EqualsIgnoreCase(resource_, resource);
}

void RemoteSprite::Request(const std::string& resource, Finished onFinished, bool hidesOriginal) {
    if (resource.empty() || HasAskedFor(resource)) return onFinished(false);
    if (!resource_.empty()) Clear(false, false);
    if (hidesOriginal && spinner_) ConditionalHideOriginal();
    resource_ = resource;
    ShowSpinner(true);
    downloader_.SetSprite(
        resource, Kestrow::SDK::Services::Http::SpriteDownloader::Downloaded::Of<&RemoteSprite::OnDownloaded>(this),
        std::move(onFinished), true);
}

void RemoteSprite::SetSpriteFallback(const std::string& resource, const std::string& fallbackResource,
                                     Finished onFinished) {
    if (HasAskedFor(resource)) return onFinished(false);  // which doesn't mean that it failed
    const auto onFirst = [this, resource, fallbackResource, onFinished](bool success) {
        if (success || EqualsIgnoreCase(resource, fallbackResource)) return onFinished(success);
        Request(fallbackResource, onFinished);
    };
    Request(resource, {*this, onFirst});
}

void RemoteSprite::SetSpriteLocale(const std::string& resource, std::string localeCode, Finished onFinished) {
    if (localeCode.empty()) localeCode = ILocales::Current().LocaleCode();
    SetSpriteFallback(GenerateLocaleResource(resource, localeCode),
                      GenerateLocaleResource(resource, LocaleCodes::GetFallbackLocaleCode()), std::move(onFinished));
}

void RemoteSprite::ShowPicture(const std::string& path, engine::Delegate<void(bool)> onShown) {
    SetCaching(CacheType::Version, {});
    SetSprite(path, std::move(onShown));
}

void RemoteSprite::ShowLocalizedPicture(const std::string& path, engine::Delegate<void(bool)> onShown) {
    SetCaching(CacheType::Version, {});
    SetSpriteLocale(path, {}, std::move(onShown));
}

void RemoteSprite::OnDownloaded(bool success, const TextureHandle& texture, const Finished& onFinished) {
    ShowSpinner(false);
    if (!success) {
        Clear(false, false);  // first: whoever hears of it may ask for another one
        return onFinished(false);
    }
    tornOff_ = false;  // nothing is missing any more, though the object may still be off
    const auto& data = texture.Data()->Data();
    picture_ = &RenderUtils::CreateSpriteFromTexture(data, picture_.Get());
    texture_ = texture;
    engine::SceneObject& object = picture_->Object();
    if (object.Parent() != &Object()) object.SetParent(&Object(), false);
    object.Transform().SetLocalPosition({});
    object.Transform().SetLocalRotation({});
    const Vec2 scale = ScaleFor({float(data->Width()), float(data->Height())});
    object.Transform().SetLocalScale({scale.x, scale.y, 0});
    picture_->SetSortingLayer(Extensions::MiscExt::GetSortingLayer(Object()));
    picture_->SetSortingOrder(Extensions::MiscExt::GetSortingOrder(Object()) + addSortingOrder_);
    picture_->SetEnabled(true);
    UI::Masking::RenderService::MaskRenderer(*picture_, Object());
    if (opacity_ >= 0) picture_->SetAlpha(opacity_);
    if (fadeTime_ <= 0) {
        onFinished(true);
        return ConditionalHideOriginal();
    }
    const float alpha = picture_->Alpha();
    picture_->SetAlpha(0);
    engine::FadeTo(*picture_, alpha, fadeTime_).OnComplete([self = engine::Ref<RemoteSprite>(this), onFinished] {
        onFinished(true);
        if (self) self->ConditionalHideOriginal();
    });
}

Vec2 RemoteSprite::ScaleFor(Vec2 picture) const {
    const bool fits = scaleToFitBelow4x_ && ISpriteToolkit::Current().CurrentPlatform() != "4x";
    if (!fits && !uniformScale_ && !scaleToFit_) return {1, 1};
    Vec2 target{1, 1};
    if (fullScreen_)
        target = ScreenUtils::GetScreenRect().Size();
    else if (const auto& original = OriginalSprite(); original.Sprite())
        target = original.LocalBounds().Size();
    const Vec2 scale{target.x / picture.x, target.y / picture.y};
    if (!uniformScale_) return scale;
    const float both = fits || scaleToFit_ ? std::min(scale.x, scale.y) : std::max(scale.x, scale.y);
    return {both, both};
}

void RemoteSprite::ClearNounce() {
    downloader_.DropAnswers();
    if (!texture_.IsValid() && !tornOff_.value_or(false)) Clear(false, false);  // so that it can be asked for again
}

void RemoteSprite::Clear(bool destroyRenderer, bool unloadResources) {
    downloader_.DropAnswers();
    ShowSpinner(false);
    if (picture_) engine::KillTweensOf(*picture_);
    if (picture_ && destroyRenderer) {
        picture_->Object().Destroy();
        picture_ = nullptr;
    } else if (picture_) {
        picture_->SetSprite(nullptr);
        picture_->SetEnabled(false);
    }
    texture_ = {};
    if (unloadResources) ICurrentScene::Current().UnloadUnusedAssets();
    if (hideOriginalSprite_ && !Object().IsDestroyed()) OriginalSprite().SetEnabled(true);
    resource_.clear();
}

// Looks.

void RemoteSprite::SetOpacity(float opacity) {
    Node::SetOpacity(opacity);
    opacity_ = std::clamp(opacity, 0.f, 1.f);
}

void RemoteSprite::SetFullScreen(bool isFullScreen) {
    uniformScale_ = true;
    fullScreen_ = isFullScreen;
    scaleToFit_ = !isFullScreen;
}

void RemoteSprite::ScaleToSize(float width, float height) {
    const auto& sprite = OriginalSprite().Sprite();
    const Vec2 size = sprite ? sprite->Size() : Vec2{};
    Transform().SetLocalScale({size.x > 0 ? width / size.x : 0, size.y > 0 ? height / size.y : 0, 0});
}

void RemoteSprite::ConditionalHideOriginal() {
    if (hideOriginalSprite_) OriginalSprite().SetEnabled(false);
}

void RemoteSprite::PutBelowOthers() {
    if (picture_) Extensions::TransformExt::AppendChild(Object(), picture_->Object(), false);
}

// The sorts of it.

void URLRemoteSprite::Describe(engine::ClassBuilder<URLRemoteSprite>& type) { type.Base<RemoteSprite>(); }

void URLRemoteSprite::SetSprite(const std::string&, Finished) {
    throw engine::EngineException(
        "URLRemoteSprite sprites can not be used using SetSprite. Please use Load method instead!");
}

void GameRemoteSprite::Describe(engine::ClassBuilder<GameRemoteSprite>& type) {
    type.Base<RemoteSprite>().Field("Type", &GameRemoteSprite::type_);
}

void GameRemoteSprite::Load(int gameId, Finished onFinished, std::optional<SpriteType> type) {
    Load(Locales::LocalizedGameNameKey(gameId), std::move(onFinished), type);
}

void GameRemoteSprite::Load(const std::string& gameName, Finished onFinished, std::optional<SpriteType> type) {
    using Kestrow::SDK::Extensions::EnumExtensions::ToString;
    Request(ProjectSettings::GetCDNIconUrl(gameName, ToString(type.value_or(type_))), std::move(onFinished), true);
}

void GameRemoteSprite::SetSprite(const std::string&, Finished) {
    throw engine::EngineException(
        "GameRemoteSprite sprites can not be used using SetSprite. Please use Load method instead!");
}

void PresetRemoteSprite::Describe(engine::ClassBuilder<PresetRemoteSprite>& type) {
    type.Base<RemoteSprite>().Field("SpriteLocation", &PresetRemoteSprite::spriteLocation_);
}

void PresetRemoteSprite::OnAwake() {
    RemoteSprite::OnAwake();
    if (!spriteLocation_.empty())
        SetSprite(Extensions::MiscExt::Fmt(ProjectSettings::CDN_GR_BASE_PATH, spriteLocation_));
}

}  // namespace KestrowLib
