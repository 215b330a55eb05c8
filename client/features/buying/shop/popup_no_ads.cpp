#include "client/features/buying/shop/popup_no_ads.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/screens/views/named_screens.h"

namespace KestrowLib {

using Services::InApps::PaymentZone;

void PopupNoAds::Describe(engine::ClassBuilder<PopupNoAds>& type) {
    type.Base<BaseUIView>()
        .Inject(&PopupNoAds::store_)
        .Field("labelBuy", &PopupNoAds::labelBuy_)
        .Field("labelBenefits", &PopupNoAds::labelBenefits_)
        .Field("buttonBuy", &PopupNoAds::buttonBuy_)
        .Field("buttonClose", &PopupNoAds::buttonClose_);
}

engine::Task<> PopupNoAds::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    const auto data = parameters.Get<engine::Table>(Kestrow::SDK::Views::NamedScreens::DATA_KEY);
    buttonClose_->OnClick.AddListener({*this, [this] { Quit(); }});
    buttonBuy_->OnClick.AddListener({*this, [this] {
                                         if (product_) store_->Purchase(product_, PaymentZone::POPUP_NOADS);
                                     }});
    bool isSold = false;
    try {
        isSold = Init(Model::Store::CurrencyPack::CreateOrEmpty(data));
    } catch (...) {
        KWLog::F(CommonLogCategories::Core, std::current_exception())("Failed to parse currency pack for PopupNoAds");
    }
    if (!isSold) Quit();
    return BaseUIView::Initialize(parameters);
}

bool PopupNoAds::Init(const Model::Store::CurrencyPack& pack) {
    if (pack.PaymentUID.empty() || pack.FilterBenefits.empty()) return false;
    product_ = store_->TryRequestProduct(store_->GetOrAddProductData(pack), pack.PaymentPlatform);
    if (!product_) return false;
    std::string titles;
    for (const FilterBenefitsModel& each : pack.FilterBenefits) {
        const auto item = each.Benefit ? each.Benefit->Item : nullptr;
        if (item && !item->Title.empty()) titles += (titles.empty() ? "" : ", ") + item->Title;
    }
    labelBenefits_->SetText(titles);
    labelBuy_->SetText(product_->Data().Price);
    return true;
}

}  // namespace KestrowLib
