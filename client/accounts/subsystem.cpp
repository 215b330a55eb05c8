/*
 * Connects the account screens with the rest of the client. The Subsystem at the end carries two
 * functions: one registers the component types and installs the IAccounts implementation, the
 * other registers a service. Code that knows only IAccounts can then open the guest advice popup
 * and switch the guest UI hooks.
 */
#include "client/accounts/guest_popups.h"
#include "client/accounts/guest_restrictions.h"
#include "client/accounts/login_popups.h"
#include "client/accounts/nickname_view.h"
#include "client/accounts/popup_change_nick.h"
#include "client/accounts/sign_up_popups.h"
#include "client/accounts/social_ports.h"
#include "client/core/ioc/bucket.h"
#include "client/core/neighbours/i_accounts.h"
#include "client/subsystems.h"

namespace {

class Accounts : public KestrowLib::IAccounts {
public:
    bool OpenPopupLoginGuestAdvice(engine::Delegate<void(bool)> onLogin) override {
        return KestrowLib::PopupLoginGuestAdvice::Open(std::move(onLogin));
    }
    void SetGuestIsPlaying(bool isPlaying) override {
        isPlaying ? KestrowLib::GuestUIControler::RegisterUIHooks() : KestrowLib::GuestUIControler::UnRegisterUIHooks();
    }
};

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    // Static, because SetCurrent gets its address and the object has to outlive this call.
    static Accounts accounts;
    IAccounts::SetCurrent(&accounts);
    types.Add<Kestrow::SDK::Views::NicknamePopup>();
    types.Add<AppleLoginButton, PopupChangeAvatarGuest, PopupChangeNick, PopupChangeNicknameGuest, PopupConnection,
              PopupLogin, PopupLoginGuestAdvice, PopupLoginSelector, PopupMaintenance, PopupRegisterPlayer, PopupSignUp,
              WidgetChangeAvatarGuest>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    // Code that asks for IFacebookService gets the second type, so another implementation is
    // chosen here alone.
    services.Add<KestrowLib::IFacebookService, KestrowLib::FacebookDialogsStandIn>();
}

}  // namespace

const Subsystem Subsystems::Accounts{.addTypes = AddTypes, .addServices = AddServices};
