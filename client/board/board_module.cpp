/*
 * Registers four board services with the container, each under the interface by which others ask
 * for it, so that callers needn't know the classes behind them. The game mode has no name here and
 * no influence: each mode gets the same four.
 */
#include "client/board/board_module.h"

#include "client/board/input/board_input.h"
#include "client/board/messages/board_messages_service.h"
#include "client/board/pieces/pawn_elements_provider.h"
#include "client/board/positions/square_position_provider.h"
#include "client/core/ioc/bucket.h"

namespace TandrelRudivirod::Domain::GameFramework {

void BoardModule::AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode) {
    services.Add<Board::ISquarePositionProvider, Board::SquarePositionProvider>()
        .Add<Providers::IPawnElementsProvider, Providers::PawnElementsProvider>()
        .Add<Presentation::IBoardInput, Presentation::BoardInput>()
        .Add<Systems::BoardMessages::IBoardMessagesService, Systems::BoardMessages::BoardMessagesService>();
}

}  // namespace TandrelRudivirod::Domain::GameFramework
