/*
 * Keeps one player's profile in step with what the game server sends. A command's params go
 * through UpdateUser, which applies dated currency balances and checks the version before it reads
 * person, balances, progress, user variables and lives, in that order; changed user variables
 * arrive through the other UpdateUser. What is announced depends on IsLocalPlayer, and so on
 * kestrowId_, which therefore has to be set first. Gains go out through OnCurrencyUpdated and are
 * also summed in accumulated_ while the client holds notifications back. The command service hears
 * of changes to id, level, points and generic currencies.
 */
#include "client/servers/net/users/user_variables.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/command_service.h"
#include "client/base/core/events/player_events.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "engine/culture/culture.h"
#include "engine/net/game_server_room.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;

// Without a container there is no command service to resolve; the event is then dropped, not kept
// for later.
void Tell(const Events::IManagedEvent& event) {
    if (IOC::ActiveContainer::HasContainers()) IOC::ActiveContainer::Resolve<Events::ICommandService>()->Trigger(event);
}

/// Coins bought in the store: the store shows them itself.
bool IsPurchase(const GameServerObject& update) {
    const std::string category = Read::GetString(update, "category", "");
    return category == "COINS_PACK" || category == "BUY_CURRENCY_PACK";
}

// Entries of the list that aren't objects are skipped, so visit always gets an object.
template <class Function>
void ForEachCurrencyUpdate(const GameServerObject& params, Function visit) {
    for (const engine::GameServerValue& value : Read::GetArray(params, "currencyUpdates", {}))
        if (const auto* update = value.If<GameServerObject>()) visit(*update);
}

/// The server counts points, the number of the range from 1 on, and the points of the next one.
void ReadRange(const GameServerObject& params, const char* key, std::int32_t& points, std::int32_t& index,
               std::int32_t& next) {
    // The default has three entries and passes the size check, so it resets the range to zeros,
    // while a list of another length leaves the old values. For example {1200, 3, 5000} gives 1200
    // points, index 2 and 5000 as the next goal; max keeps a range number of 0 from becoming index
    // -1.
    const auto range = Read::GetIntArray(params, key, {0, 0, 0});
    if (range.size() != 3) return;
    points = range[0];
    index = std::max(0, range[1] - 1);
    next = range[2];
}

}  // namespace

// Also runs from the constructor, where the setters find their zeros already in place and tell
// nobody. On a profile in use, level, percent and points do report their fall to 0, while the id
// is cleared silently.
void UserVariables::EmptyUser(std::int32_t position) {
    // The game's own currencies stay: the server sends them only when they change.
    SetKestrowId(0);
    SetLevel(0);
    SetNextLevelPct(0);
    SetUserPoints(0);
    Z = position;
    PlayerId = -1;
    RealName = "Guest";
    Country = EconomicLogType = "";
    Environment = 0;
    Coins = MaxCoins = 0;
    Credits = 0;
    // With Version back at 0, the next player's first update is accepted even without a version,
    // since that counts as 1.
    WeekPoints = LevelPointsMax = Version = 0;
    AchievementsWon = AchievementsTotal = GamesPlayed = GamesWon = Trophies = 0;
    TrophiesLeague = 0;
    StatusPoints = StatusRangeIndex = NextStatus = LoyaltyPoints = LoyaltyRangeIndex = NextLoyalty = 0;
    LivesContainer = {};
    Benefits.clear();
    ClearAccumValues();
}

void UserVariables::UpdateUser(const GameServerObject& params) {
    if (!params) return;
    const std::int64_t previousId = kestrowId_;
    // Set before the currency updates, because UpdateCurrency refuses everything unless this is
    // the local player. The previous id is kept to tell a new account from a changed balance.
    SetKestrowId(Read::GetLong(params, "id", 0));
    const std::int64_t version = Read::GetLong(params, "version", 1);
    // ApplyCurrencyUpdates stands first so that it runs whatever the version. One newer balance
    // lets the whole message through; otherwise the version has to be higher, so a second message
    // with version 5 stops here.
    if (!ApplyCurrencyUpdates(params) && version <= Version) {
        KWLog::L(CommonLogCategories::Core)("UpdateUser ignored due to version mismatch");
        return;
    }
    Version = version;

    if (IsLocalPlayer()) {
        // Has to come before ReadBalances, so that notifications are muted by the time the bought
        // coins are announced.
        ForEachCurrencyUpdate(params, [](const GameServerObject& update) {
            if (IsPurchase(update)) IGameController::Current().MuteNotifications();
        });
        // By now the version and the generic currencies have been taken over; coins, credits and
        // progress keep their old values.
        if (Read::GetString(params, "elt", "") == "QUIZ_GAME_BUY") return;  // the quiz shows what it costs
    }
    ReadPerson(params);
    // The first values of an account are no change.
    const bool isAnnounced = previousId == kestrowId_ && IsLocalPlayer();
    ReadBalances(params, isAnnounced);
    ReadProgress(params);
    const IGameClient& game = IGameClient::Current();
    // Needs the PlayerId that ReadPerson has just set. Values from the user's variables, such as
    // Environment, replace those from the params.
    if (const auto user = IsLocalPlayer() ? game.MySelf() : game.GetUserById(PlayerId)) LoadUserVariables(*user);
    ReadLives(params, isAnnounced);
    OnValuesChanged.InvokeSafe(*this, true, true);
}

void UserVariables::ReadPerson(const GameServerObject& params) {
    const std::string seat = Read::GetString(params, "z", "-1");
    // The seat arrives as text; without one the default "-1" gives -1, no seat.
    Z = std::atoi(seat.c_str());
    PlayerId = Read::GetInt(params, "i", -1);
    // The client looks the account up by PlayerId, so that has to be read first.
    if (kestrowId_ == 0) SetKestrowId(IGameClient::Current().GetKestrowId(PlayerId));
    RealName = Read::GetString(params, "realName", "");
    Country = Read::GetString(params, "co", "");
    Environment = Read::GetByte(params, "dt", 0);
    EconomicLogType = Read::GetString(params, "elt", "");
}

void UserVariables::ReadBalances(const GameServerObject& params, bool isAnnounced) {
    const auto points = Read::GetLongArray(params, "p", {});
    // Missing points keep their old value, whereas missing coins and credits count as 0.
    const std::int64_t newPoints = points.empty() ? userPoints_ : points[0];
    const std::int64_t newCoins = Read::GetLong(params, "cl", 0);
    const std::int32_t newCredits = Read::GetInt(params, "cr", 0);
    const std::int64_t maxCoins = Read::GetLong(params, "maxCoins", 0);
    // The announcements compare old with new, so they have to run before the fields below are
    // overwritten.
    if (isAnnounced) {
        Announce(CurrencyType::Coins, newCoins, Coins);
        Announce(CurrencyType::Credits, newCredits, Credits);
        Announce(CurrencyType::Exp, newPoints, userPoints_);
        // Fires when a changed balance is at or above the limit: 900 to 1000 with a limit of 1000
        // does, staying at 1000 doesn't. A limit of 0 means none, and an old balance of 0 counts
        // as not yet known.
        if (newCoins != Coins && newCoins >= maxCoins && maxCoins > 0 && Coins > 0)
            ICampaigns::Current().KnockDecisionPoint("MAX_COINS");
    }
    Coins = newCoins;
    MaxCoins = maxCoins;
    Credits = newCredits;
    SetUserPoints(newPoints);
}

// Reports gains only, and only on top of a positive balance: 500 to 700 reports 200, while 0 to
// 700 or 700 to 500 reports nothing. Without a scene, or in the login scene, the gain isn't summed
// either.
void UserVariables::Announce(CurrencyType currency, std::int64_t newAmount, std::int64_t oldAmount) {
    if (newAmount <= oldAmount || oldAmount <= 0) return;
    if (!ICurrentScene::HasCurrent() || ICurrentScene::Current().IsLogin()) return;
    OnCurrencyUpdated.InvokeSafe(currency, newAmount - oldAmount, GetCurrencyAmount(currency));
    // Several held back gains add up: 200 and then 100 leave 300 for AccumulatedIncrease.
    if (!IGameClient::Current().NotifyVariablesUpdated()) accumulated_[currency] += newAmount - oldAmount;
}

// While the client still holds notifications back, the sums stay and go on growing.
void UserVariables::NotifyAccumValues() {
    if (IGameClient::Current().NotifyVariablesUpdated()) ClearAccumValues();
}

std::int64_t UserVariables::AccumulatedIncrease(CurrencyType currency) const {
    const auto found = accumulated_.find(currency);
    return found == accumulated_.end() ? 0 : found->second;
}

void UserVariables::ReadProgress(const GameServerObject& params) {
    Trophies = Read::GetInt(params, "trophies", 0);
    TrophiesLeague = Read::GetShort(params, "trophiesLeague", 0);
    // The same list whose first entry ReadBalances takes as points. With fewer than four entries,
    // level, percent and week points stay as they were.
    if (const auto points = Read::GetLongArray(params, "p", {}); points.size() >= 4) {
        SetLevel(points[1]);
        SetNextLevelPct(points[2]);
        WeekPoints = points[3];
    }
    LevelPointsMax = Read::GetLong(params, "lpm", 0);
    LevelPointsMin = Read::GetLong(params, "minLevelPoints", 0);
    if (const auto achievements = Read::GetIntArray(params, "a", {}); achievements.size() >= 2) {
        AchievementsWon = achievements[0];
        AchievementsTotal = achievements[1];
    }
    if (const auto games = Read::GetIntArray(params, "g", {}); games.size() >= 2) {
        GamesPlayed = games[0];
        GamesWon = games[1];
    }
    ReadRange(params, "status", StatusPoints, StatusRangeIndex, NextStatus);
    ReadRange(params, "loyalty", LoyaltyPoints, LoyaltyRangeIndex, NextLoyalty);
}

// Does nothing in games without lives or when the message has none, so the known lives stay.
void UserVariables::ReadLives(const GameServerObject& params, bool isAnnounced) {
    if (!IGameClient::Current().LiveBased() || !params.ContainsKey("lives")) return;
    std::optional<std::int64_t> infiniteUntil;
    if (params.ContainsKey("infiniteLivesUntil"))
        infiniteUntil = TimeUtils::GetOffsetedTimeSpanInMiliSeconds(Read::GetLong(params, "infiniteLivesUntil", 0));
    // The container gets the previous one to work out the differences reported below. The type is
    // written with its namespace because the member of the same name hides it here.
    const KestrowLib::LivesContainer lives(Read::GetShort(params, "lives", 0), Read::GetShort(params, "maxLives", 0),
                                           infiniteUntil, LivesContainer);
    if (!lives.IsUpdated()) return;
    // Stored before the events go out, so that a handler asking for the lives gets the new ones.
    // An unannounced update is stored as well.
    LivesContainer = lives;
    KWLog::D(CommonLogCategories::Core)("Lives container updated!!! ----->>> {0}", lives);
    if (!isAnnounced) return;
    // Counted in hundredths: a gain of one and a half lives is reported as 150.
    if (lives.LivesHundredsDiff() != 0)
        OnCurrencyUpdated.InvokeSafe(CurrencyType::Lives, lives.LivesHundredsDiff(), lives.LivesHundreds());
    if (lives.MaxLivesDiff() != 0)
        OnCurrencyUpdated.InvokeSafe(CurrencyType::MaxLives, lives.MaxLivesDiff(), lives.MaxLives());
}

void UserVariables::UpdateUser(const engine::GameServerUser& user, const std::vector<std::string>& names) {
    bool isChanged = false;
    // Names that the user has no variable for are skipped. Several changes still raise
    // OnValuesChanged only once, after the last has been read.
    for (const std::string& name : names)
        if (const auto* value = user.variables.FindValue(name)) isChanged |= ReadVariable(name, *value);
    if (isChanged) OnValuesChanged.InvokeSafe(*this, true, true);
}

// Doesn't raise OnValuesChanged itself; UpdateUser does so once it has read the rest. Benefits are
// still announced by UpdateBenefits.
void UserVariables::LoadUserVariables(const engine::GameServerUser& user) {
    for (const auto& [name, value] : user.variables) ReadVariable(name, value);
}

bool UserVariables::ReadVariable(const std::string& name, const engine::GameServerValue& value) {
    const auto* array = value.If<GameServerArray>();
    if (!array) return false;
    // Names match in any case, so "BEN" and "ben" are the same variable.
    const std::string key = engine::Culture::Invariant().ToLower(name);
    if (key == "ben") {
        UpdateBenefits(*array);
        return true;
    }
    if (key != "uc") return false;
    Platform = Read::GetLong(*array, 0, 0);
    Avatar = Read::GetString(*array, 1, "");
    Environment = Read::GetByte(*array, 2, 0);
    SetKestrowId(Read::GetLong(*array, 3, 0));
    AuthEnvironment = Read::GetString(*array, 4, "");
    ConnectEnvironment = Read::GetString(*array, 5, "");
    return true;
}

// The new list replaces the old one entirely; an empty array takes all benefits away, and the
// event is raised even then.
void UserVariables::UpdateBenefits(const ServerArray& benefits) {
    Benefits.clear();
    for (std::size_t i = 0; i < benefits.Size(); ++i) Benefits.push_back(benefits.GetObject(i));
    OnBenefitsChanged.InvokeSafe(*this);
}

bool UserVariables::ApplyCurrencyUpdates(const GameServerObject& params) {
    bool isChanged = false;
    // One date holds for the whole message. If it lists a currency twice, the first entry wins, as
    // the second is no newer.
    const std::int64_t date = Read::GetLong(params, "currencyUpdatesDate", 0);
    ForEachCurrencyUpdate(params, [&](const GameServerObject& update) {
        const auto type = CurrencyTypeConv::FromInt(Read::GetInt(update, "currencyType", -1));
        isChanged |= UpdateCurrency(type, {Read::GetLong(update, "finalAmount", 0), date});
    });
    return isChanged;
}

// Here each balance brings its own date, so some may be taken and others refused in the same call.
bool UserVariables::UpdateUserGenericCurrencies(const std::map<std::string, Balance>& currencies) {
    bool isChanged = false;
    for (const auto& [name, balance] : currencies)
        isChanged |= UpdateCurrency(CurrencyTypeConv::FromString(name), balance);
    return isChanged;
}

bool UserVariables::UpdateCurrency(std::optional<CurrencyType> type, const Balance& balance) {
    // The check for a generic currency has to come before *type is read, which needs a value.
    if (!IsLocalPlayer() || !CurrencyTypeConv::IsGeneric(type)) return false;
    const auto [known, isNew] = CustomCurrencies.try_emplace(*type, balance);
    // An equal date counts as old, so a repeated message changes nothing and tells nobody. A
    // currency not seen before is taken whatever its date.
    if (!isNew && known->second.lastUpdate >= balance.lastUpdate) return false;
    known->second = balance;
    Tell(Events::UserCurrencyUpdatedEvent(*type, balance.amount, balance.lastUpdate));
    return true;
}

// Changes only the local copy and leaves Version alone, so the next accepted update puts the
// server's amounts in its place. Currencies other than coins, credits and experience are ignored
// without an event.
void UserVariables::IncrementCurrency(CurrencyType currency, std::int64_t amount, bool animate, bool particles) {
    if (!IsLocalPlayer()) return;
    switch (currency) {
        case CurrencyType::Coins:
            Coins += amount;
            break;
        case CurrencyType::Credits:
            Credits += std::int32_t(amount);
            break;
        case CurrencyType::Exp:
            // Goes through the setter so that the command service hears of the points too.
            SetUserPoints(userPoints_ + amount);
            break;
        default:
            return;
    }
    OnCurrencyUpdated.InvokeSafe(currency == CurrencyType::Exp ? CurrencyType::Points : currency, amount,
                                 GetCurrencyAmount(currency));
    OnValuesChanged.InvokeSafe(*this, animate, particles);
}

std::string UserVariables::NickName() const {
    const IGameClient& game = IGameClient::Current();
    return IsLocalPlayer() ? game.GetPlayerName() : game.GetNickname(PlayerId);
}

bool UserVariables::IsLocalPlayer() const {
    // Without the test for 0, an empty seat would pass for the local player whenever the client's
    // own id is 0.
    return kestrowId_ != 0 && kestrowId_ == IGameClient::Current().GetPlayerKestrowId();
}

std::int64_t UserVariables::GetCurrencyAmount(CurrencyType currency) const {
    switch (currency) {
        case CurrencyType::Coins:
            return Coins;
        case CurrencyType::Credits:
            return Credits;
        case CurrencyType::Exp:
        case CurrencyType::Points:
            return userPoints_;
        case CurrencyType::Lives:
            return LivesContainer.Lives();
        case CurrencyType::MaxLives:
            return LivesContainer.MaxLives();
        default: {
            // Looked up with find, since asking for an unknown currency must not create an entry:
            // UpdateCurrency treats a missing one as new.
            const auto balance = CustomCurrencies.find(currency);
            return balance == CustomCurrencies.end() ? 0 : balance->second.amount;
        }
    }
}

void UserVariables::SetKestrowId(std::int64_t kestrowId) {
    // The new id is in place before the event goes out. Going back to 0 is stored without one.
    if (std::exchange(kestrowId_, kestrowId) != kestrowId && kestrowId > 0)
        Tell(Events::PlayerKestrowIdUpdatedEvent(kestrowId));
}

void UserVariables::SetLevel(std::int64_t level) {
    if (std::exchange(level_, level) != level) Tell(Events::PlayerLevelUpdatedEvent(level));
}

void UserVariables::SetNextLevelPct(std::int64_t percent) {
    if (std::exchange(nextLevelPct_, percent) != percent) Tell(Events::PlayerNextLevelPctUpdatedEvent(percent));
}

void UserVariables::SetUserPoints(std::int64_t points) {
    if (points == userPoints_) return;
    // The event carries the difference, not the total: 100 to 150 tells 50. It has to be worked
    // out before the old value is overwritten.
    Tell(Events::PlayerUserPointsUpdatedEvent(points - userPoints_));
    userPoints_ = points;
}

std::string UserVariables::ToString() const {
    // Placeholders go by position, 0 to 18, so a field added to the text needs its argument in the
    // same place below.
    return Extensions::MiscExt::Fmt(
        " Z: {0}, KestrowId: {1}, PlayerId: {2}, RealName: {3}, Country: {4}, Environment: {5}, Coins: {6}, "
        "Credits: {7}, UserPoints: {8}, Level: {9}, NextLevelPct: {10}, WeekPoints: {11}, AchievementsWon: {12}, "
        "AchievementsTotal: {13}, GamesPlayed: {14}, GamesWon: {15}, EconomicLogType: {16}, Trophies: {17}, "
        "Trophies League: {18}",
        Z, kestrowId_, PlayerId, RealName, Country, Environment, Coins, Credits, userPoints_, level_, nextLevelPct_,
        WeekPoints, AchievementsWon, AchievementsTotal, GamesPlayed, GamesWon, EconomicLogType, Trophies,
        TrophiesLeague);
}

}  // namespace KestrowLib
