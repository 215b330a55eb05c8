/*
 * Supplies the names and numbers of the sound enums, and the lower-case form of a key.
 */
#include "client/base/core/neighbours/sound_keys.h"

#include <cstdio>

#include "engine/culture/culture.h"

namespace KestrowLib {
namespace {

/// "SFX_001" and so on.
std::vector<engine::EnumValue> NumberedNames(const char* format, int count) {
    std::vector<engine::EnumValue> names;
    for (int i = 0; i < count; ++i) {
        char name[32];
        // Names count from 1 but values from 0: i = 0 gives "SFX_001", i = 29 gives "SFX_030", as
        // in the enum.
        std::snprintf(name, sizeof name, format, i + 1);
        names.push_back({name, i});
    }
    return names;
}

}  // namespace

// The invariant culture keeps the result independent of the player's language.
std::string ShoutKey::Lower() const { return engine::Culture::Invariant().ToLower(text_); }

std::vector<engine::EnumValue> EnumNames(CommonShouterKeys*) { return NAMES_OF_LIST(KW_SHOUTER_KEYS); }
std::vector<engine::EnumValue> EnumNames(CommonSFXKeys*) { return NumberedNames("SFX_%03d", 30); }
std::vector<engine::EnumValue> EnumNames(ProgressSFXKeys*) { return NumberedNames("PROGRESS_%03d", 30); }

}  // namespace KestrowLib
