// What players settle while they wait for others: to begin at once, and who plays with whom.

#include <algorithm>

#include "sandbox/game_server/match_room.h"

namespace sandbox {

/// The host of a table may ask the others to begin with bots on the seats that are left. Clients take each change of
/// the players as the end of the question.
MatchRoom::Answer MatchRoom::OnStart(Player& player, const Params&) {
    const bool isPossible = player.isHost && HasFreeSeat() && !table_.pairs && players_.size() >= 2;
    if (!isPossible) {
        network_.Send(*player.user, "game.startcancel", {}, room_);
        return std::nullopt;
    }
    earlyStart_ = Proposal(player.id, VoicesBeside(player, false));
    for (const Player& each : players_)
        if (&each != &player && each.IsPerson() && each.user) network_.Send(*each.user, "game.start", {}, room_);
    if (earlyStart_.IsAccepted()) FillWithBots();
    return std::nullopt;
}

MatchRoom::Answer MatchRoom::OnConfirmStart(Player& player, const Params& params) {
    const auto* const agrees = params.Find<bool>("confirm");
    if (!agrees || !earlyStart_.Answer(player.id, *agrees)) return std::nullopt;
    if (earlyStart_.IsRefused()) network_.SendToRoom(room_, "game.startcancel", {});
    if (earlyStart_.IsAccepted()) FillWithBots();
    return std::nullopt;
}

/// The host's partner sits opposite. Whoever sat there takes the partner's seat.
MatchRoom::Answer MatchRoom::OnPartner(Player& player, const Params& params) {
    const auto* const id = params.Find<std::int64_t>("id");
    const auto partner = std::ranges::find_if(players_, [&](const Player& each) { return id && each.id == *id; });
    const bool isPossible = player.isHost && table_.pairs && !HasStarted();
    if (!isPossible || partner == players_.end() || &*partner == &player) return std::nullopt;
    const int opposite = *match_.SeatOf(player.zone)->partner, left = partner->zone;
    for (Player& each : players_) {
        if (&each == &player || (each.zone != opposite && each.zone != left)) continue;
        each.zone = &each == &*partner ? opposite : left;
        if (each.account && each.user)
            network_.SetUserVariables(*each.user, {{"playerZone", each.zone}},
                                      engine::MultiplayerServer::Audience::Owner);
    }
    PublishPlayers();
    return std::nullopt;
}

}  // namespace sandbox
