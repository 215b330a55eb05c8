#include "client/shell/boot/launch_scene.h"

#include <algorithm>

#include "client/core/diagnostics/kw_log.h"
#include "client/core/ioc/active_container.h"
#include "client/core/neighbours/i_online_system_service.h"
#include "client/net/connection/i_game_server_connection.h"
#include "client/settings/project_settings.h"
#include "client/settings/start_settings.h"
#include "client/shell/boot/app_launcher.h"
#include "client/shell/boot/app_services.h"
#include "client/util/text/sem_ver.h"
#include "engine/app/application.h"
#include "engine/input/touch.h"
#include "engine/render/screen.h"

namespace KestrowLib {
namespace {

constexpr float ReferenceDensity = 240;  ///< of the screens that the threshold was chosen for

/// On a dense screen a finger trembles over more pixels.
void FitDragThreshold() {
    engine::Application& app = engine::Application::Current();
    auto& touches = app.Get<engine::TouchSystem>();
    const float scaled = float(touches.DragThreshold()) * app.Get<engine::Screen>().Density() / ReferenceDensity;
    if (scaled < 10000) touches.SetDragThreshold(std::max(touches.DragThreshold(), int(scaled)));
}

}  // namespace

void LaunchScene::OnAwake() {
    Actor::OnAwake();
    FitDragThreshold();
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
