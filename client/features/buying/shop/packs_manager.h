#pragma once

#include "client/features/buying/purchases/in_apps_service.h"

namespace KestrowLib {

/// Packs for features that sell one of their own: offers, roulettes, adverts.
///   const auto packs = co_await PacksManager::RequestPackByUId(item.CurrencyPack.Uid);
///   price_->SetText(PacksManager::GetExternalPrice(packs.front()));
///   PacksManager::BeginPurchase(packs.front(), {*this, [this](PurchaseResult result) { … }});
class PacksManager {
public:
    using Pack = Model::Store::CurrencyPack;
    using PurchaseResult = Services::InApps::PurchaseResult;

    /// From the backend, and with the app store. Fails with a RestResponseException.
    static engine::Task<std::vector<Pack>> RequestPackByUId(std::string packUid);
    static engine::Task<bool> RegisterPacksWithStore(std::vector<Pack> packs);
    /// As the player reads it; "???" where it can't be paid for.
    static std::string GetExternalPrice(const Pack& pack);
    /// Nobody is called while the store isn't ready; the player is told.
    static void BeginPurchase(const Pack& pack, engine::Delegate<void(PurchaseResult)> onComplete = {});

private:
    static Services::InApps::IInAppsService& Store();
};

}  // namespace KestrowLib
