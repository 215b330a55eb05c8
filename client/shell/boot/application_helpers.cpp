#include "client/shell/boot/application_helpers.h"

#include <filesystem>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "engine/app/application.h"

namespace KestrowLib::ApplicationHelpers {

bool CheckAvailableDiskSpace(std::int64_t megabytes) {
    if (megabytes < 1) return true;
    std::error_code error;
    const auto space = std::filesystem::space(engine::Application::Current().Settings().data, error);
    // A volume that doesn't say what it has isn't a full one.
    if (error || std::int64_t(space.available >> 20) >= megabytes) return true;
    KWLog::E(CommonLogCategories::IO)("Not enough required space to allocate {0} MB", megabytes);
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
