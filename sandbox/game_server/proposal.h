#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/game_server_object.h"

namespace sandbox {

/// What a player proposes to the others at the table. All of them have to agree; one who doesn't ends it.
class Proposal {
public:
    struct Voice {
        std::int64_t account = -1;
        std::string nickname;
        std::optional<bool> accepts{};
    };

    Proposal() = default;
    Proposal(std::int64_t creator, std::vector<Voice> others) : creator_(creator), others_(std::move(others)) {}

    /// False for somebody who isn't asked, or has answered.
    bool Answer(std::int64_t account, bool accepts);
    /// It ends without a word of the others.
    void Lapse() { hasLapsed_ = true; }
    std::int64_t Creator() const { return creator_; }
    bool IsWaiting() const { return creator_ != -1 && !hasLapsed_ && !IsRefused() && !IsAccepted(); }
    bool IsAccepted() const;
    bool IsRefused() const;
    /// As the room tells of it, for a higher bet in its variable "increaseBet".
    engine::GameServerObject Record() const;

private:
    std::int64_t creator_ = -1;  ///< -1: nobody has proposed anything yet
    std::vector<Voice> others_;
    bool hasLapsed_ = false;
};

}  // namespace sandbox
