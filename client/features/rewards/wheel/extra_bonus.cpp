/*
 * Finds out what the wheel of fortune costs the player at the moment, and opens the wheel that
 * fits. Refresh turns the backend's answer into a mode, and Set publishes it to the door's badge
 * and to the listeners. Open follows that mode to the free wheel, to one for a ticket the player
 * holds, or to one whose ticket is for sale. Backend answers may overlap or come late, so
 * questions are numbered, and the scene is checked after waiting before a wheel or a message
 * appears. Tickets and campaigns can also open wheels directly through the static methods, without
 * regard to the mode.
 */
#include "client/features/rewards/wheel/extra_bonus.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/features/buying/shop/packs_manager.h"
#include "client/features/buying/shop/store_manager.h"
#include "client/features/lobby/doors.h"
#include "client/features/minigames/records/api.h"
#include "client/features/rewards/wheel/popup_daily_bonus_roulette.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/screens/legacy_ui/popups/popup_loading.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/servers/settings/prefs.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using engine::Task;
using Minigames::ExtraBonusMinigame;
namespace Api = REST::Minigames::Api;

namespace {

constexpr char Door[] = "wheel";

/// Of the program.
bool IsEnd(const std::exception& error) { return dynamic_cast<const engine::OperationCanceledException*>(&error); }

void Complain(const char* text, const std::exception& error) {
    KWLog::E(CommonLogCategories::Equipment, !IsEnd(error))(text, error.what());
}

void OpenPopup(ExtraBonusMinigame::Offer offer) {
    // The lambda holds its own copy of the offer, since the popup may be loaded after this
    // function has returned.
    Node::OpenPopupUnique<PopupDailyBonusRoulette>(Node::PopupLoaded<PopupDailyBonusRoulette>::Free(
        [offer](PopupDailyBonusRoulette& popup) { popup.Init(offer); }));
}

/// Over the screen until a wheel comes, or a page of a campaign, or nothing at all.
class WheelCover : public virtual engine::Tracked {
public:
    WheelCover() { NodePopups::OnPopupVisibilityChanged().AddListener<&WheelCover::OnPopup>(this); }

private:
    void OnPopup(Popup& popup, bool isVisible) {
        // A loading popup doesn't count as something that has come, or it would take the cover
        // away too early.
        if (isVisible && !dynamic_cast<PopupLoading*>(&popup)) cover_.Hide();
    }

    LoadingCover cover_;
};

// Player 42 gets "wheel.video.42", so players who share a device don't share the spin.
std::string VideoKey() { return "wheel.video." + std::to_string(IGameClient::Current().GetPlayerKestrowId()); }

/// The ticket that the item's pack sells turns the wheel. Nothing where none is sold.
Task<std::optional<ExtraBonusMinigame::Offer>> FindPremium(Model::Store::EquipmentItem item,
                                                           std::optional<ExtraBonusMinigame::Ticket> ticket) {
    if (!item.CurrencyPack || item.CurrencyPack->Uid.empty()) co_return std::nullopt;
    const std::string uid = item.CurrencyPack->Uid;
    const auto packs = co_await PacksManager::RequestPackByUId(uid);
    // Points into the packs, which stay alive in this coroutine until it ends. Each step of the
    // way may be missing, and then there is no offer.
    const auto* const benefit = packs.empty() || packs.front().FilterBenefits.empty() ? nullptr
                                : packs.front().FilterBenefits.front().Benefit
                                    ? &*packs.front().FilterBenefits.front().Benefit
                                    : nullptr;
    if (!benefit || !benefit->Item) co_return std::nullopt;
    // The wheel belongs to the thing inside the pack; the item that was passed in only leads to
    // that pack.
    const std::string ticketId = std::to_string(benefit->Item->Id);
    const auto config = co_await Api::GetMinigameConfigWithTicket(ticketId);
    ExtraBonusMinigame::Offer offer{.config = config, .ticket = ticket, .pack = packs.front(), .item = item};
    co_return offer;
}

// Turns the campaigns' callback into a task. The delegate keeps a copy of the answer, because the
// local one is gone once this returns, and the task stays open until the delegate is called.
Task<bool> Knock(std::string decisionPoint) {
    engine::CompletionSource<bool> answer;
    const auto onAnswer = [answer](bool isProcessed) mutable { answer.Complete(isProcessed); };
    ICampaigns::Current().KnockDecisionPoint(decisionPoint, {}, engine::Delegate<void(bool)>::Free(onAnswer));
    return answer.Task();
}

}  // namespace

ExtraBonus& ExtraBonus::Current() { return engine::Application::Current().Get<ExtraBonus>(); }

void ExtraBonus::Start() {
    Events::GlobalEventManager::AddListener<&ExtraBonus::OnLogin>(this);
    Events::GlobalEventManager::AddListener<&ExtraBonus::OnLogout>(this);
    Events::GlobalEventManager::AddListener<&ExtraBonus::OnGift>(this);
    Doors::Current().SetOpener(Door, engine::Delegate<void()>::Of<&ExtraBonus::Open>(this));
}

void ExtraBonus::SayThereIsNone() { NodePopups::ShowMessage(ILocales::Current().Get("PopupErrorRoulette.Error")); }

// What it takes

Task<> ExtraBonus::Refresh() {
    // The number tells after the waiting whether this is still the latest question.
    const int question = ++questions_;
    if (!ILoginState::Current().HasValidToken()) co_return Set(Mode::Disabled);  // a wheel that closes with the logout
    Mode mode = Mode::Disabled;
    std::int64_t next = 0;
    bool isKnown = true;
    try {
        const auto state = co_await Api::GetExtrabonus();
        next = state.NextCollect;
        mode = state.CanCollect ? Mode::Free : Mode::Payment;
        // Tickets matter only when no free spin is there, so a free spin saves the second call.
        if (!state.CanCollect) {
            const std::string type = RewardTicket;
            const auto tickets = co_await TicketManager::GetTickets(type);
            if (!tickets.empty()) mode = Mode::Reward;
        }
    } catch (const std::exception& error) {
        Complain("Error receiving reward tickets: {0}", error);
        // If only the ticket call fails, the mode is already Payment and the time is known, and
        // both are still used below. The end of the program counts as known, so that nothing is
        // asked again for it.
        isKnown = IsEnd(error);
    }
    if (question != questions_) {  // somebody has asked again: whoever waits for this one waits for that answer
        // When question 2 starts before question 1 is answered, the first caller waits here until
        // Set has raised answered_ to 2, and then sees the newer mode.
        const std::function<bool()> isAnswered = [this] { return answered_ == questions_; };
        co_await engine::Until(isAnswered);
        co_return;
    }
    isKnown ? again_.Settle() : again_.Later();
    // Stored before Set, because Set calls the listeners, and the lobby button reads this time
    // while it handles the call.
    nextCollect_ = next;
    Set(mode);
    if (mode == Mode::Payment || mode == Mode::Reward) RefreshAt(next);
}

// Each change of the mode goes through here. Marking the latest question as answered releases
// those who wait in Refresh, and listeners are called even when the mode stays the same.
void ExtraBonus::Set(Mode mode) {
    mode_ = mode;
    answered_ = questions_;
    Doors::Current().SetBadge(Door, mode == Mode::Free || mode == Mode::Reward);
    OnChanged.InvokeSafe();
}

/// A clock that is wrong, or an answer without a time, makes no flood of questions.
Task<> ExtraBonus::RefreshAt(std::int64_t time) {
    const int question = questions_;
    // At 1,000,000 a missing time of 0 gives 1,030,000, while a time of 1,500,000 is kept.
    const std::int64_t due = std::max(time, TimeUtils::CurrentAdjustedServerTimeMillis() + LeastPause);
    const std::function<bool()> isDue = [this, question, due] {
        return question != questions_ || TimeUtils::CurrentAdjustedServerTimeMillis() >= due;
    };
    co_await engine::Until(isDue);
    // A newer question has its own appointment, so this one lapses without asking.
    if (question == questions_) Refresh();
}

bool ExtraBonus::IsVideoUnpaid() { return Prefs::Get(VideoKey(), false); }

void ExtraBonus::SetVideoUnpaid(bool isUnpaid) {
    if (IsVideoUnpaid() == isUnpaid) return;
    // A missing key reads as false, so nothing needs to stay on the device once the spin is
    // settled.
    isUnpaid ? Prefs::Set(VideoKey(), true) : Prefs::DeleteKey(VideoKey());
    Prefs::Save(true);
}

// The wheels

void ExtraBonus::Open() {
    // The task is kept to tell whether an earlier touch is still at work; a second touch during
    // that time does nothing.
    const bool isOpening = opening_ && !opening_->IsDone();
    if (!isOpening && !Node::IsPopupOpen<PopupDailyBonusRoulette>()) opening_ = OpenWhatThereIs();
}

/// Whoever has touched it gets the wheel, or hears that there is none. On a slow line they may sit at a table by then.
Task<> ExtraBonus::OpenWhatThereIs() {
    // Lives in the coroutine, and so across all its waits, until it returns.
    const WheelCover cover;
    const engine::Ref place(CurrentScene::Get());
    // Each step looks at the mode afresh, because the one before may have changed it. Disabled can
    // turn into Reward after the first question, and into Payment when the ticket proves to be
    // gone, and then the wheel for sale opens in the same call.
    if (mode_ == Mode::Disabled) {
        co_await Refresh();
        if (place && mode_ == Mode::Disabled) SayThereIsNone();
    }
    if (mode_ == Mode::Reward) {
        const bool isOpen = co_await TryOpenNoCurrencyRoulette(RewardTicket);
        if (isOpen) co_return;
        co_await Refresh();  // the ticket may have been used on another device
    }
    if (!place) co_return;
    if (mode_ == Mode::Free) OpenFree();
    if (mode_ == Mode::Payment) co_await TryOpenVipRoulette(true);
}

/// The spin is taken from now on. What is left, the backend says when the wheel closes.
void ExtraBonus::OpenFree() {
    Set(Mode::Disabled);
    const auto onLoaded = [](PopupDailyBonusRoulette& popup) {
        // An empty offer means the free wheel: it comes with no config, ticket or pack.
        popup.Init({});
        ICampaigns::Current().KnockDecisionPoint("OPEN_EXTRA_BONUS");
    };
    const auto onClosed = [](Popup& popup) {
        // After a free spin the special wheel follows only for a ticket the player holds or
        // through a campaign; nothing is offered for sale and no message appears.
        if (dynamic_cast<PopupDailyBonusRoulette&>(popup).Minigame().UserHasPlayed()) TryOpenVipRoulette(false);
    };
    Node::OpenPopupUnique<PopupDailyBonusRoulette>({*this, onLoaded}, {*this, onClosed});
}

Task<> ExtraBonus::OpenByCampaign(std::string decisionPoint) {
    const WheelCover cover;
    const bool isProcessed = co_await Knock(decisionPoint);
    if (!isProcessed) SayThereIsNone();
}

Task<bool> ExtraBonus::TryOpenNoCurrencyRoulette(std::string ticketType, std::string decisionPoint) {
    const WheelCover cover;
    const engine::Ref place(CurrentScene::Get());
    try {
        const auto summary = co_await StoreManager::RequestEquipmentTypeSummary(ticketType);
        if (summary.HasValidInventoryItem()) {
            const auto ticket = summary.PlayerInventory.front();
            const std::string ticketId = std::to_string(ticket.Item.Id);
            const auto config = co_await Api::GetMinigameConfigWithTicket(ticketId);
            // Two calls have passed since the start, and the player may have left the scene.
            if (!place) co_return false;
            OpenPopup({.config = config, .ticket = ticket, .item = ticket.Item});
            co_return true;
        }
        // "NONE" is the default and leaves the campaigns out. The result stays false even if a
        // campaign brings a wheel, so false doesn't mean that the screen is empty.
        if (decisionPoint != "NONE") co_await OpenByCampaign(decisionPoint);
    } catch (const std::exception& error) {
        Complain("Error receiving tickets for no currency extra bonus: {0}", error);
        if (place && !IsEnd(error)) SayThereIsNone();
    }
    co_return false;
}

/// What is for sale is found while the campaigns are asked.
Task<bool> ExtraBonus::TryOpenVipRoulette(bool sells) {
    const engine::Ref place(CurrentScene::Get());
    try {
        const std::string type = SpecialTicket;
        const auto summary = co_await StoreManager::RequestEquipmentTypeSummary(type);
        const bool hasTicket = summary.HasValidInventoryItem();
        std::optional<Task<std::optional<ExtraBonusMinigame::Offer>>> finding;
        // A ticket in the inventory goes before one for sale. Without either there is nothing to
        // find, and only a campaign can help.
        if (hasTicket)
            finding = FindPremium(summary.PlayerInventory.front().Item, summary.PlayerInventory.front());
        else if (sells && !summary.Items.empty())
            finding = FindPremium(summary.Items.front(), std::nullopt);
        // Who holds a ticket gets its wheel without the campaigns being asked.
        if (!hasTicket) {
            const bool isProcessed = co_await Knock("OPEN_EXTRA_BONUS_PAYMENT");
            // A campaign that has taken over shows its own page, so a wheel on top would be one
            // too many.
            if (isProcessed || !sells) co_return false;
        }
        std::optional<ExtraBonusMinigame::Offer> offer;
        if (finding) offer = co_await *finding;
        if (!place) co_return false;
        if (offer) OpenPopup(*offer);
        // Without selling, the player hasn't asked for a wheel, and so hears nothing when there is
        // none.
        if (!offer && sells) SayThereIsNone();
        co_return offer.has_value();
    } catch (const std::exception& error) {
        Complain("Error receiving tickets for extra bonus payment: {0}", error);
        if (place && sells && !IsEnd(error)) SayThereIsNone();
    }
    co_return false;
}

}  // namespace KestrowLib
