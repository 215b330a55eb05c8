#include "client/match/board/generation/board_generator.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/match/board/pets/board_pet_receiver.h"
#include "client/match/board/pieces/sprite_texture_swapper.h"
#include "client/match/ui/seat_look.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {

using Domain::BoardGeneration::BoardLayout;
using Domain::BoardGeneration::PieceType;
namespace Game = Domain::Signals::Game;

namespace {

/// From back to front, all behind the pawns.
enum Order { Shadow, Border, Base, Mark, Highlight, Bridge };

/// Where the four pawns of a home stand, from its middle, on the larger board; from back to front.
constexpr engine::Vec2 HomeSpots[] = {{-45, 12}, {45, 12}, {-45, -56}, {45, -56}};

}  // namespace

void BoardGenerator::Describe(ClassBuilder<BoardGenerator>& type) {
    type.Base<Actor>()
        .Inject(&BoardGenerator::signals_)
        .Inject(&BoardGenerator::board_)
        .Inject(&BoardGenerator::seats_)
        .Inject(&BoardGenerator::pawns_)
        .Inject(&BoardGenerator::positions_)
        .Inject(&BoardGenerator::modes_)
        .Inject(&BoardGenerator::order_)
        .Inject(&BoardGenerator::exit_)
        .Field("width", &BoardGenerator::width_)
        .Field("colorDefinition", &BoardGenerator::colors_)
        .Field("boardColorsDefinition", &BoardGenerator::boardColors_)
        .Field("petsDefinition", &BoardGenerator::pets_)
        .Field("atlas", &BoardGenerator::atlas_)
        .Field("useMockup", &BoardGenerator::useMockup_)
        .Field("useClockwise", &BoardGenerator::useClockwise_)
        .Field("corridorSquaresNumber", &BoardGenerator::corridorSquaresNumber_)
        .Field("zoneSafes", &BoardGenerator::zoneSafes_)
        .Operation("changeAtlas", &BoardGenerator::ChangeAtlas);
}

void BoardGenerator::OnDie() {
    if (order_.HasService()) order_->CleanOrderedItems();
    Actor::OnDie();
}

void BoardGenerator::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&BoardGenerator::OnEnterMovement>(this);
    signals_->Subscribe<&BoardGenerator::OnFinishedMovement>(this);
    signals_->Subscribe<&BoardGenerator::OnPlacePawn>(this);
    if (useMockup_)
        return Draw(Domain::BoardGeneration::MakeMockBoard(corridorSquaresNumber_, zoneSafes_), useClockwise_);
    signals_->Subscribe<&BoardGenerator::OnSeats>(this);
    if (!board_->Board()) {
        RudivirodLogger::Rudivirod().Warning()("Alert! Could not get board data from server.");
        signals_->Subscribe<&BoardGenerator::OnBoard>(this);
    }
    Build();
}

/// The board may have come before the news of who sits where: then it is turned, while no pawn stands on it yet.
void BoardGenerator::OnSeats(const Domain::Signals::RoomVars::PlayerStatusChangedSignal&) {
    if (pieces_.empty() || localZone_ >= 0 || seats_->GetLocalPlayerZone() < 0) return;
    if (std::any_of(pieces_.begin(), pieces_.end(), [](const auto& piece) { return piece->Pawns().Count() > 0; }))
        return;
    pieces_.clear();
    while (!Object().Children().empty()) Object().Children().back()->DestroyNow();
    Build();
}

void BoardGenerator::Build() {
    const auto board = board_->Board();
    if (!board || !pieces_.empty()) return;
    if (const auto problem = BoardLayout::Check(*board)) {
        RudivirodLogger::Rudivirod().Error()("The board can't be drawn: {0}", *problem);
        exit_->SendAsync(false);
        return;
    }
    localZone_ = seats_->GetLocalPlayerZone();
    Draw(*board, modes_->SelectedGameMode() == Domain::GameFramework::GameMode::Ludo);
}

void BoardGenerator::Draw(const Domain::Models::Board& board, bool isClockwise) {
    const BoardLayout layout = BoardLayout::Of(board, localZone_, isClockwise);
    const float scale = width_ / (2 * layout.halfSize);
    Transform().SetLocalScale({scale, scale, 1});
    DrawFrame(layout);
    for (const auto& piece : layout.pieces) DrawPiece(piece, layout);

    std::vector<BoardPiece*> drawn;
    for (const auto& piece : pieces_) drawn.push_back(piece.Get());
    positions_->AddSettings(drawn);
}

engine::SpriteRenderer& BoardGenerator::AddSprite(SceneObject& parent, const std::string& sprite, int order,
                                                  engine::Vec2 place, float scale) {
    SceneObject& object = SceneObject::Create(sprite, parent);
    object.Transform().SetLocalPosition(place);
    object.Transform().SetLocalScale({scale, scale, 1});
    object.Transform().SetWorldRotation({});  // marks stay upright however the board is turned
    auto& renderer = object.Add<engine::SpriteRenderer>();
    renderer.SetSortingOrder(order);
    renderer.SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(sprite));
    return renderer;
}

void BoardGenerator::DrawFrame(const BoardLayout& layout) {
    const float size = 2 * layout.halfSize;
    auto& shadow = AddSprite(Object(), "shadow_card", Shadow, {0, -8});
    shadow.SetMode(engine::SpriteMode::Sliced);
    shadow.SetSize({size + 56, size + 56});
    auto& frame = AddSprite(Object(), "board_frame", Border, {0, -4});
    frame.SetMode(engine::SpriteMode::Sliced);
    frame.SetSize({size + 16, size + 24});
}

void BoardGenerator::DrawPiece(const PieceLayout& layout, const BoardLayout& board) {
    const std::string seat = SeatLook::Of(layout.square.Zone).name;
    SceneObject& object = SceneObject::Create(
        "Cell [" + std::to_string(layout.square.Zone) + ", [" + std::to_string(layout.square.ZonePosition) + "]",
        Object());
    object.Transform().SetLocalPosition(layout.position);

    engine::SpriteRenderer* highlight = nullptr;
    engine::SpriteRenderer* bridge = nullptr;
    switch (layout.type) {
        case PieceType::Home:
            AddSprite(object, "home_" + seat, Base, {}, board.homeSize / (8 * BoardLayout::SquareSize));
            object.Add<HomePiece>().Build(layout.square.Zone, pets_, board.homeSize);
            object.Add<BoardPetReceiver>();
            break;
        case PieceType::Goal:
            AddSprite(object, "goal_" + seat, Base).Transform().SetAngle(layout.angle);
            if (layout.square.Zone == 0) AddSprite(Object(), "goal_centre", Mark);
            break;
        case PieceType::Corridor:
            AddSprite(object, "square_" + seat, Base);
            break;
        case PieceType::Square:
            AddSprite(object, layout.isHall ? "square_" + seat + "_pale" : "square", Base);
            break;
    }
    auto& piece = object.Add<BoardPiece>();
    if (layout.type == PieceType::Square) DrawMark(piece, layout);
    if (layout.type != PieceType::Home) {
        highlight = &AddSprite(object, "square_target", Highlight);
        highlight->SetAlpha(0);
    }
    if (layout.type == PieceType::Square) {
        bridge = &AddSprite(object, "square_bridge", Bridge);
        bridge->SetAlpha(0);
    }
    piece.Build(layout, MakeDistributor(layout), highlight, bridge);
    pieces_.push_back(&piece);
}

void BoardGenerator::DrawMark(BoardPiece& piece, const PieceLayout& layout) {
    BoardTintableObject::TintableSprites star, digits;
    if (layout.isHall) {
        // In Rudivirod a star would promise too much: a pawn that leaves home makes room on its full hall.
        const bool hasStar = layout.isSafe && modes_->SelectedGameMode() == Domain::GameFramework::GameMode::Ludo;
        if (hasStar) star = {&AddSprite(piece.Object(), "square_star", Mark, {}, 1.4f)};
        auto& emblem = AddSprite(piece.Object(), "emblem_" + SeatLook::Of(layout.square.Zone).name, Mark);
        const float size = hasStar ? 14 : 20;
        emblem.SetSize({size, size});
        piece.PerPlayerTintableSprites = {{&emblem}};
    } else if (layout.isSafe) {
        star = {&AddSprite(piece.Object(), "square_star", Mark)};
    } else {
        constexpr float DigitWidth = 8;
        const std::string number = std::to_string(layout.number);
        for (std::size_t i = 0; i < number.size(); ++i) {
            const float x = DigitWidth * (float(i) - float(number.size() - 1) / 2);
            digits.push_back(&AddSprite(piece.Object(), std::string("digit_") + number[i], Mark, {x, 0}));
        }
    }
    piece.PerBoardTintableSprites = {star, digits};
    if (colors_) piece.SetPlayerColor(layout.square.Zone, colors_->tintColors);
    if (boardColors_) piece.SetBoardColor(boardColors_->TintColors, layout.number % 2 == 1);
}

std::unique_ptr<PawnsDistributor> BoardGenerator::MakeDistributor(const PieceLayout& layout) const {
    const engine::Vec2 middle = Transform().TransformPoint(layout.position).Xy();
    const float scale = Transform().WorldScale().x;
    PawnsDistribution how;
    if (layout.type == PieceType::Home) {
        const float spread = modes_->SelectedGameMode() == Domain::GameFramework::GameMode::Ludo ? 0.75f : 1;
        how.area = engine::Rect::FromCenter(middle, {90 * scale, 60 * scale});
        how.customPositionsGroups.resize(1);
        // On the smaller board the rows stand farther apart than their spots: nobody hides another one's face.
        const float apart = spread < 1 ? 7.f : 0.f;
        for (const engine::Vec2 spot : HomeSpots) {
            const engine::Vec2 place = spot * spread + engine::Vec2{0, spot.y > 0 ? apart : -apart};
            how.customPositionsGroups[0].customPositions.push_back(middle + place * scale);
        }
        how.customLayer = how.inverseOrder = true;
        how.stackSamePlayerFrom = 0;
    } else if (layout.type == PieceType::Goal) {
        // Along the edge of the board's middle there is room for all of them.
        const bool isUpright = std::abs(middle.x - Transform().Position().x) > 1;
        const engine::Vec2 size = isUpright ? engine::Vec2{20, 84} : engine::Vec2{92, 20};
        how.area = engine::Rect::FromCenter(middle - engine::Vec2{0, 12 * scale}, size * scale);
        how.stackSamePlayerFrom = 0;
    } else {
        // A pawn's foot stands a little below the middle of its square. Two stand side by side.
        const float length = BoardLayout::SquareSize * scale;
        how.area = engine::Rect::FromCenter(middle - engine::Vec2{0, 10 * scale}, {length * 1.1f, length * 0.5f});
    }
    return std::make_unique<PawnsDistributor>(std::move(how));
}

void BoardGenerator::ChangeAtlas() {
    if (atlas_) Domain::BoardCustomizator::SpriteTextureSwapper::SwapSpriteTextureOnChildren(Object(), *atlas_);
}

void BoardGenerator::OnEnterMovement(const Game::EnterMovementSignal& signal) {
    BoardPiece* from = positions_->GetBoardPiece(signal.FromSquare);
    const engine::Transform* pawn = pawns_->GetTransform(signal.Pawn);
    if (!from || !from->Pawns().Contains(pawn)) return;
    from->Pawns().RemovePawn(pawn);
    // At home everybody has a place of their own.
    if (!signal.Teleport) from->Pawns().Redistribute(order_.Service());
}

void BoardGenerator::OnFinishedMovement(const Game::FinishedMovementSignal& signal) {
    if (signal.HasKill || !signal.Movement) return;
    BoardPiece* to = positions_->GetBoardPiece(signal.Movement->ToSquare.SquareId);
    const auto* elements = pawns_->GetElements(signal.Pawn.PawnId);
    if (!to || !elements) return;
    to->Pawns().AddPawn(*elements);
    to->Pawns().Redistribute(order_.Service());
}

void BoardGenerator::OnPlacePawn(const Game::PlacePawnSignal& signal) {
    const auto* elements = pawns_->GetElements(signal.PawnId);
    if (!elements) return;
    BoardPiece* place = positions_->GetBoardPiece(signal.SquareId);
    for (const auto& piece : pieces_) {
        if (!piece || piece == place || !piece->Pawns().Contains(elements->PawnTransform.Get())) continue;
        piece->Pawns().RemovePawn(elements->PawnTransform.Get());
        piece->Pawns().Redistribute(order_.Service());
    }
    if (!place) return;
    place->Pawns().AddPawn(*elements);
    place->Pawns().Redistribute(order_.Service());
}

}  // namespace TandrelRudivirod::Presentation
