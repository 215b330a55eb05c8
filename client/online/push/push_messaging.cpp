#include "client/online/push/push_messaging.h"

#include <algorithm>

#include "client/core/extensions/misc_ext.h"
#include "client/core/neighbours/i_campaigns.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/net/rest/backend.h"
#include "client/online/online_system_logger.h"
#include "client/settings/prefs.h"
#include "client/settings/project_settings.h"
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

/// One hour ahead of UTC.
std::string HourOfDay() {
    constexpr std::int64_t Hour = 3'600'000;
    return std::to_string((engine::Application::Current().WallClock().UtcMilliseconds() / Hour + 1) % 24);
}

}  // namespace

void OnlineSystemMessaging::Describe(engine::ClassBuilder<OnlineSystemMessaging>& type) {
    type.Inject(&OnlineSystemMessaging::library_)
        .Inject(&OnlineSystemMessaging::update_)
        .Inject(&OnlineSystemMessaging::appEvents_)
        .Inject(&OnlineSystemMessaging::scenes_)
        .Inject(&OnlineSystemMessaging::locales_)
        .Inject(&OnlineSystemMessaging::connection_);
}

void OnlineSystemMessaging::InitializeFeature() {
    Try("RequestPermissionAsync", library_->RequestPermission(), {});
    library_->OnTokenReceived.AddListener<&OnlineSystemMessaging::OnToken>(this);
    library_->OnMessageReceived.AddListener<&OnlineSystemMessaging::OnMessage>(this);
    update_->AddLateListener<&OnlineSystemMessaging::OnLateFrame>(this);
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
        bool isDone = true;
        if (!change.leave.empty())
            isDone = co_await Try("UnSubscribe: ", library_->UnSubscribe(change.leave), change.leave);
        const bool hasJoined = co_await Try("Subscribe: ", library_->Subscribe(change.join), change.join);
        if (isDone && hasJoined && !change.key.empty()) Prefs::Set(change.key, change.value);
    }
    isChanging_ = false;
}

Task<bool> OnlineSystemMessaging::Try(const char* operation, Task<> call, std::string topic) {
    try {
        co_await call;
        Log().Info()("{0} completed.", operation + topic);
        co_return true;
    } catch (const engine::OperationCanceledException&) {
        // The program ends.
    } catch (const std::exception& error) {
        Log().Error()("{0} threw an error: {1}", operation + topic, error.what());
    }
    co_return false;
}

// The address

void OnlineSystemMessaging::OnToken(const std::string& token) {
    Log().Info()("A registration token was received");
    token_.Token = token;
    if (IGameClient::Current().GetPlayerKestrowId() != 0) RegisterToken();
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
    } catch (const std::exception& error) {
        Log().Error()("The backend doesn't know where to send messages: {0}", error.what());
    }
}

// Messages

void OnlineSystemMessaging::CheckPendingPush() {
    const std::string json = library_->TakePendingPush();
    if (json.empty()) return;
    const auto data = engine::ParseJsonTable(json);
    if (!data) return Log().Error()("The opened notification can't be read");
    const std::string id = KestrowLib::Extensions::MiscExt::GetString(*data, "message_id");
    OnMessage(
        {id.empty() ? "opened-" + std::to_string(engine::Application::Current().WallClock().UtcMilliseconds()) : id,
         *data, true});
}

void OnlineSystemMessaging::OnMessage(const Cloud::CloudMessage& message) {
    Log().Info()("Push message received: {0}, {1} texts", message.Id, message.Data.Size());
    messages_.push_back(std::make_shared<PushMessage>(message.Id, message.Data, message.NotificationOpened));
}

void OnlineSystemMessaging::OnTravelCompleted(const std::string&, const std::string&) {
    const SceneType previous = scenes_->GetPreviousSceneType();
    if (!Includes(previous, SceneType::Login) && !Includes(previous, SceneType::Entry)) return;
    gameLoaded_ = true;
    // The campaigns choose the moment themselves, if there are any.
    if (!KestrowLib::ICampaigns::HasCurrent()) CallPendingAction();
}

void OnlineSystemMessaging::OnLateFrame(float) {
    if (messages_.empty() || !scenes_->GetCurrentScene()) return;
    for (const auto& message : std::exchange(messages_, {})) {
        if (!IsReady(*message)) {
            messages_.push_back(message);
            continue;
        }
        if (CanProcess(*message)) {
            Process(message);
        } else {
            Log().Info()("Push '{0}' with id '{1}'", "IGNORED", message->Id);
            message->Count(OnlineMessageStat::IGNORED);
        }
    }
}

/// Whom it is for can only be told once somebody plays.
bool OnlineSystemMessaging::IsReady(const PushMessage& message) const {
    const auto* scene = scenes_->GetCurrentScene();
    return message.IdUser == 0 || scene->IsLobby() || scene->IsGame();
}

bool OnlineSystemMessaging::CanProcess(const PushMessage& message) const {
    const char* const why = message.IdUser == 0                                             ? "the IdUser is 0"
                            : !message.ShowsOnOpen()                                        ? "ShowOnOpen is false"
                            : message.IdUser != IGameClient::Current().GetPlayerKestrowId() ? "it is for somebody else"
                                                                                            : nullptr;
    if (why) Log().Info()("Push can not be processed because {0}", why);
    return !why;
}

void OnlineSystemMessaging::Process(std::shared_ptr<PushMessage> message) {
    const auto tell = [&](const char* step) { Log().Info()("Push '{0}' with id '{1}'", step, message->Id); };
    tell("PROCESSED");
    message->Count(OnlineMessageStat::PROCESSED);
    if (message->IsExpired()) {
        tell("EXPIRED");
        return message->Count(OnlineMessageStat::EXPIRED);
    }
    if (!message->IsOpened) {
        tell("TO_NOTIFICATION_CENTER");
        return IInbox::Current().AddInboxMessage(std::move(message));
    }
    if (!gameLoaded_ && !scenes_->GetCurrentScene()->IsGame()) {
        tell("PENDING");
        pending_ = std::move(message);
        return;
    }
    KestrowLib::ICampaigns::Current().HTML5CampaignFailed();
    tell("CTA");
    Act(std::move(message));
}

void OnlineSystemMessaging::CallPendingAction() {
    if (pending_) Act(std::exchange(pending_, nullptr));
}

/// A gift that can't be opened now waits in the inbox.
Task<> OnlineSystemMessaging::Act(std::shared_ptr<PushMessage> message) {
    const bool isDone = co_await message->CallToAction();
    if (!isDone) IInbox::Current().AddInboxMessage(message);
}

}  // namespace Kestrow::SDK::Services::OnlineSystem
