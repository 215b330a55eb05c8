#include "client/features/buying/purchases/purchase_feedback.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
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

std::string FeedbackTextKey(PurchaseResult result) {
    using Extensions::MiscExt::Fmt;
    if (result == PurchaseResult::Success) return "PopupPurchaseFeedback.Title";
    return result == PurchaseResult::StoreNotReady
               ? Fmt("PopupError.PurchaseStoreNotReady.{0}", ProjectSettings::GetEnvironmentLabel())
               : Fmt("PopupError.Purchase.{0}", InApps::ToString(result));
}

GenericPopup::FeedbackType FeedbackTypeOf(PurchaseResult result, bool hasReceipt) {
    const bool isCredited =
        result == PurchaseResult::Success || (result == PurchaseResult::DuplicateTransaction && hasReceipt);
    return isCredited ? GenericPopup::FeedbackType::Ok : GenericPopup::FeedbackType::Error;
}

GenericPopup::GenericPopupParams FeedbackOf(PurchaseResult result, const ReceiptPtr& receipt) {
    const bool isUnknown = result == PurchaseResult::Unknown, isPending = result == PurchaseResult::PendingVerify;
    GenericPopup::GenericPopupParams popup;
    popup.Title = isUnknown && receipt ? "PopupError.PurchaseGenericFailed" : VerificationTitle;
    popup.Message = ILocales::Current().Get(FeedbackTextKey(result));
    popup.FeedbackType = FeedbackTypeOf(result, receipt != nullptr);
    popup.HasClose = result != PurchaseResult::Success;
    if (receipt && (isUnknown || isPending)) {
        popup.ConfirmMessage = ContactSupport;
        popup.OnAccepted =
            engine::Delegate<void()>::Free([receipt] { Utils::SendPurchaseValidationFailedSupportMail(*receipt); });
    }
    return popup;
}

}  // namespace

engine::Task<> ShowPurchaseFeedback(Kestrow::SDK::Views::IUIViewService& views, PurchaseResult result,
                                    ReceiptPtr receipt) {
    if (result == PurchaseResult::UserCancelled) co_return;
    if (receipt && result != PurchaseResult::Success)
        KWLog::L(CommonLogCategories::Store)("ProcessFeedback Result: {0}", InApps::ToString(result));
    const auto request = views.CreateViewRequest<GenericPopup>();
    request->AddViewParameter(GenericPopup::PARAMS_KEY, FeedbackOf(result, receipt));
    co_await request->Execute(views);
    const std::function<bool()> isClosed = [request] { return !request->View(); };
    co_await engine::Until(isClosed);
}

}  // namespace KestrowLib::Services::InApps
