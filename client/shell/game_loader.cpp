#include "client/shell/game_loader.h"

#include "client/board/register_types.h"
#include "client/content/texts/locales.h"
#include "client/content/texts/register_texts.h"
#include "client/core/behaviour/update_service.h"
#include "client/core/events/command_service.h"
#include "client/core/ioc/dependency_container.h"
#include "client/core/jobs/task_runner.h"
#include "client/core/react/signal_bus.h"
#include "client/core/statemachine/state_machine.h"
#include "client/core/statemachine/state_machine_async.h"
#include "client/fx/register_types.h"
#include "client/match/register_services.h"
#include "client/net/register_backend.h"
#include "client/net/register_game_server.h"
#include "client/settings/register_settings.h"
#include "client/settings/server/register_services.h"
#include "client/shell/guest_account.h"
#include "client/shell/guest_session.h"
#include "client/shell/register_scenes.h"
#include "client/shell/travel/traveler.h"
#include "client/turn/register_turn.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Application {
namespace {

using namespace KestrowLib::IOC;

/// What old screens reach everything through. It gets its services with the screens that ask for them.
class DefaultServiceContainer : public IServiceContainer {};

class LaunchService : public ILaunchService {
public:
    void Launch(engine::Delegate<void()> onFinished) override {
        KestrowLib::TaskRunner::Instance();  // other threads may bring it work from now on
        KestrowLib::Traveler::Instance();    // follows the player from the first room on
        KestrowLib::Locales::Instance().InitLocales();
        engine::Application::Current().Scenes().LoadNow("LobbyScene");
        onFinished();
    }
    BucketBuilder BuildBucket() override { return {}; }
};

}  // namespace

Bucket GameLoader::CreateBucket() {
    BucketBuilder services;
    services.Add<ILaunchService, LaunchService>()
        .Add<IServiceContainer, DefaultServiceContainer>()
        .Add<KestrowLib::Events::ICommandService, KestrowLib::Events::CommandService>()
        .Add<KestrowLib::IConnectionDataProvider, GuestAccount>()
        .Add<IGuestAccount, GuestAccount>()
        .Add<IGuestSession, GuestSession>()
        .Add<Kestrow::SDK::React::ISignalBus, Kestrow::SDK::React::SignalBus>()
        .Add<Kestrow::SDK::Services::Time::IUpdateService, Kestrow::SDK::Services::Time::UpdateService>()
        .Add<KestrowLib::ITaskRunnerService, KestrowLib::TaskRunnerProxy>()
        .Add<Kestrow::SDK::StateMachine::IStateMachine, Kestrow::SDK::StateMachine::StateMachine>()
        .Add<Kestrow::SDK::StateMachine::IStateMachineAsync, Kestrow::SDK::StateMachine::StateMachineAsync>();
    KestrowLib::RegisterBackend(services);
    KestrowLib::RegisterGameServer(services);
    KestrowLib::RegisterSettingsServices(services);
    RegisterServerSettingsServices(services);
    RegisterTextServices(services);
    RegisterFxServices(services);
    RegisterMatchServices(services);
    RegisterTurnServices(services);
    RegisterBoardServices(services);
    RegisterTravelServices(services);
    return services.Create();
}

}  // namespace TandrelRudivirod::Application
