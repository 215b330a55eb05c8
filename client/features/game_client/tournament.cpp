#include "client/features/game_client/tournament.h"

namespace KestrowLib::Tournaments {

void TournamentRound::UpdateObject(const ServerObject& source) {
    Id = source.GetInt("id", 0);
    Start = source.GetLong("start", 0);
    End = source.GetLong("end", 0);
    Active = source.GetBool("active", false);
}

void TournamentConfig::UpdateObject(const ServerObject& source) {
    InscriptionCurrency = CurrencyType(source.GetInt("inscriptionCurrency", 0));
}

void Tournament::UpdateObject(const ServerObject& source) {
    Title = source.GetString("title");
    Description = source.GetString("description");
    MaxPlayers = source.GetInt("maxPlayers", 0);
    CountPlayers = source.GetInt("countPlayers", 0);
    InscriptionCost = source.GetLong("inscriptionCost", 0);
    source.Read("prize", Prizes);
    source.Read("rounds", Rounds);
    Config.Refresh(source.GetObject("config"));
}

std::int32_t Tournament::NextRound(std::int64_t serverTime) const {
    std::int32_t next = Rounds.empty() ? -1 : 0;
    for (std::size_t i = 0; i < Rounds.size(); ++i)
        if (Rounds[i].End < serverTime) next = std::int32_t(i) + 1;
    return next;
}

void TournamentPlayer::UpdateObject(const ServerObject& source) {
    IdUser = source.GetLong("idUser", 0);
    Nickname = source.GetString("nickname");
    Level = source.GetInt("level", 0);
    Winner = source.GetBool("winner", false);
}

}  // namespace KestrowLib::Tournaments
