#include "client/features/campaigns/older/lottery_tickets.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/base/core/neighbours/i_messages.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/features/campaigns/older/campaign_generic_widget.h"
#include "client/servers/net/records/server_object.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/prefs.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;
namespace MiscExt = Extensions::MiscExt;

constexpr auto& Reason = CampaignGenericWidget::CHRISTMAS_REWARD_ACTION;
constexpr float Pause = 10;  ///< seconds between two questions

std::string Key() { return "lottery.order." + std::to_string(IGameClient::Current().GetPlayerKestrowId()); }

CurrencyType CurrencyOf(const Table& order) { return CurrencyType(MiscExt::GetInt(order, "currency")); }

std::int64_t BalanceFor(const Table& order) {
    const auto* const player = IGameClient::Current().PlayerVariables();
    return player ? player->GetCurrencyAmount(CurrencyOf(order)) : 0;
}

}  // namespace

LotteryTickets& LotteryTickets::Current() { return engine::Application::Current().Get<LotteryTickets>(); }

void LotteryTickets::Start() {
    IOC::ActiveContainer::Resolve<IServerEvents>()->SubscribeToServerExtension(
        *this, "lobby.deleteCurrency", ServerExtensionHandler::Of<&LotteryTickets::OnLateAnswer>(this));
    ConnectionEvents::OnLoginComplete.AddListener<&LotteryTickets::OnLogin>(this);
    ConnectionEvents::OnPlayerGone.AddListener({*this, [this] { Take({}); }});
}

/// The last run may have ended before the answer came.
void LotteryTickets::OnLogin() {
    Take(Prefs::Get(Key(), Table()));
    FindOut();
}

void LotteryTickets::Take(Table order) {
    payment_ = PaidOnce(!order.IsEmpty());
    order_ = std::move(order);
}

Task<std::optional<bool>> LotteryTickets::Buy(int number, Price price) {
    const int player = ILoginState::Current().PlayerNumber();
    if (!payment_.IsInDoubt()) order_ = {{"currency", int(price.first)}, {"price", price.second}};
    order_.Set("number", number);
    const PaidOnce::Step pay = [this] { return Pay(); }, look = [this] { return IsPaid(); };
    const std::optional<bool> isPaid = co_await payment_.Try(pay, look);
    if (player != ILoginState::Current().PlayerNumber()) co_return std::nullopt;  // it waits for them on the device
    if (isPaid)
        Finish(*isPaid);
    else
        FindOut();
    co_return isPaid;
}

Task<std::optional<bool>> LotteryTickets::Pay() {
    const std::int64_t balance = BalanceFor(order_), price = MiscExt::GetLong(order_, "price");
    if (balance < price) co_return false;
    const std::int64_t key = TimeUtils::CurrentAdjustedServerTimeMillis();
    order_.Set("balance", balance);
    order_.Set("key", key);
    Prefs::Set(Key(), order_);
    Prefs::Save(true);
    const int wireNumber = CurrencyTypeConv::ToInt(CurrencyOf(order_));
    const auto answer = co_await GameRequests::RequestDeleteCurrency.Ask(Reason, price, wireNumber, key);
    if (!answer.Success()) co_return std::nullopt;
    co_return ServerObject(answer.Result->Params()).GetBool("valid", false);
}

/// The game server tells the key of the player's last payment. Where it knows no keys, the player's money has to be
/// less by the price, or nearly: a present may have come since.
Task<std::optional<bool>> LotteryTickets::IsPaid() {
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    const auto answer = co_await GameRequests::RequestUserVariables.Ask(player);
    if (!answer.Success()) co_return std::nullopt;
    co_await engine::NextFrame();          // the balances are taken from it first
    if (order_.IsEmpty()) co_return true;  // a late answer to the payment has come before this one
    const std::int64_t last = ServerObject(answer.Result->Params()).GetLong("lastPayment", -1);
    if (last >= 0 && order_.Contains("key")) co_return last == MiscExt::GetLong(order_, "key");
    const std::int64_t spent = MiscExt::GetLong(order_, "balance") - BalanceFor(order_);
    co_return 2 * spent > MiscExt::GetLong(order_, "price");
}

/// Without another tap of the player, who may have left the lottery.
Task<> LotteryTickets::FindOut() {
    if (std::exchange(isFindingOut_, true)) co_return;
    const PaidOnce::Step look = [this] { return IsPaid(); };
    while (payment_.IsInDoubt()) {
        co_await engine::Delay(Pause);
        if (!payment_.IsInDoubt()) break;
        const std::optional<bool> isPaid = co_await payment_.Settle(look);
        if (isPaid) Finish(*isPaid);
    }
    isFindingOut_ = false;
}

void LotteryTickets::OnLateAnswer(const engine::GameServerObject& answer) {
    const ServerObject payment(answer);
    const bool isPaid = payment.GetString("reason") == Reason && payment.GetBool("valid", false);
    if (isPaid && !order_.IsEmpty()) Finish(true);
}

/// The game server counts tickets from 1.
void LotteryTickets::Finish(bool isPaid) {
    payment_ = PaidOnce();
    Prefs::DeleteKey(Key());
    Prefs::Save(true);
    if (!isPaid || order_.IsEmpty()) return;
    const int number = MiscExt::GetInt(std::exchange(order_, {}), "number");
    // At once, as the server has just answered: whoever hears of it tells the server more.
    SendGameRequest("lobby.action", {{"d", std::string(Reason)}, {"u", number + 1}});
    const std::string text = ILocales::Current().Get("PopupCampaign.ChristmasLottery.Confirmed");
    IMessages::Current().ShowMessage(MiscExt::Fmt(text, number), FeedbackType::Ok);
    OnBought.InvokeSafe();
}

}  // namespace KestrowLib
