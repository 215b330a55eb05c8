/*
 * Turns the game's events into those of the player analytics library and runs one session of it
 * per logged-in account. The Register methods build an event and give it to SendEvent, which
 * queues it until started_ is set and afterwards hands it to PlayerAnalyticsProxy. OnLogin checks
 * the settings, ends the former account's session through Stop and calls Start, which sends the
 * device first and then the queue. started_ and prevId_ say whether a session runs and whose it
 * is; code that resumes after a wait has to check both again.
 */
#include "client/features/online/providers/player_analytics_provider.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/game_client/game_client.h"
#include "client/features/online/analytics/ad_events.h"
#include "client/features/online/providers/player_analytics_proxy.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/runtime_settings.h"
#include "client/servers/settings/server/analytics_server_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/neighbours/i_device_services.h"
#include "engine/app/device_facts.h"
#include "engine/net/byte_stream.h"

namespace Kestrow::SDK::Analytics::PlayerAnalytics {
namespace {

using KestrowLib::CommonLogCategories;
using KestrowLib::KWLog;
using KestrowLib::ProjectSettings;

template <class T>
std::string NameOfValue(T value) {
    return KestrowLib::Extensions::MiscExt::Name(value, false, true);
}

// Null without a client, or when the client has no variables to give. The helpers below then add
// nothing, and the event goes out without the player's values.
const KestrowLib::UserVariables* PlayerNow() {
    const auto* const client = KestrowLib::GameClient::Get();
    return client ? client->PlayerVariables() : nullptr;
}

void AddTypeAndLevel(engine::Table& parameters) {
    const auto* const player = PlayerNow();
    if (!player) return;
    // The profile doesn't know its account yet when the login ends.
    const std::int64_t account = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    parameters.Set("userType", KestrowLib::UserVariables::IsPlayerA(account) ? "A" : "B");
    parameters.Set("userLevel", player->Level());
}

// Kept apart from type and level because events differ in what they carry: special offers take
// type and level alone, the device event balances alone, UI events both.
void AddBalances(engine::Table& parameters) {
    const auto* const player = PlayerNow();
    if (!player) return;
    parameters.Set("userCoins", player->Coins);
    parameters.Set("userCredits", player->Credits);
}

// True for a Develop build in whatever environment and for other builds outside production. What
// remains, a build of another type in production, uses the production key.
bool IsDebugRun() {
    return ProjectSettings::GetBuildType() == KestrowLib::BuildType::Develop || !ProjectSettings::IsProd();
}

/// Why the library can't be started; empty when it can.
std::string FindObstacle(const Settings::PlayerAnalyticsProviderSettings& settings, std::int64_t account) {
    // The first obstacle found is the one reported: account 0 with no key set gives "Invalid
    // Kestrow ID: 0".
    if (account < 1) return "Invalid Kestrow ID: " + std::to_string(account);
    const bool isDebug = IsDebugRun();
    // Asks just for the key that this run will use, so a debug run can start without a production
    // key.
    if ((isDebug ? settings.Keys.Development : settings.Keys.Production).empty())
        return std::string(isDebug ? "development" : "production") + " key not found";
    if (settings.CollectUrl.empty()) return "collect_url not found";
    if (settings.EngageUrl.empty()) return "engage_url not found";
    return {};
}

}  // namespace

// Only subscribes; the library can't start before OnLogin, because its configuration needs the
// account.
void PlayerAnalyticsProvider::Init() {
    if (auto* const controller = KestrowLib::GameController::Instance())
        controller->OnLoginCompleted.AddListener<&PlayerAnalyticsProvider::OnLogin>(this);
    KestrowLib::Events::GlobalEventManager::AddListener<&PlayerAnalyticsProvider::OnQuit>(this);
}

// Events

void PlayerAnalyticsProvider::RegisterUIEvent(const UIAnalyticsEvent& event) {
    AnalyticsEvent sent{"uiInteraction", {}};
    // Empty values are left out of the event. That is why NONE is turned into an empty text below:
    // the parameter is then missing instead of carrying a name that means nothing.
    const auto add = [&sent](const char* name, const std::string& value) {
        if (!value.empty()) sent.Parameters.Set(name, value);
    };
    add("uiName", event.WidgetName);
    add("uiType", event.Type == UIType::NONE ? "" : NameOfValue(event.Type));
    add("uiAction", event.Action == UIAction::NONE ? "" : NameOfValue(event.Action));
    add("uiLocation", event.Location);
    add("uiTime", event.Time == UITime::NONE ? "" : NameOfValue(event.Time));
    add("idObject", event.ObjectId);
    add("descObject", event.ObjectDesc);
    // Read when the event happens and not when it is sent, so an event that waits in the queue
    // keeps the level and balances of its own moment.
    AddTypeAndLevel(sent.Parameters);
    AddBalances(sent.Parameters);
    SendEvent(std::move(sent));
}

void PlayerAnalyticsProvider::RegisterAdEvent(const AdAnalyticsEvent& event) { SendEvent(event.Build()); }

void PlayerAnalyticsProvider::RegisterSpecialOfferEvent(const SpecialOfferEvent& event) {
    const std::string interaction = KestrowLib::Extensions::MiscExt::Name(event.InteractionType, false, false);
    AnalyticsEvent sent{"specialOfferButton", {{"specialOfferInteractionType", interaction}}};
    AddTypeAndLevel(sent.Parameters);
    SendEvent(std::move(sent));
}

void PlayerAnalyticsProvider::RegisterDebugEvent(const DebugEvent& event) {
    SendEvent({"debug", {{"debugMessage", event.Message}}});
}

// Events that come while no session runs, before the first login or after Stop, wait here until
// the next Start.
void PlayerAnalyticsProvider::SendEvent(AnalyticsEvent event) {
    if (!started_) {
        pendingEvents_.push_back(std::move(event));
        // Trimmed after the new event is in, so at most MaxPending remain and the oldest are the
        // ones lost.
        if (pendingEvents_.size() > MaxPending) pendingEvents_.pop_front();
        return;
    }
    // Added on the way out and not before queueing, so a replayed event gets its platform at the
    // time of sending.
    event.Parameters.Set("platform", ProjectSettings::GetEnvironmentLabel());
    for (const auto& [name, value] : event.Parameters)
        KWLog::L(CommonLogCategories::TrackingVerbose)("{0}: {1}", name, value);
    // The parameters have to be logged before this, since the event is moved away here.
    PlayerAnalyticsProxy::Instance().RecordEvent(std::move(event));
}

// Its life

void PlayerAnalyticsProvider::OnLogin() {
    const std::string name = PlayerAnalyticsProxy::Instance().Name();
    const auto& settings = Settings::AnalyticsServerSettings::Current().Providers.PlayerAnalytics;
    if (!settings.Enabled || !KestrowLib::IntegrationSettings::IsEnabled(name))
        return KWLog::L(CommonLogCategories::Tracking)("[{0}] Not starting because it is disabled by {1}", name,
                                                       settings.Enabled ? "this device" : "global properties");
    const std::int64_t account = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    // A repeated login of the same account, as after a reconnect, keeps the running session.
    if (started_ && account == prevId_) return;
    // Comes before the search for obstacles, so the former account's session ends even when the
    // new one can't start. Without a running session it does nothing.
    Stop();
    const std::string obstacle = FindObstacle(settings, account);
    if (!obstacle.empty()) return KWLog::W(CommonLogCategories::Tracking)("[{0}] {1}", name, obstacle);
    KWLog::L(CommonLogCategories::Tracking)("[{0}] All checks OK, SDK can start", name);
    Start(account);
}

// Relies on OnLogin: no obstacle was found for this account, and no other session is running.
void PlayerAnalyticsProvider::Start(std::int64_t account) {
    const auto& settings = Settings::AnalyticsServerSettings::Current().Providers.PlayerAnalytics;
    // Must be the same test as in FindObstacle. If the two differed, the library could be told to
    // use a key that was never checked for being there.
    const bool isDebug = IsDebugRun();
    const bool isAmazon = KestrowLib::EnvironmentUtils::IsAmazon(ProjectSettings::Environment());
    const std::string name = PlayerAnalyticsProxy::Instance().Name(), version = ProjectSettings::GetBundleVersion();
    KWLog::L(CommonLogCategories::Tracking)("[{0}] DebugMode = {1}", name, isDebug);
    KWLog::L(CommonLogCategories::Tracking)("[{0}] ClientVersion = {1}", name, version);
    PlayerAnalyticsProxy::Instance().StartSdk({.DevelopmentKey = settings.Keys.Development,
                                               .ProductionKey = settings.Keys.Production,
                                               .IsLive = !isDebug,
                                               .CollectUrl = settings.CollectUrl,
                                               .EngageUrl = settings.EngageUrl,
                                               .UserId = std::to_string(account),
                                               .ClientVersion = version,
                                               .Platform = isAmazon ? "AMAZON" : "",
                                               .IsDebug = isDebug});
    KWLog::L(CommonLogCategories::Tracking)("[{0}] SDK started {1}", name, version);
    // Set together with prevId_ before anything is sent. Otherwise SendClientDevice would put its
    // event at the end of the queue instead of sending it ahead, and StartPredictiveSegments would
    // remember the former account.
    started_ = true;
    prevId_ = account;
    SendClientDevice();
    const auto& server = KestrowLib::Settings::DefaultGameServerSettings::Current();
    // Not awaited, so the queued events below don't wait for the advertising id.
    if (server.Options.EnablePredictiveSegments && !server.Configuration.VideoAds.GameId.empty())
        StartPredictiveSegments();
    // The queue is emptied before the loop, and as started_ is set by now, SendEvent passes the
    // events on, oldest first, instead of queueing them again.
    for (AnalyticsEvent& event : std::exchange(pendingEvents_, {})) SendEvent(std::move(event));
}

void PlayerAnalyticsProvider::Stop() {
    // Clears the flag at once, so a second call returns here and the end of a session isn't
    // reported twice.
    if (!std::exchange(started_, false)) return;
    engine::Table last;
    // When somebody else has logged in meanwhile, nobody knows any more how the former player ended.
    const bool isStillThere = KestrowLib::IGameClient::Current().GetPlayerKestrowId() == prevId_;
    // If the session belongs to account 7 and 9 is logged in now, the table stays empty, so that
    // 9's level and coins aren't booked to 7. The session is ended all the same.
    if (const auto* const player = isStillThere ? PlayerNow() : nullptr) {
        AddBalances(last);
        last.Set("userLevel", player->Level());
        last.Set("userScore", player->UserPoints());
        last.Set("userXP", player->UserPoints());
        last.Set("videogameType", ProjectSettings::GetGameName());
    }
    PlayerAnalyticsProxy::Instance().StopSdk(last);
    KWLog::L(CommonLogCategories::Tracking)("[{0}] SDK stopped {1}", PlayerAnalyticsProxy::Instance().Name(),
                                            ProjectSettings::GetBundleVersion());
}

/// People name their devices after themselves, so the model stands for the name.
void PlayerAnalyticsProvider::SendClientDevice() {
    const engine::DeviceFacts& device = engine::DeviceFacts::Get();
    // The system's name is its text up to the first space: "Android 13" gives "Android" as
    // operatingSystem and "Android 13" as operatingSystemVersion. Without a space, find returns
    // npos and both hold the whole text.
    AnalyticsEvent event{"clientDevice",
                         {{"deviceName", device.model},
                          {"deviceType", device.type},
                          {"hardwareVersion", device.model},
                          {"operatingSystem", device.system.substr(0, device.system.find(' '))},
                          {"operatingSystemVersion", device.system},
                          {"manufacturer", ""},
                          {"timezoneOffset", TimeUtils::GetUtcOffset()},
                          {"userLanguage", KestrowLib::ILocales::Current().LocaleCode()},
                          {"clientVersion", ProjectSettings::GetBundleVersion()}}};
    AddBalances(event.Parameters);
    SendEvent(std::move(event));
}

/// The service foretells what the player will do, by what advertisers know of the device. A player who doesn't want to
/// be followed has no such number.
engine::Task<> PlayerAnalyticsProvider::StartPredictiveSegments() {
    // The watch and the account are taken before the wait, since by the time the id arrives this
    // object may be gone or serve another player.
    const auto watch = Watch();
    const std::int64_t account = prevId_;
    const auto advertisers = KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IAdvertisingIdService>();
    const std::string id = co_await advertisers->RequestAdvertisingIdentifier("PredictiveSegments");
    // The watch has to be asked first, because the members may be read only while the object
    // lives. If the id was requested for account 7 and the session is now that of 9, nothing is
    // recorded.
    if (watch.expired() || !started_ || account != prevId_) co_return;
    if (id.empty()) {
        KWLog::E(CommonLogCategories::TrackingPredictiveSegments)(
            "Failed to get advertising id when starting predictive segments");
        co_return;
    }
    // "0" is an answer and not a failure: the event still goes out, with limitedTracking true and
    // an empty advertisingId. An empty id has already ended the method above.
    const bool isTrackingLimited = id == "0";
    // Only online and offline are told apart here; "wifi" stands for whatever connection there is.
    const bool isOnline = engine::OwnNetworkAddress() != "0.0.0.0";
    // Fetched after the wait and not carried across it, so the event has the settings that are
    // current now.
    const auto& server = KestrowLib::Settings::DefaultGameServerSettings::Current();
    const engine::Table parameters{
        {"advertisingId", isTrackingLimited ? std::string() : id},
        {"adsGameId", server.Configuration.VideoAds.GameId},
        {"bundleId", KestrowLib::ProjectSettingsRuntimeAsset::GetInstance().BundleIdentifier()},
        {"connectionType", isOnline ? "wifi" : "none"},
        {"limitedTracking", isTrackingLimited},
        {"store", "google"},
        {"devicePlatform", "android"},
        {"deviceMake", ""},
        {"deviceModel", engine::DeviceFacts::Get().model},
        {"osVersion", "unknown"},
        {"platform", ProjectSettings::GetEnvironmentLabel()}};
    // Goes straight to the proxy: started_ was checked after the wait, and the table already holds
    // the platform that SendEvent would add.
    PlayerAnalyticsProxy::Instance().RecordEvent({"predictionStarted", parameters});
}

}  // namespace Kestrow::SDK::Analytics::PlayerAnalytics
