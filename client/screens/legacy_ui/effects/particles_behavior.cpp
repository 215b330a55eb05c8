#include "client/screens/legacy_ui/effects/particles_behavior.h"

#include <algorithm>

#include "client/base/core/extensions/ranges.h"
#include "client/screens/content/templates/template_spawner.h"
#include "client/screens/fx/effects/particle_flight.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "engine/app/application.h"

namespace KestrowLib {

void ParticlesParams::Describe(engine::ClassBuilder<ParticlesParams>& type) {
    using Self = ParticlesParams;
    type.Base<DataAsset>()
        .Field("loop", &Self::loop)
        .Field("destroyOnFinish", &Self::destroyOnFinish)
        .Field("executeOnStart", &Self::executeOnStart)
        .Field("maxParticles", &Self::maxParticles)
        .Field("duration", &Self::duration)
        .Field("lifeTime", &Self::lifeTime)
        .Field("rateOverTime", &Self::rateOverTime)
        .Field("destinationObjectName", &Self::destinationObjectName)
        .Field("moveDelayTime", &Self::moveDelayTime)
        .Field("moveDuration", &Self::moveDuration)
        .Field("moveSpeed", &Self::moveSpeed)
        .Field("moveGameObject", &Self::moveGameObject)
        .Field("interpolatorIdx", &Self::interpolatorIdx);
}

// A burst

void ParticlesBehavior::Describe(engine::ClassBuilder<ParticlesBehavior>& type) {
    type.Base<Node>()
        .Field("parameters", &ParticlesBehavior::parameters_)
        .Field("useParamsFromSettings", &ParticlesBehavior::useParamsFromSettings_)
        .Field("destinationParent", &ParticlesBehavior::destinationParent_)
        .Field("destinationObject", &ParticlesBehavior::destination_);
}

void ParticlesBehavior::OnStart() {
    Node::OnStart();
    if (!hasBegun_ && parameters_ && parameters_->executeOnStart) StartBehavior();
}

void ParticlesBehavior::StartBehavior() {
    hasBegun_ = true;
    running_.Stop();
    if (!Get<engine::ParticleEmitter>()) return;
    running_ = StartRoutine(Run(parameters_));
}

engine::Transform* ParticlesBehavior::FindFirstDestinationVisible(const std::string& name) const {
    if (name.empty()) return nullptr;
    if (destinationParent_) return ParticleFlight::FindFirstVisible(destinationParent_.Get(), name);
    auto* const anywhere = engine::Application::Current().Scenes().FindObject(name);
    return anywhere ? &anywhere->Transform() : nullptr;
}

engine::Routine ParticlesBehavior::Run(std::shared_ptr<const ParticlesParams> parameters) {
    auto& emitter = *Get<engine::ParticleEmitter>();
    emitter.Stop();
    if (!parameters) {
        emitter.Play();
        co_return;
    }
    const ParticlesParams& p = *parameters;
    emitter.SetDuration(p.duration);
    emitter.SetLifeTime(p.lifeTime);
    emitter.SetCapacity(p.maxParticles);
    emitter.SetLoop(p.loop);
    emitter.SetRate(p.rateOverTime);
    const engine::Ref<engine::Transform> destination =
        destination_ ? destination_.Get() : FindFirstDestinationVisible(p.destinationObjectName);
    emitter.Play();

    const bool flies = destination && p.moveDuration > 0, ends = p.destroyOnFinish && !keepsObject_;
    float passed = 0;
    if (flies) {
        co_await engine::Delay(p.moveDelayTime);
        if (p.moveGameObject && destination) {
            const auto curves = Interpolator::GetInterpolatorTypeNames();
            const auto index = std::size_t(std::clamp(p.interpolatorIdx, 0, int(curves.size()) - 1));
            RunAction(NodeActionMoveTo::Create(p.moveDuration, destination->Position().Xy(), true,
                                               Interpolator::GetFromTypeName(curves[index])));
        }
        for (; passed < p.moveDuration; passed += engine::Application::Current().Clock().Delta()) {
            const float seconds = engine::Application::Current().Clock().Delta();
            if (destination) ParticleFlight::Attract(emitter, destination->Position(), p.moveSpeed * seconds);
            co_await engine::NextFrame();
        }
    } else if (p.loop && !ends) {
        co_return;  // it has no end
    }
    co_await engine::Delay(p.duration - passed);
    emitter.Stop();
    if (!flies && !ends) co_await engine::Delay(p.lifeTime);  // the last ones fade
    emitter.Particles().clear();
    OnBehaviorCompleted(Object());
    if (ends) Object().Destroy();
}

// All of them

void ParticlesSettingsAsset::Describe(engine::ClassBuilder<ParticlesSettingsAsset>& type) {
    type.Base<DataAsset>()
        .Field("entries", &ParticlesSettingsAsset::Entries)
        .Field("enablePooling", &ParticlesSettingsAsset::EnablePooling)
        .Field("poolInitialSize", &ParticlesSettingsAsset::PoolInitialSize)
        .Field("poolMaxSize", &ParticlesSettingsAsset::PoolMaxSize);
}

std::vector<std::string> ParticlesSettingsAsset::GetPrefabNames() const {
    std::vector<std::string> names;
    for (const auto& entry : Entries) names.push_back(entry.Prefab.Path);
    return names;
}

const ParticlesSettingsEntry* ParticlesSettingsAsset::GetEntry(int index) const {
    return Extensions::MiscExt::InRange(Entries, index) ? &Entries[std::size_t(index)] : nullptr;
}

const ParticlesSettingsEntry* ParticlesSettingsAsset::Find(const std::string& path) const {
    const auto entry = std::ranges::find(Entries, path, [](const auto& known) { return known.Prefab.Path; });
    return entry == Entries.end() ? nullptr : &*entry;
}

std::shared_ptr<const ParticlesSettingsAsset> ParticlesManager::Settings() {
    return ParticlesSettingsAsset::LoadAsset("Settings/ParticlesSettings");
}

void ParticlesManager::OnAwake() {
    PersistentSingleton::OnAwake();
    const auto settings = Settings();
    auto* const pools = SceneObjectPool::Instance();
    if (!settings || !settings->EnablePooling || !pools) return;
    const PoolConfig config{settings->PoolInitialSize, settings->PoolMaxSize,
                            PoolBehaviorType::AutoGrow | PoolBehaviorType::Persistent};
    for (const auto& entry : settings->Entries)
        pools_[entry.Prefab.Path] = pools->InitPool(entry.Prefab.Path, entry.Prefab.Type, config);
}

ParticlesBehavior& ParticlesManager::Prepare(engine::SceneObject& object, const std::string& id, engine::Vec3 position,
                                             Parameters parameters) {
    object.Transform().SetPosition(position);
    if (auto* const emitter = object.Get<engine::ParticleEmitter>()) emitter->Particles().clear();  // of its last use
    auto& behavior = object.GetOrAdd<ParticlesBehavior>();
    if (!parameters && (!behavior.Parameters() || behavior.UsesParamsFromSettings())) {
        const auto settings = Settings();
        const auto* entry = settings ? settings->Find(id) : nullptr;
        if (entry) parameters = entry->Parameters;
    }
    if (parameters) behavior.SetParameters(std::move(parameters));
    return behavior;
}

void ParticlesManager::SpawnParticlesPrefabPooled(const std::string& id, engine::Vec3 position, Parameters parameters) {
    const auto known = pools_.find(id);
    if (known == pools_.end() || !known->second)
        return KWLog::W(CommonLogCategories::SceneObjectPool)(
            "SpawnParticlesPrefabPooled - Pooling not active. Enable pooling in Particles Settings");
    const std::shared_ptr<Pool> pool = known->second;
    engine::SceneObject* const object = pool->Request();
    if (!object)
        return KWLog::W(CommonLogCategories::SceneObjectPool)(
            "SpawnParticlesPrefabPooled - Cannot REQUEST object from pool");
    auto& behavior = Prepare(*object, id, position, std::move(parameters));
    behavior.KeepObject();
    behavior.OnBehaviorCompleted = {*pool, [pool = pool.get()](engine::SceneObject& done) { pool->Return(&done); }};
    object->SetActive(true);
    if (behavior.Parameters() && behavior.Parameters()->executeOnStart) behavior.StartBehavior();
}

void ParticlesManager::SpawnParticlesPrefab(const std::string& id, engine::Vec3 position, Parameters parameters,
                                            Spawned onSpawned,
                                            engine::Delegate<void(engine::SceneObject&)> onBehaviorCompleted) {
    const auto settings = Settings();
    const auto* entry = settings ? settings->Find(id) : nullptr;
    if (!entry) return KWLog::W(CommonLogCategories::CoreGameplay)("There are no particles '{0}'", id);
    TemplateSpawner::SpawnAsync<engine::SceneObject>(
        entry->Prefab.Path, entry->Prefab.Type, nullptr, Spawned::Free([=](engine::SceneObject* object) {
            onSpawned(object);
            if (!object) return;
            auto& behavior = Prepare(*object, id, position, parameters);
            behavior.OnBehaviorCompleted += onBehaviorCompleted;
            if (behavior.Parameters() && behavior.Parameters()->executeOnStart) behavior.StartBehavior();
        }));
}

void ParticlesManager::DestroyParticlesObjectPooled(const std::string& id, engine::SceneObject& object) {
    const auto pool = pools_.find(id);
    if (pool != pools_.end() && pool->second) pool->second->Return(&object);
}

void ParticlesManager::DestroyParticlesObjectPooled(engine::SceneObject& object) {
    for (const auto& [id, pool] : pools_)
        if (pool && pool->Return(&object)) return;
}

void ParticlesSettingsEntry::Describe(engine::ClassBuilder<ParticlesSettingsEntry>& type) {
    type.Field("prefab", &ParticlesSettingsEntry::Prefab).Field("particlesParams", &ParticlesSettingsEntry::Parameters);
}

}  // namespace KestrowLib
