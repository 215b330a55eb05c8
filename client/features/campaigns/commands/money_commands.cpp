#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/buying/purchases/in_apps_service.h"
#include "client/features/campaigns/commands/command_rows.h"
#include "client/features/campaigns/engine/campaign_manager_service.h"
#include "client/features/campaigns/engine/host.h"
#include "client/features/game_client/game_client.h"
#include "client/features/rewards/gifts/promised_presents.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/net/rest/periodic_action.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/current_scene.h"

namespace Kestrow::SDK::Services::Campaign::Commands {
namespace {

using engine::Table;
using engine::Task;
using KestrowLib::CurrencyType;
using KestrowLib::GameClient;
using KestrowLib::ILocales;
using KestrowLib::Services::InApps::IInAppsService;
using KestrowLib::Services::InApps::PaymentZone;
namespace Fields = KestrowLib::Extensions::MiscExt;

/// The campaign that wanted it steps aside first.
Task<> OpenStoreWhenFree(std::string type, bool openInventory) {
    const bool isPlayersWish = CampaignManagerService::Get().IsPlayersWish();  // the campaign ends with its page
    const auto page = KestrowLib::IOC::ActiveContainer::Resolve<SDK::Campaign::ICampaignManagerWebView>();
    co_await page->CleanUpAndClose();
    if (type == "coins" || type == "credits")
        LeadWhenFree(KestrowLib::ScreenMoment::InLobbyOrMatch, isPlayersWish, [isCoins = type == "coins"] {
            KestrowLib::IStore::Current().OpenWithCurrency(isCoins ? CurrencyType::Coins : CurrencyType::Credits);
        });
    const Table data{{"openInventory", openInventory}};
    if (type == "items") KestrowLib::IPopups::Current().Open({.popup = "PopupStoreWebview", .data = data});
}
void OpenStore(const Table& content, const Table&) {
    if (KestrowLib::CurrentScene::Get())
        OpenStoreWhenFree(Fields::GetString(content, "type"), Fields::GetBool(content, "openInventory"));
}

/// The store asks the player before it takes anything.
void BuyPack(const Table&, const Table& data) {
    using Extensions::HashtableExtensions::GetHash;
    const auto store = KestrowLib::IOC::ActiveContainer::Resolve<IInAppsService>();
    const auto pack = IInAppsService::StorePackRecord::CreateOrEmpty(GetHash(GetHash(data, "pack_data"), "pack"));
    const auto product = store->GetOrAddProductData(pack);
    const PaymentZone zone = pack.IsOf(CurrencyType::Coins) ? PaymentZone::COINS_STORE : PaymentZone::CREDITS_STORE;
    if (product->AvailableToPurchase)
        store->TryPurchase(product, zone, pack.PaymentPlatform);
    else
        store->ShowPurchaseError(KestrowLib::Services::InApps::PurchaseResult::ProductUnavailable);
}

void DeleteCurrency(const Table& content, const Table&) {
    KestrowLib::GameRequests::RequestDeleteCurrency(
        Fields::GetString(content, "reason"), Fields::GetLong(content, "tip"), Fields::GetInt(content, "currency"));
}

void TakePresent(const Table& content, const Table&) {
    if (const std::string uid = Fields::GetString(content, "promo"); !uid.empty())
        KestrowLib::PromisedPresents::Current().Give(uid);
}

/// How often the player still has to do it for the reward.
std::int64_t MissingActions(const KestrowLib::PeriodicActionResponse& answer, std::int32_t step) {
    return answer.PeriodicAction.Amount / step - answer.Amount / step;
}

/// What it brings may have been earned with a video: it is kept until the backend has answered.
Task<> PostPeriodicAction(KestrowLib::PeriodicActionParameters action) {
    action.IncAmount = std::max(1, action.IncAmount);
    const auto* const knock = CampaignManagerService::Get().Manager().CurrentKnockData();
    try {
        const KestrowLib::PromisedPresents::Reward reward{
            .player = KestrowLib::IGameClient::Current().GetPlayerKestrowId(),
            .path = action.GetPath(KestrowLib::ProjectSettings::GetGameId()),
            .query = {{"idBenefit", std::to_string(action.IdBenefit)},
                      {"incAmount", std::to_string(action.IncAmount)},
                      {"giftForce", "true"}},
            .moment = knock ? knock->DecisionPoint : std::string()};
        const std::optional<Table> result = co_await KestrowLib::PromisedPresents::Current().Claim(reward);
        if (!result) co_return KestrowLib::IToasts::Current().SayThatItComesLater();
        const KestrowLib::PeriodicActionResponse answer(*result);
        if (answer.IsGranted) co_return;
        const std::string key = "periodicAction." + Extensions::EnumExtensions::ToString(answer.Status);
        const std::string message = ILocales::Current().Get(key, {MissingActions(answer, action.IncAmount)});
        KestrowLib::NodePopups::ShowMessage(message, {.title = ILocales::Current().Get("PeriodicActionTitle")});
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (const std::exception& error) {
        KestrowLib::KWLog::F(KestrowLib::CommonLogCategories::HTTP)("Error posting periodic action: {0}", error.what());
        KestrowLib::IToasts::Current().SayThatItFailed();
    }
}
void CountAction(const Table& content, const Table&) {
    PostPeriodicAction(
        KestrowLib::PeriodicActionParameters::CreateOrNull<KestrowLib::PeriodicActionParameters>(content, true));
}

}  // namespace

std::span<const Row> Money() {
    static constexpr Row Rows[] = {
        {"open.store", OpenStore},  {"payment.pack", BuyPack},         {"delete.currency", DeleteCurrency},
        {"fastpromo", TakePresent}, {"native.reward.ad", CountAction},
    };
    return Rows;
}

}  // namespace Kestrow::SDK::Services::Campaign::Commands
