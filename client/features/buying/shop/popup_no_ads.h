#pragma once

#include "client/features/buying/purchases/in_apps_service.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// Sells the pack that ends the adverts. It shows what is in the pack; one that can't be bought closes it.
class PopupNoAds : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<PopupNoAds>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

private:
    /// False when there is nothing to sell.
    bool Init(const Model::Store::CurrencyPack& pack);

    IOC::ServiceBridge<Services::InApps::IInAppsService> store_;
    engine::Ref<engine::TextRenderer> labelBuy_, labelBenefits_;
    engine::Ref<Kestrow::SDK::UI::Button> buttonBuy_, buttonClose_;
    Services::InApps::ProductPtr product_;
};

}  // namespace KestrowLib
