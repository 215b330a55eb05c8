#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/core/neighbours/neighbour.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Domain::Pets {

struct PetPassiveSkill {
    std::string Uid;
    bool Locked = false;
};

/// A pet and who owns it.
struct PetUserSummary {
    std::int64_t IdUser = -1;
    std::string Uid;
    std::vector<PetPassiveSkill> Passives;
    std::int64_t Level = 0;
    /// The one that its owner takes along.
    bool Active = false;
};

/// Knows the pets of the players.
class IPetsRxDataBase : public KestrowLib::Neighbour<IPetsRxDataBase> {
public:
    using Pets = std::vector<PetUserSummary>;

    /// Of these accounts, in decimal; an empty one stands for nobody.
    virtual engine::Task<Pets> GetPets(std::vector<std::string> /*users*/) { return engine::Task<Pets>::Done(Pets()); }
};

}  // namespace TandrelRudivirod::Domain::Pets
