#pragma once

#include <string>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/shell/progress_bar.h"

namespace KestrowLib {

/// What the player sees from the start of the program until the first scene that they can use: pictures and a bar. The
/// bar creeps by itself as long as nobody knows how far the start is; then whoever loads moves it:
///   SplashScreen::UpdateLoadingProgress(0.8f);
/// The operations do nothing when there is no splash any more.
class SplashScreen : public PersistentSingleton<SplashScreen, ShowInHierarchyNoSpawn> {
public:
    /// By the first scene. Once.
    static void Show();

    static void ShowLoadingBar();
    static void HideLoadingBar();
    static void UpdateLoadingProgress(float progress);
    /// How far the bar has crept.
    static float LoadingProgress();
    /// The estimated progress stays where it is from now on.
    static void FinishEstLoading();
    /// Lets it fade away, once.
    static void HideSplash();
    static bool IsSplashVisible();

    /// A picture of the content server in place of the built-in one, which stays until it has come, and when it can't
    /// be had.
    static void UpdateRemoteBg(const std::string& path, bool isDefault);
    static void ShowDefaultTheme();

protected:
    void OnAwake() override;
    void OnLateUpdate() override;

private:
    /// The one that is seen, or none.
    static SplashScreen* Visible();
    /// The one that the game has for its start, if any.
    void ShowOwnPicture();
    void Estimate();

    engine::Ref<engine::SceneObject> splash_;
    engine::Ref<engine::SceneObject> art_;       ///< the built-in one
    engine::Ref<engine::SceneObject> remoteBg_;  ///< that of a theme
    engine::Ref<ProgressBar> loadingBar_;
    float loadingProgress_ = 0;
    bool isEstLoading_ = false;
};

}  // namespace KestrowLib
