/*
 * Runs purchases one after another and tells the player how they ended. Enqueue adds a request to
 * requests_; ProcessRequests waits until it can begin, performs it and hands the outcome to
 * EndRequest, from where it reaches pendingFeedback_ and ProcessFeedback. Both queues keep their
 * front entry until it is dealt with, so a size of one after a push means that no loop is running
 * yet. The catalogue, keyed by SKU, supplies product data, which RequestProduct turns into a
 * product for a payment method. Init changes isReady_ and isStarting_, and purchases wait for the
 * first.
 */
#include "client/features/buying/purchases/base_in_apps_service.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/exceptions.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/buying/purchases/purchase_feedback.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/screens/legacy_ui/popups/popup_loading.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"

namespace KestrowLib::Services::InApps {

namespace {

constexpr CommonLogCategories ServiceLog = CommonLogCategories::Store;
constexpr char PurchasingPopup[] = "PurchasingPopup";
/// Seconds from the tap until a purchase that can't begin is given up.
constexpr double LongestQueue = 10;

/// Who has tapped, or paid, may have logged out before the goods came: the next player has got nothing.
bool IsOfPlayer(std::int64_t buyer, const ReceiptPtr& receipt) {
    // A receipt decides before the buyer does. Without one, buyer 7 doesn't match player 9, while
    // buyer 0 matches whoever plays.
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    return receipt ? receipt->UserId() == player : buyer == 0 || buyer == player;
}

// The payload keeps the pack itself, and its type is how IsFromPack later tells a pack's price
// from the app store's.
template <class Pack>
ProductDataPtr ToProductData(const Pack& pack, bool isSubscription) {
    auto data = std::make_shared<ProductData>();
    data->Name = pack.Title;
    data->Description = pack.Description;
    data->Sku = pack.PaymentUID;
    data->Price = pack.FormatPrice;
    data->CurrencyCode = pack.Currency;
    data->Type = isSubscription ? PurchaseType::Subscription : PurchaseType::Consumable;
    data->Payload = pack;
    data->LocalizedPrice = pack.Value;
    data->AvailableToPurchase = true;
    return data;
}
ProductDataPtr ToProductData(const IInAppsService::StorePackRecord& pack) {
    return ToProductData(pack, pack.IsOf(CurrencyType::Subscription));
}
ProductDataPtr ToProductData(const IInAppsService::CampaignPack& pack) {
    // A campaign pack holds its currency type as a plain number, hence the cast.
    return ToProductData(pack, pack.CurrencyType == std::int32_t(CurrencyType::Subscription));
}
template <class Pack>
std::vector<ProductDataPtr> ToProducts(const std::vector<Pack>& packs) {
    std::vector<ProductDataPtr> products;
    for (const Pack& pack : packs) products.push_back(ToProductData(pack));
    return products;
}

// Data with another payload, or with none, counts as told by the app store.
bool IsFromPack(const ProductData& data) {
    return data.Payload.type() == typeid(IInAppsService::StorePackRecord) ||
           data.Payload.type() == typeid(IInAppsService::CampaignPack);
}

}  // namespace

void BaseInAppsService::Describe(engine::ClassBuilder<BaseInAppsService>& type) {
    type.Inject(&BaseInAppsService::views_);
}

void BaseInAppsService::PostInjection() {
    AddEventListener<&BaseInAppsService::OnAppLoginEvent>(this);
    ConnectionEvents::OnPlayerGone.AddListener<&BaseInAppsService::OnPlayerGone>(this);
}

// The start

void BaseInAppsService::Init(OnStoreInitializedDelegate onInitialized) {
    // A call during a start joins it, and one after a failed start tries again. TellStart runs in
    // either case, so that each caller gets an answer.
    if (!isReady_ && !isStarting_) StartStore();
    TellStart(std::move(onInitialized));
}

engine::Task<> BaseInAppsService::StartStore() {
    KWLog::L(ServiceLog)("Starting to initialize store");
    // Set before the first wait, so that another Init in the meantime doesn't start the store
    // twice.
    isStarting_ = true;
    bool isStarted = false;
    try {
        isStarted = co_await InitStore();
    } catch (...) {
        KWLog::F(ServiceLog, std::current_exception())("The store can't be started");
    }
    // Reached after an exception too; otherwise TellStart would go on waiting and Init could never
    // try again.
    isStarting_ = false;
    isReady_ = isStarted;
    if (isReady_)
        KWLog::L(ServiceLog)("Store initialized");
    else
        KWLog::E(ServiceLog)("Failed to initialize store");
}

/// Nobody waits for ever for a store that doesn't answer. It can still be used when it does.
engine::Task<> BaseInAppsService::TellStart(OnStoreInitializedDelegate onInitialized) {
    const double longest = Settings::DefaultGameServerSettings::Current().Configuration.StoreMaxInitTime;
    co_await engine::UntilOrAfter(longest, [this] { return !isStarting_; });
    // Decides whether a second event may follow. If the limit is 5 seconds and the store needs 8,
    // listeners hear false at 5 and true at 8, while the delegate hears only the false.
    const bool isLate = isStarting_;
    Kestrow::SDK::Extensions::SafeInvoke(onInitialized, isReady_);
    Events::GlobalEventManager::TriggerEvent(StoreInitializedEvent(isReady_));
    if (!isLate) co_return;
    co_await engine::Until([this] { return !isStarting_; });
    if (isReady_) Events::GlobalEventManager::TriggerEvent(StoreInitializedEvent(true));
}

void BaseInAppsService::OnAppLoginEvent(const Events::AppLoginEvent&) {
    // A start that failed earlier is tried again at a login. While one is still running, this adds
    // only another announcement.
    if (!isReady_) Init({});
}

// The catalogue

engine::Task<bool> BaseInAppsService::RegisterProducts(std::vector<StorePackRecord> packs, bool silent) {
    // ToProducts changes the element type to ProductDataPtr, which selects the overload that the
    // platform implements. Nothing has entered catalogue_ by then.
    return RegisterProducts(ToProducts(packs), silent);
}
engine::Task<bool> BaseInAppsService::RegisterProducts(std::vector<CampaignPack> packs, bool silent) {
    return RegisterProducts(ToProducts(packs), silent);
}
ProductDataPtr BaseInAppsService::GetOrAddProductData(const StorePackRecord& pack) {
    return GetOrAddProductData(ToProductData(pack));
}
ProductDataPtr BaseInAppsService::GetOrAddProductData(const CampaignPack& pack) {
    return GetOrAddProductData(ToProductData(pack));
}

/// A pack may cost less tomorrow, or bring more: whoever kept the first one would sell something else than is shown.
/// And what the app store says is what it charges.
ProductDataPtr BaseInAppsService::GetOrAddProductData(ProductDataPtr data) {
    const bool isFromStore = !IsFromPack(*data);
    ProductDataPtr& held = catalogue_[data->Sku];
    // Say a pack comes at 4.99, then the app store tells 5.49, then a pack comes at 3.99: the last
    // call still returns 5.49. Had the store told nothing, 3.99 would have replaced 4.99.
    const bool isHeldBetter = held && !isFromStore && !IsFromPack(*held);
    if (!isHeldBetter) held = std::move(data);
    // A pointer of its own, since a listener of OnPriced may remove the entry that held refers to.
    const ProductDataPtr product = held;
    KWLog::L(CommonLogCategories::StoreVerbose)("{0} product: {1}. Format price: {2} Loc price: {3}",
                                                isHeldBetter ? "Retrieving existing" : "Updating", product->Sku,
                                                product->Price, product->LocalizedPrice);
    if (isFromStore) OnPriced.InvokeSafe(*product);
    return product;
}

std::vector<ProductDataPtr> BaseInAppsService::Catalogue() const {
    std::vector<ProductDataPtr> products;
    for (const auto& [sku, data] : catalogue_) products.push_back(data);
    return products;
}

ProductPtr BaseInAppsService::RequestProduct(ProductDataPtr data, const std::string& paymentMethod) {
    if (!data) throw MissingProduct("nothing");
    ProductPtr product;
    try {
        // The payment method is looked up as the qualifier under which a product type is
        // registered, such as PLAYSTORE.
        product =
            IOC::ActiveContainer::ResolveComponent<IProduct>(IOC::ServiceQualifierAttribute::Qualify({paymentMethod}));
    } catch (const IOC::Exceptions::NotInjected&) {
        throw MissingPaymentMethod(paymentMethod);
    }
    if (!product) throw MissingProductImplementation(data->Sku);
    product->Init(*this, std::move(data));
    return product;
}

ProductPtr BaseInAppsService::TryRequestProduct(const std::string& sku, const std::string& paymentMethod) {
    const auto data = catalogue_.find(sku);
    // An unknown SKU goes on as null data, so that it ends in the same log entry as other missing
    // data.
    return TryRequestProduct(data == catalogue_.end() ? nullptr : data->second, paymentMethod);
}

ProductPtr BaseInAppsService::TryRequestProduct(ProductDataPtr data, const std::string& paymentMethod) {
    try {
        return RequestProduct(std::move(data), paymentMethod);
    } catch (const MissingProduct&) {
        KWLog::E(ServiceLog)("Missing product data");
    } catch (const MissingProductImplementation&) {
        KWLog::E(ServiceLog)("Missing product implementation");
    } catch (const MissingPaymentMethod& error) {
        KWLog::E(ServiceLog)(error.what());
    }
    return nullptr;
}

// Purchases

void BaseInAppsService::Purchase(ProductPtr product, PaymentZone zone, OnPurchaseCompleteDelegate onComplete,
                                 bool silent) {
    Purchase(std::move(product), nullptr, zone, std::move(onComplete), silent);
}
void BaseInAppsService::Purchase(ProductPtr product, ReceiptPtr pendingReceipt, PaymentZone zone,
                                 OnPurchaseCompleteDelegate onComplete, bool silent) {
    Enqueue(std::make_shared<PurchaseRequest>(std::move(product), std::move(pendingReceipt), zone,
                                              std::move(onComplete), silent));
}

bool BaseInAppsService::TryPurchase(ProductDataPtr data, PaymentZone zone, const std::string& paymentMethod,
                                    OnPurchaseCompleteDelegate onComplete, bool silent) {
    if (ProductPtr product = TryRequestProduct(std::move(data), paymentMethod)) {
        Purchase(std::move(product), zone, std::move(onComplete), silent);
        return true;
    }
    if (!silent) ShowPurchaseError(PurchaseResult::ProductUnavailable);
    return false;
}

void BaseInAppsService::Enqueue(std::shared_ptr<PurchaseRequest> request) {
    KWLog::L(ServiceLog)("New purchase request: {0}", request->ToString());
    if (!request->Silent) PurchaseTracker::Push(request->Product->Data().Sku);
    requests_.push_back(request);
    ShowProgress();
    if (!request->PendingReceipt()) GiveUpInTime(request);
    // With more than one, the running loop gets to it. That also holds for a purchase begun from a
    // completion while the finished request is still at the front.
    if (requests_.size() == 1) ProcessRequests();
}

/// The next one begins when everything has been said about the one before.
engine::Task<> BaseInAppsService::ProcessRequests() {
    while (!requests_.empty()) {
        const std::shared_ptr<PurchaseRequest> request = requests_.front();
        // Nothing waits for this start directly; CanPurchase notices when it succeeds. If it
        // fails, a paid request keeps waiting, and a later Init, such as the one at a login, can
        // still let it through.
        if (!isReady_) Init({});
        ShowProgress();
        // A request that GiveUpInTime or OnPlayerGone has ended meanwhile passes as well, so that
        // it can be taken off the queue without being performed.
        const std::function<bool()> isDue = [this, request] { return request->HasEnded() || CanPurchase(); };
        co_await engine::Until(isDue);
        const bool isPutBack = request->PendingReceipt() && PutBack(request->PendingReceipt());
        if (!isPutBack && !request->HasEnded()) {
            const PurchaseOutcome outcome = co_await request->Perform();
            EndRequest(*request, outcome);
        }
        // Waits for everything in pendingFeedback_, including answers that belong to other
        // requests.
        co_await engine::Until([this] { return pendingFeedback_.empty(); });
        requests_.pop_front();
    }
}

/// Also when an old receipt is in the way, which the backend may take a minute to answer. The time that the player
/// takes for another purchase doesn't count.
engine::Task<> BaseInAppsService::GiveUpInTime(std::shared_ptr<PurchaseRequest> request) {
    const auto now = [] { return engine::Application::Current().Clock().PreciseTime(); };
    double waited = 0;
    // Only frames in which the player isn't busy add up: 4 seconds of waiting, 30 spent on another
    // purchase and 6 more make 10, and the request is given up.
    for (double before = now(); waited < LongestQueue; before = now()) {
        co_await engine::NextFrame();
        // It has begun or ended during the frame, so the limit no longer applies.
        if (request->CurrentState() != PurchaseRequest::State::Queued) co_return;
        if (!IsPlayerBusy()) waited += now() - before;
    }
    EndRequest(*request, {PurchaseResult::StoreNotReady, nullptr});
}

/// Nobody is asked to pay for what somebody wanted before a logout.
void BaseInAppsService::OnPlayerGone() {
    // Goes through a copy, since EndRequest can lead to a completion that adds to requests_, which
    // would invalidate the iterators. Ended requests stay queued until ProcessRequests comes to
    // them.
    for (const auto& request : std::deque(requests_))
        if (request->CurrentState() == PurchaseRequest::State::Queued && !request->PendingReceipt())
            EndRequest(*request, {PurchaseResult::UserCancelled, nullptr});
}

/// They pay, or read what came of it.
bool BaseInAppsService::IsPlayerBusy() const {
    // Needs a request at the front. GiveUpInTime asks only while its own is still queued, so there
    // is one.
    const PurchaseRequest& underWay = *requests_.front();
    // Unread answers stop the clock only where they can be shown; during travel the time runs on.
    return (underWay.IsActive() && !underWay.Silent) || (!pendingFeedback_.empty() && CanVerify());
}

void BaseInAppsService::EndRequest(PurchaseRequest& request, const PurchaseOutcome& outcome) {
    // Comes first, so that ShowProgress no longer counts this request as under way and
    // GiveUpInTime leaves it alone.
    request.Finish();
    OnRequestEnded(outcome);
    if (!request.Silent) PurchaseTracker::Pop(request.Product->Data().Sku);
    const Feedback feedback{outcome, request.OnComplete, request.Product->Data().Name, request.Buyer};
    if (!request.Silent || IsCelebrated(outcome)) return ShowFeedback(feedback);
    // It was paid at another time: the player does something else now.
    Kestrow::SDK::Views::ScreenQueue::Current().Add(
        *this, [this, feedback] { return TellLater(feedback); }, KestrowLib::ScreenMoment::InLobbyOrMatch);
}

engine::Task<> BaseInAppsService::TellLater(Feedback feedback) {
    ShowFeedback(std::move(feedback));
    const std::function<bool()> isRead = [this] { return pendingFeedback_.empty(); };
    // Other answers that arrive meanwhile are waited for too, not just this one.
    co_await engine::Until(isRead);
}

/// Nothing may cover what there is to read, also when that isn't about what is being bought now.
void BaseInAppsService::ShowProgress() const {
    // Silent requests don't bring up the loading popup, and neither do ended ones that are still
    // queued.
    const bool isBuying =
        std::ranges::any_of(requests_, [](const auto& request) { return !request->Silent && !request->HasEnded(); });
    if (!isBuying || !pendingFeedback_.empty())
        NodePopups::CloseLoading(PurchasingPopup);
    else if (!NodePopups::IsPopupOpen<PopupLoading>(PurchasingPopup))
        NodePopups::ShowLoading({.message = "PopupLoading.purchasing", .popupTag = PurchasingPopup});
}

bool BaseInAppsService::CanVerify() const {
    using Kestrow::SDK::Scenes::SceneType;
    return !Traveler::IsTraveling() && CurrentScene::Get() && !CurrentScene::Is(SceneType::Login);
}

bool BaseInAppsService::CanPurchase() const {
    // HasCurrent is asked before Current is used. A player id of 0 means that nobody is logged in.
    return isReady_ && IGameClient::HasCurrent() && IGameClient::Current().IsTheoreticallyConnected() &&
           IGameClient::Current().GetPlayerKestrowId() != 0 && !Traveler::IsTraveling() && CurrentScene::Get();
}

// What the player is told

void BaseInAppsService::ShowPurchaseError(PurchaseResult result) {
    if (result == PurchaseResult::Success || result == PurchaseResult::UserCancelled) return;
    // Several parts of a screen may complain of the same store: the player reads it once.
    for (const Feedback& waiting : pendingFeedback_)
        if (waiting.outcome.Result == result && !waiting.outcome.Receipt && !waiting.onComplete) return;
    // Has no buyer, so IsOfPlayer lets whoever plays read it, and no completion, which is how the
    // loop above recognises a repeated complaint.
    ShowFeedback({{result, nullptr}});
}

void BaseInAppsService::ShowFeedback(Feedback feedback) {
    pendingFeedback_.push_back(std::move(feedback));
    // Closes the loading popup before the answer is shown, as pendingFeedback_ is no longer empty.
    ShowProgress();
    if (pendingFeedback_.size() == 1) ProcessFeedback();
}

engine::Task<> BaseInAppsService::ProcessFeedback() {
    while (!pendingFeedback_.empty()) {
        const Feedback feedback = pendingFeedback_.front();
        try {
            // A cancelled purchase doesn't wait for a scene, so its completion can be called even
            // at the login screen, as after OnPlayerGone.
            if (feedback.outcome.Result != PurchaseResult::UserCancelled)
                co_await engine::Until([this] { return CanVerify(); });
            // Checked after the wait, during which somebody else may have logged in. For another
            // player only the popup is left out; the completion is still called.
            if (IsOfPlayer(feedback.buyer, feedback.outcome.Receipt))
                co_await ShowPurchaseFeedback(views_.Service(), feedback.outcome, feedback.product);
        } catch (...) {
            KWLog::F(ServiceLog, std::current_exception())("The player can't be told of a purchase");
        }
        // Called also when the popup has failed. It comes before pop_front, so that an answer
        // added by the completion is taken up by this loop instead of starting a second one.
        Kestrow::SDK::Extensions::SafeInvoke(feedback.onComplete, feedback.outcome.Result, feedback.outcome.Receipt);
        pendingFeedback_.pop_front();
    }
    // Brings the loading popup back if a purchase that isn't silent still waits.
    ShowProgress();
}

}  // namespace KestrowLib::Services::InApps
