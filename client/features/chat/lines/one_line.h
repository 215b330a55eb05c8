#pragma once

#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// Shows as much of the text as fits into one line of the label's width, with "…" where it is cut.
void ShowInOneLine(engine::TextRenderer& label, const std::string& text);

}  // namespace KestrowLib
