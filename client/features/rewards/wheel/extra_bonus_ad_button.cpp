#include "client/features/rewards/wheel/extra_bonus_ad_button.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/features/adverts/ad_service.h"
#include "client/features/buying/shop/store_manager.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

void ExtraBonusAdButton::Describe(engine::ClassBuilder<ExtraBonusAdButton>& type) { type.Base<Button>(); }

void ExtraBonusAdButton::OnAwake() {
    Button::OnAwake();
    OnTouched += Callback(*this, [this](Button&) { CheckInventory(); });
}

engine::Task<> ExtraBonusAdButton::CheckInventory() {
    Disable();
    bool isPaid = false;
    try {
        const std::string type = ExtraBonus::VideoTicket;
        const auto summary = co_await StoreManager::RequestEquipmentTypeSummary(type);
        isPaid = summary.HasValidInventoryItem();
    } catch (const std::exception& error) {
        KWLog::E(CommonLogCategories::Equipment)("Error receiving tickets for no currency extra bonus: {0}",
                                                 error.what());
    }
    if (!isPaid) {
        isPaid = co_await TryOpenAd();
    }
    Enable();
    if (isPaid) FinishAd();
}

engine::Task<bool> ExtraBonusAdButton::TryOpenAd() {
    AdService& ads = AdService::Current();
    if (!ads.IsPlacementReady()) {
        ads.SayNotReady();
        Object().SetActive(false);
        co_return false;
    }
    const AdShowResult result = co_await ads.RequestAd(AdZone::RewardedExtraBonus);
    if (result.Code == AdShowResultCode::Failed) {
        ads.SayNoVideo();
        Object().SetActive(false);
    }
    co_return result.Code == AdShowResultCode::Finished;
}

/// There is one wheel at a time. Without a ticket campaigns know which one the video pays for.
void ExtraBonusAdButton::FinishAd() {
    auto* const popup = Object().GetInAncestors<Popup>();
    if (!popup) return;
    popup->OnPreDestroy += Popup::Callback::Free(
        [](Popup&) { ExtraBonus::TryOpenNoCurrencyRoulette(ExtraBonus::VideoTicket, "OPEN_EXTRA_BONUS_AD"); });
    popup->Close();
}

}  // namespace KestrowLib
