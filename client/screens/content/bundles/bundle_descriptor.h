#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/anim/animation_clip.h"
#include "engine/assets/data_asset.h"
#include "engine/assets/text_asset.h"
#include "engine/audio/audio_clip.h"
#include "engine/gfx/material.h"
#include "engine/gfx/texture.h"
#include "engine/scene/scene_object.h"

namespace KestrowLib {

/// On a template of a bundle: what the bundle holds, for components that look for it by name, such as banks of sounds.
///   {"class": "BundleDescriptor", "Audios": ["sounds/kill_1", "sounds/kill_2"]}
/// Names ignore case.
class BundleDescriptor : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<BundleDescriptor>& type);

    template <class T>
    using Assets = std::vector<std::shared_ptr<T>>;

    std::string Prefix;
    Assets<engine::SceneObject> Templates;
    Assets<engine::AudioClip> Audios;
    Assets<const engine::AnimationClip> Animations;
    Assets<engine::TextAsset> TextAssets;
    Assets<engine::DataAsset> Scriptables;
    Assets<const engine::Material> Materials;
    Assets<engine::Texture> Textures;
    bool GenerateCopyOnBuild = false;  ///< for the tools that make bundles

    std::shared_ptr<engine::SceneObject> FindTemplate(const std::string& itemName) const;
    std::shared_ptr<engine::AudioClip> FindAudio(const std::string& itemName) const;
    std::shared_ptr<const engine::AnimationClip> FindAnimation(const std::string& itemName) const;
    std::shared_ptr<engine::TextAsset> FindTextAsset(const std::string& itemName) const;
    std::shared_ptr<engine::DataAsset> FindScriptable(const std::string& itemName) const;
    std::shared_ptr<engine::Texture> FindTexture(const std::string& itemName) const;
    std::shared_ptr<const engine::Material> FindMaterial(const std::string& itemName) const;
};

}  // namespace KestrowLib
