/*
 * Announces what the core part of the client brings along: the types to register and the services
 * behind their interfaces. Both are plain functions, local to this file and reached through the
 * Subsystem value at the end. Nothing is registered until they are called with a registry or a
 * bucket builder.
 */
#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/behaviour/rx_binders.h"
#include "client/base/core/behaviour/update_service.h"
#include "client/base/core/diagnostics/log_profiles.h"
#include "client/base/core/events/animation_events.h"
#include "client/base/core/events/command_service.h"
#include "client/base/core/ioc/bucket.h"
#include "client/base/core/jobs/task_runner.h"
#include "client/base/core/react/signal_bus.h"
#include "client/base/core/statemachine/data/assets.h"
#include "client/base/core/statemachine/data/quest.h"
#include "client/base/core/statemachine/dda/kinds.h"
#include "client/base/core/statemachine/state_machine.h"
#include "client/base/core/statemachine/state_machine_async.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    types.Add<KestrowLib::CommonLogCatProvider, KestrowLib::Events::CommonAnimationEventShouterTrigger,
              KestrowLib::LocalizedLabel>();

    using namespace Kestrow::SDK::React;
    // The using directives add up towards the end of the function, so a class name found in two of
    // these namespaces would be ambiguous from the second directive on.
    types.Add<RxDoubleToTextLabelBinder, RxFloatToTextLabelBinder, RxIntToTextLabelBinder, RxLongToTextLabelBinder,
              RxStringToTextLabelBinder>();

    using namespace KestrowLib::States;
    types.Add<AtomAsset, AtomCounterAsset, DataDrivenStateAtomAsset, DataStateAsset, MatchAllTransitionAsset, Quest,
              SimpleTransitionAsset>();

    using namespace Kestrow::SDK::GameFramework::DDA;
    // Has an entry for each class in kinds.h. The templates behind them are not listed, as only a
    // concrete class is a type that can be registered.
    types.Add<BoolCollection, BoolGameEvent, BoolGameEventListener, BoolVariable, ByteGameEvent, ByteGameEventListener,
              ByteVariable, GameEventListener, SceneObjectGameEvent, SceneObjectGameEventListener, SceneObjectVariable,
              VoidGameEvent, VoidGameEventListener>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace Kestrow::SDK;
    // Each pair names the interface first and then the class that implements it. Both kinds of
    // state machine are offered, under separate interfaces, so a user picks one by the interface
    // it asks for.
    services.Add<React::ISignalBus, React::SignalBus>()
        .Add<Services::Time::IUpdateService, Services::Time::UpdateService>()
        .Add<StateMachine::IStateMachine, StateMachine::StateMachine>()
        .Add<StateMachine::IStateMachineAsync, StateMachine::StateMachineAsync>()
        .Add<KestrowLib::Events::ICommandService, KestrowLib::Events::CommandService>()
        .Add<KestrowLib::ITaskRunnerService, KestrowLib::TaskRunnerProxy>();
}

}  // namespace

// Designated initializers have to follow the order in which Subsystem declares its members.
const Subsystem Subsystems::Core{.addTypes = AddTypes, .addServices = AddServices};
