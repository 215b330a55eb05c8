#pragma once

#include <cstddef>
#include <string>

namespace engine {

/// The calls that led here on one line, innermost first: "Pawn::Move < Board::Step < main". Where the program carries
/// no names, the place in its file ("game+0x1a2b") that addr2line turns into one. With `from`, a return address, the
/// calls below that place are left out. Each call takes its time: `most` of them are named.
std::string CurrentStackText(const void* from = nullptr, std::size_t most = 12);

}  // namespace engine
