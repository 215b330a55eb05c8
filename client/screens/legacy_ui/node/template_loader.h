#pragma once

#include "client/base/core/events/app_events.h"
#include "client/screens/content/templates/template_spawner.h"
#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib {

/// Brings a template into a scene, below itself, so that the scene is there before all of it is:
///   {"class": "TemplateLoader", "template": "Prefabs/Widgets/Ranking"}
class TemplateLoader : public Node {
public:
    enum class LoadType {
        OnStart,
        OnSceneLoaded,  ///< once the next travel has brought its scene
        Manual          ///< whoever needs it calls Load
    };

    static void Describe(engine::ClassBuilder<TemplateLoader>& type);

    /// With the new object, or none, each time it was tried.
    engine::Delegate<void(engine::SceneObject*)> OnFinishedLoading;
    /// Once, unless it fails.
    void Load();

protected:
    void OnAwake() override;

private:
    void OnSceneLoaded(const Events::AppLifeCycleTravelNewSceneLoadedEvent&) { Load(); }
    void OnTemplateLoaded(engine::SceneObject* object);

    LoadType loadBehaviour_ = LoadType::OnSceneLoaded;
    bool loadAsync_ = true;
    bool useParentSorting_ = true;  ///< in the layer of what it lies on, and above it
    bool fadeIn_ = false;
    std::string template_;
    StringAssetRefType refType_ = StringAssetRefType::Resources;
    bool isLoaded_ = false;
};
std::vector<engine::EnumValue> EnumNames(TemplateLoader::LoadType*);

}  // namespace KestrowLib
