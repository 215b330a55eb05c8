#include "client/match/board/pets/user_pet_data_provider.h"

#include <algorithm>

namespace TandrelRudivirod::Domain::Providers {

namespace {

engine::Table DataOf(const Pets::PetUserSummary& pet) {
    engine::ValueList benefits;
    for (const auto& skill : pet.Pet.Passives)
        if (!skill.Locked.Value()) benefits.push_back(skill.Uid);
    return {{"PROTECTOR_ID", pet.Pet.Uid},
            {"PROTECTOR_LEVEL", pet.Level.Level.Value()},
            {"PROTECTOR_BENEFIT", std::move(benefits)}};
}

}  // namespace

void UserPetDataProvider::Describe(engine::ClassBuilder<UserPetDataProvider>& type) {
    type.Inject(&UserPetDataProvider::pets_);
}

engine::Task<std::optional<engine::Table>> UserPetDataProvider::GetUserPetData(std::int64_t user) {
    std::vector<std::string> users(1, std::to_string(user));
    const auto pets = co_await pets_->GetPets(users);
    const auto pet = std::find_if(pets.begin(), pets.end(), [](const auto& summary) { return summary.Active.Value(); });
    if (pet == pets.end()) co_return std::nullopt;
    co_return DataOf(*pet);
}

engine::Task<> UserPetDataProvider::CacheUserPetData(std::int64_t user) {
    cache_ = engine::Table();
    cache_ = co_await GetUserPetData(user);
}

}  // namespace TandrelRudivirod::Domain::Providers
