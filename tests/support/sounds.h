#pragma once

#include <algorithm>
#include <string_view>

#include "client/screens/fx/sound/audio_manager.h"

namespace test_support {

/// Sounds lie on the audio manager's object while they play.
inline bool IsHeard(std::string_view clip) {
    const auto sources = KestrowLib::AudioManager::Instance()->Object().GetAll<engine::AudioSource>();
    return std::ranges::any_of(
        sources, [clip](const auto* source) { return source->IsPlaying() && source->Clip()->Name() == clip; });
}

}  // namespace test_support
