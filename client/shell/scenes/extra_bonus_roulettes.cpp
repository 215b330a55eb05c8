// The wheels of extra bonuses that a scene opens for what the player bought, or for an advert they watched.

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/net/rest/video_ads_api_requests.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/neighbours/extra_bonus_reward_ticket_event.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/base_scene.h"

namespace KestrowLib::Core::ScenesLogic {
namespace {

using Kestrow::SDK::Http::Exceptions::RestResponseException;
using namespace KestrowLib::Extensions;
using namespace Kestrow::SDK::Extensions;

constexpr char RoulettePopup[] = "PopupDailyBonusRoulette";
constexpr char AdvertZone[] = "ExtraBonusAd";

/// What the backend has there; an empty table when it has none, which is logged.
engine::Task<engine::Table> Fetch(std::string path, const char* problem = "Error requesting {1}: {0}") {
    engine::Table found;
    try {
        found = co_await Backend::Get<engine::Table>(path);
    } catch (const std::exception& error) {
        Kestrow::SDK::Diagnostics::CoreLogger::Http().Info()(problem, error.what(), path);
    }
    co_return found;
}

/// The numbered places are the game, the platform and the id.
std::string BonusPath(const char* format, const std::string& id) {
    return RESTClient::MakePath(format, {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel(), id});
}

engine::Task<engine::Table> FetchItem(const std::string& id) {
    return Fetch(BonusPath("/game/{0}/{1}/item/{2}", id), "Error requesting item id: {0}");
}
engine::Task<engine::Table> FetchWheel(const std::string& ticketId) {
    return Fetch(BonusPath("/game/minigame/{0}/{1}/ticket/{2}", ticketId));
}

engine::Table FirstOf(const engine::Table& table, const char* key) {
    const engine::ValueList all = MiscExt::GetList(table, key);
    const auto* const first = all.empty() ? nullptr : all.front().If<engine::Table>();
    return first ? *first : engine::Table();
}

/// The backend pays for so many adverts a day.
bool IsRefused(const RestResponseException& error) {
    if (!error.Response || error.Response->IsNotFound()) return false;
    const std::int64_t status = error.Response->Response().ResponseCode();
    return status >= 400 && status < 500;
}

/// Empty without one.
std::string IdOf(const engine::Table& item) {
    const engine::Value* const id = item.Find("id");
    return id && id->IsInteger() ? std::to_string(id->ToInt64()) : std::string();
}

}  // namespace

void BaseScene::OpenRoulette(engine::Table content) {
    if (TandrelRudivirod::Domain::IMatchTutorial::Current().IsStepShown()) return;
    IPopups::Current().Open({.popup = RoulettePopup, .data = std::move(content), .unique = true, .ofThisGame = true});
}

/// The item leads to the pack that was bought, and that to the ticket which turns the wheel.
engine::Task<> BaseScene::OpenVipRoulette(std::string itemId) {
    const LoadingCover cover;
    IPopups::Current().Close(RoulettePopup);
    const engine::Table item = co_await FetchItem(itemId);
    const std::string uid = MiscExt::GetString(HashtableExtensions::GetHash(item, "currencyPack"), "uid");
    if (uid.empty()) co_return;
    const engine::Table packs = co_await Fetch(BonusPath("payment/{1}/{0}/pack/uid/{2}", uid));
    const engine::Table pack = FirstOf(packs, "currencyPacks");
    const engine::Table benefit = HashtableExtensions::GetHash(FirstOf(pack, "filterBenefits"), "benefit");
    const std::string ticket = IdOf(HashtableExtensions::GetHash(benefit, "item"));
    if (ticket.empty()) co_return;
    const engine::Table wheel = co_await FetchWheel(ticket);
    if (!wheel.IsEmpty()) OpenRoulette({{"config", wheel}, {"pack", pack}, {"item", item}});
}

/// Whoever has watched an advert hears why it brings no wheel.
engine::Task<> BaseScene::OpenAdRouletteByItem(std::string itemId, std::string benefitId) {
    const LoadingCover cover;
    const char* problem = "PopupErrorRoulette.Error";
    engine::Table item, wheel;
    try {
        item = co_await GetAdTicketReward(itemId, benefitId);
        const std::string ticket = IdOf(item);
        if (!ticket.empty()) wheel = co_await FetchWheel(ticket);
    } catch (const RestResponseException& error) {
        Kestrow::SDK::Diagnostics::CoreLogger::Http().Info()("The advert brings nothing: {0}", error.what());
        if (IsRefused(error)) problem = "PopupErrorRoulette.NoMoreVideos";
    }
    if (wheel.IsEmpty())
        IToasts::Current().FireInfoToast("", ILocales::Current().Get(problem));
    else
        OpenRoulette({{"config", wheel}, {"item", item}});
}

void BaseScene::OpenAdRouletteByConfig(const engine::Table& config, const engine::Table& summary) {
    const engine::Table owned = FirstOf(summary, "playerInventory");
    if (owned.IsEmpty()) return;
    OpenRoulette({{"config", config}, {"ticket", owned}, {"item", HashtableExtensions::GetHash(owned, "item")}});
}

/// The advert has been watched: the backend doubles the benefit, and everybody hears of the prizes. Fails when it
/// doesn't.
engine::Task<engine::Table> BaseScene::GetAdTicketReward(std::string itemId, std::string benefitId) {
    engine::Table item = co_await FetchItem(itemId);
    if (item.IsEmpty()) co_return item;
    const engine::ValueList benefits{benefitId};
    const engine::ValueList prizes = co_await VideoAdsApiRequests::GetDoubleReward(AdvertZone, benefits);
    Events::GlobalEventManager::TriggerEvent(ExtraBonusRewardTicketEvent(prizes));
    co_return item;
}

}  // namespace KestrowLib::Core::ScenesLogic
