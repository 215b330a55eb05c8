/*
 * Without an override, the detail level follows from what ScreenUtils resolves.
 */
#include "client/base/core/neighbours/i_sprite_toolkit.h"

#include "client/base/util/engine/screen_utils.h"

namespace KestrowLib {

std::string ISpriteToolkit::CurrentPlatform() const { return ScreenUtils::ResolveScreenSpritePlatform(); }

}  // namespace KestrowLib
