#pragma once

#include "engine/math/rect.h"

namespace engine {

/// Tells the system where on the screen the player writes, in pixels from the lower left: phones keep that place above
/// their keyboard, others put the words that they suggest beside it. Before the keyboard is asked for.
void TellTextArea(const Rect& area);

}  // namespace engine
