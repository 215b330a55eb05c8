/*
 * Plugs the account features into the rest of the client. Three functions register the types, bind
 * the services and start what must run from the beginning, and the Subsystem constant at the end
 * hands them out. Two small adapters let other code reach popups and social actions through
 * interfaces, without knowing the classes behind them.
 */
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_accounts.h"
#include "client/features/accounts/guest_popups.h"
#include "client/features/accounts/guest_restrictions.h"
#include "client/features/accounts/login_popups.h"
#include "client/features/accounts/nickname_view.h"
#include "client/features/accounts/popup_change_nick.h"
#include "client/features/accounts/sign_up_popups.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/accounts/social_ports.h"
#include "client/features/accounts/terms_of_service.h"
#include "client/shell/neighbours/i_social_stories.h"
#include "client/subsystems.h"

namespace {

class Accounts : public KestrowLib::IAccounts {
public:
    bool OpenPopupLoginGuestAdvice(engine::Delegate<void(bool)> onLogin) override {
        return KestrowLib::PopupLoginGuestAdvice::Open(std::move(onLogin));
    }
    // Hooks follow the state of the guest: true registers them, false takes them away again.
    void SetGuestIsPlaying(bool isPlaying) override {
        isPlaying ? KestrowLib::GuestUIControler::RegisterUIHooks() : KestrowLib::GuestUIControler::UnRegisterUIHooks();
    }
};

// Forwards to FacebookController with no listener of its own, so whoever posts through this
// interface doesn't learn the outcome. The number passed with a story is ignored.
class SocialStories : public KestrowLib::ISocialStories {
public:
    void PostFeed(const std::string& title, const std::string& description) override {
        KestrowLib::FacebookController::Current().PostFeed(title, description, {});
    }
    void PostOpenGraphStory(const std::string& action, const engine::Table& parameters, float) override {
        KestrowLib::FacebookController::Current().PostOpenGraphStory(action, parameters);
    }
};

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types.Add<Kestrow::SDK::Views::NicknamePopup>();
    types.Add<AppleLoginButton, PopupChangeAvatarGuest, PopupChangeNick, PopupChangeNicknameGuest, PopupConnection,
              PopupLogin, PopupLoginGuestAdvice, PopupLoginSelector, PopupMaintenance, PopupRegisterPlayer, PopupSignUp,
              WidgetChangeAvatarGuest>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<KestrowLib::IFacebookService, KestrowLib::FacebookDialogsStandIn>()
        .Add<KestrowLib::ITermsOfService, KestrowLib::TermsOfService>(false);
}

void StartServices() {
    // Static, because SetCurrent is given only an address: the object has to outlive this
    // function.
    static Accounts accounts;
    KestrowLib::IAccounts::SetCurrent(&accounts);
    static SocialStories stories;
    KestrowLib::ISocialStories::SetCurrent(&stories);
    // Resolved for its effect, and the result is dropped: PostInjection adds the listener for
    // logins. This needs the binding from AddServices, so the services have to be added first.
    KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::ITermsOfService>({}, false);  // it listens to logins
}

}  // namespace

const Subsystem Subsystems::Accounts{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
