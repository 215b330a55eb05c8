#include "client/shell/neighbours/i_purchases.h"

#include "client/base/core/events/global_event_manager.h"

namespace KestrowLib {

void IPurchases::StartStore() {
    Events::GlobalEventManager::TriggerEvent(Services::InApps::StoreInitializedEvent(false));
}

}  // namespace KestrowLib
