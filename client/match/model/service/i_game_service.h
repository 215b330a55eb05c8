#pragma once

#include <cstdint>
#include <string_view>

#include "client/base/core/ioc/service.h"
#include "engine/net/game_server_object.h"

namespace Kestrow::SDK::GameFramework::Gameplay {

/// The room that the player sits in.
class IGameService : public KestrowLib::IOC::IService {
public:
    /// An object among the variables of the last joined room, or none.
    virtual engine::GameServerObject GetRoomVariables(std::string_view name) const = 0;
    /// The account with the backend.
    virtual std::int64_t GetPlayerKestrowId() const = 0;
};

}  // namespace Kestrow::SDK::GameFramework::Gameplay
