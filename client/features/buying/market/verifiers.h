#pragma once

#include "client/features/buying/market/market_iap.h"
#include "client/servers/net/facade/i_game_server_client.h"

namespace KestrowLib::Services::InApps {

/// Shows receipts to the backend, which gives the player the goods. It is asked once: what it doesn't accept now is
/// shown to it again after the next start.
class BackendVerifier : public IPurchaseVerifier {
public:
    engine::Task<PurchaseOutcome> Verify(PurchaseResult purchase, ProductPtr product, ReceiptPtr receipt,
                                         PaymentZone zone) override;

protected:
    static engine::Task<PurchaseResult> AskBackend(ProductPtr product, ReceiptPtr receipt);
};

}  // namespace KestrowLib::Services::InApps

namespace KestrowLib::Services::InApps::MarketPurchasing {

/// Has purchases of the app store checked by the backend, and tells the store when the player has the goods.
class MarketVerifier : public BackendVerifier {
public:
    static void Describe(engine::ClassBuilder<MarketVerifier>& type);
    /// Throws for a receipt of somebody else.
    engine::Task<PurchaseOutcome> Verify(PurchaseResult purchase, ProductPtr product, ReceiptPtr receipt,
                                         PaymentZone zone) override;

private:
    IOC::ServiceBridge<IMarketIAP> market_;
    IOC::ServiceBridge<IGameServerClient> server_;
};

}  // namespace KestrowLib::Services::InApps::MarketPurchasing
