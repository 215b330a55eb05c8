#include "client/match/board/generation/board_layout.h"

#include "engine/math/rotation.h"

namespace TandrelRudivirod::Domain::BoardGeneration {
namespace {

using Direction = BoardPieceDirection;
using Directions = std::vector<BoardPieceDirection>;

constexpr int Zones = 4;
constexpr float S = BoardLayout::SquareSize;
constexpr float G = BoardLayout::GoalHeight;

/// Lays out one zone after the other, each as if its corridor came from below, and turns it into its place.
class Builder {
public:
    Builder(const Models::Board& board, int localZone, bool clockwise)
        : board_(board), local_(localZone < 0 ? 0 : localZone), clockwise_(clockwise), side_(clockwise ? -1.f : 1.f) {}

    BoardLayout Build() {
        const int corridor = board_.CorridorSize;
        layout_.halfSize = G + S * float(corridor + 1);
        layout_.homeSize = S * float(corridor + 1);
        for (int container = 0; container < Zones; ++container) AddZone(container);
        AddHomes();
        return std::move(layout_);
    }

private:
    void AddZone(int container) {
        const int corridor = board_.CorridorSize;
        const int hall = corridor - board_.HallPositionFromCorridor;
        const float c = S * float(corridor);
        container_ = container;
        position_ = 0;
        const Directions sides{Direction::East, Direction::West, Direction::North, Direction::South};
        const Directions corner{Direction::West, Direction::North, Direction::South};
        const Directions arm{Direction::West, Direction::East, Direction::South, Direction::North};

        for (int j = 0; j < hall - 1; ++j) Track({side_ * S, -G - float(hall) * S + S / 2 + float(j) * S}, 0, sides);
        Track({side_ * S, -G - S / 2}, 0, corner);
        Track({side_ * (G + S / 2), -S}, -90, corner);
        for (int k = 0; k < corridor; ++k) Track({side_ * (G + 1.5f * S + float(k) * S), -S}, 90, arm);
        Track({side_ * (G + c + S / 2), 0}, 90, EndOfArm());
        for (int k = 0; k <= corridor - hall; ++k) Track({side_ * (G + c + S / 2 - float(k) * S), S}, 90, sides);
        for (int k = 0; k < corridor; ++k) Add(PieceType::Corridor, {0, S / 2 - G - c + float(k) * S}, 0, sides);
        Add(PieceType::Goal, {0, -G / 2}, 0, {Direction::North});
    }

    Directions EndOfArm() const {
        if (container_ == Zones - 1) return {Direction::East, Direction::West, Direction::North, Direction::South};
        if (container_ % 2 == 1) return {Direction::North, Direction::East, Direction::West};
        return {Direction::South, Direction::North, Direction::East, Direction::West};
    }

    void Track(engine::Vec2 place, float turn, Directions directions) {
        Add(PieceType::Square, place, turn, std::move(directions));
        PieceLayout& piece = layout_.pieces.back();
        piece.isHall = piece.square.ZonePosition == 1;
        piece.number = ++number_;
    }

    void Add(PieceType type, engine::Vec2 place, float turn, Directions directions) {
        const float angle = clockwise_ ? -90.f * float(container_) : 90.f * float(container_) - 90;
        PieceLayout piece;
        piece.square = {(container_ + local_) % Zones, ++position_};
        piece.type = type;
        piece.position = (engine::Rotation::AroundZ(angle) * engine::Vec3(place)).Xy();
        piece.angle = angle + turn;
        const Models::Square* square = board_.Find(piece.square);
        piece.isSafe = square && square->Safe;
        piece.directions = std::move(directions);
        layout_.pieces.push_back(std::move(piece));
    }

    void AddHomes() {
        static constexpr engine::Vec2 Corners[Zones] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
        const float middle = layout_.halfSize - layout_.homeSize / 2;
        for (int pivot = 0; pivot < Zones; ++pivot) {
            PieceLayout home;
            home.square = {((clockwise_ ? local_ - pivot : local_ + pivot) + Zones) % Zones, 0};
            home.type = PieceType::Home;
            home.position = Corners[pivot] * middle;
            home.directions = {Direction::North};
            layout_.pieces.push_back(std::move(home));
        }
    }

    const Models::Board& board_;
    const int local_;
    const bool clockwise_;
    const float side_;
    BoardLayout layout_;
    int container_ = 0;
    int position_ = 0;
    int number_ = 0;
};

}  // namespace

std::optional<std::string> BoardLayout::Check(const Models::Board& board) {
    const auto text = [](int number) { return std::to_string(number); };
    if (board.Zones != Zones || int(board.Squares.size()) != Zones) return text(board.Zones) + " zones";
    if (board.CorridorSize < 1 || board.CorridorSize > 20) return "a corridor of " + text(board.CorridorSize);
    if (board.TerritorySize != 2 * board.CorridorSize + 2) return "a territory of " + text(board.TerritorySize);
    if (board.HallPositionFromCorridor < 0 || board.HallPositionFromCorridor >= board.CorridorSize)
        return "a hall at " + text(board.HallPositionFromCorridor);
    for (const auto& zone : board.Squares)
        if (int(zone.size()) != 3 * board.CorridorSize + 5) return "a zone of " + text(int(zone.size())) + " squares";
    return {};
}

BoardLayout BoardLayout::Of(const Models::Board& board, int localZone, bool clockwise) {
    return Builder(board, localZone, clockwise).Build();
}

Models::Board MakeMockBoard(int corridorSize, const std::vector<std::vector<int>>& safes) {
    using Models::SquareType;
    Models::Board board;
    board.CorridorSize = corridorSize;
    board.TerritorySize = 2 * corridorSize + 2;
    board.HallPositionFromCorridor = 0;
    std::vector<SquareType> types{SquareType::HOME, SquareType::HALL};
    types.insert(types.end(), std::size_t(board.TerritorySize), SquareType::TERRITORY);
    types.insert(types.end(), std::size_t(board.CorridorSize), SquareType::CORRIDOR);
    types.push_back(SquareType::END);
    for (int zone = 0; zone < Zones; ++zone) {
        auto& squares = board.Squares.emplace_back(types.size());
        for (std::size_t i = 0; i < types.size(); ++i) {
            squares[i].SquareId = {zone, int(i)};
            squares[i].Type = types[i];
        }
        if (std::size_t(zone) >= safes.size()) continue;
        for (const int safe : safes[std::size_t(zone)])
            if (auto* square = board.Find({zone, safe})) square->Safe = true;
    }
    return board;
}

}  // namespace TandrelRudivirod::Domain::BoardGeneration
