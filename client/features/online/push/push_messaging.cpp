#include "client/features/online/push/push_messaging.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/value_conversion.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/text/string_utils.h"
#include "client/features/online/online_system_logger.h"
#include "client/servers/native/kw_plugin.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"
#include "engine/data/json.h"

namespace Kestrow::SDK::Services::OnlineSystem {
namespace {

using engine::Task;
using KestrowLib::IGameClient;
using KestrowLib::Prefs;
using Scenes::SceneType;

constexpr const char* LastLanguageKey = "kw.cloud.lastlang";
constexpr const char* LastHourKey = "kw.cloud.lastconnect";
constexpr const char* TokenKey = "kw.cloud.token";

constexpr const char* LoggedIn = "LoggedIn";
constexpr const char* NotLoggedIn = "NotLoggedIn";
/// Of languages, and of the hours at which players come.
const std::string TopicPrefix = "Lang.";
constexpr const char* OtherLanguages = "Int";

const auto& Log() { return OnlineSystemLogger::Messaging(); }

/// Tells the log how a call of the library ended. False when it didn't do what it should.
Task<bool> LogTask(Task<> call, std::string operation) {
    const auto& log = OnlineSystemLogger::Service();
    try {
        co_await call;
        log.Info()("{0} completed.", operation);
        co_return true;
    } catch (const engine::OperationCanceledException&) {
        log.Warning()("{0} canceled.", operation);
    } catch (const std::exception& error) {
        log.Error()("{0} threw an error.", operation);
        log.Error()("  - {0}: {1}", "Unknown", error.what());
    }
    co_return false;
}

/// The device adds numbers of its own to the texts of a message; the backend wants to see texts.
engine::Table InTexts(const engine::Table& data) {
    engine::Table texts;
    for (const auto& [key, value] : data) {
        const bool isNested = value.If<engine::Table>() || value.If<engine::ValueList>();
        texts.Set(key, value.IsNothing() ? std::string()
                       : isNested        ? engine::WriteJson(value).value_or("")
                                         : Kestrow::SDK::Extensions::ConvertToText(value));
    }
    return texts;
}

/// One hour ahead of UTC.
std::string HourOfDay() {
    constexpr std::int64_t Hour = 3'600'000;
    return std::to_string((engine::Application::Current().WallClock().UtcMilliseconds() / Hour + 1) % 24);
}

}  // namespace

void OnlineSystemMessaging::Describe(engine::ClassBuilder<OnlineSystemMessaging>& type) {
    type.Inject(&OnlineSystemMessaging::library_)
        .Inject(&OnlineSystemMessaging::appEvents_)
        .Inject(&OnlineSystemMessaging::scenes_)
        .Inject(&OnlineSystemMessaging::locales_)
        .Inject(&OnlineSystemMessaging::connection_);
}

void OnlineSystemMessaging::InitializeFeature() {
    LogTask(library_->RequestPermission(), "RequestPermissionAsync");
    library_->OnTokenReceived.AddListener<&OnlineSystemMessaging::OnToken>(this);
    library_->OnMessageReceived.AddListener<&OnlineSystemMessaging::OnMessage>(this);
    KestrowLib::ConnectionEvents::OnPostMerge.AddListener<&OnlineSystemMessaging::RegisterToken>(this);
    appEvents_->OnPause().AddListener<&OnlineSystemMessaging::OnPause>(this);
    appEvents_->OnLogin().AddListener<&OnlineSystemMessaging::OnLogin>(this);
    appEvents_->OnTravelCompleted().AddListener<&OnlineSystemMessaging::OnTravelCompleted>(this);

    Change({LoggedIn, NotLoggedIn});
    const std::string language = locales_->GetLocalCodeFromLocale(locales_->DeviceLocale());
    const auto known = locales_->LocalesNotifications();
    const bool isKnown = std::find(known.begin(), known.end(), language) != known.end();
    Follow(LastLanguageKey, isKnown ? language : OtherLanguages);
    Follow(LastHourKey, HourOfDay());
    CheckPendingPush();
}

// Topics

/// Leaves the one of the last start.
void OnlineSystemMessaging::Follow(const std::string& key, const std::string& value) {
    const std::string last = Prefs::Get(key, value);
    Change({last == value ? std::string() : TopicPrefix + last, TopicPrefix + value, key, value});
}

void OnlineSystemMessaging::Change(TopicChange change) {
    changes_.push_back(std::move(change));
    if (!isChanging_) CarryOutChanges();
}

Task<> OnlineSystemMessaging::CarryOutChanges() {
    isChanging_ = true;
    while (!changes_.empty()) {
        const TopicChange change = std::move(changes_.front());
        changes_.pop_front();
        bool hasLeft = true;
        if (!change.leave.empty()) {
            const Task<bool> left = LogTask(library_->UnSubscribe(change.leave), "UnSubscribe: " + change.leave);
            hasLeft = co_await left;
        }
        const Task<bool> joined = LogTask(library_->Subscribe(change.join), "Subscribe: " + change.join);
        const bool hasJoined = co_await joined;
        if (hasLeft && hasJoined && !change.key.empty()) Prefs::Set(change.key, change.value);
    }
    isChanging_ = false;
}

// The address

void OnlineSystemMessaging::OnToken(const std::string& token) {
    Log().Info()("A registration token was received");
    token_.Token = token;
    if (IGameClient::HasCurrent() && IGameClient::Current().GetPlayerKestrowId() != 0) RegisterToken();
    OnTokenReceived.InvokeSafe(token);
}

void OnlineSystemMessaging::OnLogin() {
    if (!token_.Token.empty()) token_.KestrowId = IGameClient::Current().GetPlayerKestrowId();
    RegisterToken();
    Change({NotLoggedIn, LoggedIn});
}

/// The backend hears of a new address, and of a new player at the old one. Older versions kept the address as a text.
void OnlineSystemMessaging::RegisterToken() {
    using namespace KestrowLib::Extensions;
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    const std::string text = Prefs::Get(TokenKey, "");
    const auto record = engine::ParseJsonTable(text);
    const std::string known = record ? MiscExt::GetString(*record, "token") : text;
    const std::int64_t knownPlayer = record ? MiscExt::GetLong(*record, "kestrowId") : 0;

    if (token_.Token.empty() || token_.Token == known) {
        if (known.empty() || knownPlayer == player) return;
        token_ = {known, player};
    }
    SendPushTokenData();
}

/// What fails is tried again with the next login.
Task<> OnlineSystemMessaging::SendPushTokenData() {
    using KestrowLib::ProjectSettings;
    const OnlineSystem::TokenData sent = token_;
    const std::string game = ProjectSettings::GetGameName(), environment = ProjectSettings::GetEnvironmentLabel();
    const engine::Table form{{"token", sent.Token}, {"idDevice", connection_->KestrowDeviceId()}};
    try {
        const std::string path = KestrowLib::RESTClient::MakePath("/fcm/{0}/{1}/token", {game, environment});
        co_await KestrowLib::Backend::Form(path, form);
        const engine::Table record{{"token", sent.Token}, {"kestrowId", sent.KestrowId}};
        Prefs::Set(TokenKey, record);
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (const std::exception& error) {
        Log().Error()("The backend doesn't know where to send messages: {0}", error.what());
    }
}

// Messages

/// The notification by which the player came into the game.
void OnlineSystemMessaging::CheckPendingPush() {
    const std::string json = KestrowPlugin::KWPlugin::GetPendingPush();
    if (json.empty()) return;
    const auto read = engine::ParseJsonTable(json);
    if (!read) return Log().Error()("The opened notification can't be read");
    const engine::Table data = InTexts(*read);
    const std::string id = KestrowLib::Extensions::MiscExt::GetString(data, "message_id");
    OnMessage({id.empty() ? KestrowLib::StringUtils::NewGuid() : id, data, true});
}

void OnlineSystemMessaging::OnMessage(const Cloud::CloudMessage& message) {
    Log().Info()("Push message received: {0}, {1} texts", message.Id, message.Data.Size());
    SystemService()->QueueAction(std::make_shared<OnlineSystemMessageAction>(*this, message));
}

void OnlineSystemMessaging::OnTravelCompleted(const std::string&, const std::string&) {
    const SceneType previous = scenes_->GetPreviousSceneType();
    if (!Includes(previous, SceneType::Login) && !Includes(previous, SceneType::Entry)) return;
    gameLoaded_ = true;
    // The campaigns choose the moment themselves, if there are any.
    if (const auto pending = pendingAction_; pending && !KestrowLib::ICampaigns::HasCurrent()) pending->CallToAction();
}

}  // namespace Kestrow::SDK::Services::OnlineSystem
