#include "client/match/board/pets/user_pet_data_provider.h"

#include <algorithm>

namespace TandrelRudivirod::Domain::Providers {

namespace {

engine::Table DataOf(const Pets::PetUserSummary& pet) {
    engine::ValueList benefits;
    for (const auto& skill : pet.Passives)
        if (!skill.Locked) benefits.push_back(skill.Uid);
    return {{"PROTECTOR_ID", pet.Uid}, {"PROTECTOR_LEVEL", pet.Level}, {"PROTECTOR_BENEFIT", std::move(benefits)}};
}

}  // namespace

engine::Task<std::optional<engine::Table>> UserPetDataProvider::GetUserPetData(std::int64_t user) {
    std::vector<std::string> users(1, std::to_string(user));
    const auto pets = co_await Pets::IPetsRxDataBase::Current().GetPets(std::move(users));
    const auto pet = std::find_if(pets.begin(), pets.end(), [](const auto& summary) { return summary.Active; });
    if (pet == pets.end()) co_return std::nullopt;
    co_return DataOf(*pet);
}

engine::Task<> UserPetDataProvider::CacheUserPetData(std::int64_t user) {
    cache_ = engine::Table();
    cache_ = co_await GetUserPetData(user);
}

}  // namespace TandrelRudivirod::Domain::Providers
