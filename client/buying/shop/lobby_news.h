#pragma once

#include "client/core/events/global_listeners.h"
#include "client/core/ioc/service_bridge.h"
#include "client/core/react/event.h"
#include "client/net/facade/i_game_server_client.h"
#include "client/shell/neighbours/i_purchases.h"

namespace TandrelRudivirod::Domain {

/// What the game server tells in the lobby about money, for the shop and the counters.
class ILobbyNews : public KestrowLib::IOC::IService {
public:
    using Payload = engine::GameServerObject;
    using PayloadEvent = Kestrow::SDK::React::Event<const Payload&>;

    /// The player has reached another level: "ben" lists what that brings.
    PayloadEvent LevelUpReceived;
    /// A page of the shop. Answers for one zone alone go to who asked.
    PayloadEvent CurrencyPacksReceived;
    /// A payment of the player was credited.
    PayloadEvent PaymentReceived;

    /// By the wire number of the currency.
    virtual void RequestCurrencyPacks(std::int32_t currency) = 0;
};

class LobbyNews : public ILobbyNews,
                  public KestrowLib::IOC::IPostInjectionHook,
                  private KestrowLib::Events::GlobalListeners {
public:
    static void Describe(engine::ClassBuilder<LobbyNews>& type);
    ~LobbyNews() override { ClearEventListeners(); }
    void PostInjection() override;
    void RequestCurrencyPacks(std::int32_t currency) override;

private:
    void OnPacks(const Payload& page);
    void OnPurchase(const KestrowLib::Services::InApps::StoreControllerOnPurchaseReceivedEvent& event) {
        PaymentReceived.InvokeSafe(event.Payment);
    }

    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerClient> server_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IServerEvents> events_;
};

}  // namespace TandrelRudivirod::Domain
