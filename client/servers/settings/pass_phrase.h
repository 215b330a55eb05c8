#pragma once

#include <string>

#include "engine/files/files.h"

namespace KestrowLib {

/// The secret that stored values are enciphered with.
struct PassPhrase {
    std::string text;
    /// Why it holds for this run only: then nothing that was enciphered with it may be stored.
    engine::FileProblem problem;
};

/// A release build brings it as the packaged file "settings/pass_phrase.txt", which is never kept with the sources; all
/// builds that have to read the same files need the same one. A development build without it makes one for this device,
/// in a file that only its owner can read. Throws an engine::EngineException when a release build has none.
PassPhrase LoadPassPhrase();

/// Writes one that could not be kept before, unless there is another one by now. Answers why it still isn't kept.
engine::FileProblem KeepPassPhrase(const std::string& passPhrase);

}  // namespace KestrowLib
