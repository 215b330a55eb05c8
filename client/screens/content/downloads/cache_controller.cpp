/*
 * Reads and writes the small descriptor files of the download cache and makes its folders. Disk
 * trouble is logged and then shown in the result: an empty table from loading, false from saving
 * or making a folder. The caller decides how to go on without the disk.
 */
#include "client/screens/content/downloads/cache_controller.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/text/file_utils.h"
#include "engine/app/application.h"

namespace KestrowLib::CacheController {

std::string GetDownloadBasePath() {
    return Utils::CombinePaths({engine::Application::Current().Settings().data, "cache"});
}

engine::Table LoadDescriptor(const std::string& path) {
    const auto stored = Utils::ReadHashFromFile(path);
    // A file that doesn't exist yet is normal and stays silent; one that exists but gives no table
    // is logged. Both end as an empty table.
    if (!stored && engine::FileExists(path))
        KWLog::E(CommonLogCategories::DownloadController)("Failed to load cache descriptor. Resetting to default.\n{0}",
                                                          path);
    return stored.value_or(engine::Table());
}

bool SaveDescriptor(const engine::Table& meta, const std::string& path) {
    // Whole seconds, with the rest cut off: 5999 milliseconds become 5.
    const std::int64_t now = engine::Application::Current().WallClock().UtcMilliseconds() / 1000;
    // Without a current game controller the project settings aren't asked, and -1 stands for the
    // version.
    const std::int32_t version =
        IGameController::HasCurrent() ? IProjectSettings::Current().GetGameVersion() : std::int32_t(-1);
    // The caller's table is nested under "meta". LoadDescriptor returns the whole stored table, so
    // that data has to be looked for one level down.
    const engine::Table descriptor{{"touched", now}, {"game_version", version}, {"meta", meta}};
    const bool isSaved = Utils::WriteToFile(path, descriptor);
    if (!isSaved)
        KWLog::E(CommonLogCategories::DownloadController)(
            "Failed to save cache descriptor. Possible disk errors. Disable cache.\n{0}", path);
    return isSaved;
}

engine::Table LoadCacheDescriptor() {
    return LoadDescriptor(Utils::CombinePaths({GetDownloadBasePath(), "cache.json"}));
}
bool SaveCacheDescriptor(const engine::Table& cacheDescriptor) {
    return SaveDescriptor(cacheDescriptor, Utils::CombinePaths({GetDownloadBasePath(), "cache.json"}));
}

// A null table is allowed and leaves nothing changed, so callers needn't test for it.
void SetKey(engine::Table* table, std::string_view key, engine::Value value) {
    if (table) table->Set(key, std::move(value));
}

bool CreateDirectory(const std::string& path) {
    const auto problem = engine::MakeFolders(path);
    // The exception is built just to go with the log entry; the caller learns of the failure from
    // the false returned below.
    if (problem)
        KWLog::F(CommonLogCategories::DownloadController, std::make_exception_ptr(engine::EngineException(*problem)))(
            "Can not initialize type cache, disk errors detected. Download cache will only cache in memory. Error: {0}",
            *problem);
    return !problem;
}

}  // namespace KestrowLib::CacheController
