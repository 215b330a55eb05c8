#include "client/shell/app/log_out.h"

#include <functional>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/servers/settings/user_settings_manager.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

/// Another synchronisation may be under way, and refuses this one.
constexpr float BetweenSaves = 0.5f;

engine::Task<bool> TryToSave() {
    engine::CompletionSource<bool> saved;
    const auto finish = [saved](bool success) mutable { saved.Complete(success); };
    IOC::ActiveContainer::Resolve<IUserSettingsManager>()->SyncSettings(SyncSettingsState::SaveOnly,
                                                                        ISettingsManager::OnFinished::Free(finish));
    return saved.Task();
}

}  // namespace

engine::Task<bool> SaveSettings(double patience) {
    const auto now = [] { return engine::TaskScheduler::Current().Clock().PreciseTime(); };
    const double end = now() + patience;
    while (now() < end) {
        const engine::Task<bool> save = TryToSave();
        const std::function<bool()> isDone = [save] { return save.IsDone(); };
        co_await engine::UntilOrAfter(end - now(), isDone);
        if (save.IsDone() && save.Result()) co_return true;
        co_await engine::Delay(BetweenSaves);
    }
    co_return false;
}

engine::Task<> LogOut() {
    ICampaigns::Current().ForgetLastShown();
    ILoadingPopup::Current().ShowLoadingPopup("Log out");  // until the login is there
    co_await SaveSettings();
    IConnectionStateService::Current().FullDisconnect(false);
}

void AskToLogOut(const engine::Tracked& asker) {
    const ILocales& texts = ILocales::Current();
    const auto decide = [](int button) {
        if (button == 0) LogOut();
    };
    IOC::ActiveContainer::Resolve<INativeDialogs>()->Ask(texts.Get("LogOut.Title"), texts.Get("LogOut.Question"),
                                                         {texts.Get("Settings.LogOut"), texts.Get("Generic.Cancel")},
                                                         {asker, decide});
}

}  // namespace KestrowLib
