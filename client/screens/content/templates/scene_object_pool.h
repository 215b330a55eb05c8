#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/screens/content/templates/string_asset_ref.h"

namespace KestrowLib {

namespace Events {
struct AppLifeCycleTravelPreLoadSceneEvent;
}

/// What a pool does when it is empty, and how long it lives. Values combine.
enum class PoolBehaviorType : std::int32_t {
    FixedSize = 2,      ///< a pool without AutoGrow never grows; for those who read it
    AutoGrow = 4,       ///< makes a new object while the size allows it
    OverSize = 8,       ///< makes one that it doesn't take back
    Persistent = 1024,  ///< survives travels
    Default = 10,
    UIDefault = 4,
};
constexpr PoolBehaviorType operator|(PoolBehaviorType a, PoolBehaviorType b) {
    return PoolBehaviorType(std::int32_t(a) | std::int32_t(b));
}

struct PoolConfig {
    PoolConfig(int initialSize, int maxSize, PoolBehaviorType behavior)
        : InitialSize(initialSize), MaxSize(maxSize), Behavior(behavior) {}
    int InitialSize;
    int MaxSize;  ///< below 1: no limit
    PoolBehaviorType Behavior;
};

/// A component of a pooled object that wants to know when it is used.
class IPooledSceneObject {
public:
    virtual ~IPooledSceneObject() = default;
    virtual void OnRequested() = 0;
    virtual void OnReturned() = 0;
};

/// Objects of one template, made beforehand and used again and again. See SceneObjectPool.
class Pool : public virtual engine::Tracked {
public:
    using ObjectEvent = engine::Delegate<void(engine::SceneObject&)>;

    /// Once the template is destroyed the pool gives what it has.
    Pool(const engine::SceneObject& pooled, const PoolConfig& config, engine::SceneObject& parent);
    ~Pool() override;

    /// After an object was handed out, and before it is taken back.
    ObjectEvent OnRequested, OnReturned;
    engine::Delegate<void(Pool&)> OnPreDestroyed;

    /// The one that has been free longest, switched off; none when there is none and the pool may not grow.
    engine::SceneObject* Request(engine::SceneObject* parent = nullptr);
    /// As large as its parent, at that place in it or in the world.
    engine::SceneObject* Request(engine::SceneObject& parent, const engine::Vec3& position, bool local);
    /// False for an object that isn't from here. One that is free already stays where it is.
    bool Return(engine::SceneObject* object);
    bool IsPooled(const engine::SceneObject* object) const;

    const engine::SceneObject* Template() const { return template_.get(); }
    const PoolConfig& Config() const { return config_; }
    bool HasFlags(PoolBehaviorType flags) const;
    /// All that it has made and will take back.
    std::size_t Size() const { return referenceMap_.size(); }

    /// Makes the first objects.
    void Init();
    /// Destroys all its objects, also those that are in use.
    void Clear();
    void DestroyPool();
    void RemoveDeadObjects();

private:
    engine::SceneObject* CreateNew();
    engine::SceneObject* AddNew(bool free);
    void AddToPool(engine::SceneObject& object);

    std::shared_ptr<const engine::SceneObject> template_;
    PoolConfig config_;
    engine::Ref<engine::SceneObject> container_;
    std::deque<engine::Ref<engine::SceneObject>> objects_;  ///< the free ones, the oldest first
    std::unordered_map<std::int32_t, engine::Ref<engine::SceneObject>> referenceMap_;
};

/// The pools of the game: rows of lists, toasts, effects and whatever else comes and goes often.
///   pool_ = SceneObjectPool::Instance()->InitPool(row, {10, 0, PoolBehaviorType::AutoGrow});
///   engine::SceneObject* const used = pool_->Request(&list);   // switch it on, and give it back with Return
/// A travel ends those that aren't Persistent, with the objects that are in use.
class SceneObjectPool : public PersistentSingleton<SceneObjectPool, ReuseSceneObject> {
public:
    /// None without a template. The callback gets the new pool when all of them end with the game.
    std::shared_ptr<Pool> InitPool(const engine::SceneObject* pooled, const PoolConfig& config,
                                   engine::Delegate<void(Pool&)> onPoolDestroyed = {});
    std::shared_ptr<Pool> InitPool(const std::string& assetPath, StringAssetRefType assetType, const PoolConfig& config,
                                   engine::Delegate<void(Pool&)> onPoolDestroyed = {});
    /// Destroys the pool's objects; false when it isn't one of these.
    bool RemovePool(const std::shared_ptr<Pool>& pool);
    std::shared_ptr<Pool> GetPoolByTemplate(const engine::SceneObject* pooled) const;

    static constexpr bool HasFlags(PoolBehaviorType value, PoolBehaviorType flags) {
        return (std::int32_t(value) & std::int32_t(flags)) == std::int32_t(flags);
    }

protected:
    void OnAwake() override;
    void OnShutdown() override;
    void OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) override;

private:
    void OnPreLoadScene(const Events::AppLifeCycleTravelPreLoadSceneEvent&);

    struct Entry {
        std::shared_ptr<Pool> pool;
        engine::Delegate<void(Pool&)> onDestroyed;
    };
    std::vector<Entry> objectPools_;
    engine::Ref<engine::SceneObject> container_;
};

}  // namespace KestrowLib
