#include "client/board/register_types.h"

#include "client/board/board_module.h"
#include "client/board/feedback/board_feedback.h"
#include "client/board/generation/board_generator.h"
#include "client/board/input/board_touch.h"

void RegisterBoardTypes() {
    using namespace TandrelRudivirod::Presentation;
    auto& types = engine::TypeRegistry::Instance();
    types.Add(engine::TypeOf<BoardFeedback>());
    types.Add(engine::TypeOf<BoardGenerator>());
    types.Add(engine::TypeOf<BoardPiece>());
    types.Add(engine::TypeOf<BoardTouch>());
    types.Add(engine::TypeOf<MovementIndicator>());
    types.Add(engine::TypeOf<TandrelRudivirod::Domain::GameFramework::BoardModule>());
}
