#pragma once

#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/board/pets/home_piece.h"
#include "client/match/board/pieces/board_items_ordering_service.h"
#include "client/match/board/pieces/board_piece.h"
#include "client/match/board/positions/square_position_provider.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/model/providers/board_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/turn/signals/turn_signals.h"

namespace engine {
class SpriteCollection;
}

namespace TandrelRudivirod::Presentation {

/// Draws the server's board below its own object, turned so that the local player's home lies at the lower left, and
/// keeps the pawns of each square in order.
class BoardGenerator : public Actor {
public:
    static void Describe(ClassBuilder<BoardGenerator>& type);

    const std::vector<Ref<BoardPiece>>& Pieces() const { return pieces_; }
    /// Shows the board in the atlas's pictures of the same names. For events of the scene.
    void ChangeAtlas();

protected:
    void OnStart() override;
    void OnDie() override;

private:
    using PieceLayout = Domain::BoardGeneration::PieceLayout;

    void OnBoard(const Domain::Signals::RoomVars::BoardChangeSignal&) { Build(); }
    void OnSeats(const Domain::Signals::RoomVars::PlayerStatusChangedSignal&);
    void Build();
    void Draw(const Domain::Models::Board& board, bool isClockwise);
    void DrawFrame(const Domain::BoardGeneration::BoardLayout& layout);
    void DrawPiece(const PieceLayout& layout, const Domain::BoardGeneration::BoardLayout& board);
    void DrawMark(BoardPiece& piece, const PieceLayout& layout);
    engine::SpriteRenderer& AddSprite(SceneObject& parent, const std::string& sprite, int order,
                                      engine::Vec2 place = {}, float scale = 1);
    std::unique_ptr<PawnsDistributor> MakeDistributor(const PieceLayout& layout) const;

    void OnEnterMovement(const Domain::Signals::Game::EnterMovementSignal& signal);
    void OnFinishedMovement(const Domain::Signals::Game::FinishedMovementSignal& signal);
    void OnPlacePawn(const Domain::Signals::Game::PlacePawnSignal& signal);

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Providers::IBoardProvider> board_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    ServiceBridge<Domain::Providers::IPawnElementsProvider> pawns_;
    ServiceBridge<Domain::Board::ISquarePositionProvider> positions_;
    ServiceBridge<Domain::GameFramework::IGameModeLoader> modes_;
    ServiceBridge<IBoardItemsOrderingService> order_;
    ServiceBridge<Domain::Requests::IExitGameRequest> exit_;

    std::shared_ptr<const Domain::TintData::PlayersColorsDefinition> colors_;
    std::shared_ptr<const Domain::TintData::BoardColorsDefinition> boardColors_;
    std::shared_ptr<const BoardPetsDefinition> pets_;  ///< that can live in the homes
    std::shared_ptr<engine::SpriteCollection> atlas_;  ///< for ChangeAtlas
    float width_ = 684;                                ///< of the squares together, on the screen
    int localZone_ = -1;

    // A board without a server, to look at.
    bool useMockup_ = false;
    bool useClockwise_ = false;
    int corridorSquaresNumber_ = 5;
    std::vector<std::vector<int>> zoneSafes_;  ///< the positions of the safe squares, by zone
    std::vector<Ref<BoardPiece>> pieces_;
};

}  // namespace TandrelRudivirod::Presentation
