#include "client/screens/legacy_ui/scenes/loading_screen_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/legacy_ui/controls/progress_bar.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/screens/legacy_ui/texts/loading_bar.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {
namespace {

constexpr float ShowSeconds = 0.5f;

void Paint(const engine::Ref<engine::TextRenderer>& label, const LoadingStyleConfig& style) {
    if (!label) return;
    label->SetColor(style.FontStyle.FontColor);
    label->Style().outlineColor = style.FontStyle.ShadowColor;
}

}  // namespace

void LoadingSreenManager::OnAwake() {
    PersistentSingleton::OnAwake();
    node_ = &Object().GetOrAdd<Node>();
    if (auto* const picture = Children::Find(Object(), "LoadingScreen")) {
        picture_ = &picture->GetOrAdd<engine::SpriteRenderer>();
        remotePicture_ = &picture->GetOrAdd<RemoteSprite>();
        remotePicture_->SetUniformScale(false);
    }
    tip_ = Children::Get<engine::TextRenderer>(Object(), "LoadingTips");
    percentage_ = Children::Get<engine::TextRenderer>(Object(), "LoadingProgressLabel");
    bar_ = Children::Get<ProgressBar>(Object(), "LoadingProgress");
    for (engine::Renderer* const drawn : Object().GetAllInTree<engine::Renderer>(true)) drawn->SetSortingLayer("Top");
}

void LoadingSreenManager::OnStart() {
    PersistentSingleton::OnStart();
    UpdateProgress(0);
    Object().SetActive(false);
}

/// A match hides it itself, once it is set up.
void LoadingSreenManager::OnTravelToSceneCompleted(const std::string& previousScene, const std::string& newScene) {
    PersistentSingleton::OnTravelToSceneCompleted(previousScene, newScene);
    const auto* const scene = CurrentScene::Get();
    if (Object().IsActive() && scene && !scene->IsGame()) Show(false, {}, true);
}

void LoadingSreenManager::SetLoadingScreen(const LoadingStyleConfig& style) {
    config_ = style;
    if (remotePicture_) remotePicture_->Clear(false, false);
    if (!style.CollectionName.empty()) {
        if (picture_) picture_->SetSprite(nullptr);
        auto sprite =
            engine::Application::Current().Assets().Load<const engine::Sprite>(style.CollectionName + "/Loading");
        if (sprite && picture_) {
            picture_->Transform().SetLocalScale({style.Scale, style.Scale, 1});
            picture_->SetSprite(std::move(sprite));
        } else {
            KWLog::W(CommonLogCategories::Core)("LoadingScreen: Could not set null collection {0}",
                                                style.CollectionName);
        }
    } else if (style.RemoteSpriteResource.empty()) {
        KWLog::W(CommonLogCategories::Core)(
            "LoadingScreen: We need atleast a collection ref or a remote resource to function!");
    }
    if (bar_) {
        bar_->SetFillColor(style.PrimaryColor);
        bar_->SetBackColor(style.SecondaryColor);
    }
    Paint(tip_, style);
    Paint(percentage_, style);
}

void LoadingSreenManager::Show(bool show, engine::Delegate<void(bool)> onShown, bool animate) {
    if (!show || !config_.CollectionName.empty()) return ShowNow(show, onShown, animate);
    if (!remotePicture_) return onShown(false);
    const float scale = ScreenUtils::GetLoadingScreenSizeMultiplier();
    picture_->Transform().SetLocalScale({scale, scale, 1});
    const auto onPicture = [this, onShown, animate](bool isThere) {
        isThere ? ShowNow(true, onShown, animate) : onShown(false);
    };
    remotePicture_->Clear(false, false);
    remotePicture_->SetCaching(config_.RemoteSpriteCacheType, {});
    remotePicture_->SetSprite(config_.RemoteSpriteResource, {*this, onPicture});
}

void LoadingSreenManager::ShowNow(bool show, const engine::Delegate<void(bool)>& onShown, bool animate) {
    showing_ = show;
    const auto onEnd = [this](Node&) {
        if (!showing_ && remotePicture_) remotePicture_->Clear(false, false);
    };
    if (animate)
        node_->ShowNode(show, ShowSeconds, {*this, onEnd}, show ? Interpolator::BackOutInst : Interpolator::Exp10Out);
    else
        Object().SetActive(show);
    UpdateProgress(0);
    if (show) {
        if (tip_) UI::Widgets::LoadingBar::ShowRandomTip(*tip_);
        onShown(true);
    }
    if (!Object().IsActive()) onEnd(*node_);
}

void LoadingSreenManager::UpdateProgress(float fraction) {
    const float shown = std::clamp(fraction, 0.f, 1.f);
    if (bar_) bar_->SetProgress(shown);
    if (percentage_) percentage_->SetText(Extensions::MiscExt::Percentage(shown));
}

}  // namespace KestrowLib
