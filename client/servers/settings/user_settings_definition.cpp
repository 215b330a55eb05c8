#include "client/servers/settings/user_settings_definition.h"

#include <limits>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/compression_helper.h"
#include "client/base/core/jobs/multi_gate.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/serialization/record_class.h"
#include "client/base/util/json/json_extensions.h"
#include "client/servers/settings/prefs.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::Table;
using Kestrow::SDK::Extensions::JSONExtensions::FromJSONString;

constexpr CommonLogCategories Log = CommonLogCategories::UserSettings;

/// In the order in which they are loaded and sent.
constexpr const char* GroupOrder[] = {
    "TutorialUserSettings", "AudioUserSettings", "AdStatsUserSettings", "DebugUserSettings", "LocalBundleCache",
    "UserInboxSettings",    "ChatSettings",      "VibrationSettings",   "StoreUserSettings", "FeatureFlagUserSettings"};

/// Seconds for the comparison with the backend. The game can be played without it; it counts whenever it comes.
constexpr float LongestWait = 5;

/// Seconds before a backend that has refused is asked for the same again: a start alone saves half a dozen times. Who
/// logs out waits a little longer than that.
constexpr double BetweenTries = 2;
/// A silent backend would soon hold all connections that the game may have.
constexpr double Unanswered = std::numeric_limits<double>::infinity();

/// Whose settings these are. Beside them, so that both are written together.
constexpr const char* AccountKey = "user.config.account";
/// Purchases that are under way have to be finished, whoever logs in.
constexpr const char* StoreGroup = "store";

std::int64_t Account() { return IGameClient::Current().GetPlayerKestrowId(); }

/// Some versions sent tables as JSON in a text.
Table ToTable(const engine::Value& value) {
    if (const auto* text = value.If<std::string>()) return FromJSONString(*text).value_or(Table());
    const Table* table = value.If<Table>();
    return table ? *table : Table();
}

/// The table with what it lacks of the other one, and so the tables in it.
void AddMissing(const Table& other, Table& table) {
    for (const auto& [key, value] : other) {
        Table* const own = table[key].If<Table>();
        const Table* const more = value.If<Table>();
        if (own && more)
            for (const auto& [name, entry] : *more) own->Add(name, entry);
        else
            table.Set(key, value);
    }
}

/// Nothing when a later version has written the answer in a form of its own. A damaged one is as good as none.
std::optional<Table> ReadBucket(const std::string& bucket, const Table& answer) {
    constexpr std::string_view Base64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/=";
    const auto* compressed = answer[bucket].If<std::string>();
    if (!compressed || compressed->empty()) return answer;  // earlier versions stored the groups themselves
    if (compressed->find_first_not_of(Base64) != std::string::npos) return {};
    const auto json = Kestrow::SDK::Compression::CompressionHelper::Decompress(*compressed);
    auto settings = FromJSONString(json.value_or(""));
    if (!settings) KWLog::W(Log)("Cannot decompress data for bucket {0}. Empty data will be used", bucket);
    return settings.value_or(Table());
}

}  // namespace

void UserSettingsDefinition::Describe(engine::ClassBuilder<UserSettingsDefinition>& type) {
    type.Inject(&UserSettingsDefinition::provider_);
}

void UserSettingsDefinition::InitializeSettings() {
    for (const char* className : GroupOrder) RegisterGroupIfKnown(className);
}

void UserSettingsDefinition::RegisterGroupIfKnown(std::string_view className) {
    if (const engine::Type* group = engine::TypeRegistry::Instance().Find(className)) RegisterSettingsGroup(*group);
}

void UserSettingsDefinition::SaveRemoteSettings(const std::string& bucket, OnFinished onFinished) {
    const bool isDirty = IsBucketDirty(bucket);
    const bool isChanged = isDirty || owedBuckets_.contains(bucket);
    const bool isTooEarly = engine::GameSeconds() < nextTries_[bucket];
    // The login may have missed the backend's copy.
    if ((isChanged || Account() != 0) && IsRemote(bucket) && !comparedBuckets_.contains(bucket)) {
        if (isTooEarly) {
            SaveDeviceSettings(false, bucket);
            return onFinished(!isChanged);
        }
        return Compare(bucket, {*this, [=, this](bool success) {
                                    if (!isChanged) return onFinished(true);
                                    if (!success || !comparedBuckets_.contains(bucket)) return onFinished(success);
                                    SaveRemoteSettings(bucket, onFinished);
                                }});
    }
    if (!isChanged) return onFinished(true);
    if (!isDirty && isTooEarly) return onFinished(false);
    SaveDeviceSettings(true, bucket);
    Push(bucket, onFinished);
}

void UserSettingsDefinition::DoubtUnsent() {
    std::erase_if(comparedBuckets_,
                  [this](const std::string& bucket) { return IsBucketDirty(bucket) || owedBuckets_.contains(bucket); });
}

void UserSettingsDefinition::Push(const std::string& bucket, OnFinished onFinished) {
    // What a local bucket could send would take the place of what earlier versions have stored under its name.
    if (!IsRemote(bucket)) return onFinished(true);
    owedBuckets_.insert(bucket);
    if (isSessionOver_) return onFinished(false);
    const std::int32_t sent = MetaDataOf(bucket).Nounce();
    Table settings = Serialize(true, bucket);
    AddMissing(unknown_[bucket], settings);
    provider_->Push(bucket, settings, {*this, [=, this, account = Account()](bool success) {
                                           OnAnswer(bucket, success);
                                           const bool isLast = MetaDataOf(bucket).Nounce() == sent;
                                           if (success && isLast && account == Account()) owedBuckets_.erase(bucket);
                                           onFinished(success);
                                       }});
}

void UserSettingsDefinition::OnAnswer(const std::string& bucket, bool success) {
    nextTries_[bucket] = success ? 0 : engine::GameSeconds() + BetweenTries;
}

void UserSettingsDefinition::StartSync(SyncSettingsState syncState, OnFinished onFinished, const Table&) {
    const std::vector<std::string> buckets = Buckets();
    if (buckets.empty()) return onFinished(true);

    const auto isAllRight = std::make_shared<bool>(true);
    const auto gate = std::make_shared<MultiGate>(int(buckets.size()), engine::Delegate<void()>::Free([=] {
                                                      KWLog::L(Log)("User settings synced.");
                                                      onFinished(*isAllRight);
                                                  }));
    const auto onBucket = OnFinished::Free([=](bool success) {
        *isAllRight &= success;
        gate->Knock();
    });

    if (syncState == SyncSettingsState::CompleteSync) {
        engine::TaskScheduler::Current().Call(LongestWait, [gate] { gate->Open(); });
        isSessionOver_ = false;
        ForgetOtherPlayer();
        comparedBuckets_.clear();
        unknown_.clear();
    }
    for (const std::string& bucket : buckets) {
        if (syncState != SyncSettingsState::CompleteSync)
            SaveRemoteSettings(bucket, onBucket);
        else if (!IsRemote(bucket))
            onBucket(true);
        else
            Compare(bucket, onBucket);
    }
}

void UserSettingsDefinition::ForgetOtherPlayer() {
    const std::int64_t account = Account();
    if (account == 0) return;
    const std::int64_t owner = Prefs::Get(AccountKey, std::int64_t(0));
    if (owner == account) return;
    Prefs::Set(AccountKey, account);
    if (owner == 0) return;  // the first to log in here owns what was set before
    for (const auto& group : Settings()) {
        const std::string& bucket = group->Info().Bucket;
        if (!group->Info().IsRemote || group->Name() == StoreGroup) continue;
        group->SetToDefault();
        group->SetIsDirty(false);
        group->SaveToPrefs();
        MetaDataOf(bucket).SetNounce(0);
        MetaDataOf(bucket).SaveToPrefs();
        owedBuckets_.erase(bucket);
    }
}

void UserSettingsDefinition::Compare(const std::string& bucket, OnFinished onFinished) {
    nextTries_[bucket] = Unanswered;
    provider_->Pull(bucket,
                    {*this, [=, this, account = Account()](bool success, const Table& answer, const std::string&) {
                         OnAnswer(bucket, success);
                         if (account != Account()) return onFinished(false);  // it may be another player's
                         const auto settings = success ? ReadBucket(bucket, answer) : std::nullopt;
                         if (settings) {
                             comparedBuckets_.insert(bucket);
                             if (answer.Contains(bucket)) unknown_[bucket] = FindUnknown(bucket, *settings);
                             return Reconcile(bucket, *settings, onFinished);
                         }
                         if (success) KWLog::W(Log)("The data of bucket {0} is unknown. It stays as it is", bucket);
                         if (IsBucketDirty(bucket)) owedBuckets_.insert(bucket);
                         SaveDeviceSettings(true, bucket);
                         onFinished(success);
                     }});
}

void UserSettingsDefinition::Reconcile(const std::string& bucket, const Table& settings, OnFinished onFinished) {
    const auto remote = UserSettingsMetaData::CreateOrNull<UserSettingsMetaData>(ToTable(settings["metadata"]), true);
    const std::int64_t difference = std::int64_t(MetaDataOf(bucket).Nounce()) - remote.Nounce();
    if (difference > 0) {
        KWLog::L(Log)("Local settings newer, updating to remote settings.");
        SaveDeviceSettings(true, bucket);
        return Push(bucket, onFinished);
    }
    if (difference < 0) {
        KWLog::L(Log)("Remote settings newer, updating to local settings.");
        TakeOver(bucket, settings, remote);
    } else {
        KWLog::L(Log)("Remote settings in sync, no actions taken.");
    }
    onFinished(true);
}

Table UserSettingsDefinition::FindUnknown(const std::string& bucket, const Table& settings) const {
    Table unknown = settings;
    unknown.Remove("metadata");
    for (const auto& group : Settings()) {
        if (group->Info().Bucket != bucket) continue;
        Table values = ToTable(settings[group->Name()]);
        for (const auto& field : group->GetFields())
            if (!field.path.empty()) values.Remove(field.path.front());
        unknown.Set(group->Name(), std::move(values));
    }
    return unknown;
}

void UserSettingsDefinition::TakeOver(const std::string& bucket, const Table& settings,
                                      const UserSettingsMetaData& metaData) {
    for (const auto& group : Settings()) {
        if (group->Info().Bucket != bucket) continue;
        group->Deserialize(ToTable(settings[group->Name()]));
        group->SetIsDirty(false);
        group->SaveToPrefs();
        group->NotifyPropertyChanged();  // this may be long after the login
    }
    // Not one change more than the backend has: else the next change on another device would look like this copy.
    MetaDataOf(bucket).CopyFrom(metaData);
    MetaDataOf(bucket).SaveToPrefs();
    owedBuckets_.erase(bucket);
}

}  // namespace KestrowLib
