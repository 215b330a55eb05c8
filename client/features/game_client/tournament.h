#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/features/goods/records/older_benefit.h"
#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib::Tournaments {

/// Players meet in rounds; the winners go on. Times are those of the game server's clock, in milliseconds since 1970.
struct TournamentRound : ServerObjectWrapper<TournamentRound> {
    std::int32_t Id = 0;
    std::int64_t Start = 0, End = 0;
    bool Active = false;

    void UpdateObject(const ServerObject& source);
    /// What players wait for: its end while it is played, else its start.
    std::int64_t Target() const { return Active ? End : Start; }
};

struct TournamentConfig : ServerObjectWrapper<TournamentConfig> {
    CurrencyType InscriptionCurrency{};

    void UpdateObject(const ServerObject& source);
};

struct Tournament : ServerObjectWrapper<Tournament> {
    std::string Title, Description;  ///< the description tells the rules
    std::int32_t MaxPlayers = 0, CountPlayers = 0;
    std::int64_t InscriptionCost = 0;
    std::vector<Core::Benefit> Prizes;
    std::vector<TournamentRound> Rounds;
    TournamentConfig Config;

    void UpdateObject(const ServerObject& source);

    /// The index of the round that follows the last one that has ended at that time: the number of the rounds when all
    /// have. -1 without rounds.
    std::int32_t NextRound(std::int64_t serverTime) const;
};

struct TournamentPlayer : ServerObjectWrapper<TournamentPlayer> {
    std::int64_t IdUser = 0;
    std::string Nickname;
    std::int32_t Level = 0;
    bool Winner = false;

    void UpdateObject(const ServerObject& source);
};

/// Two who have been drawn to play against each other. Who has no opponent is alone in it.
struct TournamentGame : ServerObjectWrapper<TournamentGame> {
    std::vector<TournamentPlayer> Players;

    void UpdateObject(const ServerObject& source) { source.Read("players", Players); }
};

}  // namespace KestrowLib::Tournaments
