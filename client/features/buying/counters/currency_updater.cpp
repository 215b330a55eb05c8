/*
 * Keeps the lobby's counters in step with the player's balances and lets gains fly to them as
 * particles. Each Counter remembers in lastAmount what is accounted for; Update compares that with
 * the balance, starts particles for a gain and sets the text at once for a loss. Level-ups and
 * payments put their rewards into a CurrencyQueue and call Hold, which mutes notifications until
 * ReleaseInTime finds the popups closed and calls Release. The number holds_ tells a waiting task
 * whether it is still the latest. CurrencyEnabler, at the end, swaps two of the counters by lobby
 * tab.
 */
#include "client/features/buying/counters/currency_updater.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/buying/shop/shop_view.h"
#include "client/features/game_client/zuruvev_game_client.h"
#include "client/shell/app/game_controller.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation::Ui::Currencies {

using KestrowLib::CurrencyType;
using KestrowLib::GameController;
using KestrowLib::IGameClient;
using KestrowLib::UserVariables;
using KestrowLib::Ui::Currencies::CurrencyFakeUpdateSignal;

namespace {

/// Seconds that a gain waits for a popup.
constexpr double LongestHold = 5;
constexpr auto CoinSound = Application::Shouter::ZuruvevShouterKeys::CoinParticle;

CurrencyQueue::Benefits ReadBenefits(const engine::GameServerObject& levelUp) {
    return KestrowLib::Core::Benefit::CreateFromArray(KestrowLib::ServerObject(levelUp).GetCollection("ben"));
}

/// The newest payment of the answer to who asked for them, else the one that the server tells of by itself.
KestrowLib::Model::Store::Payment PaymentOf(const engine::GameServerObject& news) {
    using namespace KestrowLib::Model::Store;
    const auto payments = UserPayments::CreateOrEmpty(news).Payments;
    return payments.empty() ? Payment::CreateOrEmpty(KestrowLib::ServerObject(news).GetObject("payment"))
                            : payments.front();
}

}  // namespace

void CurrencyUpdater::Describe(engine::ClassBuilder<CurrencyUpdater>& type) {
    using Self = CurrencyUpdater;
    type.Base<Actor>()
        .Inject(&Self::lobby_)
        .Inject(&Self::signalBus_)
        .Inject(&Self::sounds_)
        .Inject(&Self::views_)
        .Field("softCurrencyText", &Self::softText_)
        .Field("hardCurrencyText", &Self::hardText_)
        .Field("petExpCurrencyText", &Self::petExpText_)
        .Field("userExpText", &Self::userExpText_)
        .Field("softCurrencyTweener", &Self::softTweener_)
        .Field("hardCurrencyTweener", &Self::hardTweener_)
        .Field("petExpCurrencyTweener", &Self::petExpTweener_)
        .Field("userExpTweener", &Self::userExpTweener_)
        .Field("shopButtons", &Self::shopButtons_);
}

void CurrencyUpdater::OnStart() {
    Actor::OnStart();
    counters_ = {Counter{CurrencyType::Coins, softText_, softTweener_},
                 Counter{CurrencyType::Credits, hardText_, hardTweener_},
                 Counter{CurrencyType::Generic2, petExpText_, petExpTweener_},
                 Counter{CurrencyType::Points, userExpText_, userExpTweener_}};
    // The listeners keep references to the elements of counters_, so these have to be in place
    // first and must not move or be replaced afterwards.
    for (Counter& counter : counters_) ListenToParticles(counter);
    for (const auto& button : shopButtons_)
        button->OnClick.AddListener({*this, [this, button] { OpenShopScene(CounterOn(*button)); }});
    lobby_->LevelUpReceived.AddListener<&CurrencyUpdater::OnLevelUp>(this);
    lobby_->PaymentReceived.AddListener<&CurrencyUpdater::OnPayment>(this);
    signalBus_->Subscribe<&CurrencyUpdater::OnConfirmed>(this);
    signalBus_->Subscribe<&CurrencyUpdater::OnFakeUpdate>(this);
    if (auto* controller = GameController::Instance()) {
        controller->OnNotificationsMuted.AddListener<&CurrencyUpdater::Hold>(this);
        controller->OnNotificationsUnMuted.AddListener<&CurrencyUpdater::OnUnMuted>(this);
    }
    FollowPlayer();
    // A muting from before this start never reached the listener above, so the state is asked for
    // once.
    if (const auto* controller = GameController::Instance(); controller && controller->AreNotificationsMuted()) Hold();
}

void CurrencyUpdater::OnDie() {
    // The sound loops as long as coinBursts_ is above 0; dying in that time has to end it here.
    if (coinBursts_ > 0) sounds_->StopSoundLoop(CoinSound);
    Actor::OnDie();
}

void CurrencyUpdater::ListenToParticles(Counter& counter) {
    if (!counter.tweener) return;
    counter.tweener->OnParticleComplete.AddListener({*this, [&counter] { Show(counter, false); }});
    if (counter.currency != CurrencyType::Coins) return;
    // Bursts may overlap, so they are counted: the first starts the loop, a second only raises the
    // count to 2, and the sound stops when the count is back at 0.
    counter.tweener->OnBeforeEmit.AddListener({*this, [this] {
                                                   if (coinBursts_++ == 0) sounds_->PlaySoundLoop(CoinSound);
                                               }});
    counter.tweener->OnAllParticleComplete.AddListener({*this, [this] {
                                                            if (--coinBursts_ == 0) sounds_->StopSoundLoop(CoinSound);
                                                        }});
}

CurrencyUpdater::Counter* CurrencyUpdater::Find(CurrencyType currency) {
    for (Counter& counter : counters_)
        if (counter.currency == currency) return &counter;
    return nullptr;
}
std::int64_t CurrencyUpdater::LastAmount(CurrencyType currency) const {
    const Counter* const counter = Find(currency);
    return counter ? counter->lastAmount : 0;
}
void CurrencyUpdater::SetLastAmount(CurrencyType currency, std::int64_t amount) {
    if (Counter* const counter = Find(currency)) counter->lastAmount = amount;
}

// Balances

const UserVariables* CurrencyUpdater::Balances() { return IGameClient::Current().PlayerVariables(); }

std::int64_t CurrencyUpdater::BalanceOf(CurrencyType currency) {
    const UserVariables* const balances = Balances();
    if (!balances) return 0;
    return currency == CurrencyType::Points ? balances->UserPoints() : balances->GetCurrencyAmount(currency);
}

std::int64_t CurrencyUpdater::Shown(CurrencyType currency, std::int64_t amount) {
    // Points are shown from the start of the level: 1250 points with a LevelPointsMin of 1000 show
    // as 250. The amounts kept in the counters stay totals.
    return currency == CurrencyType::Points && Balances() ? amount - Balances()->LevelPointsMin : amount;
}

bool CurrencyUpdater::InvalidVars() {
    return !Balances() || !IGameClient::Current().NotifyVariablesUpdated() || !Balances()->IsLoggedIn();
}

void CurrencyUpdater::Show(Counter& counter, bool force) {
    if (!counter.text) return;
    // Reads the balance of this moment, not lastAmount, so a particle that lands late still brings
    // the newest amount.
    const std::int64_t shown = Shown(counter.currency, BalanceOf(counter.currency));
    if (force || counter.currency == CurrencyType::Points)
        counter.text->ForceValue(shown);
    else
        counter.text->SetNextValue(shown);
}

void CurrencyUpdater::UpdateWithoutAnimation() {
    // OnPlayerChanged compares with this to tell a gain from a change of account; 0 stands for no
    // player.
    account_ = Balances() ? Balances()->KestrowId() : 0;
    for (Counter& counter : counters_) {
        counter.lastAmount = BalanceOf(counter.currency);
        counter.isProvisional = false;
        Show(counter, true);
    }
}

void CurrencyUpdater::UpdateWithAnimation() {
    // Leaves lastAmount untouched, so what changed in the meantime counts as one difference at the
    // next update.
    if (isHeld_ || InvalidVars()) return;
    for (Counter& counter : counters_) Update(counter);
}

void CurrencyUpdater::Update(Counter& counter) {
    // From 100 to 130 the gain is 30 and particles fly; from 100 to 80 it is -20, lastGain becomes
    // 0 and the text is set at once.
    const std::int64_t balance = BalanceOf(counter.currency), gained = balance - counter.lastAmount;
    // After a fake update the text is lower than lastAmount. If 100 was shown as 70 and the server
    // still says 100, the gain is 0, yet the text has to go back to 100.
    const bool isCorrected = std::exchange(counter.isProvisional, false);
    if (gained == 0 && !isCorrected) return;
    counter.lastAmount = balance;
    counter.lastGain = std::max<std::int64_t>(gained, 0);
    auto* const client = dynamic_cast<Application::ZuruvevGameClient*>(KestrowLib::GameClient::Get());
    if (client && counter.currency == CurrencyType::Generic2) client->OnCurrencyUpdated();
    if (gained > 0)
        EmitParticles(counter.currency);
    else
        Show(counter, true);
}

/// Credits and the pets' experience take turns in one place: what has no counter there now doesn't fly to the other's.
/// Points fly to the bar of the level.
void CurrencyUpdater::EmitParticles(CurrencyType currency) {
    Counter* const counter = Find(currency);
    if (!counter) return;
    const bool isSeen =
        currency == CurrencyType::Points || !counter->text || counter->text->Object().IsActiveInHierarchy();
    // Without an emit no particle would land to bring the new value, so the text gets it directly.
    if (isSeen && counter->tweener && counter->tweener->Object().IsActiveInHierarchy())
        counter->tweener->Emit();
    else
        Show(*counter, false);
}

/// What another account owns is no gain.
void CurrencyUpdater::OnPlayerChanged(const UserVariables& balances, bool animate) {
    if (isHeld_) return;
    if (animate && balances.KestrowId() == account_)
        UpdateWithAnimation();
    else
        UpdateWithoutAnimation();
}

void CurrencyUpdater::OnFakeUpdate(const CurrencyFakeUpdateSignal& signal) {
    Counter* const counter = Find(signal.CurrencyType);
    if (!counter || !counter->text) return;
    // Only the text goes down. lastAmount stays, so that the next Update still measures against
    // what the server said last.
    counter->text->ForceValue(Shown(counter->currency, counter->lastAmount - signal.FakeAmount));
    counter->isProvisional = true;
}

std::vector<engine::Lift> CurrencyUpdater::LiftCounters(const std::string& sortingLayer,
                                                        std::int32_t sortingOrder) const {
    std::vector<engine::Lift> lifted;
    // The text's parent is lifted, with what surrounds the number, so a counter's text must not be
    // a root object.
    for (const Counter& counter : counters_)
        if (counter.text) lifted.emplace_back(*counter.text->Object().Parent(), sortingLayer, sortingOrder);
    for (const Counter& counter : counters_)  // those that fly, over the counters
        if (counter.tweener) lifted.emplace_back(counter.tweener->Object(), sortingLayer, sortingOrder);
    return lifted;
}

// Rewards wait for their popup

void CurrencyUpdater::OnLevelUp(const engine::GameServerObject& levelUp) {
    // Filled before Hold, because ReleaseInTime looks at this queue to decide whether it first
    // waits for others.
    levelUpQueue_.emplace(*this, ReadBenefits(levelUp));
    Hold();
}

void CurrencyUpdater::OnPayment(const engine::GameServerObject& news) {
    const auto pack = PaymentOf(news).Pack;
    const bool isSilent = isHeld_ || InvalidVars();
    // The balance can arrive before the news of the payment. Its gain has then flown already, and
    // booking the reward again would count it twice.
    if (!isSilent && IsShownAlready(pack)) return;
    if (!pack.Benefits.empty()) purchaseQueue_.emplace(*this, pack.Benefits, pack.Promotion());
    Hold();
}

bool CurrencyUpdater::IsShownAlready(const KestrowLib::Model::Store::CurrencyPack& pack) {
    for (const auto& benefit : pack.Benefits) {
        Counter* const counter = Find(CurrencyQueue::CounterOf(benefit));
        // One matching benefit is enough: after a gain of 75, a pack with 50 coins at a promotion
        // of 1.5 counts as shown.
        if (counter && counter->lastGain != 0 &&
            counter->lastGain == CurrencyQueue::GainOf(benefit, pack.Promotion())) {
            // Used up, so that a second payment of the same size isn't taken for this one.
            counter->lastGain = 0;
            return true;
        }
    }
    return false;
}

/// Muting calls back here, once.
void CurrencyUpdater::Hold() {
    isHeld_ = true;
    // When muting calls back, the outer call has 1 and the inner one raises holds_ to 2 and starts
    // the wait. The outer one then finds 1 != 2 and starts none, so a single task waits.
    const int hold = ++holds_;
    if (auto* controller = GameController::Instance()) controller->MuteNotifications();
    if (hold == holds_) ReleaseInTime(hold);
}

/// A new level is celebrated only when whoever shows gains itself has ended.
engine::Task<> CurrencyUpdater::ReleaseInTime(int hold) {
    const auto now = [] { return engine::Application::Current().Clock().PreciseTime(); };
    if (levelUpQueue_)
        co_await engine::Until([=, this] { return hold != holds_ || IsPopupOpen() || !AreHeldByOthers(); });
    const double latest = now() + LongestHold;
    // Gives the popup time to appear. If none does, the wait ends after LongestHold; a newer hold
    // or a release ends it at once.
    co_await engine::Until([=, this] { return hold != holds_ || IsPopupOpen() || now() >= latest; });
    // A popup that opened after 2 seconds and closes after 9 lets the gains go at 9, unless others
    // still hold the notifications.
    co_await engine::Until([=, this] { return hold != holds_ || !(IsPopupOpen() || AreHeldByOthers()); });
    if (hold == holds_) Release(CurrencyType::None);
}

bool CurrencyUpdater::IsPopupOpen() const {
    // Asked in each frame while something is held back.
    static const std::string levelUpPopup = "PopupLevelUp", feedbackPopup = "PopupPurchaseFeedback";
    const KestrowLib::IPopups& popups = KestrowLib::IPopups::Current();
    const engine::Type* const levelUp = engine::TypeRegistry::Instance().Find("LevelUpPopup");
    if (levelUp && views_->CountActive(*levelUp) > 0) return true;
    return views_->IsViewOpen<Kestrow::SDK::Views::GenericPopup>() || popups.IsOpen(levelUpPopup) ||
           popups.IsOpen(feedbackPopup);
}

/// Whoever holds them shows the gains itself, for as long as it likes.
bool CurrencyUpdater::AreHeldByOthers() {
    const auto* controller = GameController::Instance();
    return controller && controller->AreNotificationsHeld();
}

/// With notifications on, everybody hears of the balances.
void CurrencyUpdater::Release(CurrencyType confirmed) {
    // Makes each waiting ReleaseInTime outdated. isHeld_ has to fall before unmuting, or balance
    // changes told during it would be ignored.
    ++holds_;
    isHeld_ = false;
    if (auto* controller = GameController::Instance()) controller->UnMuteNotifications(false, true, true);
    // Rewards in the queues are already part of lastAmount, so this shows only what else has
    // changed; their own particles follow below.
    UpdateWithAnimation();
    // The queue is taken out of its member before it emits, so the member is already empty if
    // anything looks at it meanwhile.
    for (auto* queue : {&levelUpQueue_, &purchaseQueue_})
        if (auto released = std::exchange(*queue, std::nullopt)) released->OnConfirmedCurrency(confirmed);
}

void CurrencyUpdater::OpenShopScene(CurrencyType currency) {
    // Set before the signal, so that the currency is known by the time the tab opens.
    Shop::BaseShopRequests::BeginWith(currency);
    OpenTabSignal signal;
    signal.TabType = LobbyTab::Shop;
    signalBus_->Publish(signal);
}

/// Coins for a button without one.
CurrencyType CurrencyUpdater::CounterOn(const Kestrow::SDK::UI::Button& button) const {
    // Climbs from each counter's text through its parents until it meets the button, so the text
    // may lie at any depth below it.
    for (const Counter& counter : counters_)
        for (const auto* object = counter.text ? &counter.text->Object() : nullptr; object; object = object->Parent())
            if (object == &button.Object()) return counter.currency;
    return CurrencyType::Coins;
}

// Which ones are seen

void CurrencyEnabler::Describe(engine::ClassBuilder<CurrencyEnabler>& type) {
    type.Base<Actor>()
        .Inject(&CurrencyEnabler::signalBus_)
        .Field("hardCurrencyObject", &CurrencyEnabler::hardCurrencyObject_)
        .Field("petExpCurrencyObject", &CurrencyEnabler::petExpCurrencyObject_);
}

void CurrencyEnabler::OnAwake() {
    Actor::OnAwake();
    signalBus_->Subscribe<&CurrencyEnabler::OnTab>(this);
}

void CurrencyEnabler::OnTab(const SelectLobbyTabSignal& signal) {
    // After each signal exactly one of the two is active. EmitParticles relies on this when it
    // checks whether a counter's text is seen.
    hardCurrencyObject_->SetActive(signal.TabType != LobbyTab::Pets);
    petExpCurrencyObject_->SetActive(signal.TabType == LobbyTab::Pets);
}

}  // namespace TandrelRudivirod::Presentation::Ui::Currencies
