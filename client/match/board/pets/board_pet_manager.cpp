/*
 * Keeps the account of each zone and requests the pets of all players in one call once the match
 * is full. OnPetEnters fills a seat and may start AskForPets, which stores the answer in pets_ and
 * hands it to the listeners of OnGetPets. OnPlayerLeaves empties the seat and pets_, which opens
 * the way for another request.
 */
#include "client/match/board/pets/board_pet_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

void BoardPetManager::Describe(ClassBuilder<BoardPetManager>& type) {
    type.Base<Actor>().Inject(&BoardPetManager::match_).Inject(&BoardPetManager::dataBase_);
}

void BoardPetManager::OnPetEnters(int zone, std::int64_t player, bool withPet) {
    if (zone < 0 || zone >= int(players_.size())) return;
    players_[std::size_t(zone)] = std::to_string(player);
    const auto present = std::count_if(players_.begin(), players_.end(), [](const auto& id) { return !id.empty(); });
    // The same player may be reported repeatedly; a running request for the same four accounts is
    // left to finish instead of being doubled.
    const bool isAsking = request_ && !request_->IsDone() && askedPlayers_ == players_;
    if (withPet && pets_.empty() && !isAsking && int(present) == match_->GetMaxPlayers()) request_ = AskForPets();
}

void BoardPetManager::OnPlayerLeaves(int zone) {
    if (zone < 0 || zone >= int(players_.size())) return;
    players_[std::size_t(zone)].clear();
    pets_.clear();
}

/// Everybody has come by now, so that nothing else would make it ask once more.
engine::Task<> BoardPetManager::AskForPets() {
    constexpr int MostTries = 3;
    constexpr float SecondsBetween = 5;
    const auto asked = askedPlayers_ = players_;
    const std::vector<std::string> players(asked.begin(), asked.end());
    Pets pets;
    bool isAnswered = false;
    // At most three calls with two pauses of 5 seconds between them. An empty answer counts as an
    // answer and isn't asked for again here.
    for (int tries = 1; !isAnswered; ++tries) {
        try {
            pets = co_await dataBase_->GetPets(players);
            isAnswered = true;
        } catch (const std::exception& error) {
            RudivirodLogger::Rudivirod().Warning()("The players' pets don't come: {0}", error.what());
        }
        if (!isAnswered && tries == MostTries) co_return;
        if (!isAnswered) co_await engine::Delay(SecondsBetween);
        // Checked after a successful call too, so that an answer for an earlier set of players
        // never gets into pets_.
        if (asked != players_) co_return;  // somebody has left: the next one to come makes it ask again
    }
    pets_ = std::move(pets);
    if (!pets_.empty()) OnGetPets.Invoke(pets_);
}

}  // namespace TandrelRudivirod::Presentation
