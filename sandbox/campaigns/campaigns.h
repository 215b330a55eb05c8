#pragma once

#include <string>

#include "engine/data/value.h"
#include "sandbox/backend/player_records.h"

namespace httplib {
struct Request;
struct Response;
}  // namespace httplib

namespace sandbox {

class BackendServices;
struct BackendOptions;
class GameServer;
class Promotions;
class Store;

/// What players are shown at the moments that their game tells of. Which moment has which campaign says
/// sandbox/data/campaigns.json, which is read for every call; their pages lie in sandbox/data/content/campaigns.
class Campaigns {
public:
    Campaigns(BackendServices& services, GameServer& game, PlayerRecords& players, const Store& store,
              const Promotions& promotions, const BackendOptions& options);

private:
    struct Draft;

    engine::Table Answer(PlayerRecord& player, const httplib::Request& request);
    /// A guest who has a name or a face isn't asked for one. False when nothing is left to ask.
    bool AskForWhatIsMissing(const PlayerRecord& player, engine::Table& plan) const;
    /// False when the player would do for nothing what the campaign asks: it has paid lately.
    bool WouldPay(const PlayerRecord& player, const engine::Table& plan) const;
    engine::Table StepOf(const engine::Table& plan, Draft& draft) const;
    /// False for a step that the player hasn't been offered.
    bool Count(PlayerRecord& player, std::int64_t step);
    void ShowPage(const httplib::Request& request, httplib::Response& response);
    /// What the page has to know.
    engine::Table ContentOf(const PlayerRecord& player, const httplib::Request& request) const;
    std::int64_t Today() const;

    GameServer& game_;
    PlayerRecords& players_;
    const Store& store_;
    const Promotions& promotions_;
    const BackendOptions& options_;
};

}  // namespace sandbox
