#pragma once

#include <concepts>
#include <optional>
#include <string>

#include "client/base/core/ioc/service.h"
#include "engine/data/value.h"
#include "engine/files/files.h"

namespace KestrowLib {

/// What the client remembers from run to run, as texts under text keys:
///   Prefs::Set("locale", code);
///   const bool isMuted = Prefs::Get("muted", false);
/// There are two places. Most values lie among the engine's preferences, where a `secure` one has a digest for a key
/// and is enciphered. The `persistent` ones, a few identifiers of the installation, lie in an enciphered file of their
/// own that outlives the former; for them `secure` says nothing more. Changes are in memory until Save, but a
/// persistent one that asks to be saved is written with all others at once. Main thread only.
class Prefs {
public:
    /// Opens the store for the game and the back office that the project settings name, if it isn't open. The plain
    /// values need no opening; whatever needs the pass phrase opens it by itself.
    static void Init();

    /// Where the enciphered values lie. Each back office has a file of its own.
    struct Storage {
        std::string folder;
        std::string backOffice;  ///< "PRODUCTION", "DEMO" or "DEV"
        std::string passPhrase;  ///< never logged; without one the store doesn't open
        /// Why the pass phrase isn't kept, if it isn't: nothing is written until it is.
        engine::FileProblem problem{};
    };
    /// Throws an engine::EngineException without a pass phrase. A file that can't be read with it is set aside.
    static void Open(Storage storage);

    /// A table or a list is kept as JSON.
    static void Set(const std::string& key, const engine::Value& value, bool secure = false, bool save = true,
                    bool persistent = false);
    /// For bool, std::int32_t, std::int64_t, float, double, std::string and engine::Table. The default for an absent
    /// value and for one that can't be read as this type, which is logged; a table that is no JSON object is empty.
    template <class T>
    static T Get(const std::string& key, T defaultValue, bool secure = false, bool persistent = false) {
        return Convert(key, GetText(key, secure, persistent), std::move(defaultValue));
    }
    static std::string Get(const std::string& key, const char* defaultValue, bool secure = false,
                           bool persistent = false) {
        return Get<std::string>(key, defaultValue, secure, persistent);
    }
    /// As it is stored. Nothing for an absent value and for one that can't be deciphered.
    static std::optional<std::string> GetText(const std::string& key, bool secure = false, bool persistent = false);
    static bool HasKey(const std::string& key, bool secure = false, bool persistent = false);
    static void DeleteKey(const std::string& key, bool secure = false, bool save = true, bool persistent = false);
    static void DeleteAll(bool save = true);

    /// Writes everything if somebody has asked for it, or at once when forced. What can't be written is logged and
    /// tried again with the next save; the files keep their old values until then. What only has to survive a crash
    /// doesn't wait for the disk, and is still asked to be saved.
    static void Save(bool force = false, engine::FileSafety safety = engine::FileSafety::PowerLoss);
    static void RequestSave();
    /// Forgets the persistent values, and their file.
    static void ClearPersistentStorage();

    /// The key under which the value lies.
    static std::string GenerateKey(const std::string& key, bool secure = false);

private:
    friend class IPrefsService;
    template <class T>
    static T Convert(const std::string& key, const std::optional<std::string>& text, T defaultValue);
    class KnownKeys;
    class Store;
    static Store& TheStore();
    /// Open where the value's place needs it.
    static Store& StoreFor(bool secure, bool persistent);
};

/// Prefs for what takes its services from the container.
class IPrefsService : public IOC::IService {
public:
    virtual bool HasKey(const std::string& key, bool secure = false, bool persistent = false) const = 0;
    virtual void Set(const std::string& key, const engine::Value& value, bool secure = false, bool save = true,
                     bool persistent = false) = 0;
    virtual std::optional<std::string> GetText(const std::string& key, bool secure = false,
                                               bool persistent = false) const = 0;
    template <class T>
    T Get(const std::string& key, T defaultValue, bool secure = false, bool persistent = false) const {
        return Prefs::Convert(key, GetText(key, secure, persistent), std::move(defaultValue));
    }
    std::string Get(const std::string& key, const char* defaultValue, bool secure = false,
                    bool persistent = false) const {
        return Get<std::string>(key, defaultValue, secure, persistent);
    }
};

class PrefsServiceAdapter : public IPrefsService {
public:
    bool HasKey(const std::string& key, bool secure, bool persistent) const override {
        return Prefs::HasKey(key, secure, persistent);
    }
    void Set(const std::string& key, const engine::Value& value, bool secure, bool save, bool persistent) override {
        Prefs::Set(key, value, secure, save, persistent);
    }
    std::optional<std::string> GetText(const std::string& key, bool secure, bool persistent) const override {
        return Prefs::GetText(key, secure, persistent);
    }
};

}  // namespace KestrowLib
