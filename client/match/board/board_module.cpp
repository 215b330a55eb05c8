#include "client/match/board/board_module.h"

#include "client/base/core/ioc/bucket.h"
#include "client/match/board/input/board_input.h"
#include "client/match/board/messages/board_messages_service.h"
#include "client/match/board/pieces/pawn_elements_provider.h"
#include "client/match/board/positions/square_position_provider.h"

namespace TandrelRudivirod::Domain::GameFramework {

void BoardModule::Describe(engine::ClassBuilder<BoardModule>& type) { type.Base<MatchModule>(); }

void BoardModule::AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode) {
    services.Add<Board::ISquarePositionProvider, Board::SquarePositionProvider>()
        .Add<Providers::IPawnElementsProvider, Providers::PawnElementsProvider>()
        .Add<Presentation::IBoardInput, Presentation::BoardInput>()
        .Add<Systems::BoardMessages::IBoardMessagesService, Systems::BoardMessages::BoardMessagesService>();
}

}  // namespace TandrelRudivirod::Domain::GameFramework
