#include "client/match/ui/game_pause_handler.h"

namespace TandrelRudivirod::Presentation::Helpers {

void GamePauseHandler::Describe(ClassBuilder<GamePauseHandler>& type) {
    type.Base<Actor>().Inject(&GamePauseHandler::signals_);
}

}  // namespace TandrelRudivirod::Presentation::Helpers
