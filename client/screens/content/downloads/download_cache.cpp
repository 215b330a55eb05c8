#include "client/screens/content/downloads/download_cache.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/text/file_utils.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/app/game_controller.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"
#include "engine/culture/number_text.h"
#include "engine/data/json.h"
#include "engine/files/preferences.h"

namespace KestrowLib {
namespace {

using engine::Table;
using Kestrow::SDK::Extensions::EnumExtensions::TryParse;
using Utils::CombinePaths;

struct TypeFolder {
    FileType type;
    const char* name;
};
/// Texts lie among the pictures; their own folder stays empty.
constexpr TypeFolder FileTypes[] = {{FileType::texture, "texture"},
                                    {FileType::audioClip, "audioClip"},
                                    {FileType::assetBundle, "assetBundle"},
                                    {FileType::textFile, "textFile"}};

const char* FolderOf(FileType type) {
    if (IsFileType(type, FileType::audioClip)) return "audioClip";
    return IsFileType(type, FileType::assetBundle) ? "assetBundle" : "texture";
}

std::string SectionOf(const std::string& folder) { return "cache_" + engine::Culture::Invariant().ToLower(folder); }

std::int64_t UnixSeconds() { return engine::Application::Current().WallClock().UtcMilliseconds() / 1000; }
/// Starts of the game; the entry scene counts them.
std::int32_t SessionCount() { return engine::Application::Current().Get<engine::Preferences>().GetInt("num_sessions"); }

std::int64_t ToNumber(const std::string& text) {
    if (const auto number = engine::ParseInt64(text)) return *number;
    throw engine::FormatException("'" + text + "' is no number");
}

std::string BuildValue(CacheType type, const std::string& value, const std::string& scene) {
    if (IsCacheType(type, CacheType::ExpireTime)) return std::to_string(ToNumber(value) + UnixSeconds());
    if (IsCacheType(type, CacheType::ApplicationLifeTime)) return std::to_string(SessionCount());
    if (IsCacheType(type, CacheType::SceneLifeTime)) return scene;
    if (IsCacheType(type, CacheType::Version)) return std::to_string(IProjectSettings::Current().GetGameVersion());
    return {};
}

bool Counts(CacheType type, const std::string& value, const std::string& scene) {
    if (IsCacheType(type, CacheType::ExpireTime)) return UnixSeconds() < ToNumber(value);
    if (IsCacheType(type, CacheType::ApplicationLifeTime)) return ToNumber(value) == SessionCount();
    if (IsCacheType(type, CacheType::SceneLifeTime)) return value == scene;
    if (IsCacheType(type, CacheType::Version)) return ToNumber(value) == IProjectSettings::Current().GetGameVersion();
    return true;
}

}  // namespace

DownloadCache::DownloadCache()
    : root_(CombinePaths({engine::Application::Current().Settings().data, "download_cache"})) {}

std::string DownloadCache::PathOf(const std::string& fileName, FileType type) const {
    return CombinePaths({root_, FolderOf(type), fileName});
}

Table& DownloadCache::Section(FileType type) {
    engine::Value& section = descriptor_[SectionOf(FolderOf(type))];
    if (!section.IsTable()) section = Table();
    return *section.If<Table>();
}

void DownloadCache::EnterMemoryOnlyMode(const char* message, const std::string& problem) {
    KWLog::F(CommonLogCategories::DownloadController, std::make_exception_ptr(engine::EngineException(problem)))(
        message, problem);
    hasDiskErrors_ = true;
}

// What counts.

bool DownloadCache::IsValid(const std::string& fileName, FileType type) const {
    const auto* section = descriptor_[SectionOf(FolderOf(type))].If<Table>();
    const auto* entry = section ? (*section)[fileName].If<Table>() : nullptr;
    if (!entry) return false;
    const auto* typeName = (*entry)["type"].If<std::string>();
    const auto* value = (*entry)["value"].If<std::string>();
    const auto cacheType = TryParse(typeName ? *typeName : "", engine::TypeOf<CacheType>(), true);
    try {
        if (!cacheType || !Counts(CacheType(*cacheType), value ? *value : "", sceneName_)) return false;
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::DownloadController)("Failed to check cache value.\n{0}", error);
        return false;
    }
    // A file without a byte is what a loss of power leaves of one that was being written.
    const auto content = engine::FileSize(PathOf(fileName, type));
    return content && *content > 0;
}

bool DownloadCache::CheckCache(const std::string& fileName, FileType type) {
    if (!IsValid(fileName, type)) return false;
    pendingToBeRemoved_.erase(PathOf(fileName, type));
    return true;
}

void DownloadCache::UpdateCache(const std::string& fileName, FileType type, CacheType cacheType,
                                const std::string& value) {
    if (IsCacheType(cacheType, CacheType::None)) return;
    std::string until;
    try {
        until = BuildValue(cacheType, value, sceneName_);
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::DownloadController)("Failed to build new cache value.\n{0}", error);
    }
    Section(type).Set(fileName,
                      Table{{"type", Kestrow::SDK::Extensions::EnumExtensions::ToString(cacheType)}, {"value", until}});
    pendingToBeRemoved_.erase(PathOf(fileName, type));
    Flush(5);
}

void DownloadCache::RemoveCache(const std::string& fileName, FileType type, bool deleteOnDisk) {
    if (deleteOnDisk) pendingToBeRemoved_.insert(PathOf(fileName, type));
    if (Section(type).Remove(fileName)) Flush(1);
}

// The check at each change of scene.

void DownloadCache::Initialize(const std::string& scene) {
    KWLog::L(CommonLogCategories::DownloadController)("Initialize DownloadController:\n Path: {0}\n Scene:{1}", root_,
                                                      scene);
    sceneName_ = scene;
    hasDiskErrors_ = false;
    if (const auto problem = engine::MakeFolders(root_))
        EnterMemoryOnlyMode(
            "Can not initialize cache, disk errors detected. Download cache will only cache in memory. Error: {0}",
            *problem);
    if (std::exchange(isInitialized_, true))
        CheckServerVersion();
    else
        LoadDescriptor();
    for (const auto& [type, name] : FileTypes) Scan(type, name);
    RemoveUnknownFolders();
    Flush(5);
}

void DownloadCache::CheckServerVersion() {
    const auto* settings = Settings::DefaultGameServerSettings::Instance();
    const auto* controller = GameController::Instance();
    const bool isKnown = settings && (!controller || controller->AreGlobalServicesStarted());
    if (!isKnown || settings->CacheVersion == serverVersion_) return;
    KWLog::W(CommonLogCategories::DownloadController)("Download Cache cleared due to server version change: {0} -> {1}",
                                                      serverVersion_, settings->CacheVersion);
    descriptor_ = {};
    serverVersion_ = settings->CacheVersion;
    Flush(5);
}

void DownloadCache::Scan(FileType type, const std::string& name) {
    if (!descriptor_[SectionOf(name)].IsTable()) descriptor_[SectionOf(name)] = Table();
    if (hasDiskErrors_) return;
    const std::string folder = CombinePaths({root_, name});
    if (const auto problem = engine::MakeFolders(folder))
        return EnterMemoryOnlyMode(
            "Can not initialize type cache, disk errors detected. Download cache will only cache in memory. Error: {0}",
            *problem);
    std::vector<std::string> files = engine::FilesIn(folder);
    const Table known = *descriptor_[SectionOf(name)].If<Table>();  // as it is now: entries go meanwhile
    for (const auto& [file, entry] : known)
        if (!std::ranges::binary_search(files, file)) files.push_back(file);
    for (const std::string& file : files)
        if (!IsValid(file, type)) RemoveCache(file, type, true);
}

void DownloadCache::RemoveUnknownFolders() {
    for (const std::string& name : engine::FoldersIn(root_)) {
        if (TryParse(name, engine::TypeOf<FileType>(), true)) continue;
        KWLog::W(CommonLogCategories::DownloadController)("Deleting invalid cache section {0}", name);
        descriptor_.Remove(SectionOf(name));
        if (const auto problem = engine::Remove(CombinePaths({root_, name})))
            KWLog::E(CommonLogCategories::DownloadController)("{0}", *problem);
    }
}

// The file that describes them.

void DownloadCache::LoadDescriptor() {
    descriptor_ = {};
    if (hasDiskErrors_) return;
    const auto stored = Utils::ReadHashFromFile(CombinePaths({root_, "cache.json"}));
    const auto number = [&](const char* key, std::int32_t otherwise) {
        return Kestrow::SDK::Extensions::HashtableExtensions::Get(*stored, key, otherwise);
    };
    if (stored && number("version", -1) == CacheVersion) {
        serverVersion_ = number("server_version", 0);
        descriptor_ = *stored;
        return;
    }
    if (stored)
        KWLog::W(CommonLogCategories::DownloadController)(
            "Download Cache cleared due to controller version change: {0} -> {1}", number("version", -1), CacheVersion);
    serverVersion_ = 0;
    Flush(5);
}

bool DownloadCache::SaveDescriptor() {
    descriptor_.Set("touched", UnixSeconds());
    descriptor_.Set("version", CacheVersion);
    descriptor_.Set("server_version", serverVersion_);
    descriptor_.Set("game_version", IProjectSettings::Current().GetGameVersion());
    // What it describes can be fetched again, so nobody waits for the disk.
    const auto problem = engine::ReplaceFile(CombinePaths({root_, "cache.json"}),
                                             engine::WriteJson(descriptor_).value(), engine::FileSafety::Crash);
    if (problem) KWLog::E(CommonLogCategories::IO)("Failed to write text to file: {0}", *problem);
    return !problem;
}

// The flush.

void DownloadCache::Flush(float seconds) {
    isFlushWanted_ = true;
    flushTimer_ = std::max(1.f, seconds);
}

void DownloadCache::Update(float seconds, bool isIdle) {
    if (!isFlushWanted_ || hasDiskErrors_) return;
    flushTimer_ -= seconds;
    if (flushTimer_ > 0 || !isIdle) return;
    isFlushWanted_ = false;
    if (FlushNow()) {
        // Nobody may ask for the next one for a long time, and old pictures of thousands of friends take much room.
        if (!pendingToBeRemoved_.empty()) Flush(5);
        return;
    }
    KWLog::W(CommonLogCategories::DownloadController)("Failed to flush download cache, retrying in 10 seconds");
    Flush(10);
}

bool DownloadCache::FlushNow() {
    for (std::int32_t deleted = 0; !pendingToBeRemoved_.empty();) {
        if (PurgeRate >= 1 && deleted > PurgeRate) break;
        const std::string path = std::move(pendingToBeRemoved_.extract(pendingToBeRemoved_.begin()).value());
        if (!engine::FileExists(path)) continue;
        if (const auto problem = engine::Remove(path)) {
            EnterMemoryOnlyMode("Failed to purge directory. Possible disk error. Error: {0}", *problem);
            KWLog::E(CommonLogCategories::DownloadController)(
                "Failed to purge directory. Possible disk error. Cache disabled!");
            return false;
        }
        ++deleted;
    }
    return SaveDescriptor();
}

}  // namespace KestrowLib
