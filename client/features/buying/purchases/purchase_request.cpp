/*
 * Leads one purchase through its steps: record it, take the money, verify the receipt, tell the
 * listeners. Perform starts it and goes straight to Verify when the request was made with a
 * receipt, else to Purchase, which itself ends in Verify once there is proof. The steps share
 * receipt_, which has to be set before Verify runs, and state_, which tells others how far it is.
 * PurchaseTracker's set of products in progress is kept apart from the single request.
 */
#include "client/features/buying/purchases/purchase_request.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/features/buying/pending/store_user_settings.h"
#include "engine/app/application.h"

namespace KestrowLib::Services::InApps {

using Events::GlobalEventManager;
using Kestrow::SDK::Extensions::EnumExtensions::ToString;
namespace Profiling = Kestrow::SDK::Profiling;
using Settings::User::StoreUserSettings;

namespace {

constexpr CommonLogCategories RequestLog = CommonLogCategories::Store;

/// A listener's fault must not cost the player the purchase.
void Tell(const Events::IManagedEvent& event) {
    try {
        GlobalEventManager::TriggerEvent(event);
    } catch (...) {
        KWLog::F(RequestLog, std::current_exception())("A listener failed to hear of a purchase");
    }
}

// Asked of the purchaser's answer and of the verifier's alike: goods that the player has already
// are as good an end as new ones.
bool HasGoods(PurchaseResult result) {
    return result == PurchaseResult::Success || result == PurchaseResult::DuplicateTransaction;
}

}  // namespace

// The buyer is read here and not in Perform, so the request keeps the account that tapped even if
// it has to wait in a queue.
PurchaseRequest::PurchaseRequest(ProductPtr product, ReceiptPtr pendingReceipt, PaymentZone zone,
                                 OnPurchaseCompleteDelegate onComplete, bool silent)
    : Buyer(IGameClient::Current().GetPlayerKestrowId()),
      Product(std::move(product)),
      Zone(zone),
      Silent(silent),
      OnComplete(std::move(onComplete)),
      receipt_(std::move(pendingReceipt)) {}

engine::Task<PurchaseOutcome> PurchaseRequest::Perform() {
    const auto stat = Profiling::ScriptProfiler::Scope<Profiling::IPurchaseTimeStat>();
    PurchaseOutcome outcome;
    try {
        // The task is both made and awaited inside the try, so a failure of any step ends in the
        // handler below.
        const engine::Task<PurchaseOutcome> work = receipt_ ? Verify(PurchaseResult::Success) : Purchase();
        outcome = co_await work;
    } catch (...) {
        KWLog::F(RequestLog, std::current_exception())("{0} broke off", ToString());
        // The result is still Unknown here. If the payment was proven before the failure, the
        // receipt goes along, and the feedback can then offer to write to the support.
        outcome.Receipt = receipt_;
    }
    state_ = State::Finished;
    co_return outcome;
}

engine::Task<PurchaseOutcome> PurchaseRequest::Purchase() {
    state_ = State::Recording;
    // Awaited before the purchaser is called, so that a record exists before any money moves. If
    // it fails, nothing is bought, and Perform answers Unknown without a receipt.
    co_await StoreUserSettings::StartPurchase(Product);
    state_ = State::Buying;
    KWLog::L(RequestLog)("Starting to purchase: {0}", ToString());
    PurchaseOutcome bought = co_await Product->Purchaser().Purchase(Product, Zone);
    KWLog::L(RequestLog)("Purchase Result: {0}", InApps::ToString(bought.Result));

    if (bought.Result == PurchaseResult::UserCancelled) {
        Tell(StoreControllerOnPurchaseCancelledEvent(bought.Receipt, Zone));
        co_return bought;
    }
    // Proof takes a receipt that says it has something to show. The admin menu's switch makes even
    // a good receipt count as unproven, which leads to the failure below.
    const bool isProven = bought.Receipt && bought.Receipt->HasReceipt() && !IAdminMenu::Current().UsePurchaseFailed();
    // The store calls it a failure, and yet proves that it was paid.
    if (isProven && bought.Result == PurchaseResult::Unknown) bought.Result = PurchaseResult::DuplicateTransaction;
    // An Unknown with proof has just become DuplicateTransaction, so it is verified like a
    // success. receipt_ is set first because Verify takes the receipt from there.
    if (isProven && HasGoods(bought.Result)) {
        receipt_ = bought.Receipt;
        const PurchaseOutcome verified = co_await Verify(bought.Result);
        co_return verified;
    }
    // A claim without proof isn't believed: Success with an empty receipt becomes Unknown.
    // PaymentDeclined without any receipt keeps its name, so the player learns the real reason.
    if (HasGoods(bought.Result) || (bought.Receipt && !isProven)) bought.Result = PurchaseResult::Unknown;
    if (bought.Result == PurchaseResult::ExistingPurchasePending)
        KWLog::L(RequestLog)("{0} is to be paid later", ToString());
    else
        KWLog::E(RequestLog)("{0} failed: {1}", ToString(), InApps::ToString(bought.Result));
    co_return bought;
}

engine::Task<PurchaseOutcome> PurchaseRequest::Verify(PurchaseResult purchase) {
    state_ = State::Verifying;
    KWLog::L(RequestLog)("Starting to verify: {0}", ToString());
    // The purchaser's result is handed on, so that the verifier can tell a new purchase from a
    // DuplicateTransaction. For a receipt that was pending, Perform passes Success.
    const PurchaseOutcome verified = co_await Product->Verifier().Verify(purchase, Product, receipt_, Zone);
    if (verified.Result == PurchaseResult::UserCancelled) {
        Tell(StoreControllerOnPurchaseCancelledEvent(receipt_, Zone));
    } else if (HasGoods(verified.Result)) {  // also when they came before, and only the answer was lost
        Tell(StoreControllerOnPurchaseSuccessEvent(receipt_, Zone));
        KWLog::L(RequestLog)("Purchase '{0}' verified", ToString());
        co_await StoreUserSettings::FinishPurchase(receipt_);
    } else {
        // PendingVerify comes here too. FinishPurchase isn't called, as the goods haven't been
        // confirmed.
        Tell(StoreControllerOnPurchaseFailedEvent(receipt_, Zone));
        KWLog::E(RequestLog)("{0} can't be verified: {1}", ToString(), InApps::ToString(verified.Result));
    }
    co_return verified;
}

std::string PurchaseRequest::ToString() const {
    return Extensions::MiscExt::Fmt("<Request;zone:{0},silent:{1},product:{2}>", InApps::ToString(Zone), Silent,
                                    Product->Data().ToString());
}

// The set is asked of the current application under a type that only this function knows, so Push,
// Pop and IsInProgress work on the same entries, and these belong to the application instead of a
// global variable.
std::multiset<std::string>& PurchaseTracker::Skus() {
    struct InProgress {
        std::multiset<std::string> skus;
    };
    return engine::Application::Current().Get<InProgress>().skus;
}

}  // namespace KestrowLib::Services::InApps
