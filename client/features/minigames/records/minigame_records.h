#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/features/goods/records/older_benefit.h"
#include "client/servers/net/records/server_object_wrapper.h"

// What the backend says of minigames. What it may leave out is an optional.

namespace KestrowLib::REST::Minigames {

/// Sorts of minigames, as their list numbers them.
enum class ListedMinigameType : std::int32_t { UNSUPPORTED = -1, CUBE, SHOOT, SLOTS, BINGO, EXTRA_BONUS, CHEST, WHEEL };
/// The kinds of games, as the answer about a single game numbers them.
enum class MinigameType : std::int32_t { UNSUPPORTED = -1, CUBE, SHOOT, SLOTS, EXTRA_BONUS, WHEEL };

struct MinigameWrapper : ServerObjectWrapper<MinigameWrapper> {
    std::int32_t Id = -1;
    std::string Uid;
    bool Active = false;
    ListedMinigameType Type = ListedMinigameType::UNSUPPORTED;

    void UpdateObject(const ServerObject& source);
};

struct ListMinigamesResponseWrapper : ServerObjectWrapper<ListMinigamesResponseWrapper> {
    std::vector<MinigameWrapper> Minigames;

    void UpdateObject(const ServerObject& source);
};

enum class CurrencyType : std::int32_t { COINS, CREDITS };

struct AvailableBetWrapper {
    std::int64_t Bet = 0;
    Minigames::CurrencyType CurrencyType = Minigames::CurrencyType::COINS;
    friend bool operator==(const AvailableBetWrapper&, const AvailableBetWrapper&) = default;
};

/// What a row of symbols pays, in bets. An entry that says too little has no symbols.
struct PaytableCombinationWrapper {
    std::vector<std::int32_t> Symbols;
    double Multiplier = 0;
};

struct MinigameConfigWrapper : ServerObjectWrapper<MinigameConfigWrapper> {
    enum class BetType : std::int32_t { FIXED = 1, VARIABLE };

    std::optional<std::int64_t> MinBet, MaxBet;
    std::optional<std::vector<double>> Bets;
    std::optional<std::int64_t> Bet;
    CurrencyType CurrencyTypeBet = CurrencyType::COINS;
    std::optional<std::int32_t> LimitThermometer;
    std::optional<std::int64_t> TimeThermometer;
    BetType TypeOfBet = BetType::FIXED;
    std::optional<std::vector<AvailableBetWrapper>> AvailableBets;  ///< in the order by which bets are chosen
    std::optional<std::vector<PaytableCombinationWrapper>> PaytableData;

    void UpdateObject(const ServerObject& source);
};

/// What the player has after a call, and how far they have come. -1: it wasn't said.
struct UserExtractWrapper : ServerObjectWrapper<UserExtractWrapper> {
    std::int64_t IdUser = -1;
    std::int32_t IdVideoGame = -1;
    std::string Nickname, Locale;
    std::int64_t Coins = -1, Credits = -1, Points = -1, WeekPoints = -1;
    std::int32_t WeekGames = -1, WeekTrophies = -1, WeekWonGames = -1, Games = -1, WonGames = -1;
    std::optional<std::int32_t> WeekStartTrophies;
    std::optional<std::string> Gender, DeviceType;
    bool Online = false;

    void UpdateObject(const ServerObject& source);
};

struct MinigameRankingWrapper : ServerObjectWrapper<MinigameRankingWrapper> {
    std::int32_t Choice = -1;
    std::int64_t Quantity = -1;

    void UpdateObject(const ServerObject& source);
};

/// What one minigame offers for one bet.
struct ConfigMinigameResponseWrapper : ServerObjectWrapper<ConfigMinigameResponseWrapper> {
    std::string Uid;
    MinigameConfigWrapper Config;
    MinigameType Type = MinigameType::UNSUPPORTED;
    std::vector<BenefitWrapper> Prizes;
    std::optional<std::int32_t> Thermometer;
    UserExtractWrapper Extract;
    std::vector<MinigameRankingWrapper> Ranking;

    void UpdateObject(const ServerObject& source);
};

struct SpinWrapper : ServerObjectWrapper<SpinWrapper> {
    std::int64_t Bet = 0, Prize = 0;
    std::vector<std::int32_t> SpinResult;  ///< a symbol for each reel

    void UpdateObject(const ServerObject& source);
};

struct PlayMinigameResponseWrapper : ServerObjectWrapper<PlayMinigameResponseWrapper> {
    std::optional<BenefitWrapper> Prize;
    std::optional<SpinWrapper> Spin;
    std::optional<std::int64_t> PrizeAmount;
    std::optional<CurrencyType> PrizeAmountType;
    UserExtractWrapper Extract;
    std::optional<std::int32_t> Thermometer;
    std::optional<BenefitWrapper> ThermometerPrize;
    std::vector<BenefitWrapper> Prizes;

    void UpdateObject(const ServerObject& source);
};

/// Whether the free spin can be taken, and when next: milliseconds since 1970 on the server's clock.
struct ExtrabonusResponseWrapper : ServerObjectWrapper<ExtrabonusResponseWrapper> {
    std::int64_t LastCollect = -1, NextCollect = -1, TimeBetweenCollect = -1;
    bool CanCollect = false;

    /// Milliseconds before it is worth asking again. When that time is over already, a clock is wrong: nobody floods
    /// the backend with questions then.
    std::int64_t TimeToWait() const;
    void UpdateObject(const ServerObject& source);
};

}  // namespace KestrowLib::REST::Minigames

namespace KestrowLib::Model::Minigame {

struct GraphicResourceModel : ServerObjectWrapper<GraphicResourceModel> {
    std::int32_t Id = -1;
    std::string Name, Path;

    void UpdateObject(const ServerObject& source);
    std::string ToString() const;
};

/// A minigame as those who choose one see it.
struct MinigameModel : ServerObjectWrapper<MinigameModel> {
    using Type = REST::Minigames::ListedMinigameType;

    std::int32_t Id = -1;
    std::string Uid;
    bool Active = false;
    GraphicResourceModel GraphicResource;
    Type MinigameType = Type::UNSUPPORTED;

    void UpdateObject(const ServerObject& source);
    std::string ToString() const;
};

}  // namespace KestrowLib::Model::Minigame

namespace KestrowLib::Minigames {

/// What a play has brought.
struct MinigameReward {
    using BenefitTypes = BenefitWrapper::BenefitTypes;

    std::int64_t Amount = 0;
    std::optional<BenefitWrapper> Prize;
    BenefitTypes BenefitType = BenefitTypes::COINS;
    std::optional<std::vector<std::int32_t>> SpinResult;  ///< of a machine with reels

    /// A prize counts more than a spin; with neither nothing was won.
    static MinigameReward Of(const REST::Minigames::PlayMinigameResponseWrapper& play);
};

/// What can be won with a bet.
struct BetBenefits {
    std::int64_t Bet = 0;
    std::vector<BenefitWrapper> Benefits;
};

}  // namespace KestrowLib::Minigames
