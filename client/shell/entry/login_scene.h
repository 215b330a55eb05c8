#pragma once

#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/base/core/neighbours/i_web_view_service.h"
#include "client/shell/neighbours/i_device_services.h"
#include "client/shell/scenes/scene.h"
#include "engine/input/button.h"

namespace TandrelRudivirod::Application::ScenesLogic {

/// Where a player who isn't known yet chooses how to log in. The connection does what they choose; the server then puts
/// them somewhere, and the scene follows.
class LoginScene : public KestrowLib::Core::ScenesLogic::Scene {
public:
    static void Describe(engine::ClassBuilder<LoginScene>& type);

    SceneType GetSceneType() const override { return SceneType::Login; }

    // What the scene's buttons call.
    void OnLoginGuest() { LoginSelected(KestrowLib::LoginPlatform::Guest); }
    void OnLoginFacebook() { LoginSelected(KestrowLib::LoginPlatform::Facebook); }
    void OnLoginApple() { LoginSelected(KestrowLib::LoginPlatform::Apple); }
    void OnLoginGoogle() { LoginSelected(KestrowLib::LoginPlatform::GooglePlay); }

protected:
    void OnStart() override;
    void RegisterServerCommands() override;
    void OnRoomJoin() override;
    void OnLobbyJoin() override;

private:
    using Button = engine::Ref<engine::TapButton>;

    void InitLoginButtons();
    void ShowTermsOfService();
    void LoginSelected(KestrowLib::LoginPlatform platform);
    void SendPlatformDecisionEvent(KestrowLib::LoginPlatform platform);

    SceneGroup gameSceneGroupAsset_, lobbySceneGroupAsset_;
    Button guestSignButton_, facebookSignButton_, appleSignButton_, googleSignButton_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IOnlineSystemAnalytics> analytics_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::ITermsOfService> terms_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IAdvertisingIdService> advertisingId_;
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::Services::WebView::IWebViewService> webView_;
};

}  // namespace TandrelRudivirod::Application::ScenesLogic
