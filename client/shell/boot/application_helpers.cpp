#include "client/shell/boot/application_helpers.h"

#include <filesystem>
#include <fstream>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "engine/app/application.h"
#include "engine/files/files.h"

namespace KestrowLib::ApplicationHelpers {
namespace {

constexpr const char* ProbeFile = "/space_checker.dat";

/// A volume that doesn't say what it has gets a file of that length.
bool HasRoom(const std::string& folder, std::int64_t megabytes) {
    if (engine::MakeFolders(folder)) return false;
    std::error_code unknown;
    const auto space = std::filesystem::space(folder, unknown);
    if (!unknown && std::int64_t(space.available >> 20) < megabytes) return false;
    const std::string path = folder + ProbeFile;
    std::ofstream probe(path, std::ios::binary | std::ios::trunc);
    if (unknown) probe.seekp(megabytes << 20);
    const bool canWrite = bool(probe.put('\0').flush());
    probe.close();
    std::filesystem::remove(path, unknown);
    return canWrite;
}

}  // namespace

bool CheckAvailableDiskSpace(std::int64_t megabytes) {
    if (megabytes < 1 || HasRoom(engine::Application::Current().Settings().data, megabytes)) return true;
    KWLog::E(CommonLogCategories::Connection)("Not enough required space to allocate {0} MB", megabytes);
    return false;
}

bool CheckAvailableDiskSpaceWithError(std::int64_t megabytes, engine::Delegate<void()> onRetry) {
    if (CheckAvailableDiskSpace(megabytes)) return true;
    const ILocales& texts = ILocales::Current();
    const auto onAnswer = [onRetry](int) { onRetry(); };
    IOC::ActiveContainer::Resolve<INativeDialogs>()->Ask(
        texts.Get("System.Errors.GenericTitle"), texts.Get("System.Errors.NotEnoughDiskSpace", {megabytes}),
        {texts.Get("System.Buttons.TryAgain")}, engine::Delegate<void(int)>::Free(onAnswer));
    return false;
}

}  // namespace KestrowLib::ApplicationHelpers
