#include "client/shell/boot/startup_scene.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_redirector.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/servers/native/kw_plugin.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/boot/application_helpers.h"
#include "client/shell/neighbours/i_start_content.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/app/application.h"

namespace KestrowLib {

namespace Profiling = Kestrow::SDK::Profiling;

engine::Task<> StartupScene::DoAwake() {
    Profiling::ScriptProfiler::Create<Profiling::StartupStat>().Start();
    Profiling::ScriptProfiler::Create<Profiling::StartupSceneStat>().Start();
    SplashScreen::Show();
    co_await LaunchScene::DoAwake();
    const ILocales& texts = ILocales::Current();
    texts.OnLocalesUpdated.InvokeSafe(texts.LocaleCode());  // the splash was there before them
    IShouter::Current().PlayIntro();
    KWLog::Init();
    KestrowPlugin::KWPlugin::KeepScreenAlwaysOn();
    finishedAwake_ = true;
}

engine::Task<> StartupScene::Start() {
    co_await engine::Until([this] { return finishedAwake_; });  // a full disk has to be told in the player's language
    co_await CheckDiskSpace();
    co_await LaunchScene::Start();
    StartupVersionChecks();
    TravelToEntry();
}

engine::Task<> StartupScene::CheckDiskSpace() {
    bool isDue = true;
    const auto tryAgain = [&isDue] { isDue = true; };
    while (isDue) {
        isDue = false;
        const bool isEnough = ApplicationHelpers::CheckAvailableDiskSpaceWithError(ProjectSettings::RequiredDiskSpace(),
                                                                                   {*this, tryAgain});
        if (isEnough) co_return;
        co_await engine::Until([&isDue] { return isDue; });
        co_await engine::NextFrame();
    }
}

/// What an older version of the game has stored fits no more.
void StartupScene::StartupVersionChecks() {
    std::int32_t previous = -1;
    if (ProjectSettings::HasVersionChanged(previous)) IOC::ActiveContainer::Resolve<IStartContent>()->ForgetBundles();
}

void StartupScene::TravelToEntry() {
    Profiling::ScriptProfiler::Create<Profiling::StartupSceneStat>().Stop();
    Profiling::ScriptProfiler::Create<Profiling::StartupToEntryStat>().Start();
    const std::string& scene = Settings::SceneSettings::Current().EntryScene.SceneName;
    if (!engine::Application::Current().Scenes().Load(IRedirector::Current().RedirectScene(scene)))
        throw engine::EngineException("There is no entry scene: " + scene);
}

}  // namespace KestrowLib
