#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/util/engine/scrtiptable_asset.h"
#include "client/screens/content/templates/scene_object_pool.h"
#include "client/screens/legacy_ui/node/node.h"
#include "engine/anim/particles.h"

namespace KestrowLib {

/// How a burst of particles goes off, and perhaps flies somewhere. Shared by many.
struct ParticlesParams : ScrtiptableAsset<ParticlesParams> {
    static void Describe(engine::ClassBuilder<ParticlesParams>& type);

    bool loop = false;
    bool destroyOnFinish = false;  ///< not for those of a pool
    bool executeOnStart = true;
    int maxParticles = 1000;
    float duration = 5;  ///< of all of it, in seconds
    float lifeTime = 5;
    float rateOverTime = 50;

    // The flight, for those with a destination and a duration above 0.
    std::string destinationObjectName;
    float moveDelayTime = 0;
    float moveDuration = 5;
    float moveSpeed = 0;          ///< of the particles, in a second
    bool moveGameObject = false;  ///< the object itself goes there, too
    int interpolatorIdx = 0;      ///< its curve, see Interpolator::GetInterpolatorTypeNames
};

/// Sets off the particles of its object.
class ParticlesBehavior : public Node {
public:
    static void Describe(engine::ClassBuilder<ParticlesBehavior>& type);

    void StartBehavior();
    const std::shared_ptr<const ParticlesParams>& Parameters() const { return parameters_; }
    void SetParameters(std::shared_ptr<const ParticlesParams> parameters) { parameters_ = std::move(parameters); }
    bool UsesParamsFromSettings() const { return useParamsFromSettings_; }
    /// Its object is used again, whatever the parameters say.
    void KeepObject() { keepsObject_ = true; }

    /// All of it is over.
    Kestrow::SDK::React::CallbackChain<engine::SceneObject&> OnBehaviorCompleted;

protected:
    void OnStart() override;

private:
    /// Below the parent, or without one anywhere, seen or not.
    engine::Transform* FindFirstDestinationVisible(const std::string& name) const;
    engine::Routine Run(std::shared_ptr<const ParticlesParams> parameters);

    std::shared_ptr<const ParticlesParams> parameters_;
    bool useParamsFromSettings_ = false;
    engine::Ref<engine::SceneObject> destinationParent_;  ///< where to look for the destination; none: anywhere
    engine::Ref<engine::Transform> destination_;
    bool keepsObject_ = false;
    bool hasBegun_ = false;
    engine::RoutineHandle running_;
};

/// The templates of the bursts, and how they go off unless told otherwise.
struct ParticlesSettingsEntry {
    static void Describe(engine::ClassBuilder<ParticlesSettingsEntry>& type);
    EditableStringAssetRef Prefab;
    std::shared_ptr<const ParticlesParams> Parameters;
};
struct ParticlesSettingsAsset : ScrtiptableAsset<ParticlesSettingsAsset> {
    static void Describe(engine::ClassBuilder<ParticlesSettingsAsset>& type);
    std::vector<std::string> GetPrefabNames() const;
    // None when there is no such entry.
    const ParticlesSettingsEntry* GetEntry(int index) const;
    const ParticlesSettingsEntry* Find(const std::string& path) const;

    std::vector<ParticlesSettingsEntry> Entries;
    bool EnablePooling = true;
    int PoolInitialSize = 2, PoolMaxSize = 10;
};

/// Shows the bursts of the settings "Settings/ParticlesSettings", each known by the path of its template.
class ParticlesManager : public PersistentSingleton<ParticlesManager> {
public:
    using Parameters = std::shared_ptr<const ParticlesParams>;
    using Spawned = engine::Delegate<void(engine::SceneObject*)>;

    /// One of a few that come back when they are over. Without parameters it has its own, or those of the settings.
    void SpawnParticlesPrefabPooled(const std::string& id, engine::Vec3 position, Parameters parameters = {});
    /// A new one, in a later frame.
    static void SpawnParticlesPrefab(const std::string& id, engine::Vec3 position, Parameters parameters = {},
                                     Spawned onSpawned = {},
                                     engine::Delegate<void(engine::SceneObject&)> onBehaviorCompleted = {});
    /// Takes one back earlier.
    void DestroyParticlesObjectPooled(const std::string& id, engine::SceneObject& object);
    void DestroyParticlesObjectPooled(engine::SceneObject& object);
    static std::shared_ptr<const ParticlesSettingsAsset> Settings();

protected:
    void OnAwake() override;

private:
    static ParticlesBehavior& Prepare(engine::SceneObject& object, const std::string& id, engine::Vec3 position,
                                      Parameters parameters);

    std::map<std::string, std::shared_ptr<Pool>> pools_;
};

}  // namespace KestrowLib
