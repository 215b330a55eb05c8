/*
 * Starts the attribution library when the server settings name an app, then tells it the account,
 * the push token and the number of invited friends. Init subscribes to login and invitations only
 * after Start has resolved the library and set started_, so the handlers can use library_ without
 * asking. The library gets a reference to callbacks_, which this object owns. Login events that
 * repeat the known account are not passed on.
 */
#include "client/features/online/providers/attribution_provider.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/features/game_client/game_client.h"
#include "client/features/online/push/push_messaging.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/analytics_server_settings.h"
#include "client/shell/app/game_controller.h"

namespace KestrowLib::Settings {

void AttributionBuildSettings::Describe(ClassBuilder<AttributionBuildSettings>& type) {
    type.With(NameAttribute("Attribution")).Field("developer_key", &AttributionBuildSettings::DeveloperKey);
}

}  // namespace KestrowLib::Settings

namespace Kestrow::SDK::Analytics::Attribution {

using KestrowLib::CommonLogCategories;
using KestrowLib::KWLog;

void AttributionProvider::Init() {
    try {
        Start();
    } catch (...) {
        KWLog::F(CommonLogCategories::Tracking, std::current_exception())("The attribution library doesn't start");
    }
    // Asks the flag and not whether Start threw: without an app id it stays false and nothing is
    // subscribed, while an error after the library's start still leaves the game's events
    // connected.
    if (!started_) return;
    if (auto* const controller = KestrowLib::GameController::Instance())
        controller->OnLoginCompleted.AddListener<&AttributionProvider::OnLogin>(this);
    if (auto* const client = KestrowLib::GameClient::Get())
        client->OnFriendsInvited.AddListener<&AttributionProvider::OnFriendsInvited>(this);
}

void AttributionProvider::Start() {
    const std::string& appId = Settings::AnalyticsServerSettings::Current().Providers.Attribution.AppId;
    if (appId.empty()) return;
    const bool isDebug = KestrowLib::ProjectSettings::GetBuildType() == KestrowLib::BuildType::Develop;
    library_ = KestrowLib::IOC::ActiveContainer::Resolve<IAttributionLibrary>();
    library_->Start({.DeveloperKey = KestrowLib::Settings::AttributionBuildSettings::Current().DeveloperKey,
                     .AppId = appId,
                     .IsDebug = isDebug},
                    &callbacks_);
    KWLog::L(CommonLogCategories::Tracking)("The attribution library has started, debug mode: {0}", isDebug);
    // Set before the push token is dealt with, so that an error from messaging doesn't cost the
    // subscriptions in Init.
    started_ = true;
    const auto messaging = KestrowLib::IOC::ActiveContainer::Resolve<Services::OnlineSystem::IOnlineSystemMessaging>();
    const std::string token = messaging->TokenData().Token;
    // A token that is already there is passed on at once; otherwise a listener for a single call
    // waits for it.
    token.empty() ? messaging->OnTokenReceived.AddListenerOnce<&AttributionProvider::OnToken>(this) : OnToken(token);
}

void AttributionProvider::OnLogin() {
    const std::int64_t account = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    if (account == prevId_) return;
    // Before any account is known, an id of 0 equals the initial prevId_ and has returned above
    // without a warning, while -1 gets here. After account 7, an id of 0 is logged and 7 stays the
    // known one.
    if (account <= 0) return KWLog::W(CommonLogCategories::Tracking)("Attribution: no account has the id {0}", account);
    prevId_ = account;
    library_->SetCustomerUserId(std::to_string(account));
}

void AttributionProvider::OnFriendsInvited(int count) {
    KWLog::L(CommonLogCategories::Tracking)("Attribution hears of invitations: {0}", count);
    // The count goes out as text: 3 friends give "3".
    library_->ReportEvent("invite", {{"amount", std::to_string(count)}});
}

}  // namespace Kestrow::SDK::Analytics::Attribution
