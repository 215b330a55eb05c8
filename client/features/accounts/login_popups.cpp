#include "client/features/accounts/login_popups.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/servers/connection/connection_helpers.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

/// A button that a template may leave out.
void OnTouch(const Popup& popup, const char* name, std::function<void()> action) {
    if (Button* button = popup.GetChildButton(name))
        button->OnTouched += Button::Callback::Free([action](Button&) { action(); });
}

void Hide(const Popup& popup, const char* name) {
    if (engine::SceneObject* object = popup.GetChildSceneObject(name)) object->SetActive(false);
}

}  // namespace

void PopupLoginGuestAdvice::Describe(engine::ClassBuilder<PopupLoginGuestAdvice>& type) { type.Base<Popup>(); }

bool PopupLoginGuestAdvice::Open(OnLogin onLogin) {
    const auto init = [onLogin](PopupLoginGuestAdvice& popup) { popup.Init(onLogin); };
    return OpenPopup<PopupLoginGuestAdvice>(PopupLoaded<PopupLoginGuestAdvice>::Free(init));
}

void PopupLoginGuestAdvice::Init(OnLogin onLogin) {
    if (onLogin) onLogin_ = std::move(onLogin);
}

void PopupLoginGuestAdvice::OnAwake() {
    Popup::OnAwake();
    Closable = true;
    OnTouch(*this, "ButtonFbLogin", [this] { LogIn(LoginPlatform::Facebook); });
    OnTouch(*this, "ButtonGuestLogin", [this] { LogIn(LoginPlatform::Guest); });
    AddEventListener<&PopupLoginGuestAdvice::OnFrontendError>(this);
}

void PopupLoginGuestAdvice::LogIn(LoginPlatform platform) {
    ConnectionHelpers::LoginWithPlatform(platform, {*this, [this](bool success) {
                                                        onLogin_(success);
                                                        if (success) Close();
                                                    }});
}

void PopupLoginSelector::Describe(engine::ClassBuilder<PopupLoginSelector>& type) { type.Base<Popup>(); }

void PopupLoginSelector::OnAwake() {
    Popup::OnAwake();
    Closable = false;
    OnTouch(*this, "ButtonClose", [this] { Close(); });
    for (const char* name : {"SpriteBackgroundAccountkitGroupEmail/ButtonLogin",
                             "SpriteBackgroundAccountkitGroupPhone/ButtonLogin", "ButtonGPlayLogin"})
        Hide(*this, name);
    OnTouch(*this, "ButtonFbLogin", [] { ConnectionHelpers::LoginWithPlatform(LoginPlatform::Facebook); });
    OnTouch(*this, "ButtonGuestLogin", [] { ConnectionHelpers::LoginWithPlatform(LoginPlatform::Guest); });
}

void PopupRegisterPlayer::Describe(engine::ClassBuilder<PopupRegisterPlayer>& type) { type.Base<Popup>(); }

void PopupRegisterPlayer::OnStart() {
    Popup::OnStart();
    OnTouch(*this, "buttonClose", [this] { Close(); });
}

void PopupConnection::Describe(engine::ClassBuilder<PopupConnection>& type) { type.Base<PopupGeneric>(); }

void PopupConnection::InitButtons() {
    PopupGeneric::InitButtons();
    Closable = false;
}

void PopupConnection::ShowButtons(int numButtons) { PopupGeneric::ShowButtons(std::min(numButtons, 1)); }

void PopupMaintenance::Describe(engine::ClassBuilder<PopupMaintenance>& type) { type.Base<Popup>(); }

void PopupMaintenance::Init(engine::Delegate<void()> onRetry) {
    Closable = false;
    OnTouch(*this, "ButtonRetry", [this, onRetry] {
        onRetry();
        Close();
    });
    OnTouch(*this, "ButtonExit", [] { engine::Application::Current().Quit(); });
}

void AppleLoginButton::Describe(engine::ClassBuilder<AppleLoginButton>& type) {
    type.Base<Button>()
        .Field("background", &AppleLoginButton::background_)
        .Field("appleSprite", &AppleLoginButton::appleSprite_)
        .Field("label", &AppleLoginButton::label_);
}

void AppleLoginButton::ApplyStyle(const std::string& style) {
    if (style != "dark" && style != "light") return;
    const engine::Color black{0, 0, 0, 1}, white{1, 1, 1, 1};
    const bool isDark = style == "dark";
    if (background_) background_->SetColor(isDark ? black : white);
    if (appleSprite_) appleSprite_->SetColor(isDark ? white : black);
    if (label_) label_->SetColor(isDark ? white : black);
}

}  // namespace KestrowLib
