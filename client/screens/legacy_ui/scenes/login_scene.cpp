#include "client/screens/legacy_ui/scenes/login_scene.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/settings/server/authentications_server_settings.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"

namespace KestrowLib {
namespace {

constexpr const char* TermsZone = "LoginToS";

const Settings::AuthenticationsServerSettings& Logins() { return Settings::AuthenticationsServerSettings::Current(); }

}  // namespace

void LoginScene::Describe(engine::ClassBuilder<LoginScene>& type) {
    type.Base<SpriteScene>()
        .Inject(&LoginScene::analytics_)
        .Inject(&LoginScene::terms_)
        .Inject(&LoginScene::advertisingId_)
        .Inject(&LoginScene::webView_)
        .Field("LoginButtons", &LoginScene::loginButtonsDefault_)
        .Field("LoginButtonsGuestPrimary", &LoginScene::loginButtonsGuestPrimary_)
        .Field("LoginButtonsApple", &LoginScene::loginButtonsApple_)
        .Field("loginButtonsGooglePlay", &LoginScene::loginButtonsGooglePlay_);
}

void LoginScene::OnStart() {
    SpriteScene::OnStart();
    ShowLoginButtonsSet();
    IGameClient::Current().ClearPlayerCache();
    webView_->ClearCookies();
    SplashScreen::HideSplash();
    InitLoginButtons();
    ShowTermsOfService();
}

void LoginScene::ShowLoginButtonsSet() {
    const bool isByServer = Logins().Enabled;
    const std::pair<engine::SceneObject*, bool> sets[] = {
        {loginButtonsApple_.Get(), !isByServer && ConnectionHelpers::SupportsAppleLogin()},
        {loginButtonsGuestPrimary_.Get(), !isByServer && ConnectionHelpers::IsGuestLoginPrimary()},
        {loginButtonsGooglePlay_.Get(), isByServer && Logins().Providers.GooglePlay.Enabled},
        {loginButtonsDefault_.Get(), true},
    };
    loginButtons_ = nullptr;
    for (const auto& [set, isMeant] : sets) {
        if (!set) continue;
        set->SetActive(false);
        if (isMeant && !loginButtons_) loginButtons_ = set;
    }
}

void LoginScene::InitLoginButtons() {
    if (!loginButtons_) return;
    loginButtons_->SetActive(true);
    InitButton("ButtonFbLogin", true, LoginPlatform::Facebook);
    if (Logins().Enabled)
        InitButton("ButtonGooglePlayLogin", Logins().Providers.GooglePlay.Enabled, LoginPlatform::GooglePlay);
    InitButton("ButtonGuestLogin", ConnectionHelpers::ShouldShowGuestButton(), LoginPlatform::Guest);
    if (auto* const grid = loginButtons_->Get<GridLayout>()) grid->Layout();  // those that are left close up
}

void LoginScene::InitButton(const char* name, bool isOffered, LoginPlatform platform) {
    Button* button = GetChildButton(name, loginButtons_.Get());
    if (!button) return;
    button->Object().SetActive(isOffered);
    const auto onTouched = [this, platform](Button&) { OnLoginSelected(platform); };
    button->OnTouched = Button::Callback(*this, onTouched);
}

void LoginScene::ShowTermsOfService() {
    const auto onShown = [this] {
        if (advertisingId_->IsRequestEnabledForZone(TermsZone)) advertisingId_->RequestAdvertisingIdentifier(TermsZone);
    };
    ConnectionHelpers::DidUserAcceptToS() ? onShown() : terms_->Show({*this, onShown});
}

void LoginScene::OnLoginSelected(LoginPlatform platform) {
    for (const engine::EnumValue& named : EnumNames(static_cast<LoginPlatform*>(nullptr)))
        if (named.number == std::int64_t(platform))
            analytics_->LogEvent("login_platform_decision",
                                 {{"platform", engine::Culture::Invariant().ToUpper(named.name)},
                                  analytics_->CreateDeviceIdParameter(),
                                  analytics_->CreateSessionIdParameter()});
    IUIAnalytics::Current().RegisterUIEvent("Login", "Send login", UIType::LOGIN_START);
    ConnectionHelpers::Login(platform);
}

bool LoginScene::OnBackButtonPressed() {
    const auto onResult = [](DialogResult result) {
        if (result == DialogResult::Accept) engine::Application::Current().Quit();
    };
    NodePopups::ShowDialog("PopupError.GenericTitle", "PopupGeneric.Exit", NodePopups::OnResult::Free(onResult));
    return true;
}

void LoginScene::RegisterServerCommands() {
    BaseScene().RegisterRoomJoinCommands();
    BaseScene().RegisterUserVariablesInitializedCommand();
}

void LoginScene::OnLobbyJoin() {
    const auto onAccepted = [this] { BaseScene().GoToLobby(); };
    terms_->Accept({*this, onAccepted});
}

void LoginScene::OnRoomJoin() {
    const auto onAccepted = [this] { BaseScene().GoToGame(); };
    terms_->Accept({*this, onAccepted});
}

}  // namespace KestrowLib
