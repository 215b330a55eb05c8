/*
 * Puts a prefab over the start of the program and moves its bar. Show() makes the one object, and
 * OnAwake() clones the prefab under it and starts the estimate, which OnLateUpdate() carries on
 * until it reaches its limit or FinishEstLoading() stops it. Most static operations go through
 * Visible(), which needs splash_; HideSplash() empties that field, and from then on they do
 * nothing. The picture of a theme and the built-in one take turns through UpdateRemoteBg() and
 * ShowDefaultTheme().
 */
#include "client/shell/waiting/splash_screen.h"

#include <algorithm>

#include "client/base/core/extensions/ranges.h"
#include "client/base/core/neighbours/i_redirector.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/neighbours/i_start_content.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/render/canvas.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {
namespace {

constexpr const char* Template = "Prefabs/Scenes/SplashScreen";
constexpr float FadeOutSeconds = 1;
constexpr float PictureSeconds = 1;

/// How far the bar creeps, and how: a little slower by chance.
constexpr float EST_LOAD_PROGRESS = 0.33f;
// The time for a whole bar, not for the estimated part: at full speed the limit of 0.33 is reached
// after 3.3 seconds.
constexpr float EST_LOAD_PROGRESS_DURATION = 10;
constexpr float EST_LOAD_FLUCTUATION = -0.3f;

}  // namespace

// When the prefab can't be loaded, splash_ stays empty, so Visible() gives none and the estimate
// never starts.
void SplashScreen::OnAwake() {
    PersistentSingleton::OnAwake();
    engine::Application& app = engine::Application::Current();
    const auto original = app.Assets().Load<const engine::SceneObject>(IRedirector::Current().Redirect(Template));
    if (!original) return;
    splash_ = &app.Scenes().Clone(*original, &Object());
    art_ = splash_->FindDescendant("Canvas");
    remoteBg_ = splash_->FindDescendant("RemoteBg");
    const engine::SceneObject* bar = splash_->FindDescendant("LoadingBar");
    loadingBar_ = bar ? bar->Get<ProgressBar>() : nullptr;
    ShowOwnPicture();
    // Goes through Visible(), so splash_ and loadingBar_ have to be set before.
    ShowLoadingBar();
    isEstLoading_ = true;
}

// Without the picture or a place for it the prefab stays as it is.
void SplashScreen::ShowOwnPicture() {
    const std::string path = ProjectSettings::SPLASH_SCREEN_ASSET;
    const auto picture = engine::Application::Current().Assets().Load<const engine::Sprite>(
        path.substr(path.rfind('/') + 1));  // sprites go by their names alone
    const engine::SceneObject* const place = splash_->FindDescendant("SplashImage");
    auto* const image = place ? place->Get<engine::SpriteRenderer>() : nullptr;
    if (!picture || !image) return;
    image->SetSprite(picture);
    image->SetAlpha(0);
    engine::FadeTo(*image, 1, PictureSeconds);
}

void SplashScreen::OnLateUpdate() {
    if (splash_ && isEstLoading_) Estimate();
}

// With Unit() at 0.5, a frame of 0.02 seconds counts as 0.017 and adds 0.0017 to the bar.
void SplashScreen::Estimate() {
    engine::Application& app = engine::Application::Current();
    const float delta = app.Clock().Delta();
    const float step = (delta + delta * app.Random().Unit() * EST_LOAD_FLUCTUATION) / EST_LOAD_PROGRESS_DURATION;
    loadingProgress_ = std::clamp(loadingProgress_ + step, 0.f, EST_LOAD_PROGRESS);
    // Overwrites what others have set on the bar, in each frame until the estimate ends. Whoever
    // knows the real progress calls FinishEstLoading() first.
    UpdateLoadingProgress(loadingProgress_);
    if (Extensions::MiscExt::NearEqual(loadingProgress_, EST_LOAD_PROGRESS)) isEstLoading_ = false;
}

SplashScreen* SplashScreen::Visible() {
    SplashScreen* splash = Instance();
    return splash && splash->splash_ ? splash : nullptr;
}

// HideSplash() leaves this component in place, so a later call finds the instance and brings no
// second splash.
void SplashScreen::Show() {
    if (!Instance() && !IsDead()) engine::SceneObject::Create("SplashScreen").Add<SplashScreen>();
}

void SplashScreen::HideSplash() {
    const SplashScreen* splash = Visible();
    if (!splash) return;
    // Taken out before the fade begins: a second call finds nothing to hide, and the bar is no
    // longer moved while it fades.
    const engine::Ref<engine::SceneObject> old = std::exchange(Instance()->splash_, nullptr);
    auto* group = old->Get<engine::CanvasGroup>();
    if (!group) return old->Destroy();
    group->SetTakesTouches(false);  // what it uncovers can be used at once
    engine::FadeTo(*group, 0, FadeOutSeconds).OnComplete([old] {
        if (old) old->Destroy();
    });
}

// False from the start of the fade, though the picture can still be seen for a second.
bool SplashScreen::IsSplashVisible() {
    const SplashScreen* splash = Visible();
    return splash && splash->splash_->IsActiveInHierarchy();
}

// The bar

void SplashScreen::ShowLoadingBar() {
    const SplashScreen* splash = Visible();
    if (!splash || !splash->loadingBar_) return;
    splash->loadingBar_->Object().SetActive(true);
    splash->loadingBar_->SetProgress(0);
}

void SplashScreen::HideLoadingBar() {
    const SplashScreen* splash = Visible();
    if (splash && splash->loadingBar_) splash->loadingBar_->Object().SetActive(false);
}

void SplashScreen::UpdateLoadingProgress(float progress) {
    const SplashScreen* splash = Visible();
    if (splash && splash->loadingBar_) splash->loadingBar_->SetProgress(progress);
}

// The estimate alone: values given to UpdateLoadingProgress() aren't kept here. It asks
// Instance(), so it still answers after the splash has gone.
float SplashScreen::LoadingProgress() {
    const SplashScreen* splash = Instance();
    return splash ? splash->loadingProgress_ : 0;
}

void SplashScreen::FinishEstLoading() {
    if (SplashScreen* splash = Instance()) splash->isEstLoading_ = false;
}

// Themes

void SplashScreen::UpdateRemoteBg(const std::string& path, bool isDefault) {
    SplashScreen* splash = Visible();
    if (!splash || !splash->remoteBg_) return;
    auto* picture = splash->remoteBg_->Get<IRemotePicture>();
    if (isDefault || !picture) return ShowDefaultTheme();
    splash->remoteBg_->SetActive(true);
    // An earlier ShowDefaultTheme() may have faded the group to 0.
    if (auto* const group = splash->remoteBg_->Get<engine::CanvasGroup>()) group->SetAlpha(1);
    const auto onShown = [splash](bool isShown) {
        if (!isShown) return ShowDefaultTheme();
        if (splash->art_) splash->art_->SetActive(false);  // not before: nobody wants to look at an empty screen
    };
    picture->ShowPicture(path, {*splash, onShown});
}

// The built-in picture is switched on before the other one fades, so there is something to see all
// the time. Without a group or a fade time the other one goes at once.
void SplashScreen::ShowDefaultTheme() {
    SplashScreen* splash = Visible();
    if (!splash) return;
    if (splash->art_) splash->art_->SetActive(true);
    const auto remote = splash->remoteBg_;
    if (!remote) return;
    const auto* picture = remote->Get<IRemotePicture>();
    auto* group = remote->Get<engine::CanvasGroup>();
    if (!picture || !group || picture->FadeSeconds() <= 0) return remote->SetActive(false);
    engine::FadeTo(*group, 0, picture->FadeSeconds()).OnComplete([remote] {
        if (remote) remote->SetActive(false);
    });
}

}  // namespace KestrowLib
