#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/match/board/pets/pet_records.h"
#include "engine/data/value.h"
#include "engine/tasks/task.h"

/// What the backend can be asked of pets: see IPetsRxDataBase, through which everybody else does. Each call fails with
/// a RestResponseException, which can tell "not found" and "too little money"; an answer without a body is nothing.
namespace TandrelRudivirod::Application::PetsRequests {

using namespace Domain::Pets;
template <class T>
using Answer = engine::Task<std::optional<T>>;

/// All pets of the game, as they are for the player.
Answer<std::vector<PetStatus>> GetInventory(engine::Table query = {});
/// The pets of these accounts, in decimal. Empty accounts are skipped.
Answer<std::vector<PetUserSummary>> GetPets(const std::vector<std::string>& idUsers, engine::Table query = {});
Answer<PetUserEnergySummary> GetStatus(engine::Table query = {});
Answer<PetUserEnergySummary> UsePet(const std::string& petUid, engine::Table query = {});
Answer<Pet> ActivatePet(const std::string& petUid, engine::Table query = {});
Answer<PetUserSummary> LevelUpPet(const std::string& petUid, engine::Table query = {});

}  // namespace TandrelRudivirod::Application::PetsRequests
