#include "sandbox/pets/pet_catalogue.h"

#include <gtest/gtest.h>

#include "sandbox/backend/json_reading.h"

namespace sandbox {
namespace {

/// In a match for the least stake.
TEST(PetCatalogue, SellsNoLevelThatChangesNothing) {
    const PetCatalogue catalogue("sandbox/data/pets.json");
    ASSERT_FALSE(catalogue.Pets().empty());
    for (const engine::Value& known : catalogue.Pets()) {
        const engine::Table& pet = TableOf(known);
        const auto rewardsAt = [&](std::int64_t level) {
            std::vector<std::int64_t> rewards;
            for (const auto& [currency, reward] :
                 {std::pair("COINS", 200), {"POINTS", 30}, {"TROPHIES", 10}, {"GENERIC_2", 6}})
                rewards.push_back(catalogue.Raise(pet, level, currency, reward));
            return rewards;
        };
        for (std::int64_t level = 1; level < NumberIn(pet, "maxLevel"); ++level)
            EXPECT_NE(rewardsAt(level), rewardsAt(level + 1)) << TextIn(pet, "name") << " from level " << level;
    }
}

}  // namespace
}  // namespace sandbox
