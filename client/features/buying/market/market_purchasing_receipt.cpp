#include "client/features/buying/market/market_purchasing_receipt.h"

#include "client/base/util/text/cipher_ext.h"
#include "client/features/buying/market/market_iap.h"
#include "engine/data/json.h"

namespace KestrowLib::Services::InApps::MarketPurchasing {

std::shared_ptr<const MarketPurchasingReceipt> MarketPurchasingReceipt::Create(ProductPtr product,
                                                                               AppStore::Product bought,
                                                                               PaymentZone zone) {
    const std::shared_ptr<MarketPurchasingReceipt> made(new MarketPurchasingReceipt(std::move(product), zone));
    const auto receipt = engine::ParseJsonTable(bought.Receipt);
    const auto* payload = receipt ? (*receipt)["Payload"].If<std::string>() : nullptr;
    if (payload) made->payload_ = Kestrow::SDK::Extensions::CipherExt::ToBase64(*payload);
    made->payer_ = MarketIAPPayload::Read(bought.DeveloperPayload);
    made->bought_ = std::move(bought);
    return made;
}

}  // namespace KestrowLib::Services::InApps::MarketPurchasing
