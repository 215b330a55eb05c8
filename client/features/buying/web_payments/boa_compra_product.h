#pragma once

#include "client/features/buying/purchases/products.h"
#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib::Services::InApps::BoaCompra {

/// What the backend wants to be sent to the checkout.
struct BoaCompraRequestParams : ServerObjectWrapper<BoaCompraRequestParams> {
    std::string StoreId, Return, NotifyUrl, CurrencyCode, OrderId, OrderDescription, Amount, ClientEmail, HashKey,
        TestMode, PaymentId, Language;
    std::string Url;  ///< of the checkout

    void UpdateObject(const ServerObject& source);
};

/// A pack that is paid on a page of the web. Its servers tell the backend, which gives the goods; what the page says is
/// for the player alone.
class BoaCompraProduct : public IProduct, public IProductPurchaser, public IPurchaseVerifier {
public:
    static constexpr const char* Method = "BOACOMPRA";

    static void Describe(engine::ClassBuilder<BoaCompraProduct>& type);

    IProductPurchaser& Purchaser() override { return *this; }
    IPurchaseVerifier& Verifier() override { return *this; }

    engine::Task<PurchaseOutcome> Purchase(ProductPtr product, PaymentZone zone) override;
    /// There is nothing to verify here.
    engine::Task<PurchaseOutcome> Verify(PurchaseResult purchase, ProductPtr product, ReceiptPtr receipt,
                                         PaymentZone zone) override;

    /// The form that the checkout gets.
    static std::string GetPostData(const BoaCompraRequestParams& parameters);
};

}  // namespace KestrowLib::Services::InApps::BoaCompra
