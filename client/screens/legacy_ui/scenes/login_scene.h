#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/screens/legacy_ui/scenes/sprite_scene.h"
#include "client/screens/web_pages/web_view_client.h"
#include "client/shell/neighbours/i_device_services.h"

namespace KestrowLib {

/// The login of the older family: one of several sets of buttons, by what the server and the device offer. The buttons
/// are children of their set: "ButtonFbLogin", "ButtonGooglePlayLogin", "ButtonGuestLogin".
class LoginScene : public SpriteScene {
public:
    static void Describe(engine::ClassBuilder<LoginScene>& type);

    SceneType GetSceneType() const override { return SceneType::Login; }
    /// Asks whether to leave the game.
    bool OnBackButtonPressed() override;
    void OnLoginSelected(LoginPlatform platform);

protected:
    void OnStart() override;
    void RegisterServerCommands() override;
    void OnRoomJoin() override;
    void OnLobbyJoin() override;
    bool HasMenuMetroButton() const override { return false; }

private:
    void ShowLoginButtonsSet();
    void InitLoginButtons();
    /// Nothing happens for a set without it.
    void InitButton(const char* name, bool isOffered, LoginPlatform platform);
    void ShowTermsOfService();

    engine::Ref<engine::SceneObject> loginButtonsDefault_, loginButtonsGuestPrimary_, loginButtonsApple_,
        loginButtonsGooglePlay_;
    engine::Ref<engine::SceneObject> loginButtons_;  ///< the set that is shown
    IOC::ServiceBridge<IOnlineSystemAnalytics> analytics_;
    IOC::ServiceBridge<ITermsOfService> terms_;
    IOC::ServiceBridge<IAdvertisingIdService> advertisingId_;
    IOC::ServiceBridge<Kestrow::SDK::Services::WebView::IWebViewService> webView_;
};

}  // namespace KestrowLib
