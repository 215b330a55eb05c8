#include "client/shell/entry/login_scene.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/settings/server/authentications_server_settings.h"
#include "client/shell/travel/traveler.h"
#include "engine/culture/culture.h"

namespace TandrelRudivirod::Application::ScenesLogic {
namespace {

constexpr const char* LOGIN_PLATFORM_EVENT = "login_platform_decision";
constexpr const char* LOGIN_PLATFORM_ID_PARAM = "platform";
constexpr const char* IDFA_ZONE = "LoginToS";

}  // namespace

void LoginScene::Describe(engine::ClassBuilder<LoginScene>& type) {
    type.Base<Scene>()
        .Inject(&LoginScene::analytics_)
        .Inject(&LoginScene::terms_)
        .Inject(&LoginScene::advertisingId_)
        .Inject(&LoginScene::webView_)
        .Field("gameSceneGroupAsset", &LoginScene::gameSceneGroupAsset_)
        .Field("lobbySceneGroupAsset", &LoginScene::lobbySceneGroupAsset_)
        .Field("guestSignButton", &LoginScene::guestSignButton_)
        .Field("facebookSignButton", &LoginScene::facebookSignButton_)
        .Field("appleSignButton", &LoginScene::appleSignButton_)
        .Field("googleSignButton", &LoginScene::googleSignButton_);
}

void LoginScene::OnStart() {
    Scene::OnStart();
    KestrowLib::IGameClient::Current().ClearPlayerCache();
    webView_->ClearCookies();
    InitLoginButtons();
}

void LoginScene::InitLoginButtons() {
    using OnTap = engine::Delegate<void()>;
    ShowTermsOfService();
    const auto& logins = KestrowLib::Settings::AuthenticationsServerSettings::Current();
    const struct {
        const Button& button;
        bool isOffered;
        OnTap onTap;
    } buttons[] = {
        {guestSignButton_, KestrowLib::ConnectionHelpers::ShouldShowGuestButton(),
         OnTap::Of<&LoginScene::OnLoginGuest>(this)},
        {facebookSignButton_, true, OnTap::Of<&LoginScene::OnLoginFacebook>(this)},
        {appleSignButton_,
         logins.Enabled && logins.Providers.Apple.Enabled && KestrowLib::ConnectionHelpers::SupportsAppleLogin(),
         OnTap::Of<&LoginScene::OnLoginApple>(this)},
        {googleSignButton_, logins.Enabled && logins.Providers.GooglePlay.Enabled,
         OnTap::Of<&LoginScene::OnLoginGoogle>(this)},
    };
    for (const auto& [button, isOffered, onTap] : buttons) {
        if (!button) continue;
        button->Object().SetActive(isOffered);
        button->OnTap(onTap);
    }
}

void LoginScene::ShowTermsOfService() {
    const auto onShown = [this] {
        if (advertisingId_->IsRequestEnabledForZone(IDFA_ZONE)) advertisingId_->RequestAdvertisingIdentifier(IDFA_ZONE);
    };
    terms_->Show({*this, onShown});
}

void LoginScene::LoginSelected(KestrowLib::LoginPlatform platform) {
    KestrowLib::IShouter::Current().Shout(KestrowLib::CommonShouterKeys::ButtonClick);
    SendPlatformDecisionEvent(platform);
    KestrowLib::IUIAnalytics::Current().RegisterUIEvent("Login", "Send login", KestrowLib::UIType::LOGIN_START);
    KestrowLib::ConnectionHelpers::Login(platform);
}

void LoginScene::SendPlatformDecisionEvent(KestrowLib::LoginPlatform platform) {
    for (const engine::EnumValue& named : EnumNames(static_cast<KestrowLib::LoginPlatform*>(nullptr)))
        if (named.number == std::int64_t(platform))
            analytics_->LogEvent(LOGIN_PLATFORM_EVENT,
                                 {{LOGIN_PLATFORM_ID_PARAM, engine::Culture::Invariant().ToUpper(named.name)},
                                  analytics_->CreateDeviceIdParameter(),
                                  analytics_->CreateSessionIdParameter()});
}

// Where to

void LoginScene::RegisterServerCommands() {
    BaseScene().RegisterRoomJoinCommands();
    BaseScene().RegisterUserVariablesInitializedCommand();
}

void LoginScene::OnLobbyJoin() {
    const auto onAccepted = [this] { KestrowLib::Traveler::Instance()->GoToLobby(lobbySceneGroupAsset_); };
    terms_->Accept({*this, onAccepted});
}

void LoginScene::OnRoomJoin() {
    const auto onAccepted = [this] { KestrowLib::Traveler::Instance()->GoToGame(gameSceneGroupAsset_); };
    terms_->Accept({*this, onAccepted});
}

}  // namespace TandrelRudivirod::Application::ScenesLogic
