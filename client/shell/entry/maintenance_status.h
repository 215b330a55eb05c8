#pragma once

#include "engine/base/delegate.h"

namespace KestrowLib::ConnectionHelpers {

/// Whether the makers work on the servers just now. A backend that doesn't say so isn't in maintenance.
void RequestMaintenanceStatus(engine::Delegate<void(bool isInMaintenance)> onAnswer);

}  // namespace KestrowLib::ConnectionHelpers
