#include "client/match/board/input/board_touch.h"

namespace TandrelRudivirod::Presentation {

void BoardTouch::Describe(ClassBuilder<BoardTouch>& type) { type.Base<Actor>().Inject(&BoardTouch::input_); }

}  // namespace TandrelRudivirod::Presentation
