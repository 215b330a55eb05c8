#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "sandbox/backend/player_records.h"
#include "sandbox/pets/pet_catalogue.h"

namespace sandbox {

class BackendServices;
class GameServer;

/// The pets of the players. One comes along to each match, which takes energy; it raises what the match brings. More of
/// them come with the player's levels. Energy comes back with the time, one by one. Whoever lives in the sandbox has a
/// pet, too.
class Pets {
public:
    Pets(BackendServices& services, GameServer& game, PlayerRecords& players, std::string catalogueFile);

    /// Something for pets that a player gets, by its key on the wire: "mc-pets.energy.refill". False for other things.
    bool Give(Account& account, std::string_view benefit, std::int64_t amount);
    /// The pet that comes with this level; empty for a level without one.
    std::string PetOfLevel(std::int64_t level) const;

private:
    using Object = engine::Table;

    void AddTo(BackendServices& services);
    PetCatalogue Catalogue(const std::string& language = "en") const { return PetCatalogue(file_, language); }

    static bool Owns(const Account& account, const Object& pet);
    static std::int64_t LevelOf(PlayerRecord& player, const std::string& uid);
    /// The pet that comes along to matches.
    static std::string ActiveOf(PlayerRecord& player);
    /// One of all pets, as it is for the player.
    Object Describe(const PetCatalogue& catalogue, PlayerRecord& player, const Object& pet);
    /// Of anybody.
    Object DescribeActive(const PetCatalogue& catalogue, std::int64_t account);
    bool LevelUp(const PetCatalogue& catalogue, PlayerRecord& player, const Object& pet);

    std::int64_t MaxEnergy(const Account& account) const;
    /// What has come back until now.
    void Refill(Account& account) const;
    bool Spend(Account& account, std::int64_t energy) const;
    Object DescribeEnergy(Account& account) const;

    void OnMatchStarted(Account& account);
    std::int64_t Raise(const Account& account, const std::string& currency, std::int64_t reward);

    GameServer& game_;
    PlayerRecords& players_;
    std::string file_;
};

}  // namespace sandbox
