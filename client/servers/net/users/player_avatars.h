#pragma once

#include <cstdint>

namespace KestrowLib {

/// The player has another picture now: it is fetched anew where it is shown next. Nothing happens while nobody has said
/// where the pictures are.
void SearchAndRefreshAvatars(std::int64_t kestrowId);

}  // namespace KestrowLib
