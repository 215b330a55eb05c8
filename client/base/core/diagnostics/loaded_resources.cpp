/*
 * Takes stock of the textures and sounds in memory. GetLoadedResources() walks the engine's
 * objects of each requested kind, turns them into records with the Describe() overload for their
 * type, then sorts and sums each group. The records hold copies of names and numbers, so they
 * don't follow later changes.
 */
#include "client/base/core/diagnostics/loaded_resources.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/extensions/misc_ext.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_decoder.h"
#include "engine/gfx/texture.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;

ResourceObject Describe(const engine::Texture& texture) {
    const char* format = texture.Format() == engine::TextureFormat::Color ? "Color" : "Distance";
    return {.Name = texture.Name(),
            .Size = std::int64_t(texture.Bytes()),
            .HumanReadableSize = Extensions::MiscExt::ToHumanReadableSize(std::int64_t(texture.Bytes())),
            .ResourceInfo = Fmt("w:{0} h:{1} f:{2}", texture.Width(), texture.Height(), format),
            .Type = ResourceType::Texture};
}

/// As large as it would be unpacked.
ResourceObject Describe(const engine::AudioClip& sound) {
    const std::int64_t size = std::llround(sound.Length() * engine::MixRate) * std::int64_t(sizeof(std::int16_t));
    return {.Name = sound.Name(),
            .Size = size,
            .HumanReadableSize = Extensions::MiscExt::ToHumanReadableSize(size),
            .ResourceInfo = Fmt("l:{0} c:{1}", sound.Length(), sound.Channels()),
            .Type = ResourceType::AudioClip};
}

}  // namespace

// The numbers must match the enumerators, because LogWriter finds a name by its number.
std::vector<engine::EnumValue> EnumNames(ResourceType*) { return {{"Texture", 0}, {"AudioClip", 1}, {"Unknown", 2}}; }

// The using declaration is needed: without it ToString(Type) would find this member, which takes
// no argument.
std::string ResourceObject::ToString() const {
    using Kestrow::SDK::Extensions::EnumExtensions::ToString;
    return Name + " " + ResourceInfo + " - Size:" + HumanReadableSize + " Type:" + ToString(Type);
}

std::vector<LoadedResources> GetLoadedResources(const std::vector<ResourceType>& types) {
    std::vector<LoadedResources> groups;
    for (const ResourceType type : types) {
        // One group per entry in `types`, in that order: a kind given twice is listed twice, and
        // Unknown yields an empty group with a total of 0.
        LoadedResources& group = groups.emplace_back(LoadedResources{.type = type});
        if (type == ResourceType::Texture)
            engine::Texture::ForEach([&](const auto& texture) { group.resources.push_back(Describe(texture)); });
        if (type == ResourceType::AudioClip)
            engine::AudioClip::ForEach([&](const auto& sound) { group.resources.push_back(Describe(sound)); });
        // Objects of equal size keep the order of the walk. Sizes 300, 100 and 200 become 100, 200
        // and 300, with a total of 600.
        std::stable_sort(group.resources.begin(), group.resources.end(),
                         [](const auto& a, const auto& b) { return a.Size < b.Size; });
        for (const ResourceObject& resource : group.resources) group.totalSize += resource.Size;
    }
    return groups;
}

}  // namespace KestrowLib
