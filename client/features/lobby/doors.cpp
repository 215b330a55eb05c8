#include "client/features/lobby/doors.h"

#include <algorithm>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_popups.h"
#include "engine/app/application.h"
#include "engine/types/type.h"

namespace KestrowLib {
namespace {

constexpr Doors::Way AllWays[] = {
    // The tabs of the lobby
    {"shop", ""},
    {"pets", ""},
    {"home", ""},
    {"inventory", ""},
    {"social", ""},
    // The home tab
    {"profile", "PopupUserProfile"},
    {"missions", "DailyMissionsPopup", "home"},
    {"season", "BattlePassPopup", "home"},
    {"rewards", "PopupRewards", "home"},
    // The tiles of the rewards
    {"dailyBonus", "PopupDailyBonus", "rewards"},
    {"wheel", "PopupDailyBonusRoulette", "rewards"},
    {"games", "WidgetMiniGameCarousel", "rewards"},
    {"quiz", "PopupQuizz", "rewards"},
    {"freeCoins", "PopupFreeCoins", "rewards"},
    {"dailyGift", "PopupDailyGift", "rewards"},
    {"ranking", "PopupRankingCrowns", "rewards"},
    {"achievements", "WidgetAchievementList", "rewards"},
    // Friends
    {"chat", "GroupChatWidgetManager", "social"},
    {"messages", "PopupPrivateChat", "social"},
    {"requests", "FriendsNotificationPanel", "social"},
    {"matches", "MatchListWidget", "social"},
    {"cup", "PopupTournamentInfo", "social"},
    {"post", "PopupInbox", "social"},
    {"invite", "PopupInviteFriends", "social"},
    // My things
    {"chests", "PopupPromo", "inventory"},
    {"collections", "PopupCollections", "inventory"},
    // The options
    {"help", "ZendeskMenu"},
    {"support", "ZendeskMenu"},
    // The menu of a match
    {"slots", "PopupMiniGame"},
};

}  // namespace

Doors::Doors() : Doors(AllWays) {}

Doors& Doors::Current() { return engine::Application::Current().Get<Doors>(); }

const Doors::Way& Doors::Find(std::string_view door) const {
    const auto way = std::find_if(ways_.begin(), ways_.end(), [&](const Way& one) { return one.door == door; });
    if (way == ways_.end()) throw engine::EngineException("There is no door called " + std::string(door));
    return *way;
}

const Doors::State& Doors::Get(std::string_view door) const {
    static const State Untouched;
    const auto state = states_.find(door);
    return state == states_.end() ? Untouched : state->second;
}

Doors::State& Doors::Change(std::string_view door) { return states_[std::string(Find(door).door)]; }

bool Doors::IsThere(std::string_view door) const {
    const std::string screen(Find(door).screen);
    const State& state = Get(door);
    if (state.isClosed) return false;
    const auto leadsHere = [&](const Way& way) { return way.behind == door; };
    if (std::any_of(ways_.begin(), ways_.end(), leadsHere))
        return std::any_of(ways_.begin(), ways_.end(),
                           [&](const Way& way) { return leadsHere(way) && IsThere(way.door); });
    if (screen.empty()) return true;  // a tab of the lobby
    return state.opener.IsAlive() ? engine::TypeRegistry::Instance().Find(screen) != nullptr
                                  : IPopups::Current().Exists(screen);
}

bool Doors::Open(std::string_view door) {
    if (!IsThere(door)) return false;
    const auto opener = Get(door).opener;
    if (!opener.IsAlive()) return IPopups::Current().Open({.popup = std::string(Find(door).screen), .unique = true});
    opener();
    return true;
}

int Doors::Badge(std::string_view door) const {
    if (!IsThere(door)) return 0;
    const State& state = Get(door);
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    const bool isOthers = player != 0 && state.player != 0 && player != state.player;
    int count = isOthers ? 0 : state.badge;
    for (const Way& way : ways_)
        if (way.behind == door) count += Badge(way.door);
    return count;
}

void Doors::SetBadge(std::string_view door, int count) {
    State& state = Change(door);
    const int badge = std::max(0, count);
    if (badge == 0 && state.badge == 0) return;  // nobody's
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    if (state.badge == badge && state.player == player) return;
    state.badge = badge;
    state.player = player;
    OnChanged.InvokeSafe();
}

void Doors::SetOpener(std::string_view door, engine::Delegate<void()> opener) {
    Change(door).opener = std::move(opener);
    OnChanged.InvokeSafe();
}

void Doors::SetClosed(std::string_view door, bool isClosed) {
    Change(door).isClosed = isClosed;
    OnChanged.InvokeSafe();
}

}  // namespace KestrowLib
