#pragma once

#include <string>

#include "client/features/buying/purchases/in_apps_service.h"
#include "client/features/online/analytics/analytics_events.h"

namespace KestrowLib {

/// One pack that stands for sale in the lobby, outside the shop:
///   if (!co_await offer_.Load(uid)) co_return;
///   price_->SetText(offer_.Price());
///   offer_.Tell(SpecialOfferInteraction::SHOW);
class PackOffer : public virtual engine::Tracked {
public:
    using Interaction = Kestrow::SDK::Analytics::SpecialOfferInteraction;

    /// False when the backend has no such pack, or when the pack gives nothing or has nobody to take the money.
    engine::Task<bool> Load(std::string packUid);

    std::int32_t Reward() const { return pack_.FilterBenefits.front().BenefitSummary.IntVal; }
    /// As the player reads it. Empty while nobody has told one.
    std::string Price() const { return product_ ? product_->Price : ""; }
    /// Somebody takes money for it.
    bool CanBeBought() const;
    /// The store asks, and tells what came of it. Nothing while an earlier purchase of it runs.
    void Buy();

    /// To those who count what offers are good for.
    static void Tell(Interaction interaction);

private:
    static Services::InApps::IInAppsService& Store();

    Model::Store::CurrencyPack pack_;
    Services::InApps::ProductDataPtr product_;
    bool isBuying_ = false;
};

}  // namespace KestrowLib
