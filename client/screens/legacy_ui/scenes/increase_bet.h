#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

/// What one player at the table says to a higher bet.
struct IncreaseBetResponse : ServerObjectWrapper<IncreaseBetResponse> {
    enum class State { Waiting, Accepted, Rejected };

    std::string Nickname;
    State Accepted = State::Waiting;

    void UpdateObject(const ServerObject& source) {
        Nickname = source.GetString("nickname");
        if (!source.ContainsKey("accepted"))
            Accepted = State::Waiting;
        else
            Accepted = source.GetBool("accepted", false) ? State::Accepted : State::Rejected;
    }
};

/// A proposal to play for twice the bet: "increaseBet" among the variables of the room.
struct IncreaseBetContainer : ServerObjectWrapper<IncreaseBetContainer> {
    bool Allowed = false;       ///< nobody has said no
    bool Waiting = false;       ///< somebody hasn't answered yet
    std::int64_t Creator = -1;  ///< the account of who proposes it
    std::vector<IncreaseBetResponse> Responses;

    void UpdateObject(const ServerObject& source) {
        Allowed = source.GetBool("allowed", false);
        Waiting = source.GetBool("waiting", false);
        Creator = source.GetLong("creator", -1);
        source.Read("responses", Responses);
    }
};

}  // namespace KestrowLib
