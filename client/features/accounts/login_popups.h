#pragma once

#include "client/base/core/events/app_events.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"

namespace KestrowLib {

/// Offers a login to somebody who is about to play as a guest. Stays until the login has worked or the player closes
/// it. Children: "ButtonFbLogin", "ButtonGuestLogin".
class PopupLoginGuestAdvice : public Popup {
public:
    using OnLogin = engine::Delegate<void(bool success)>;

    static void Describe(engine::ClassBuilder<PopupLoginGuestAdvice>& type);
    /// Opens it; false where no popup can.
    static bool Open(OnLogin onLogin);

    /// Without a listener the former one stays.
    void Init(OnLogin onLogin);

protected:
    void OnAwake() override;

private:
    void LogIn(LoginPlatform platform);
    void OnFrontendError(const Events::FrontendErrorEvent&) { Close(); }

    OnLogin onLogin_;
};

/// The choice between a login and playing as a guest. Children: "ButtonClose", "ButtonFbLogin", "ButtonGuestLogin".
class PopupLoginSelector : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupLoginSelector>& type);

protected:
    void OnAwake() override;
};

/// Children: "buttonClose".
class PopupRegisterPlayer : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupRegisterPlayer>& type);

protected:
    void OnStart() override;
};

/// Something about the connection that can only be accepted.
class PopupConnection : public PopupGeneric {
public:
    static void Describe(engine::ClassBuilder<PopupConnection>& type);

protected:
    void InitButtons() override;
    void ShowButtons(int numButtons) override;
};

/// The servers are being worked on. Children: "ButtonRetry", "ButtonExit".
class PopupMaintenance : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupMaintenance>& type);
    void Init(engine::Delegate<void()> onRetry);
};

/// The platform's own login button, as its makers want it to look.
class AppleLoginButton : public Button {
public:
    static void Describe(engine::ClassBuilder<AppleLoginButton>& type);
    /// "dark" or "light"; others change nothing.
    void ApplyStyle(const std::string& style);

private:
    engine::Ref<engine::SpriteRenderer> background_, appleSprite_;
    engine::Ref<engine::TextRenderer> label_;
};

}  // namespace KestrowLib
