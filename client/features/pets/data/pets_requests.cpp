#include "client/features/pets/data/pets_requests.h"

#include "client/servers/net/rest/api_requests_utils.h"
#include "client/servers/net/rest/rest_client.h"

namespace TandrelRudivirod::Application::PetsRequests {
namespace {

constexpr auto Pets = KestrowLib::BackendWebService::McPets;

/// Also asked during a match, whenever time brings energy, and again after a bad line: nothing may cover the screen
/// then.
template <class T>
Answer<T> Ask(const std::string& path, const engine::Table& query) {
    return KestrowLib::Backend::Get<std::optional<T>>(path, query, Pets);
}
/// To do something with one of the pets. The player waits for it.
template <class T>
Answer<T> Order(const char* path, const std::string& petUid, const engine::Table& query) {
    return KestrowLib::APIRequestsUtils::Post<std::optional<T>>(KestrowLib::RESTClient::MakePath(path, {petUid}), Pets,
                                                                query);
}

}  // namespace

Answer<std::vector<PetStatus>> GetInventory(engine::Table query) {
    return Ask<std::vector<PetStatus>>("/pets/inventory", query);
}

Answer<std::vector<PetUserSummary>> GetPets(const std::vector<std::string>& idUsers, engine::Table query) {
    engine::ValueList users;
    for (const std::string& user : idUsers)
        if (!user.empty()) users.push_back(user);
    query.Set("idUsers", std::move(users));
    return Ask<std::vector<PetUserSummary>>("/pets/users", query);
}

Answer<PetUserEnergySummary> GetStatus(engine::Table query) {
    return Ask<PetUserEnergySummary>("/energy/status", query);
}
Answer<PetUserEnergySummary> UsePet(const std::string& petUid, engine::Table query) {
    return Order<PetUserEnergySummary>("/energy/pets/{0}/use", petUid, query);
}
Answer<Pet> ActivatePet(const std::string& petUid, engine::Table query) {
    return Order<Pet>("/pets/{0}/active", petUid, query);
}
Answer<PetUserSummary> LevelUpPet(const std::string& petUid, engine::Table query) {
    return Order<PetUserSummary>("/pets/{0}/level-up", petUid, query);
}

}  // namespace TandrelRudivirod::Application::PetsRequests
