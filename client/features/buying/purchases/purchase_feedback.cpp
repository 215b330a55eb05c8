/*
 * Turns the outcome of a purchase into a popup and waits until the player is done with it.
 * ShowPurchaseFeedback first deals with the outcomes that need no popup of their own, then has
 * FeedbackOf fill the parameters of a GenericPopup, and waits until the request has no view any
 * more. How the popup looks depends on the result and on whether there is a receipt; the product's
 * name goes only into the message.
 */
#include "client/features/buying/purchases/purchase_feedback.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/text/open_utils.h"
#include "client/screens/views/generic_popup.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib::Services::InApps {

using Kestrow::SDK::Extensions::EnumExtensions::ToString;

namespace {

using Kestrow::SDK::Views::GenericPopup;

constexpr char ContactSupport[] = "PopupError.Button.ContactSupport";
constexpr char VerificationTitle[] = "PopupError.PurchaseVerification";

// The key is built from the result's own name: ProductUnavailable reads
// "PopupError.Purchase.ProductUnavailable". So a new or renamed PurchaseResult needs a text under
// that name.
std::string FeedbackTextKey(PurchaseResult result) {
    using Extensions::MiscExt::Fmt;
    if (result == PurchaseResult::Success) return "PopupPurchaseFeedback.Title";
    return result == PurchaseResult::StoreNotReady
               ? Fmt("PopupError.PurchaseStoreNotReady.{0}", ProjectSettings::GetEnvironmentLabel())
               : Fmt("PopupError.Purchase.{0}", InApps::ToString(result));
}

// DuplicateTransaction is good news only with a receipt; without one it is shown as an error.
GenericPopup::FeedbackType FeedbackTypeOf(PurchaseResult result, bool hasReceipt) {
    const bool isCredited =
        result == PurchaseResult::Success || (result == PurchaseResult::DuplicateTransaction && hasReceipt);
    return isCredited ? GenericPopup::FeedbackType::Ok : GenericPopup::FeedbackType::Error;
}

GenericPopup::GenericPopupParams FeedbackOf(const PurchaseOutcome& outcome, const std::string& product) {
    const auto& [result, receipt] = outcome;
    const bool isUnknown = result == PurchaseResult::Unknown, isPending = result == PurchaseResult::PendingVerify;
    GenericPopup::GenericPopupParams popup;
    popup.Title = isUnknown && receipt ? "PopupError.PurchaseGenericFailed" : VerificationTitle;
    const ILocales& locales = ILocales::Current();
    // Without a product's name the translated verification title takes its place in the message.
    popup.Message = locales.Get(FeedbackTextKey(result), {product.empty() ? locales.Get(VerificationTitle) : product});
    popup.FeedbackType = FeedbackTypeOf(result, receipt != nullptr);
    popup.HasClose = result != PurchaseResult::Success;
    // The support mail is written from the receipt, so the button needs one. The delegate holds
    // the receipt itself, as it may run long after this function has returned.
    if (receipt && (isUnknown || isPending)) {
        popup.ConfirmMessage = ContactSupport;
        popup.OnAccepted = engine::Delegate<void()>::Free(
            [receipt = receipt] { Utils::SendPurchaseValidationFailedSupportMail(*receipt); });
    }
    return popup;
}

}  // namespace

bool IsCelebrated(const PurchaseOutcome& outcome) {
    return outcome.Result == PurchaseResult::Success && IPopups::Current().IsOpen("PopupPurchaseFeedback");
}

engine::Task<> ShowPurchaseFeedback(Kestrow::SDK::Views::IUIViewService& views, PurchaseOutcome outcome,
                                    std::string product) {
    if (outcome.Result == PurchaseResult::UserCancelled) co_return;
    // The lobby's popup already tells of the success, so a second one isn't opened; the task only
    // waits for that one to close.
    if (IsCelebrated(outcome)) {
        const std::function<bool()> isSeen = [&outcome] { return !IsCelebrated(outcome); };
        co_await engine::Until(isSeen);
        co_return;
    }
    if (outcome.Receipt && outcome.Result != PurchaseResult::Success)
        KWLog::L(CommonLogCategories::Store)("ProcessFeedback Result: {0}", InApps::ToString(outcome.Result));
    const auto request = views.CreateViewRequest<GenericPopup>();
    request->AddViewParameter(GenericPopup::PARAMS_KEY, FeedbackOf(outcome, product));
    co_await request->Execute(views);
    const std::function<bool()> isClosed = [request] { return !request->View(); };
    co_await engine::Until(isClosed);
}

}  // namespace KestrowLib::Services::InApps
