/*
 * Gives screens one plain function for each shared effect, so they need neither the shouter nor
 * its keys. Each call goes to whichever IShouter is current at that moment, and the random ones
 * first pick a key from a small array. The coin loop is the one sound here that must be ended by a
 * call of its own.
 */
#pragma once

#include <array>

#include "client/base/core/neighbours/i_shouter.h"
#include "engine/app/application.h"

/// The effects that many screens share, each by its own name.
namespace KestrowLib::CommonSFX {

inline void Play(CommonShouterKeys key) { IShouter::Current().Shout(key); }

inline constexpr std::array randomBoxShakeShouts{CommonShouterKeys::BoxShake01, CommonShouterKeys::BoxShake02};
inline constexpr std::array randomBoxJumpShouts{CommonShouterKeys::BoxJump01, CommonShouterKeys::BoxJump02};
inline constexpr std::array randomFruitBounceShouts{CommonShouterKeys::FruitBounce01, CommonShouterKeys::FruitBounce02};

// Count is deduced from the array, so a variant added to a list above is drawn without a change
// here. The index has to lie from 0 to Count - 1: 0 or 1 for the present pairs. An empty array has
// no valid index and mustn't be passed.
template <std::size_t Count>
CommonShouterKeys GetRandomKey(const std::array<CommonShouterKeys, Count>& keys) {
    return keys[std::size_t(engine::Application::Current().Random().Below(int(Count)))];
}

inline void PlayQuizSuccess() { Play(CommonShouterKeys::QuizSuccess); }
inline void PlayQuizFailure() { Play(CommonShouterKeys::QuizFailure); }
inline void PlaySwish05() { Play(CommonShouterKeys::Swish05); }
inline void PlaySwish08() { Play(CommonShouterKeys::Swish08); }
inline void PlayXPoints() { Play(CommonShouterKeys::XPoints); }
inline void PlayBright01() { Play(CommonShouterKeys::Bright01); }
inline void PlayBright02() { Play(CommonShouterKeys::Bright02); }
inline void PlayGiftLanding() { Play(CommonShouterKeys::GiftLanding); }
inline void PlaySwishFX() { Play(CommonShouterKeys::SwishFX); }
inline void PlayOpenEgg() { Play(CommonShouterKeys::OpenEgg); }
inline void PlayGoldenEnhancer() { Play(CommonShouterKeys::GoldenEnhancer); }
inline void PlayCandyPopup() { Play(CommonShouterKeys::CandyPopup); }
inline void PlayRandomBoxShake() { Play(GetRandomKey(randomBoxShakeShouts)); }
inline void PlayRandomBoxJump() { Play(GetRandomKey(randomBoxJumpShouts)); }
inline void PlayRandomFruitBounce() { Play(GetRandomKey(randomFruitBounceShouts)); }
// Goes on until StopCoinsLoop is called with the same key, so each start needs its stop.
inline void PlayCoinsLoop() { IShouter::Current().ShoutLoop(CommonShouterKeys::CoinsLoop); }
inline void StopCoinsLoop() { IShouter::Current().StopShoutLoop(CommonShouterKeys::CoinsLoop); }

}  // namespace KestrowLib::CommonSFX
