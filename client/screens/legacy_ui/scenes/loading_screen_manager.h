#pragma once

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/screens/content/downloads/file_type.h"
#include "client/screens/content/texts/locale_font_loader.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/shell/neighbours/i_scene_loading_screen.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

class ProgressBar;
class RemoteSprite;

/// How the loading screen of an older scene looks.
struct LoadingStyleConfig {
    engine::Color PrimaryColor = engine::Color::White();  ///< of the bar, and of what is behind it
    engine::Color SecondaryColor{0.5f, 0.5f, 0.5f, 1};
    Kestrow::SDK::Localization::FontStyleConfig FontStyle;
    std::string RemoteSpriteResource;  ///< a picture of the content server …
    CacheType RemoteSpriteCacheType = CacheType::Version;
    std::string CollectionName;  ///< … unless there is a folder of sprites, with one named "Loading"
    float Scale = 2;             ///< of that sprite
};

/// The older loading screen: a picture, a tip and a bar. The first one that a scene brings stays for the rest of the
/// run. Beside the node of its object; children: "LoadingScreen", "LoadingTips", "LoadingProgress" and
/// "LoadingProgressLabel".
///   manager.SetLoadingScreen({.CollectionName = "sprites/loading"});
///   manager.Show(true, {}, true);
class LoadingSreenManager : public PersistentSingleton<LoadingSreenManager, ShowInHierarchyNoSpawn>,
                            public ISceneLoadingScreen {
public:
    static void Describe(engine::ClassBuilder<LoadingSreenManager>&) {}

    void SetLoadingScreen(const LoadingStyleConfig& style);
    void Show(bool show, engine::Delegate<void(bool success)> onShown, bool animate) override;
    void UpdateProgress(float fraction) override;
    bool Showing() const { return showing_; }

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnTravelToSceneCompleted(const std::string& previousScene, const std::string& newScene) override;

private:
    void ShowNow(bool show, const engine::Delegate<void(bool)>& onShown, bool animate);

    engine::Ref<Node> node_;
    engine::Ref<engine::SpriteRenderer> picture_;
    engine::Ref<RemoteSprite> remotePicture_;  ///< over it
    engine::Ref<engine::TextRenderer> tip_, percentage_;
    engine::Ref<ProgressBar> bar_;
    LoadingStyleConfig config_;
    bool showing_ = false;
};

}  // namespace KestrowLib
