#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/neighbours/neighbour.h"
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

/// A kind of pet.
struct Pet {
    std::string Path;  ///< of its pictures at the content server: "…/full_body" is one
};

/// Knows the pets of the players.
class IPetsRxDataBase : public KestrowLib::Neighbour<IPetsRxDataBase> {
public:
    using Pets = std::vector<PetUserSummary>;

    /// Of these accounts, in decimal; an empty one stands for nobody.
    virtual engine::Task<Pets> GetPets(std::vector<std::string> /*users*/) { return engine::Task<Pets>::Done(Pets()); }
    /// That the local player takes along; none without one.
    virtual std::optional<Pet> CurrentPet() const { return {}; }
};

}  // namespace TandrelRudivirod::Domain::Pets
