#pragma once

#include <cstdint>
#include <string>

#include "engine/data/value.h"

namespace sandbox {

/// All pets, as sandbox/data/pets.json has them, in the words of one language. Made for a call: the file may change
/// while the sandbox runs.
class PetCatalogue {
public:
    explicit PetCatalogue(const std::string& file, std::string language = "en");

    const engine::ValueList& Pets() const { return pets_; }
    /// As it stands in the file; empty when there is none.
    const engine::Table& Find(const std::string& uid) const;
    const engine::Table& Energy() const { return energy_; }

    /// What the next level costs.
    struct Price {
        std::int64_t coins = 0, experience = 0;
    };
    Price PriceAfter(std::int64_t level) const;
    /// What such a reward of a match becomes with this pet.
    std::int64_t Raise(const engine::Table& pet, std::int64_t level, const std::string& currency,
                       std::int64_t reward) const;

    // As the backend tells of them.

    engine::Table Describe(const engine::Table& pet, std::int64_t level) const;
    engine::Table DescribeLevel(std::int64_t level) const;

private:
    engine::ValueList DescribeSkills(const engine::Table& pet, std::int64_t level) const;
    std::string Translate(const engine::Value& texts) const;

    engine::ValueList pets_;
    engine::Table energy_, levelUp_, skills_;
    std::string language_;
};

}  // namespace sandbox
