#include "client/screens/legacy_ui/node/template_loader.h"

#include "client/screens/legacy_ui/node/sorting_layer.h"

namespace KestrowLib {
namespace {

constexpr float FadeSeconds = 0.8f;

}  // namespace

std::vector<engine::EnumValue> EnumNames(TemplateLoader::LoadType*) {
    return {{"OnStart", 0}, {"OnSceneLoaded", 1}, {"Manual", 2}};
}

void TemplateLoader::Describe(engine::ClassBuilder<TemplateLoader>& type) {
    type.Base<Node>()
        .Field("loadBehaviour", &TemplateLoader::loadBehaviour_)
        .Field("loadAsync", &TemplateLoader::loadAsync_)
        .Field("useParentSorting", &TemplateLoader::useParentSorting_)
        .Field("fadeIn", &TemplateLoader::fadeIn_)
        .Field("template", &TemplateLoader::template_)
        .Field("refType", &TemplateLoader::refType_);
}

void TemplateLoader::OnAwake() {
    Node::OnAwake();
    if (loadBehaviour_ == LoadType::OnStart) Load();
    if (loadBehaviour_ == LoadType::OnSceneLoaded) AddEventListener<&TemplateLoader::OnSceneLoaded>(this);
}

void TemplateLoader::Load() {
    if (std::exchange(isLoaded_, true)) return;
    const auto onLoaded = engine::Delegate<void(engine::SceneObject*)>::Of<&TemplateLoader::OnTemplateLoaded>(this);
    if (loadAsync_)
        TemplateSpawner::SpawnAsync(template_, refType_, &Object(), onLoaded);
    else
        TemplateSpawner::Spawn(template_, refType_, &Object(), onLoaded);
}

void TemplateLoader::OnTemplateLoaded(engine::SceneObject* object) {
    isLoaded_ = object != nullptr;
    const auto ground = Ground::Of(Object());
    if (object && useParentSorting_ && ground) {
        Extensions::MiscExt::SetSortingLayerRecursively(object, ground->LayerName);
        Extensions::MiscExt::IncSortingOrderRecursively(object, ground->Order + 1);
    }
    Object().SetActive(isLoaded_);
    if (object && fadeIn_) Fade(true, FadeSeconds);
    OnFinishedLoading(object);
}

}  // namespace KestrowLib
