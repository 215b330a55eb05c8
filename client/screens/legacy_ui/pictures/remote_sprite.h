#pragma once

#include <optional>
#include <string>

#include "client/screens/content/pictures/sprite_downloader.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/neighbours/i_start_content.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

class Spinner;
struct OnDownloadCacheCleared;

/// A picture of the older screens that comes from outside. The sprite beside it is shown until then, and when it
/// doesn't come; it also says how large the picture is to be:
///   banner_->SetSprite("graphicsResources/mobile/common/welcome");
///   banner_->SetSpriteLocale("…/banner");                           // the one in the player's language
/// Only the newest request counts: nobody is called for an earlier one, and what that has brought goes at once, so that
/// no row of a list shows the picture of another. While the object is off for longer than a
/// second the texture is given back; it is fetched again when the object is on.
class RemoteSprite : public Node, public IRemotePicture {
public:
    using Finished = engine::Delegate<void(bool success)>;

    static void Describe(engine::ClassBuilder<RemoteSprite>& type);

    /// Tells whether the picture shows. False also for the one that is shown already, or on its way.
    virtual void SetSprite(const std::string& resource, Finished onFinished = {}) { Request(resource, onFinished); }
    void SetSpriteFallback(const std::string& resource, const std::string& fallbackResource, Finished onFinished = {});
    /// Without a code that of the player's language; the fallback language has the second try.
    void SetSpriteLocale(const std::string& resource, std::string localeCode = {}, Finished onFinished = {});
    static std::string GenerateLocaleResource(const std::string& resource, const std::string& localeCode) {
        return resource + "/" + localeCode;
    }
    // As for scenes and themes: kept as long as this version of the game is.
    void ShowPicture(const std::string& path, engine::Delegate<void(bool)> onShown) override;
    void ShowLocalizedPicture(const std::string& path, engine::Delegate<void(bool)> onShown) override;
    float FadeSeconds() const override { return fadeTime_; }

    /// Shows the sprite beside it again, whatever is on its way.
    virtual void Clear(bool destroyRenderer, bool unloadResources);
    /// For rows of lists that are used again: answers to earlier requests are dropped.
    void ClearNounce();

    void SetOpacity(float opacity) override;
    /// How long what comes from now on is kept.
    void SetCaching(CacheType cacheType, engine::Value cacheValue);
    /// Without it the picture keeps its own size.
    void SetUniformScale(bool isUniform) { uniformScale_ = isUniform; }
    /// Turns while the picture is on its way.
    void SetSpinner(SpinnerType type);

    /// Covers the screen, or else fits into the sprite beside it.
    void SetFullScreen(bool isFullScreen);
    /// Makes the sprite beside it so large.
    void ScaleToSize(float width, float height);
    void ConditionalHideOriginal();
    /// Everything else on its object is drawn over the picture that it shows now.
    void PutBelowOthers();

    /// What is shown or on its way.
    const std::string& Resource() const { return resource_; }
    engine::SpriteRenderer& OriginalSprite() const { return Object().GetOrAdd<engine::SpriteRenderer>(); }

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnActiveChanged(bool enabled) override;
    void OnDie() override;

    /// The sprite beside it is shown until the picture comes, unless it is to be hidden while a spinner turns.
    void Request(const std::string& resource, Finished onFinished = {}, bool hidesOriginal = false);
    bool HasAskedFor(const std::string& resource) const;
    void SetDownload(FileType priority, CacheType cacheType);
    engine::SpriteRenderer* RemoteRenderer() const { return picture_.Get(); }

private:
    using TextureHandle = Kestrow::SDK::Graphics::TextureHandle;

    void CreateSpinner();
    void ShowSpinner(bool show);
    void OnDownloaded(bool success, const TextureHandle& texture, const Finished& onFinished);
    engine::Vec2 ScaleFor(engine::Vec2 picture) const;
    void TearOff(int timeOff);
    void Reload();
    void RefreshSprite(const OnDownloadCacheCleared& event);

    bool hideOriginalSprite_ = true;
    float fadeTime_ = 0;  // 0: at once
    std::int32_t addSortingOrder_ = 0;
    std::int32_t downloadPriority_ = std::int32_t(FileType::texture);
    CacheType cacheType_ = CacheType::ExpireTime;
    engine::Value cacheValue_{3600};
    bool uniformScale_ = true;
    bool scaleToFit_ = false;         // within the target; otherwise it covers it
    bool scaleToFitBelow4x_ = false;  // the same on small screens alone
    bool fullScreen_ = false;         // the target is the screen
    SpinnerType spinnerType_ = SpinnerType::None;
    float spinnerScale_ = 1;

    std::string resource_;
    std::optional<bool> tornOff_;  // the texture was given back because the object was off
    int timesOff_ = 0;
    float opacity_ = -1;  // below 0: as it is
    engine::Ref<engine::SpriteRenderer> picture_;
    engine::Ref<Spinner> spinner_;
    TextureHandle texture_;
    Kestrow::SDK::Services::Http::SpriteDownloader downloader_;
};

/// Of any address.
class URLRemoteSprite : public RemoteSprite {
public:
    static void Describe(engine::ClassBuilder<URLRemoteSprite>& type);

    void LoadFromURL(const std::string& url, Finished onFinished = {}) { Request(url, std::move(onFinished)); }
    /// Throws: use LoadFromURL.
    void SetSprite(const std::string& resource, Finished onFinished) override;
};

/// The icon of a game.
class GameRemoteSprite : public RemoteSprite {
public:
    enum class SpriteType { SmallIcon, LargeIcon, MoreGames };

    static void Describe(engine::ClassBuilder<GameRemoteSprite>& type);

    void Load(int gameId, Finished onFinished = {}, std::optional<SpriteType> type = {});
    void Load(const std::string& gameName, Finished onFinished = {}, std::optional<SpriteType> type = {});
    /// Throws: use Load.
    void SetSprite(const std::string& resource, Finished onFinished) override;

private:
    SpriteType type_ = SpriteType::SmallIcon;
};
std::vector<engine::EnumValue> EnumNames(GameRemoteSprite::SpriteType*);

/// The one that its template names.
class PresetRemoteSprite : public RemoteSprite {
public:
    static void Describe(engine::ClassBuilder<PresetRemoteSprite>& type);

protected:
    void OnAwake() override;

private:
    std::string spriteLocation_;  // below graphicsResources/mobile
};

}  // namespace KestrowLib
