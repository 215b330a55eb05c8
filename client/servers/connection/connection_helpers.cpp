#include "client/servers/connection/connection_helpers.h"

#include "client/base/core/extensions/culture_code.h"
#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_accounts.h"
#include "client/base/core/neighbours/i_connection_issue_notifier.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/connection/connection_logger.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/servers/settings/server/guest_login_settings.h"
#include "engine/culture/number_text.h"

namespace KestrowLib {
namespace {

using Settings::AutoLoginBehaviourType;
using Settings::AutoLoginConfiguration;
using Settings::GuestLoginSettings;

constexpr char LoginTag[] = "Login";

IConnectionData& Data() { return IOC::ActiveContainer::Resolve<IConnectionData>().Service(); }
IConnectionStateService& Connection() { return IConnectionStateService::Current(); }
bool IsFeatureOn(const char* name) {
    return IOC::ActiveContainer::Resolve<Settings::IFeatureService>()->IsEnabled(name);
}

/// What the back office hears of a device that nobody has logged in on.
engine::Table LoginParameters() {
    engine::Table parameters{{"device", ProjectSettings::GetDeviceLabel()},
                             {"environment", ProjectSettings::GetEnvironmentLabel()},
                             {"gameName", ProjectSettings::GetGameName()},
                             {"gameVersion", std::to_string(ProjectSettings::GetGameVersion())},
                             {"locale", CultureCode()}};
    const auto link = IDeepLinkingService::Current().CurrentDeepLink();
    if (link && link->Brand) parameters["brand"] = *link->Brand;
    if (link && link->Affiliate) parameters["kwAffiliate"] = *link->Affiliate;
    return parameters;
}

}  // namespace

namespace ConnectionHelpers {

LoginPlatform GetCurrentLoginPlatform() { return Data().GetLoginPlatform(); }
bool IsValidKwToken() { return Data().IsValidKwToken(); }
std::string GetAuthTokenString() { return Data().GetCachedAuthTokenString(); }

bool ShouldAutoLogin() {
    if (!IsValidKwToken()) return false;
    const LoginPlatform platform = GetCurrentLoginPlatform();
    const bool isNetwork = platform == LoginPlatform::Facebook || platform == LoginPlatform::GooglePlay ||
                           platform == LoginPlatform::Huawei;
    switch (Settings::DefaultGameServerSettings::Current().Configuration.AutoLoginConfig) {
        case AutoLoginConfiguration::FacebookOnly:
            return isNetwork;
        case AutoLoginConfiguration::FacebookOrGuest:
            return isNetwork || platform == LoginPlatform::Guest;
        default:
            return true;
    }
}

/// The answer stays the same until the settings change, though the groups are drawn anew with the player's account.
LoginPlatform GetAutologinConnectionType() {
    const auto& settings = GuestLoginSettings::Current();
    if (!settings.ChosenAutoLogin) {
        const auto device = IOC::ActiveContainer::Resolve<IDeviceIdentification>();
        const auto chosen = device->GetTestANValue(settings.AutoLoginBehaviour);
        if (chosen < AutoLoginBehaviourType::None || chosen > AutoLoginBehaviourType::Facebook) {
            ConnectionLogger::Service().Error()("Unknown login for new players: {0}", int(chosen));
            return LoginPlatform::None;
        }
        settings.ChosenAutoLogin = chosen;
    }
    return LoginPlatform(int(*settings.ChosenAutoLogin) - 1);
}

bool ShouldShowGuestButton() {
    if (!GuestLoginSettings::Current().EnableGuestButtonABTest) return true;
    if (IGameClient::Current().IsInReviewMode() || IsValidKwToken()) return true;
    const auto device = engine::ParseInt64(Data().KestrowDeviceId());
    return !device || *device <= 0 || !std::in_range<std::int32_t>(*device) || *device % 2 == 0;
}

bool ShouldShowGuestLoginAdvice() {
    return !IsAutologinEnabled() && GuestLoginSettings::Current().ShowInitialLoginConfirmation &&
           !IsGuestLoginPrimary();
}

bool IsGuestLoginPrimary() { return IsFeatureOn("GuestIsPrimaryLogin"); }

bool SupportsAppleLogin() {
    if (ProjectSettings::Device() != DeviceType::Ios) return false;
    return IGameClient::Current().IsInReviewMode() || !IsFeatureOn("platform.ios.applesigning.disabled");
}

bool DidUserAcceptToS() { return Data().AreToSAccepted; }
void AcceptToS() { Data().AreToSAccepted = true; }

void RequestMaintenanceStatus(OnAnswered onAnswer) {
    const engine::Task<bool> status = Data().FetchMaintenanceStatus();
    status.OnDone([status, onAnswer] {
        if (status.Status() == engine::TaskStatus::Succeeded) onAnswer(status.Result());  // else the game is closing
    });
}

void Login(LoginPlatform platform, OnAnswered onFinished) {
    const bool isAdvised = platform == LoginPlatform::Guest && ShouldShowGuestLoginAdvice();
    if (isAdvised && IAccounts::Current().OpenPopupLoginGuestAdvice(onFinished)) return;
    LoginWithPlatform(platform, std::move(onFinished));
}

void LoginWithPlatform(LoginPlatform platform, OnAnswered onFinished) {
    if (Connection().IsLoggingIn()) return onFinished(false);  // another finger was there first
    ILoadingPopup::Current().ShowLoadingPopup(LoginTag);
    const auto succeed = [onFinished] { onFinished(true); };
    const auto fail = [platform, onFinished](const RequestError& error) {
        ILoadingPopup::Current().HideLoadingPopup(LoginTag);
        if (error.ErrorCode == RequestErrorCode::None || error.IsPlayersChoice) return onFinished(false);
        const auto tryAgain = [platform, onFinished] { LoginWithPlatform(platform, onFinished); };
        const auto giveUp = [onFinished] { onFinished(false); };
        IOC::ActiveContainer::Resolve<IConnectionIssueNotifier>()->NotifyError(
            {.ErrorCode = RequestErrorCode::LoginError}, engine::Delegate<void()>::Free(tryAgain),
            engine::Delegate<void()>::Free(giveUp));
    };
    Connection().Login(platform, engine::Delegate<void()>::Free(succeed),
                       IConnectionStateService::OnFailed::Free(fail));
}

void MergeByPlatform(LoginPlatform platform, engine::Delegate<void()> onMerged,
                     IConnectionStateService::OnFailed onFailed) {
    Connection().Merge(platform, std::move(onMerged), std::move(onFailed));
}

void ReloginToGameServer() { Connection().ReloginToGameServer(); }
void ForceDisconnect(bool notify) { Connection().FullDisconnect(notify); }
bool IsConnectedAndLoggedInToGameServer() { return Connection().IsConnectedAndLoggedInToGameServer(); }

}  // namespace ConnectionHelpers

void PhoneUtils::GetUsersCountryCode(CountryCodeCallback onAnswer) {
    const auto onResponse = [onAnswer](const WebResponse& response) {
        if (response.HasError()) return onAnswer(response.Error(), {});
        const engine::Table answer = response.GetResultHash().value_or(engine::Table());
        const std::string code = Kestrow::SDK::Extensions::HashtableExtensions::Get(answer, "dialingCode", "");
        if (code.empty()) return onAnswer("No dialing code in response", {});
        onAnswer({}, code);
    };
    HTTPClient::GetStatic(ProjectSettings::GetGameHost() + "/api/country", LoginParameters(),
                          HTTPClient::Completion::Free(onResponse));
}

}  // namespace KestrowLib
