#include "client/servers/settings/prefs.h"

#include <filesystem>
#include <set>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/value_conversion.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/json/json_extensions.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/servers/native/kw_plugin.h"
#include "client/servers/settings/cipher.h"
#include "client/servers/settings/pass_phrase.h"
#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/files/preferences.h"

namespace KestrowLib {
namespace {

using namespace Kestrow::SDK::Extensions;
using engine::Table;
using engine::Value;

constexpr const char* KnownKeysKey = "_internal.known_keys";
constexpr const char* VersionKey = "_internal.version_number";
constexpr std::int32_t Version = 1;

/// Left behind by builds that counted purchases and logins themselves.
constexpr const char* OBSOLETE_KEYS[] = {"KWKochava.registration_date", "KWKochava_sent_first_purchase",
                                         "KWKochava_sent_new_user", "KWKochava_sent_login_3d",
                                         "KWKochava_sent_login_7d"};

engine::Preferences& EnginePreferences() { return engine::Application::Current().Get<engine::Preferences>(); }

void LogProblem(const char* what, const engine::FileProblem& problem) {
    if (problem) KWLog::E(CommonLogCategories::IO)("{0}: {1}", what, *problem);
}

std::string ToText(const Value& value) {
    return value.IsTable() || value.IsList() ? JSONExtensions::ToJSONString(value).value() : ConvertToText(value);
}

/// A number or a text, like all values.
bool IsOurs(const Value& version) { return !version.IsNothing() && ToText(version) == std::to_string(Version); }

}  // namespace

/// The keys that the store has written among the engine's preferences, which can't list them for the admin tools.
class Prefs::KnownKeys {
public:
    KnownKeys() {
        const std::string json = EnginePreferences().GetText(KnownKeysKey);
        if (json.empty()) return;
        const auto list = JSONExtensions::ArrayFromJSONString(json);
        if (!list) engine::LogError("[Core] Error parsing the known keys list");
        for (const Value& key : list.value_or(engine::ValueList())) {
            const auto* text = key.If<std::string>();
            if (text && !text->empty())
                keys_.insert(*text);
            else
                engine::LogError(Extensions::MiscExt::Fmt("[Core] Known key '{0}' is not a string", key));
        }
    }

    void AddKey(const std::string& key) {
        uncommitedAdditions_.insert(key);
        uncommitedDeletions_.erase(key);
    }
    void DeleteKey(const std::string& key) {
        uncommitedDeletions_.insert(key);
        uncommitedAdditions_.erase(key);
    }
    void DeleteAll() {
        keys_.clear();
        ClearUncommited();
    }

    void Save() {
        for (const std::string& key : uncommitedDeletions_) keys_.erase(key);
        keys_.merge(uncommitedAdditions_);
        ClearUncommited();
        EnginePreferences().Set(KnownKeysKey, ToJson());
        AddKey(KnownKeysKey);
    }

private:
    std::string ToJson() const {
        return JSONExtensions::ToJSONString(engine::ValueList(keys_.begin(), keys_.end())).value();
    }
    void ClearUncommited() {
        uncommitedAdditions_.clear();
        uncommitedDeletions_.clear();
    }

    std::set<std::string> keys_, uncommitedAdditions_, uncommitedDeletions_;
};

class Prefs::Store {
public:
    bool IsOpen() const { return !storage_.passPhrase.empty(); }

    void Open(Storage storage) {
        if (storage.passPhrase.empty()) throw engine::EngineException("The preferences need a pass phrase to open");
        storage_ = std::move(storage);
        InitializeVersionNumber();
        InitializePersistentStorage();
    }

    void Set(const std::string& key, std::string text, bool secure, bool save, bool persistent) {
        const std::string storedKey = GenerateKey(key, secure && !persistent);
        if (persistent)
            isPersistentChanged_ |= SetEntry(Persistent(), storedKey, std::move(text));
        else
            EnginePreferences().Set(storedKey, secure ? Cipher::Encrypt(text, storage_.passPhrase) : std::move(text));
        knownKeys_.AddKey(storedKey);
        if (save) saveRequested_ = true;
        if (save && persistent) Save();
    }

    /// Nothing for an absent value and for one that can't be deciphered.
    std::optional<std::string> Get(const std::string& key, bool secure, bool persistent) const {
        if (!HasKey(key, secure, persistent)) return {};
        if (persistent) return ToText(std::as_const(Persistent())[key]);
        std::string text = EnginePreferences().GetText(GenerateKey(key, secure));
        if (secure && !Cipher::TryDecrypt(text, storage_.passPhrase, text)) return {};
        return text;
    }

    bool HasKey(const std::string& key, bool secure, bool persistent) const {
        return persistent ? !std::as_const(Persistent())[key].IsNothing()
                          : EnginePreferences().Has(GenerateKey(key, secure));
    }

    void DeleteKey(const std::string& key, bool secure, bool persistent) {
        const std::string storedKey = GenerateKey(key, secure && !persistent);
        if (persistent)
            isPersistentChanged_ |=
                Persistent().Remove(storedKey) || (isUnread_ && SetEntry(Persistent(), storedKey, Value()));
        else
            EnginePreferences().Delete(storedKey);
        knownKeys_.DeleteKey(storedKey);
    }

    void DeleteAll() {
        EnginePreferences().DeleteAll();
        ForgetPersistent();
        knownKeys_.DeleteAll();
    }

    void RequestSave() { saveRequested_ = true; }
    bool IsSaveRequested() const { return saveRequested_; }

    void Save(engine::FileSafety safety = engine::FileSafety::PowerLoss) {
        if (storage_.problem) storage_.problem = KeepPassPhrase(storage_.passPhrase);
        LogProblem("The preferences are not saved", storage_.problem);
        if (storage_.problem) return;
        knownKeys_.Save();
        const engine::FileProblem problem = EnginePreferences().Save(safety);
        LogProblem("The preferences are not saved", problem);
        const bool isWhole = SavePersistentStorage() && !problem;
        saveRequested_ = !isWhole || safety == engine::FileSafety::Crash;
    }

    void ClearPersistentStorage() {
        ForgetPersistent();
        LogProblem("The old preferences are not deleted", engine::Remove(PersistentPath()));
    }

private:
    static bool SetEntry(Table& table, const std::string& key, Value value) {
        const Value* present = table.Find(key);
        if (present && *present == value) return false;
        table.Set(key, std::move(value));
        return true;
    }

    void InitializeVersionNumber() {
        const std::string text = Get(VersionKey, true, false).value_or("0");
        if (text == std::to_string(Version)) return;
        if (text == "0")
            for (const char* key : OBSOLETE_KEYS) DeleteKey(key, false, false);
        Set(VersionKey, std::to_string(Version), true, true, false);
    }

    std::string PersistentPath() const { return storage_.folder + "/.prefs_" + storage_.backOffice; }

    /// With each save: the disk may have been full before, or somebody may have removed it.
    engine::FileProblem MakeFolder() const {
        if (engine::FolderExists(storage_.folder)) return {};
        const engine::FileProblem problem = engine::MakeFolders(storage_.folder);
        std::error_code ignored;
        std::filesystem::permissions(storage_.folder, std::filesystem::perms::owner_all, ignored);
        return problem;
    }

    void InitializePersistentStorage() {
        isPersistentChanged_ = false;
        persistentStorage_.Clear();
        isUnread_ = true;
        LogProblem("The preferences can't be read now", ReadPersistentStorage());
        if (persistentStorage_.Contains(VersionKey)) return;
        isPersistentChanged_ = true;
        SavePersistentStorage();
    }

    /// Until the file could be read: what has changed, and nothing for what was deleted.
    Table& Persistent() const {
        if (isUnread_) ReadPersistentStorage();
        return persistentStorage_;
    }

    void ForgetPersistent() {
        persistentStorage_.Clear();
        isPersistentChanged_ = true;
        isUnread_ = false;
    }

    /// Answers why the file can't be read now. One that makes no sense may do so again with another build or pass
    /// phrase: it is kept aside.
    engine::FileProblem ReadPersistentStorage() const {
        if (storage_.problem) return storage_.problem;
        engine::FileProblem problem;
        const auto cipherText = engine::ReadTextFile(PersistentPath(), &problem);
        if (problem) return problem;
        isUnread_ = false;
        std::string json;
        if (!cipherText) return {};
        if (Cipher::TryDecrypt(*cipherText, storage_.passPhrase, json)) {
            auto table = JSONExtensions::FromJSONString(json);
            if (table && IsOurs((*table)[VersionKey])) {
                engine::MergeChanges(std::exchange(persistentStorage_, std::move(*table)), persistentStorage_);
                return {};
            }
        }
        KWLog::E(CommonLogCategories::IO)("The preferences make no sense and are set aside");
        LogProblem("The unreadable preferences can't be kept", engine::SetFileAside(PersistentPath()));
        return {};
    }

    bool SavePersistentStorage() {
        if (!IsOpen() || !isPersistentChanged_) return true;
        Persistent();
        if (isUnread_) return false;
        persistentStorage_.Set(VersionKey, Version);
        const std::string json = JSONExtensions::ToJSONString(persistentStorage_).value();
        engine::FileProblem problem = MakeFolder();
        if (!problem) problem = engine::ReplaceFile(PersistentPath(), Cipher::Encrypt(json, storage_.passPhrase));
        LogProblem("The persistent preferences are not saved", problem);
        isPersistentChanged_ = problem.has_value();
        return !problem;
    }

    Storage storage_;
    KnownKeys knownKeys_;
    mutable Table persistentStorage_;
    mutable bool isUnread_ = true;
    bool isPersistentChanged_ = false;
    bool saveRequested_ = false;
};

Prefs::Store& Prefs::TheStore() { return engine::Application::Current().Get<Store>(); }

Prefs::Store& Prefs::StoreFor(bool secure, bool persistent) {
    if (secure || persistent) Init();
    return TheStore();
}

void Prefs::Init() {
    if (TheStore().IsOpen()) return;
    const IProjectSettings& project = IProjectSettings::Current();
    const PassPhrase passPhrase = LoadPassPhrase();
    Open({.folder = KestrowPlugin::KWPlugin::GetSdCardPath(project.GetGameName()),
          .backOffice = project.GetBackofficeEnvironmentLabel(),
          .passPhrase = passPhrase.text,
          .problem = passPhrase.problem});
}

void Prefs::Open(Storage storage) { TheStore().Open(std::move(storage)); }

void Prefs::Set(const std::string& key, const Value& value, bool secure, bool save, bool persistent) {
    StoreFor(secure, persistent).Set(key, ToText(value), secure, save, persistent);
}

std::optional<std::string> Prefs::GetText(const std::string& key, bool secure, bool persistent) {
    return StoreFor(secure, persistent).Get(key, secure, persistent);
}

template <class T>
T Prefs::Convert(const std::string& key, const std::optional<std::string>& text, T defaultValue) {
    if (!text) return defaultValue;
    try {
        if constexpr (std::same_as<T, Table>)
            return JSONExtensions::FromJSONString(*text).value_or(Table());
        else
            return ConvertValue<T>(*text);
    } catch (const std::exception&) {  // its words may repeat the value
        KWLog::E(CommonLogCategories::Core)("The preference '{0}' is no {1}", key, engine::TypeOf<T>().Name());
        return defaultValue;
    }
}

template bool Prefs::Convert(const std::string&, const std::optional<std::string>&, bool);
template std::int32_t Prefs::Convert(const std::string&, const std::optional<std::string>&, std::int32_t);
template std::int64_t Prefs::Convert(const std::string&, const std::optional<std::string>&, std::int64_t);
template float Prefs::Convert(const std::string&, const std::optional<std::string>&, float);
template double Prefs::Convert(const std::string&, const std::optional<std::string>&, double);
template std::string Prefs::Convert(const std::string&, const std::optional<std::string>&, std::string);
template Table Prefs::Convert(const std::string&, const std::optional<std::string>&, Table);

bool Prefs::HasKey(const std::string& key, bool secure, bool persistent) {
    return StoreFor(secure, persistent).HasKey(key, secure, persistent);
}

void Prefs::DeleteKey(const std::string& key, bool secure, bool save, bool persistent) {
    StoreFor(secure, persistent).DeleteKey(key, secure, persistent);
    if (save) RequestSave();
}

void Prefs::DeleteAll(bool save) {
    StoreFor(false, true).DeleteAll();
    if (save) RequestSave();
}

void Prefs::Save(bool force, engine::FileSafety safety) {
    if (force || TheStore().IsSaveRequested()) TheStore().Save(safety);
}

void Prefs::RequestSave() { TheStore().RequestSave(); }
void Prefs::ClearPersistentStorage() { StoreFor(false, true).ClearPersistentStorage(); }

std::string Prefs::GenerateKey(const std::string& key, bool secure) {
    return secure ? CipherExt::GenerateMD5(key) : key;
}

}  // namespace KestrowLib
