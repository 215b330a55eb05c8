#include "sandbox/game_server/proposal.h"

#include <algorithm>

namespace sandbox {

bool Proposal::Answer(std::int64_t account, bool accepts) {
    const auto voice = std::find_if(others_.begin(), others_.end(), [account](const Voice& other) {
        return other.account == account && !other.accepts;
    });
    if (!IsWaiting() || voice == others_.end()) return false;
    voice->accepts = accepts;
    return true;
}

bool Proposal::IsAccepted() const {
    return creator_ != -1 &&
           std::all_of(others_.begin(), others_.end(), [](const Voice& voice) { return voice.accepts == true; });
}

bool Proposal::IsRefused() const {
    return std::any_of(others_.begin(), others_.end(), [](const Voice& voice) { return voice.accepts == false; });
}

engine::GameServerObject Proposal::Record() const {
    engine::GameServerArray responses;
    for (const Voice& voice : others_) {
        engine::GameServerObject response{{"nickname", voice.nickname}};
        if (voice.accepts) response.Put("accepted", *voice.accepts);
        responses.Add(response);
    }
    return {{"allowed", !IsRefused() && !hasLapsed_},
            {"waiting", IsWaiting()},
            {"creator", creator_},
            {"responses", responses}};
}

}  // namespace sandbox
