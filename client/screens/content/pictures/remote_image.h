#pragma once

#include <optional>
#include <string>

#include "client/base/core/behaviour/actor.h"
#include "client/screens/content/pictures/sprite_downloader.h"
#include "client/shell/neighbours/i_start_content.h"
#include "engine/render/sprite_renderer.h"

namespace Kestrow::SDK::UI {

/// How the downloaded picture keeps its proportions within the rectangle of the image.
enum class AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };
std::vector<engine::EnumValue> EnumNames(AspectMode*);
/// Of a picture with these proportions (width / height), within or around its parent.
engine::Vec2 SizeFor(AspectMode mode, float ratio, engine::Vec2 parent);

/// A picture on a canvas that comes from outside. The sprite beside it is what the player sees until then, and when it
/// doesn't come:
///   {"class": "SpriteRenderer", "sprite": "avatar_unknown"}, {"class": "RemoteImage", "fadeTime": 0.2}
///   picture_->SetSprite(item.Path);
/// A new picture takes the place of the former one. While the object is off for longer than a second, the texture is
/// given back; it is fetched again when the object is on.
class RemoteImage : public Behaviour::Actor, public KestrowLib::IRemotePicture {
public:
    using Finished = engine::Delegate<void(bool success)>;

    static void Describe(engine::ClassBuilder<RemoteImage>& type);

    /// Before SetSprite, for those whose object has never been on.
    void Initialize();
    /// Tells whether the picture shows, once it is fully there. Nobody is called when another one was asked for since.
    /// False also for the one that is shown already, unless `force` is set.
    void SetSprite(const std::string& remoteResource, Finished onFinished = {}, bool force = false);
    void SetSpriteFallback(const std::string& remoteResource, const std::string& fallbackResource,
                           Finished onFinished = {}, bool force = false);

    /// The same for rows of lists that now stand for something else: the former picture goes at once, and also when the
    /// new one doesn't come.
    void SwitchTo(const std::string& remoteResource);
    /// The same with a moment's patience, for something large that the player looks at: a picture that is at hand takes
    /// the place of the former one softly, and only one that has to be waited for leaves it empty.
    void ChangeTo(const std::string& remoteResource, Finished onFinished = {}, bool force = false);

    /// Shows the sprite beside it again, whatever is on its way.
    void ShowParent();
    /// Gives the picture of an object that is off back now.
    void Clear();

    /// What is shown or on its way.
    const std::string& Resource() const { return current_; }

    void ShowPicture(const std::string& path, engine::Delegate<void(bool)> onShown) override {
        SetSprite(path, std::move(onShown));
    }
    float FadeSeconds() const override { return fadeTime_; }

protected:
    void OnAwake() override;
    void OnActiveChanged(bool isActive) override;
    void OnDie() override;
    void LateFrame() override;

private:
    using TextureHandle = Graphics::TextureHandle;

    void OnDownloaded(bool success, const TextureHandle& texture, const Finished& onFinished);
    void CreatePicture();
    void Fit();
    void Fade(const Finished& onFinished);
    void EndFade();
    void Release();
    void GiveBack();
    void HideUnless(const std::string& remoteResource);
    void HidePlaceholder();
    void ShowPlaceholder();

    bool hideOriginalSprite_ = true;
    float fadeTime_ = 1;
    std::int32_t downloadPriority_ = std::int32_t(KestrowLib::FileType::texture);
    KestrowLib::CacheType cacheType_ = KestrowLib::CacheType::ExpireTime;
    engine::Value cacheValue_{3600};
    AspectMode aspectMode_ = AspectMode::FitInParent;
    bool useCustomAspectRatio_ = false;
    float customAspectRatio_ = 1.6f;
    bool useParentTransformValues_ = false;                               // fills the rectangle …
    bool preserveAspect_ = false;                                         // … but for its proportions
    engine::Ref<engine::SceneObject> maskTemplate_, complementaryImage_;  // come to lie below the picture
    bool skipIfSame_ = false;
    bool hideOnDisable_ = true;
    std::string resource_;  // to be shown from the start
    float opacity_ = -1;    // below 0: 1

    std::string current_, lastResource_;  // asked for; shown
    std::string seen_;                    // the same, from the start of its fade on
    int changes_ = 0;
    std::optional<bool> tornOff_;  // a picture is missing because the object was off
    int timesOff_ = 0;
    bool isComingBack_ = false;                      // fetched again because the object is on again
    std::optional<engine::Color> placeholderColor_;  // while it is hidden
    engine::Ref<engine::SpriteRenderer> picture_, oldPicture_;
    float aspectRatio_ = 1;
    engine::Vec2 fittedFor_;
    Services::Http::RemoteGraphic graphic_;
    Services::Http::SpriteDownloader downloader_;
};

}  // namespace Kestrow::SDK::UI
