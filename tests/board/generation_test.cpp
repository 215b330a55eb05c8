#include <algorithm>
#include <map>

#include "engine/gfx/sprite_collection.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/event_call.h"
#include "tests/board/board_test.h"

namespace TandrelRudivirod::Domain::BoardGeneration {
namespace {

using GameFramework::GameMode;
using test_support::BoardStage;

class BoardLayoutTest : public test_support::BoardTest {};

/// To the square beside it, or across a corner.
constexpr float LongestStep = BoardLayout::SquareSize * 1.5f;

float Distance(const PieceLayout& a, const PieceLayout& b) { return (a.position - b.position).Length(); }

// Whoever sits at this device sees the own home at the lower left, and the way around the board without a gap.
TEST_F(BoardLayoutTest, FollowsTheWayOfThePawnsForEverySeat) {
    for (const GameMode mode : {GameMode::Rudivirod, GameMode::Ludo}) {
        const auto board = BoardStage(mode).Board();
        ASSERT_FALSE(BoardLayout::Check(*board));
        for (int localZone = -1; localZone < 4; ++localZone) {
            SCOPED_TRACE(std::to_string(int(mode)) + " seen by " + std::to_string(localZone));
            const auto layout = BoardLayout::Of(*board, localZone, mode == GameMode::Ludo);
            std::map<Models::SquareId, const PieceLayout*> pieces;
            for (const auto& piece : layout.pieces) ASSERT_TRUE(pieces.emplace(piece.square, &piece).second);

            float turned = 0;  // positive when the way goes counter-clockwise
            for (const auto& zone : board->Squares) {
                for (const auto& square : zone) {
                    ASSERT_TRUE(pieces.contains(square.SquareId)) << square.SquareId.ToString();
                    const PieceLayout& piece = *pieces[square.SquareId];
                    EXPECT_EQ(piece.isSafe, square.Safe);
                    for (const auto& next : square.NextSquares) {
                        const PieceLayout& after = *pieces[next];
                        if (square.Type == Models::SquareType::HOME) continue;
                        EXPECT_LT(Distance(piece, after), LongestStep) << square.SquareId.ToString();
                        if (next.ZonePosition > board->TerritorySize + 1) continue;
                        turned += piece.position.x * after.position.y - piece.position.y * after.position.x;
                    }
                }
            }
            EXPECT_EQ(turned < 0, mode == GameMode::Ludo);
            const engine::Vec2 ownHome = pieces[{localZone < 0 ? 0 : localZone, 0}]->position;
            EXPECT_TRUE(ownHome.x < 0 && ownHome.y < 0);
            for (int zone = 0; zone < 4; ++zone)
                for (int other = 0; other < 4; ++other)
                    EXPECT_LE(Distance(*pieces[{zone, 0}], *pieces[{zone, 1}]),
                              Distance(*pieces[{other, 0}], *pieces[{zone, 1}]));
        }
    }
}

TEST_F(BoardLayoutTest, RefusesBoardsThatItCannotDraw) {
    const auto sound = BoardStage().Board();
    const std::pair<const char*, void (*)(Models::Board&)> damages[] = {
        {"zones", [](Models::Board& board) { board.Zones = 5; }},
        {"no squares", [](Models::Board& board) { board.Squares.clear(); }},
        {"a short zone", [](Models::Board& board) { board.Squares[2].pop_back(); }},
        {"territory", [](Models::Board& board) { board.TerritorySize = 14; }},
        {"corridor", [](Models::Board& board) { board.CorridorSize = 1'000'000; }},
        {"hall", [](Models::Board& board) { board.HallPositionFromCorridor = 7; }},
        {"hall below zero", [](Models::Board& board) { board.HallPositionFromCorridor = -1; }},
    };
    for (const auto& [name, damage] : damages) {
        Models::Board board = *sound;
        damage(board);
        EXPECT_TRUE(BoardLayout::Check(board)) << name;
    }
}

TEST_F(BoardLayoutTest, ABoardCanBeLookedAtWithoutAServer) {
    const Models::Board board = MakeMockBoard(5, {{}, {3, 99}});
    EXPECT_FALSE(BoardLayout::Check(board));
    EXPECT_TRUE(board.Find({1, 3})->Safe);
    EXPECT_FALSE(board.Find({0, 3})->Safe);
}

TEST_F(BoardLayoutTest, TheMatchIsLeftWhenItsBoardCannotBeDrawn) {
    BoardStage stage;
    auto& generator = engine::SceneObject::Create("Board").Add<Presentation::BoardGenerator>();
    app.Step();
    const auto board = stage.Board();
    board->Squares[3].resize(2);
    stage.Get<Providers::IBoardProvider>().OnBoardReceived(board);
    EXPECT_TRUE(generator.Pieces().empty());
    EXPECT_EQ(stage.exit->count, 1);
    EXPECT_EQ(app.errors.size(), 1u);
    stage.SendBoard();
    EXPECT_EQ(generator.Pieces().size(), 4 * 26u);
}

TEST_F(BoardLayoutTest, TheBoardIsTurnedWhenTheSeatsAreToldLate) {
    BoardStage stage(GameMode::Rudivirod, -1);
    auto& generator = PutUp(stage);
    const auto& positions = stage.Get<Board::ISquarePositionProvider>();
    for (const int zone : {-1, 2, 1}) {
        stage.seats->localZone = zone;
        stage.Publish(Signals::RoomVars::PlayerStatusChangedSignal());
        const engine::Vec3 home = positions.GetBoardPiece({zone < 0 ? 0 : 2, 0})->GetMainPosition();
        EXPECT_TRUE(home.x < 0 && home.y < 0) << "once it is known, it stays as it is";
        EXPECT_EQ(generator.Pieces().size(), 4 * 26u);
    }
}

// In Ludo also on the halls. In Rudivirod a pawn that leaves home makes room there.
TEST_F(BoardLayoutTest, StarsAreWhereNobodyIsCaptured) {
    for (const auto& [mode, stars] : {std::pair(GameMode::Rudivirod, 8), {GameMode::Ludo, 12}}) {
        const BoardStage stage(mode);
        const auto hasStar = [](const auto& piece) { return piece->Object().FindChild("square_star") != nullptr; };
        EXPECT_EQ(std::ranges::count_if(PutUp(stage).Pieces(), hasStar), stars);
        app->Scenes().Clear();
    }
}

TEST_F(BoardLayoutTest, AnEventPutsTheBoardIntoOtherPictures) {
    const BoardStage stage;
    auto& generator = PutUp(stage);
    const auto picture = std::make_shared<const engine::Sprite>();
    const auto atlas = std::make_shared<engine::SpriteCollection>("winter", engine::SpriteCollection::Sprites{picture});
    engine::TypeOf<Presentation::BoardGenerator>().FindMember("atlas")->write(&generator, &atlas);
    engine::EventCall{.target = &generator.Object(), .member = "changeAtlas"}();
    for (const auto* part : generator.Object().GetAllInTree<engine::SpriteRenderer>(true))
        EXPECT_EQ(part->Sprite(), picture) << part->Object().Name();
}

}  // namespace
}  // namespace TandrelRudivirod::Domain::BoardGeneration
