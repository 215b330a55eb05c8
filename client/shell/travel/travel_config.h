#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/shell/neighbours/i_travel_content.h"
#include "engine/base/delegate.h"
#include "engine/data/value.h"
#include "engine/math/color.h"

namespace KestrowLib {

/// How a travel covers the screen.
struct TravelStyle {
    int FadeTime = 1;  ///< whole seconds in which it grows dark, and bright again; 0: it doesn't
    engine::Color FadeColor = engine::Color::Black();
    bool ShowLoading = true;
    std::string LoadingMsg;

    /// An empty text stands for the usual one.
    TravelStyle(int fadeTime, engine::Color fadeColor, bool showLoading, std::string loadingMsg = {});
};

/// A wish to be in another scene:
///   Traveler::TravelToScene(TravelConfig::Default("LobbyScene").SetMessage("PopupLoading.connecting"));
struct TravelConfig {
    std::string SceneName;
    /// Once the player is there.
    engine::Delegate<void()> OnFinished;
    /// Goes on only when the servers have said how to reach the services of the game.
    bool WaitForGlobalServices = true;
    TravelStyle Style;

    /// Names of master bundles: that of the loading screen, and those of the scene.
    std::string LoadingBundle;
    std::vector<std::string> MasterBundles;
    std::vector<TravelResources> Resources;
    std::string RoomCustomizationAtlasPath, RoomCustomizationAtlasFallbackPath;

    TravelConfig(std::string sceneName, engine::Delegate<void()> onFinished, bool waitForGlobalServices,
                 TravelStyle style);

    /// Fades for a second and shows that it is loading.
    static TravelConfig Default(std::string sceneName, engine::Delegate<void()> onFinished = {},
                                bool waitForGlobalServices = true, std::optional<engine::Color> fadeColor = {});
    /// The new scene is there at once, without anything over it.
    static TravelConfig Transparent(std::string sceneName, engine::Delegate<void()> onFinished = {},
                                    bool waitForGlobalServices = true);
    static engine::Color DefaultColor(std::optional<engine::Color> color = {}) {
        return color.value_or(engine::Color::Black());
    }

    // These change the wish and return it. What is empty changes nothing.

    TravelConfig& SetMessage(const std::string& localeKey, const engine::ValueList& args = {});
    TravelConfig& AddMasterBundle(const std::string& name);
    TravelConfig& SetLoadingBundle(const std::string& name);
    /// Each only once.
    TravelConfig& AddAddressableResource(const std::vector<TravelResources>& resources);
};

}  // namespace KestrowLib
