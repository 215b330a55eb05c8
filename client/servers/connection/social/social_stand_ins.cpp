#include "client/servers/connection/social/social_stand_ins.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/servers/connection/device_identification.h"
#include "client/servers/net/rest/backend.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;

constexpr std::int64_t TokenLife = std::int64_t(60) * 24 * 3600 * 1000;

/// True when the person says yes.
Task<bool> AskPerson(INativeDialogs& dialogs, const char* question) {
    const ILocales& texts = ILocales::Current();
    engine::CompletionSource<int> answer;
    const auto answered = [answer](int button) mutable { answer.Complete(button); };
    dialogs.Ask(texts.Get("Social.StandIn.Title"), texts.Get(question),
                {texts.Get("Generic.Accept"), texts.Get("Generic.Cancel")},
                engine::Delegate<void(int)>::Free(answered));
    const int button = co_await answer.Task();
    co_return button == 0;
}

/// The person that this device belongs to, as the test servers vouch for them. Empty when they don't.
Task<std::string> SignToken(std::string network) {
    const std::string person = IOC::ActiveContainer::Resolve<IDeviceIdentification>()->PublicTag();
    try {
        const Table query{{"network", network}, {"person", person}};
        co_return co_await Backend::Get<std::string>("/sandbox/social/token", query);
    } catch (const std::exception&) {
        co_return std::string();
    }
}

}  // namespace

void FacebookStandIn::Describe(engine::ClassBuilder<FacebookStandIn>& type) {
    type.Implements<IFacebookPluginService>().Inject(&FacebookStandIn::dialogs_);
}

Task<bool> FacebookStandIn::Init(const FacebookKitOptions&) {
    isInitialized_ = true;
    return Task<bool>::Done(true);
}

Task<std::optional<AccessToken>> FacebookStandIn::LogInWithReadPermissions(std::vector<std::string> permissions) {
    const bool wantsTo = co_await AskPerson(dialogs_.Service(), "Social.StandIn.Network");
    if (!wantsTo) co_return std::nullopt;
    const std::string text = co_await SignToken("facebook");
    if (text.empty()) co_return AccessToken();
    const std::int64_t now = engine::Application::Current().WallClock().UtcMilliseconds();
    token_ = AccessToken{text.substr(0, text.find('.')), text, now + TokenLife, std::move(permissions)};
    co_return token_;
}

Task<std::optional<AccessToken>> FacebookStandIn::RefreshCurrentAccessToken() {
    if (token_) token_->ExpirationTime = engine::Application::Current().WallClock().UtcMilliseconds() + TokenLife;
    return Task<std::optional<AccessToken>>::Done(token_);
}

void GooglePlayStandIn::Describe(engine::ClassBuilder<GooglePlayStandIn>& type) {
    type.Implements<IGooglePlayPluginService>().Inject(&GooglePlayStandIn::dialogs_);
}

Task<LoginStatus> GooglePlayStandIn::ManuallyAuthenticate() {
    if (!isAuthenticated_) {
        isAuthenticated_ = co_await AskPerson(dialogs_.Service(), "Social.StandIn.Games");
    }
    co_return isAuthenticated_ ? LoginStatus::SignedIn : LoginStatus::Cancelled;
}

Task<std::string> GooglePlayStandIn::RequestServerSideAccess() { return SignToken("google-play"); }

}  // namespace KestrowLib
