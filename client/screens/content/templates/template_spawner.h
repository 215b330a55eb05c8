#pragma once

#include <map>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/jobs/hash_lock.h"
#include "client/screens/content/templates/string_asset_ref.h"

namespace KestrowLib {

namespace Events {
struct AppLifeCycleTravelPreLoadSceneEvent;
}

/// Where a copy of a template stands below its parent.
struct TemplatePlace {
    engine::Vec3 scale{1, 1, 1};
    engine::Vec3 position;
    float angle = 0;
};

/// Makes objects of templates, wherever these lie (see StringAssetRef):
///   TemplateSpawner::Spawn<Toast>("Prefabs/Toast", StringAssetRefType::Resources, &layout.Object(), onToast);
/// T is a component that the template must have, or engine::SceneObject. Callbacks get the new object, or none when
/// there is no such template or it lacks the component. Templates stay loaded until the next scene is.
class TemplateSpawner : public PersistentSingleton<TemplateSpawner> {
public:
    template <class T>
    using Spawned = engine::Delegate<void(T*)>;
    using Loaded = engine::Delegate<void(std::shared_ptr<engine::SceneObject>)>;

    static void Load(const std::string& path, StringAssetRefType type, const Loaded& onFinished);
    static void LoadAsync(const std::string& path, StringAssetRefType type, const Loaded& onFinished);

    /// Calls back before it returns.
    template <class T = engine::SceneObject>
    static void Spawn(const std::string& path, StringAssetRefType type, engine::SceneObject* parent,
                      const Spawned<T>& onFinished) {
        Load(path, type, InstantiateInto<T>(parent, onFinished));
    }
    /// Calls back in a later frame.
    template <class T = engine::SceneObject>
    static void SpawnAsync(const std::string& path, StringAssetRefType type, engine::SceneObject* parent,
                           const Spawned<T>& onFinished) {
        LoadAsync(path, type, InstantiateInto<T>(parent, onFinished));
    }
    // False, and nothing happens, while such a request for the same template is under way.

    template <class T = engine::SceneObject>
    static bool SpawnUnique(const std::string& path, StringAssetRefType type, engine::SceneObject* parent,
                            const Spawned<T>& onFinished) {
        const std::int32_t key = HashFunc(path, type);
        if (!Lock().Lock(key)) return false;
        Spawn<T>(path, type, parent, UnlockFirst<T>(key, onFinished));
        return true;
    }
    template <class T = engine::SceneObject>
    static bool SpawnAsyncUnique(const std::string& path, StringAssetRefType type, engine::SceneObject* parent,
                                 const Spawned<T>& onFinished) {
        const std::int32_t key = HashFunc(path, type);
        if (!Lock().Lock(key)) return false;
        SpawnAsync<T>(path, type, parent, UnlockFirst<T>(key, onFinished));
        return true;
    }

    using Place = TemplatePlace;
    /// None without a template, and when it lacks the component: then nothing of it stays.
    template <class T = engine::SceneObject>
    static T* Instantiate(const engine::SceneObject* original, engine::SceneObject* parent, const Place& place = {}) {
        engine::SceneObject* const object = InstantiateObject(original, parent, place);
        if constexpr (std::is_same_v<T, engine::SceneObject>) {
            return object;
        } else {
            T* const component = object ? object->Get<T>() : nullptr;
            if (object && !component) object->DestroyNow();
            return component;
        }
    }

    /// Stays the same in one run.
    static std::int32_t HashFunc(const std::string& path, StringAssetRefType type);
    /// The one that is kept for this path; none when it isn't valid.
    static std::shared_ptr<StringAssetRef> CreateOrCachedRef(const std::string& path, StringAssetRefType type);

protected:
    void OnAwake() override;

private:
    template <class T>
    static Loaded InstantiateInto(engine::SceneObject* parent, const Spawned<T>& onFinished) {
        return Loaded::Free([parent = engine::Ref(parent), hasParent = parent != nullptr,
                             onFinished](std::shared_ptr<engine::SceneObject> loaded) {
            const bool isWanted = !hasParent || parent;  // it may have died meanwhile
            Kestrow::SDK::Extensions::SafeInvoke(onFinished,
                                                 isWanted ? Instantiate<T>(loaded.get(), parent.Get()) : nullptr);
        });
    }
    template <class T>
    static Spawned<T> UnlockFirst(std::int32_t key, const Spawned<T>& onFinished) {
        return Spawned<T>::Free([key, onFinished](T* spawned) {
            Lock().Unlock(key);
            Kestrow::SDK::Extensions::SafeInvoke(onFinished, spawned);
        });
    }
    static engine::SceneObject* InstantiateObject(const engine::SceneObject* original, engine::SceneObject* parent,
                                                  const Place& place);
    static HashLock& Lock();

    void OnPreLoadScene(const Events::AppLifeCycleTravelPreLoadSceneEvent&);

    std::map<std::pair<std::string, StringAssetRefType>, std::shared_ptr<StringAssetRef>> assetRefCache_;
};

}  // namespace KestrowLib
