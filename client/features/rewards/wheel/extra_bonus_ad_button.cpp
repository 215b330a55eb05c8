/*
 * Gives the player a spin for a video, from a button on a wheel that is open. A touch first looks
 * for a spin that is already there, on the device or as a ticket, and shows a video only if there
 * is none. With a spin in hand the button closes its popup, and the next wheel opens as that popup
 * goes.
 */
#include "client/features/rewards/wheel/extra_bonus_ad_button.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/features/adverts/ad_service.h"
#include "client/features/buying/shop/store_manager.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {
namespace {

/// It pays for a spin also when the button has gone meanwhile.
engine::Task<AdShowResult> WatchForSpin() {
    const AdShowResult result = co_await AdService::Current().RequestAd(AdZone::RewardedExtraBonus);
    // Noted before the button hears of the result, so a later failure finds the spin on the
    // device.
    if (result.Code == AdShowResultCode::Finished) ExtraBonus::SetVideoUnpaid(true);
    co_return result;
}

}  // namespace

void ExtraBonusAdButton::Describe(engine::ClassBuilder<ExtraBonusAdButton>& type) { type.Base<Button>(); }

void ExtraBonusAdButton::OnAwake() {
    Button::OnAwake();
    OnTouched += Callback(*this, [this](Button&) { CheckInventory(); });
}

/// Who can't say whether a spin is there already shows no video for it.
engine::Task<> ExtraBonusAdButton::CheckInventory() {
    // Keeps a second touch from starting another check or video while this one waits.
    Disable();
    // A spin noted on the device sets all three to true and skips the backend. If the call below
    // fails, all three stay false and no video is offered.
    bool isPaid = ExtraBonus::IsVideoUnpaid(), isKnown = isPaid, mayHaveTicket = isPaid;
    if (!isPaid) {
        try {
            const std::string type = ExtraBonus::VideoTicket;
            const auto summary = co_await StoreManager::RequestEquipmentTypeSummary(type);
            isPaid = mayHaveTicket = summary.HasValidInventoryItem();
            isKnown = true;
        } catch (const std::exception& error) {
            KWLog::E(CommonLogCategories::Equipment)("Error receiving tickets for no currency extra bonus: {0}",
                                                     error.what());
        }
    }
    if (!isKnown) {
        ExtraBonus::SayThereIsNone();
    } else if (!isPaid) {
        isPaid = co_await TryOpenAd();
    }
    Enable();
    if (isPaid) FinishAd(mayHaveTicket);
}

engine::Task<bool> ExtraBonusAdButton::TryOpenAd() {
    AdService& ads = AdService::Current();
    if (!ads.IsPlacementReady()) {
        ads.SayNotReady();
        Object().SetActive(false);
        co_return false;
    }
    const AdShowResult result = co_await WatchForSpin();
    // Any other result but Finished leaves the button in place for another try.
    if (result.Code == AdShowResultCode::Failed) {
        ads.SayNoVideo();
        Object().SetActive(false);
    }
    co_return result.Code == AdShowResultCode::Finished;
}

/// There is one wheel at a time. Without a ticket campaigns know which one the video pays for.
void ExtraBonusAdButton::FinishAd(bool mayHaveTicket) {
    auto* const popup = Object().GetInAncestors<Popup>();
    if (!popup) return;
    const auto open = [mayHaveTicket](Popup&) {
        constexpr const char* Moment = "OPEN_EXTRA_BONUS_AD";
        if (mayHaveTicket)
            ExtraBonus::TryOpenNoCurrencyRoulette(ExtraBonus::VideoTicket, Moment);
        else
            ExtraBonus::OpenByCampaign(Moment);
    };
    // Attached before Close, or the popup could be gone without opening the next wheel.
    popup->OnPreDestroy += Popup::Callback::Free(open);
    popup->Close();
}

}  // namespace KestrowLib
