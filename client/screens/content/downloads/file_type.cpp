/*
 * Gives engine::EnumValue the names and numbers of FileType as a plain table; the numbers are
 * literals, so a change to the enum has to be made here too.
 */
#include "client/screens/content/downloads/file_type.h"

namespace KestrowLib {

std::vector<engine::EnumValue> EnumNames(FileType*) {
    // Kinds already contain their flags: assetBundlePreload is 4096 + 128 + 16 + 8 = 4248.
    return {{"PriorityLow", 2},
            {"PriorityHigh", 4},
            {"PriorityVeryHigh", 8},
            {"PreloadOnly", 16},
            {"RetryOnce", 32},
            {"RetryTwice", 64},
            {"RetryAlways", 128},
            {"TimeOutShort", 256},
            {"TimeOutLong", 512},
            {"texture", 1152},
            {"textureLow", 1154},
            {"textureHigh", 1156},
            {"textureAvatar", 1154},
            {"textureVeryHigh", 1160},
            {"audioClip", 2048},
            {"assetBundle", 4232},
            {"assetBundlePreload", 4248},
            {"textFile", 8192}};
}

}  // namespace KestrowLib
