#pragma once

#include <string>

namespace KestrowLib {

/// The secret that stored values are enciphered with. A release build brings it as the packaged file
/// "settings/pass_phrase.txt", which is never kept with the sources; all builds that have to read the same files need
/// the same one. A development build without it makes one for this device, in a file that only its owner can read.
/// Throws an engine::EngineException when there is none.
std::string LoadPassPhrase();

}  // namespace KestrowLib
