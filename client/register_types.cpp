#include "client/register_types.h"

#include "client/core/register_types.h"
#include "client/shell/drifting_bubbles.h"
#include "client/shell/progress_bar.h"

void RegisterClientTypes() {
    RegisterCoreTypes();
    auto& types = engine::TypeRegistry::Instance();
    types.Add(engine::TypeOf<DriftingBubbles>());
    types.Add(engine::TypeOf<ProgressBar>());
}
