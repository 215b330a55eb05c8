#include "sandbox/game_server/match_payout.h"

#include <algorithm>
#include <map>

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;

Gain Gain::At(std::int64_t prize, bool isWinner, const Account* account, const GameServerOptions& options) {
    Gain gain = isWinner ? Gain{{"COINS", prize}, {"POINTS", 30}, {"TROPHIES", 10}, {"GENERIC_2", 6}}
                         : Gain{{"COINS"}, {"POINTS", 10}, {"TROPHIES", -3}, {"GENERIC_2", 3}};
    if (!account || !options.raisedReward) return gain;
    for (Reward* const reward : {&gain.coins, &gain.experience, &gain.trophies, &gain.petExperience})
        reward->total = options.raisedReward(*account, reward->currency, reward->base);
    return gain;
}

void Gain::PayTo(Account& account) const {
    account.coins += coins.total;
    account.experience += experience.total;
    account.trophies = std::max(account.trophies + std::int32_t(trophies.total), 0);
    account.petExperience += petExperience.total;
}

/// The newer screens read the rewards, the older ones the amounts beside them.
GameServerObject Gain::Record() const {
    GameServerArray rewards;
    for (const Reward& reward : {coins, experience, trophies, petExperience}) {
        if (reward.total <= 0) continue;
        const bool isRaised = reward.total > reward.base;
        const auto bonus = isRaised ? GameServerArray::Of(GameServerObject{{"id", "PET"}}) : GameServerArray();
        rewards.Add(GameServerObject{
            {"currency", reward.currency}, {"base", reward.base}, {"total", double(reward.total)}, {"bonus", bonus}});
    }
    return {{"rewards", rewards},
            {"coins", coins.total},
            {"points", experience.total},
            {"trophies", std::int32_t(trophies.total)}};
}

std::string EverybodyHasLeft(const std::string& language) {
    static const std::map<std::string_view, const char*> texts{
        {"ar", "غادر جميع الآخرين"},           {"de", "Alle anderen sind gegangen"},
        {"es", "Todos los demás se han ido"},  {"fr", "Tous les autres sont partis"},
        {"it", "Tutti gli altri sono usciti"}, {"nl", "Alle anderen zijn weg"},
        {"pl", "Wszyscy inni wyszli z gry"},   {"pt", "Todos os outros saíram"}};
    const auto text = texts.find(language);
    return text == texts.end() ? "Everybody else has left" : text->second;
}

std::optional<bool> DoubleOrNothing::Play(std::int32_t attempt, Account& account, engine::Random& luck) {
    if (attempt != attempts_ + 1 || stake_ <= 0 || account.coins < stake_) return {};
    ++attempts_;
    const bool hasWon = luck.Below(2) == 0;
    account.coins += hasWon ? stake_ : -stake_;
    stake_ = hasWon ? stake_ * 2 : 0;
    return hasWon;
}

}  // namespace sandbox
