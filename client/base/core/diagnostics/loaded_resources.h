#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/types/type.h"

namespace KestrowLib {

enum class ResourceType : int { Texture, AudioClip, Unknown };
std::vector<engine::EnumValue> EnumNames(ResourceType*);

/// A picture or a sound in memory, for the admin screens.
struct ResourceObject {
    std::string Name;
    std::int64_t Size = 0;  ///< bytes
    std::string HumanReadableSize;
    std::string ResourceInfo;
    ResourceType Type = ResourceType::Unknown;

    std::string ToString() const;
};

struct LoadedResources {
    std::vector<ResourceObject> resources;  ///< the smallest first
    std::int64_t totalSize = 0;
    ResourceType type;
};

/// What is loaded now of each of these kinds.
std::vector<LoadedResources> GetLoadedResources(const std::vector<ResourceType>& types);

}  // namespace KestrowLib
