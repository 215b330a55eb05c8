/*
 * Finds an asset of a bundle by its name, by walking the list kept for that kind of asset. Every
 * Find method hands its own list to one shared template, so case, empty slots and duplicates are
 * treated alike for sounds, textures and the rest. Nothing is indexed or cached, so a change to a
 * list counts from the next search on.
 */
#include "client/screens/content/bundles/bundle_descriptor.h"

#include "client/base/util/text/string_extensions.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;

template <class T>
std::string NameOf(const T& asset) {
    // Some asset types have a public field for the name, others a method. The choice is made while
    // compiling, so a type needs just one of the two.
    if constexpr (requires { asset.name; })
        return asset.name;
    else
        return asset.Name();
}

// The first match in list order wins: with "Kill_1" before "kill_1", both spellings give the
// former. The result shares ownership, so it outlives the descriptor.
template <class T>
std::shared_ptr<T> FindNamed(const std::vector<std::shared_ptr<T>>& assets, const std::string& name) {
    // Empty slots are skipped because NameOf needs a real asset.
    for (const auto& asset : assets)
        if (asset && EqualsIgnoreCase(NameOf(*asset), name)) return asset;
    return nullptr;
}

}  // namespace

// The strings are the keys in the data, so changing one cuts off the descriptors already written
// with it.
void BundleDescriptor::Describe(engine::ClassBuilder<BundleDescriptor>& type) {
    type.Field("Prefix", &BundleDescriptor::Prefix)
        .Field("Templates", &BundleDescriptor::Templates)
        .Field("Audios", &BundleDescriptor::Audios)
        .Field("Animations", &BundleDescriptor::Animations)
        .Field("TextAssets", &BundleDescriptor::TextAssets)
        .Field("Scriptables", &BundleDescriptor::Scriptables)
        .Field("Materials", &BundleDescriptor::Materials)
        .Field("Textures", &BundleDescriptor::Textures)
        .Field("GenerateCopyOnBuild", &BundleDescriptor::GenerateCopyOnBuild);
}

std::shared_ptr<engine::SceneObject> BundleDescriptor::FindTemplate(const std::string& itemName) const {
    return FindNamed(Templates, itemName);
}
std::shared_ptr<engine::AudioClip> BundleDescriptor::FindAudio(const std::string& itemName) const {
    return FindNamed(Audios, itemName);
}
std::shared_ptr<const engine::AnimationClip> BundleDescriptor::FindAnimation(const std::string& itemName) const {
    return FindNamed(Animations, itemName);
}
std::shared_ptr<engine::TextAsset> BundleDescriptor::FindTextAsset(const std::string& itemName) const {
    return FindNamed(TextAssets, itemName);
}
std::shared_ptr<engine::DataAsset> BundleDescriptor::FindScriptable(const std::string& itemName) const {
    return FindNamed(Scriptables, itemName);
}
std::shared_ptr<engine::Texture> BundleDescriptor::FindTexture(const std::string& itemName) const {
    return FindNamed(Textures, itemName);
}
std::shared_ptr<const engine::Material> BundleDescriptor::FindMaterial(const std::string& itemName) const {
    return FindNamed(Materials, itemName);
}

}  // namespace KestrowLib
