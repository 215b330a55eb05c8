#include "client/features/rewards/popup_rewards.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) { types.Add<KestrowLib::PopupRewards>(); }

}  // namespace

const Subsystem Subsystems::Rewards{.addTypes = AddTypes};
