#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "client/base/core/react/event.h"
#include "client/servers/net/records/server_object.h"
#include "client/servers/net/users/currency_type.h"
#include "client/servers/net/users/lives_container.h"

namespace engine {
struct GameServerUser;
}

namespace KestrowLib {

/// The profile of one player as the lobby and the match screens show it: the local player's, owned by the game client,
/// or that of somebody at the table. The game server keeps it up to date; only what concerns the local player is
/// announced with its size.
class UserVariables : public virtual engine::Tracked {
public:
    /// A balance of one of the game's own currencies, with the server's time of its last change.
    struct Balance {
        std::int64_t amount = 0;
        std::int64_t lastUpdate = 0;
    };

    /// An empty seat.
    explicit UserVariables(std::int32_t position = 0) { EmptyUser(position); }

    /// Nobody sits here any more, or the player has logged out. The game's own currencies stay.
    void EmptyUser(std::int32_t position = 0);
    /// From the "params" of the server's command. Without an object there nothing changes, nor does anything when they
    /// are older than what is known.
    void UpdateUser(const engine::GameServerObject& params);
    /// Reads what has changed of a user's variables.
    void UpdateUser(const engine::GameServerUser& user, const std::vector<std::string>& names);
    void LoadUserVariables(const engine::GameServerUser& user);
    void UpdateBenefits(const ServerArray& benefits);
    /// Balances by their wire names; true when one was newer. For the local player only.
    bool UpdateUserGenericCurrencies(const std::map<std::string, Balance>& currencies);
    /// Shows the local player at once what the server will say later; a negative amount takes away.
    void IncrementCurrency(CurrencyType currency, std::int64_t amount, bool animate = true, bool particles = true);

    std::string NickName() const;
    bool IsLocalPlayer() const;
    /// Lives in whole ones; 0 for a currency that was never received.
    std::int64_t GetCurrencyAmount(CurrencyType currency) const;
    bool HasEnoughCurrency(CurrencyType currency, std::int64_t amount) const {
        return GetCurrencyAmount(currency) >= amount;
    }
    /// Which of N groups of a test the player is in; -1 for a player without an account.
    std::int32_t GetTestANIndex(std::int32_t n) const { return n < 1 ? 0 : std::int32_t((kestrowId_ - 1) % n); }
    /// The half of all accounts that tests begin with.
    static bool IsPlayerA(std::int64_t account) { return account % 2 != 0; }
    bool TestABIsPlayerA() const { return IsPlayerA(kestrowId_); }
    bool TestABIsPlayerB() const { return !TestABIsPlayerA(); }

    /// What has come while the player's notifications were suspended has been shown now, if they go on.
    void NotifyAccumValues();
    /// Nobody is told of it any more.
    void ClearAccumValues() { accumulated_.clear(); }
    /// How much has come of coins, credits or experience while the player's notifications were suspended.
    std::int64_t AccumulatedIncrease(CurrencyType currency) const;

    std::string ToString() const;
    /// Between two logins the player has no number, and owns nothing.
    bool IsLoggedIn() const { return PlayerId != -1; }

    // These tell the command service when they change.

    /// The account with the backend; 0 for none.
    std::int64_t KestrowId() const { return kestrowId_; }
    void SetKestrowId(std::int64_t kestrowId);
    std::int64_t Level() const { return level_; }
    void SetLevel(std::int64_t level);
    std::int64_t NextLevelPct() const { return nextLevelPct_; }
    void SetNextLevelPct(std::int64_t percent);
    /// Experience.
    std::int64_t UserPoints() const { return userPoints_; }
    void SetUserPoints(std::int64_t points);

    std::int32_t Z = 0;          ///< the seat; -1 for none
    std::int32_t PlayerId = -1;  ///< at the game server
    std::string RealName, Country, Avatar;
    std::int64_t Platform = 0;
    std::uint8_t Environment = 0;
    std::string AuthEnvironment, ConnectEnvironment;

    std::int64_t Coins = 0;
    std::int64_t MaxCoins = 0;  ///< 0: no limit
    std::int32_t Credits = 0;
    std::int64_t LastBetCoins = 0;
    std::map<CurrencyType, Balance> CustomCurrencies;
    KestrowLib::LivesContainer LivesContainer;
    std::vector<ServerObject> Benefits;  ///< the wallet knows what they mean

    std::int64_t WeekPoints = 0, LevelPointsMin = 0, LevelPointsMax = 0;
    std::int32_t AchievementsWon = 0, AchievementsTotal = 0, GamesPlayed = 0, GamesWon = 0;
    std::int32_t Trophies = 0;
    std::int16_t TrophiesLeague = 0;
    std::int32_t StatusPoints = 0, StatusRangeIndex = 0, NextStatus = 0;
    std::int32_t LoyaltyPoints = 0, LoyaltyRangeIndex = 0, NextLoyalty = 0;

    std::string EconomicLogType;  ///< why the server sent the last update
    std::int64_t Version = 0;

    /// How much there is more, and how much there is now. A change of lives comes in hundredths, what there is in whole
    /// lives for the maximum and in hundredths for the lives themselves.
    Kestrow::SDK::React::Event<CurrencyType, std::int64_t, std::int64_t> OnCurrencyUpdated;
    Kestrow::SDK::React::Event<const UserVariables&, bool, bool> OnValuesChanged;  ///< animate, with particles
    Kestrow::SDK::React::Event<const UserVariables&> OnBenefitsChanged;

private:
    bool ApplyCurrencyUpdates(const engine::GameServerObject& params);
    bool UpdateCurrency(std::optional<CurrencyType> type, const Balance& balance);
    /// False for a name that says nothing about a player.
    bool ReadVariable(const std::string& name, const engine::GameServerValue& value);
    void ReadPerson(const engine::GameServerObject& params);
    void ReadBalances(const engine::GameServerObject& params, bool isAnnounced);
    void ReadProgress(const engine::GameServerObject& params);
    void ReadLives(const engine::GameServerObject& params, bool isAnnounced);
    void Announce(CurrencyType currency, std::int64_t newAmount, std::int64_t oldAmount);

    std::int64_t kestrowId_ = 0;
    std::int64_t level_ = 0;
    std::int64_t nextLevelPct_ = 0;
    std::int64_t userPoints_ = 0;
    std::map<CurrencyType, std::int64_t> accumulated_;
};

}  // namespace KestrowLib
