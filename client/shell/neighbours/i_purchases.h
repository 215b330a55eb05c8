#pragma once

#include "client/base/core/events/managed_event.h"
#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"
#include "engine/net/game_server_object.h"

namespace KestrowLib::Services::InApps {

// Told to everybody by the global event manager.

struct StoreControllerEvent : Events::IManagedEvent {};
/// A payment was credited, the servers say.
struct StoreControllerOnPurchaseReceivedEvent : StoreControllerEvent {
    explicit StoreControllerOnPurchaseReceivedEvent(engine::GameServerObject payment) : Payment(std::move(payment)) {}
    const engine::GameServerObject Payment;
};
/// The app store can be used, or has said that it can't.
struct StoreInitializedEvent : Events::IManagedEvent {
    explicit StoreInitializedEvent(bool success) : Success(success) {}
    const bool Success;
};

}  // namespace KestrowLib::Services::InApps

namespace KestrowLib {

/// What can be bought, as far as the scenes need it.
class IPurchases : public Neighbour<IPurchases> {
public:
    /// Starts the app store. A StoreInitializedEvent tells what came of it.
    virtual void StartStore();
    /// Makes the packs known to the app store, without a word to the player. Calls back whether that worked or not.
    virtual void RegisterProducts(const engine::GameServerArray& /*currencyPacks*/,
                                  engine::Delegate<void()> onRegistered) {
        onRegistered();
    }
    /// The store that is open, if any, shows these packs.
    virtual void RefreshStore(const engine::GameServerObject& /*params*/) {}
};

}  // namespace KestrowLib
