#pragma once

#include <string>

#include "client/base/core/ioc/service.h"
#include "client/features/minigames/records/minigame_records.h"
#include "engine/tasks/task.h"

namespace KestrowLib::REST::Minigames {

/// The backend's calls for minigames. Each fails with a RestResponseException, or when the answer can't be read; the
/// log has why.
///   const auto play = co_await Api::PlayMinigame("minislots", 500);
namespace Api {

engine::Task<ListMinigamesResponseWrapper> ListAvailableMinigames();
/// The list of games for screens where one is chosen.
engine::Task<std::vector<Model::Minigame::MinigameModel>> GetMinigamesList();

/// Without a bet: what the player may stake.
engine::Task<ConfigMinigameResponseWrapper> GetMinigameConfig(std::string minigameUid, std::int64_t bet = -1);
/// What a ticket opens, by the number of its item.
engine::Task<ConfigMinigameResponseWrapper> GetMinigameConfigWithTicket(std::string ticketId);

struct PlayDetails {
    std::int32_t choice = -1;    ///< none
    std::string roomName = {};   ///< where the player sits
    std::string extraInfo = {};  ///< JSON
};
engine::Task<PlayMinigameResponseWrapper> PlayMinigame(std::string minigameUid, std::int64_t bet,
                                                       PlayDetails details = {});
/// Uses the ticket once.
engine::Task<PlayMinigameResponseWrapper> PlayUsingTicket(std::string ticketId, PlayDetails details = {});

/// Of that minigame, or of the wheel that is free now and then.
engine::Task<ExtrabonusResponseWrapper> GetExtrabonus(std::string minigameUid = {});

}  // namespace Api
}  // namespace KestrowLib::REST::Minigames

namespace KestrowLib::Services::Minigame {

/// What the backend gets to know besides the bet of each play. A game with something to tell registers a service of its
/// own in this one's place.
class IExtraInfo : public IOC::IService {
public:
    virtual engine::Table RetrieveExtraInfo() const = 0;
};
class BaseExtraInfo : public IExtraInfo {
public:
    engine::Table RetrieveExtraInfo() const override { return {}; }
};

}  // namespace KestrowLib::Services::Minigame
