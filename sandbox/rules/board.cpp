#include "sandbox/rules/board.h"

namespace sandbox::rules {

Board::Board(const BoardSize& size) : size_(size), squares_(BoardSize::kZones) {
    const int corridor = size.corridor;
    const int lastOnTrack = 2 * corridor + 3;
    const int firstOfCorridor = lastOnTrack + 1;
    const int corridorEntry = corridor - size.hallFromCorridor + corridor + 2;
    const int safeBetween = (corridorEntry + 2) / 2;

    for (int zone = 0; zone < BoardSize::kZones; ++zone) {
        for (int position = 0; position < size.SquaresPerZone(); ++position) {
            Square square{.id = {zone, position}};
            if (position == 0) square.type = SquareType::Home;
            if (position == 1) square.type = SquareType::Hall;
            if (position >= firstOfCorridor) square.type = SquareType::Corridor;
            if (SquareId{zone, position} == Goal(zone)) square.type = SquareType::End;
            square.safe = position == 1 || position == safeBetween || position == corridorEntry;
            squares_[zone].push_back(std::move(square));
        }
    }
    for (int zone = 0; zone < BoardSize::kZones; ++zone) {
        const int nextZone = (zone + 1) % BoardSize::kZones;
        for (int position = 1; position < lastOnTrack; ++position) Link({zone, position}, {zone, position + 1});
        Link({zone, lastOnTrack}, Hall(nextZone));
        Link({zone, corridorEntry}, {nextZone, firstOfCorridor});
        for (int position = firstOfCorridor; position < Goal(zone).position; ++position) {
            Link({zone, position}, {zone, position + 1});
        }
    }
    for (int zone = 0; zone < BoardSize::kZones; ++zone) Link(Home(zone), Hall(zone));
}

void Board::Link(SquareId from, SquareId to) {
    squares_[from.zone][from.position].next.push_back(to);
    squares_[to.zone][to.position].previous.push_back(from);
}

SquareId Board::Next(SquareId from, int zone) const {
    const std::vector<SquareId>& next = At(from).next;
    return next.back().zone == zone ? next.back() : next.front();
}

int Board::TrackDistance(SquareId from, SquareId to) const {
    const int perZone = size_.Territory() + 1;
    const int ring = perZone * BoardSize::kZones;
    return ((to.zone - from.zone) * perZone + to.position - from.position + ring) % ring;
}

int Board::StepsToGoal(SquareId from, int zone) const {
    if (from == Home(zone)) return 1 + StepsToGoal(Hall(zone), zone);
    if (!IsOnTrack(from)) return Goal(zone).position - from.position;
    const SquareId entry = At({zone, size_.Territory() + 2}).previous.front();
    return TrackDistance(from, entry) + size_.corridor + 1;
}

}  // namespace sandbox::rules
