/*
 * Finds seats in the latest player status, and takes the zone on turn from another provider, the
 * one of the match status. The two arrive separately, so a zone may be on turn for which no seat
 * is found yet.
 */
#include "client/match/model/providers/player_status_provider.h"

#include <algorithm>

namespace TandrelRudivirod::Domain::Providers {
namespace {

using Seat = KestrowLib::PlayerStatusDataWrapper;

// The result points into the list of the status and doesn't keep it alive.
template <class Predicate>
const Seat* FindSeat(const Models::PlayerStatus* status, Predicate predicate) {
    if (!status) return nullptr;
    const auto found = std::find_if(status->Players.begin(), status->Players.end(), predicate);
    return found == status->Players.end() ? nullptr : &*found;
}

}  // namespace

void PlayerStatusProvider::Describe(engine::ClassBuilder<PlayerStatusProvider>& type) {
    type.Base<MatchProvider>().Inject(&PlayerStatusProvider::status_).Inject(&PlayerStatusProvider::game_);
}

int PlayerStatusProvider::GetLocalPlayerZone() const {
    // Once found, the zone is kept: at 2 it stays 2 through later statuses, until Dispose or
    // ForgetSeats sets it back to -1.
    if (localPlayerZone_ >= 0 || !signal_.Status) return localPlayerZone_;
    const Seat* seat = GetPlayerWithId(game_->GetPlayerKestrowId());
    // Without a seat the -1 stays, and the next call searches again.
    if (seat) localPlayerZone_ = seat->Position;
    return localPlayerZone_;
}

int PlayerStatusProvider::GetCurrentPlayerZone() const {
    const auto status = status_->Status();
    return status ? status->PlayerTurnZone : -1;
}

const Seat* PlayerStatusProvider::GetPlayerWithPosition(int position) const {
    return FindSeat(signal_.Status.get(), [&](const Seat& seat) { return seat.Position == position; });
}

const Seat* PlayerStatusProvider::GetPlayerWithId(std::int64_t kestrowId) const {
    return FindSeat(signal_.Status.get(), [&](const Seat& seat) { return seat.KestrowId == kestrowId; });
}

}  // namespace TandrelRudivirod::Domain::Providers
