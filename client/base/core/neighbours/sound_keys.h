#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

#include "client/base/core/extensions/misc_ext.h"

// The names of all sounds. Their numbers are stored in data. Which clips belong to them say the sound banks.

namespace KestrowLib {

#define KW_SHOUTER_KEYS                                                                                             \
    BackgroundMusic, BackgroundMusicGame, BackgroundMusicEntry, BackgroundDoubleOrNothing, BackgroundMusicEpic,     \
        Welcome, WelcomeGame, ButtonClick, ButtonClose, ButtonCloseAlt, RollUp, RollDown, CoinsAdded, CreditsAdded, \
        ExpAdded, QuizSuccess, QuizFailure, Swish05, Swish08, XPoints, Bright01, Bright02, GiftLanding, SwishFX,    \
        BoxShake01, BoxShake02, OpenEgg, BoxJump01, BoxJump02, GoldenEnhancer, FruitBounce01, FruitBounce02,        \
        CandyPopup, CoinsLoop

/// The sounds that every game of the family has.
enum class CommonShouterKeys { KW_SHOUTER_KEYS };

/// Sounds without a meaning of their own, for animations to choose from.
enum class CommonSFXKeys {
    SFX_001,  ///< and so on
    SFX_030 = 29,
};
/// One for each way in which something can fill up.
enum class ProgressSFXKeys {
    PROGRESS_001,  ///< and so on
    PROGRESS_030 = 29,
};

std::vector<engine::EnumValue> EnumNames(CommonShouterKeys*);
std::vector<engine::EnumValue> EnumNames(CommonSFXKeys*);
std::vector<engine::EnumValue> EnumNames(ProgressSFXKeys*);

/// Names a sound: by one of these values, or by a text as it stands in data, where case doesn't matter.
class ShoutKey {
public:
    template <engine::NamedEnum Key>
    ShoutKey(Key key) : text_(Extensions::MiscExt::Name(key)) {}
    ShoutKey(std::string text) : text_(std::move(text)) {}
    ShoutKey(const char* text) : text_(text) {}

    /// "kestrowlib.commonshouterkeys.buttonclick", or the text as it was written.
    const std::string& Text() const { return text_; }
    /// As sounds are kept under it.
    std::string Lower() const;

private:
    std::string text_;
};

}  // namespace KestrowLib
