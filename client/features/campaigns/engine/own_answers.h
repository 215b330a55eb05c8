#pragma once

#include "client/features/campaigns/engine/knock_data.h"

namespace Kestrow::SDK::Campaign {

/// What the game itself does for a player at a moment for which there is no campaign: who has too few coins comes to
/// where they are sold, who asks for help gets it. At most moments that is nothing.
void ProcessFallbackDecision(const KnockData& knock);

}  // namespace Kestrow::SDK::Campaign
