#pragma once

#include <optional>

#include "client/base/core/ioc/service_bridge.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "engine/data/value.h"

namespace TandrelRudivirod::Domain::Providers {

/// The pet that a player takes along, as campaigns are told of it: its uid, its level and the benefits that it has.
class IUserPetDataProvider : public KestrowLib::IOC::IService {
public:
    /// Nothing for a player without one. Both fail when the backend doesn't tell; then the cached data is empty.
    virtual engine::Task<std::optional<engine::Table>> GetUserPetData(std::int64_t user) = 0;
    virtual engine::Task<> CacheUserPetData(std::int64_t user) = 0;
    virtual const std::optional<engine::Table>& GetCachedUserPetData() const = 0;
};

class UserPetDataProvider : public IUserPetDataProvider {
public:
    static void Describe(engine::ClassBuilder<UserPetDataProvider>& type);

    engine::Task<std::optional<engine::Table>> GetUserPetData(std::int64_t user) override;
    engine::Task<> CacheUserPetData(std::int64_t user) override;
    const std::optional<engine::Table>& GetCachedUserPetData() const override { return cache_; }

private:
    KestrowLib::IOC::ServiceBridge<Pets::IPetsRxDataBase> pets_;
    std::optional<engine::Table> cache_ = engine::Table();
};

}  // namespace TandrelRudivirod::Domain::Providers
