#pragma once

#include "client/features/buying/purchases/in_apps_service.h"
#include "client/screens/views/ui_view_service.h"

namespace KestrowLib::Services::InApps {

/// An older lobby shows just now all that the payment has brought: then everything is said.
bool IsCelebrated(const PurchaseOutcome& outcome);

/// Tells the player in a popup what came of a purchase, by the product's name. Ends when the popup is gone, whatever
/// has taken it away; at once for results that need no words.
engine::Task<> ShowPurchaseFeedback(Kestrow::SDK::Views::IUIViewService& views, PurchaseOutcome outcome,
                                    std::string product);

}  // namespace KestrowLib::Services::InApps
