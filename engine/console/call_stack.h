#pragma once

#include <string>

namespace engine {

/// The calls that led here on one line, innermost first: "Pawn::Move < Board::Step < main". Where the program carries
/// no names, the place in its file ("game+0x1a2b") that addr2line turns into one. With `from`, a return address, the
/// calls below that place are left out.
std::string CurrentStackText(const void* from = nullptr);

}  // namespace engine
