#include "client/shell/boot/launch_scene.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_online_system_service.h"
#include "client/base/util/engine/pointer_extensions.h"
#include "client/base/util/text/sem_ver.h"
#include "client/servers/net/connection/i_game_server_connection.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/start_settings.h"
#include "client/shell/boot/app_launcher.h"
#include "client/shell/boot/app_services.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

constexpr float ReferenceDensity = 240;  ///< of the screens that the drag threshold was chosen for

}  // namespace

void LaunchScene::OnAwake() {
    Actor::OnAwake();
    auto& touches = engine::Application::Current().Get<engine::TouchSystem>();
    Kestrow::SDK::Extensions::EventSystemExtensions::AdjustDragThreshold(touches, ReferenceDensity);
    Watch(DoAwake());
}

void LaunchScene::OnStart() {
    Actor::OnStart();
    Watch(Start());
}

/// Without its services the game can't go on: the log has to say why.
engine::Task<> LaunchScene::Watch(engine::Task<> step) {
    try {
        co_await step;
    } catch (const engine::OperationCanceledException&) {
        throw;
    } catch (...) {
        KWLog::F(CommonLogCategories::Core, std::current_exception())("The game can't start");
    }
}

engine::Task<> LaunchScene::DoAwake() {
    co_await AppLauncher::LaunchRuntime();
    IOC::ActiveContainer::Resolve<Kestrow::SDK::Services::App::IAppService>()->Startup();
}

engine::Task<> LaunchScene::Start() {
    co_await engine::Until([this] { return finishedAwake_; });
    StartSettings();
    const Kestrow::SDK::Versioning::SemVer version(ProjectSettings::GetBundleVersion());
    IOC::ActiveContainer::Resolve<IGameServerConnection>()->Init(version.ToVersionInt());
    engine::CompletionSource<> answered;
    const auto onReady = [answered](bool) mutable { answered.Complete(); };
    IOC::ActiveContainer::Resolve<IOnlineSystemService>()->Init(engine::Delegate<void(bool)>::Free(onReady));
    co_await answered.Task();
}

}  // namespace KestrowLib
