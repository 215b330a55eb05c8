#include "client/core/register_types.h"

#include "client/core/behaviour/rx_binders.h"
#include "client/core/diagnostics/log_profiles.h"
#include "client/core/events/animation_events.h"
#include "client/core/statemachine/data/assets.h"
#include "client/core/statemachine/data/quest.h"
#include "client/core/statemachine/dda/kinds.h"

void RegisterCoreTypes() {
    auto& types = engine::TypeRegistry::Instance();
    types.Add<KestrowLib::CommonLogCatProvider, KestrowLib::Events::CommonAnimationEventShouterTrigger>();

    using namespace Kestrow::SDK::React;
    types.Add<RxDoubleToTextLabelBinder, RxFloatToTextLabelBinder, RxIntToTextLabelBinder, RxLongToTextLabelBinder,
              RxStringToTextLabelBinder>();

    using namespace KestrowLib::States;
    types.Add<AtomAsset, AtomCounterAsset, DataDrivenStateAtomAsset, DataStateAsset, MatchAllTransitionAsset, Quest,
              SimpleTransitionAsset>();

    using namespace Kestrow::SDK::GameFramework::DDA;
    types.Add<BoolCollection, BoolGameEvent, BoolGameEventListener, BoolVariable, ByteGameEvent, ByteGameEventListener,
              ByteVariable, GameEventListener, SceneObjectGameEvent, SceneObjectGameEventListener, SceneObjectVariable,
              VoidGameEvent, VoidGameEventListener>();
}
