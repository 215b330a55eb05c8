#include "client/features/campaigns/offers/pack_offer.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/features/buying/shop/packs_manager.h"
#include "client/features/online/analytics/kestrow_analytics.h"

namespace KestrowLib {

using Services::InApps::PaymentZone;
using Services::InApps::PurchaseResult;

Services::InApps::IInAppsService& PackOffer::Store() {
    return IOC::ActiveContainer::Resolve<Services::InApps::IInAppsService>().Service();
}

engine::Task<bool> PackOffer::Load(std::string packUid) {
    std::vector<PacksManager::Pack> packs;
    try {
        packs = co_await PacksManager::RequestPackByUId(std::move(packUid));
    } catch (const std::exception& error) {
        KWLog::E(CommonLogCategories::Store)("No special offer: {0}", error.what());
    }
    if (packs.empty() || packs.front().PaymentUID.empty() || packs.front().FilterBenefits.empty()) co_return false;
    pack_ = packs.front();
    product_ = Store().GetOrAddProductData(pack_);
    co_return true;
}

bool PackOffer::CanBeBought() const {
    return product_ && Store().TryRequestProduct(product_, pack_.PaymentPlatform) != nullptr;
}

void PackOffer::Buy() {
    if (isBuying_ || !product_) return;
    const auto onComplete = [this](PurchaseResult result, const auto&) {
        isBuying_ = false;
        KWLog::L(CommonLogCategories::UI)(":PURCHASE: specialOffer => {0}", Extensions::MiscExt::Name(result, false));
        if (result == PurchaseResult::Success) Tell(Interaction::BUY);
    };
    isBuying_ = true;
    if (!Store().TryPurchase(product_, PaymentZone::SUPER_OFFER, pack_.PaymentPlatform, {*this, onComplete}))
        isBuying_ = false;
}

void PackOffer::Tell(Interaction interaction) {
    if (auto* const analytics = Kestrow::SDK::Analytics::KestrowAnalytics::Instance())
        analytics->RegisterSpecialOfferEvent({interaction});
}

}  // namespace KestrowLib
