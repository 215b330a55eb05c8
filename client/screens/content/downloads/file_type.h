#pragma once

#include <cstdint>
#include <vector>

#include "engine/types/type.h"

namespace KestrowLib {

/// What a download is, how urgent, and how often it is tried. Values combine.
enum class FileType : std::int32_t {
    None = 0,
    PriorityLow = 2,
    PriorityHigh = 4,
    PriorityVeryHigh = 8,
    PreloadOnly = 16,  ///< fetches the file and makes nothing of it yet
    RetryOnce = 32,    ///< one try in all
    RetryTwice = 64,   ///< two in all
    RetryAlways = 128,
    TimeOutShort = 256,
    TimeOutLong = 512,

    texture = 1152,
    textureLow = 1154,
    textureAvatar = textureLow,
    textureHigh = 1156,
    textureVeryHigh = 1160,
    audioClip = 2048,
    assetBundle = 4232,
    assetBundlePreload = 4248,
    textFile = 8192,
};

std::vector<engine::EnumValue> EnumNames(FileType*);

/// How long the copy on the device counts, and whether the content also stays in memory. Values combine.
enum class CacheType : std::int32_t {
    None = 1,
    ApplicationLifeTime = 2,  ///< until the next start
    SceneLifeTime = 4,        ///< while the scene of the download is on
    ExpireTime = 8,           ///< for so many seconds after its last use: the cache value
    Version = 16,             ///< until the next version of the game
    InMemory = 32,
    ApplicationLifeTimeMem = 34,
    SceneLifeTimeMem = 36,
    ExpireTimeMem = 40,
    VersionMem = 48,
};
inline auto EnumNames(CacheType*) {
    return std::vector<engine::EnumValue>{
        {"None", 1},           {"ApplicationLifeTime", 2}, {"SceneLifeTime", 4},           {"ExpireTime", 8},
        {"Version", 16},       {"InMemory", 32},           {"ApplicationLifeTimeMem", 34}, {"SceneLifeTimeMem", 36},
        {"ExpireTimeMem", 40}, {"VersionMem", 48}};
}

constexpr FileType operator|(FileType a, FileType b) { return FileType(std::int32_t(a) | std::int32_t(b)); }
constexpr CacheType operator|(CacheType a, CacheType b) { return CacheType(std::int32_t(a) | std::int32_t(b)); }

/// It has all bits of the flags.
constexpr bool IsFileType(FileType type, FileType flags) {
    return (std::int32_t(type) & std::int32_t(flags)) == std::int32_t(flags);
}
constexpr bool IsCacheType(CacheType type, CacheType flags) {
    return (std::int32_t(type) & std::int32_t(flags)) == std::int32_t(flags);
}

}  // namespace KestrowLib
