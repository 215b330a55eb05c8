#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/servers/settings/server/room_bundle_settings.h"
#include "client/shell/neighbours/i_travel_content.h"
#include "engine/assets/data_asset.h"

namespace Kestrow::SDK::Scenes {

struct SceneReference {
    std::string path;  ///< in the project
    std::string name;  ///< by which it is loaded

    static void Describe(engine::ClassBuilder<SceneReference>& type);
};

/// A scene, and the content that it needs besides its file.
class SceneAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<SceneAsset>& type);

    virtual const std::string& Path() const { return sceneReference_.path; }
    virtual const std::string& Name() const { return sceneReference_.name; }
    virtual const std::vector<KestrowLib::TravelResources>& Resources() const { return resources_; }

private:
    SceneReference sceneReference_;
    std::vector<KestrowLib::TravelResources> resources_;
};

/// A screen made of several scenes: the parent is loaded alone, the children are added once the player has arrived.
struct ScenesGroupData {
    std::shared_ptr<SceneAsset> parentScene;
    KestrowLib::Settings::SceneBundleDefinition parentSceneBundles;
    std::vector<std::shared_ptr<SceneAsset>> childScenes;

    static void Describe(engine::ClassBuilder<ScenesGroupData>& type);
    /// Empty without a parent.
    std::string ParentSceneName() const { return parentScene ? parentScene->Name() : std::string(); }
};

struct ScenesGroupDataPerLocale {
    std::string locale;  ///< or the beginning of one: "es" for "es_ES" and "es_MX"
    ScenesGroupData group;

    static void Describe(engine::ClassBuilder<ScenesGroupDataPerLocale>& type);
};

/// Such a screen as a file, "scene_groups/lobby.json". Some languages may have scenes of their own.
class ScenesGroupAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<ScenesGroupAsset>& type);

    /// For the player's language: of the locales that are part of it that of the last by name, so that "es_MX" goes
    /// before "es"; else the usual one.
    const Scenes::ScenesGroupData& ScenesGroupData() const;

private:
    Scenes::ScenesGroupData defaultScenesGroupData_;
    std::vector<ScenesGroupDataPerLocale> scenesGroupDataPerLocale_;
};

}  // namespace Kestrow::SDK::Scenes
