/*
 * Turns the path of a template into a loaded object, and that into a copy in the scene. Load and
 * LoadAsync take their reference from CreateOrCachedRef, which keeps one for each valid pair of
 * path and type, and pass the loaded object to a callback. InstantiateObject makes the copy for
 * the templates in the header. The event before a scene is loaded empties the cache.
 */
#include "client/screens/content/templates/template_spawner.h"

#include "client/base/core/events/app_events.h"

namespace KestrowLib {

using Kestrow::SDK::Extensions::SafeInvoke;

void TemplateSpawner::OnAwake() {
    PersistentSingleton::OnAwake();
    AddEventListener<&TemplateSpawner::OnPreLoadScene>(this);
}

void TemplateSpawner::OnPreLoadScene(const Events::AppLifeCycleTravelPreLoadSceneEvent&) {
    // The map is emptied before the first UnloadObject, so a request made meanwhile starts a new
    // reference and doesn't change what is being walked through here.
    for (const auto& [key, reference] : std::exchange(assetRefCache_, {})) reference->UnloadObject();
}

std::int32_t TemplateSpawner::HashFunc(const std::string& path, StringAssetRefType type) {
    // The type changes only the two lowest bits, so the same path gets a different key for each
    // type: a hash of 8 becomes 9 for Resources and 11 for Bundles.
    return std::int32_t(std::hash<std::string>()(path)) ^ std::int32_t(type);
}

HashLock& TemplateSpawner::Lock() {
    struct SpawnLock : HashLock {};
    return engine::Application::Current().Get<SpawnLock>();
}

std::shared_ptr<StringAssetRef> TemplateSpawner::CreateOrCachedRef(const std::string& path, StringAssetRefType type) {
    TemplateSpawner* const spawner = Instance();
    if (!spawner) return StringAssetRef::CreateOrNull(path, type);
    const auto key = std::pair(path, type);
    const auto known = spawner->assetRefCache_.find(key);
    if (known != spawner->assetRefCache_.end()) return known->second;
    // A bundle's reference counts as valid only with a name; the path says it all.
    auto made = StringAssetRef::CreateOrNull(path, type);
    // An invalid path isn't remembered, so the next call asks for it anew.
    if (made) spawner->assetRefCache_[key] = made;
    return made;
}

void TemplateSpawner::Load(const std::string& path, StringAssetRefType type, const Loaded& onFinished) {
    const auto reference = CreateOrCachedRef(path, type);
    SafeInvoke(onFinished, reference ? reference->LoadObject<engine::SceneObject>() : nullptr);
}

// The callback may run before this returns, as it does when the reference already holds its asset.
void TemplateSpawner::LoadAsync(const std::string& path, StringAssetRefType type, const Loaded& onFinished) {
    const auto reference = CreateOrCachedRef(path, type);
    if (!reference) return SafeInvoke(onFinished, nullptr);
    // The reference may be dropped before its asset has come: the callback holds it, and whoever waits gets an answer.
    reference->LoadObjectAsync<engine::SceneObject>(
        Loaded::Free([reference, onFinished](std::shared_ptr<engine::SceneObject> loaded) { onFinished(loaded); }));
}

engine::SceneObject* TemplateSpawner::InstantiateObject(const engine::SceneObject* original,
                                                        engine::SceneObject* parent, const Place& place) {
    if (!original) return nullptr;
    engine::SceneObject& object = engine::Application::Current().Scenes().Clone(*original, parent);
    // All three values come from place, so those of the template are replaced even when the caller
    // gives no place.
    object.Transform().SetLocalScale(place.scale);
    object.Transform().SetLocalPosition(place.position);
    object.Transform().SetAngle(place.angle);
    return &object;
}

}  // namespace KestrowLib
