#include "client/screens/content/templates/scene_object_pool.h"

#include <algorithm>

#include "client/base/core/events/app_events.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/screens/content/templates/template_spawner.h"

namespace KestrowLib {

using engine::SceneObject;
using Kestrow::SDK::Extensions::SafeInvoke;

Pool::Pool(const SceneObject& pooled, const PoolConfig& config, SceneObject& parent)
    : template_(pooled.shared_from_this()),
      config_(config),
      container_(&SceneObject::Create("Pool_" + pooled.Name(), parent)) {}

Pool::~Pool() = default;

bool Pool::HasFlags(PoolBehaviorType flags) const { return SceneObjectPool::HasFlags(config_.Behavior, flags); }

void Pool::Init() {
    for (int i = 0; i < config_.InitialSize; ++i) AddNew(true);
}

SceneObject* Pool::CreateNew() {
    if (template_->IsDestroyed() || !container_) return nullptr;
    SceneObject& object = engine::Application::Current().Scenes().Clone(*template_, container_.Get());
    object.SetActive(false);
    return &object;
}

SceneObject* Pool::AddNew(bool free) {
    SceneObject* const object = CreateNew();
    if (!object) return nullptr;
    object->SetName(template_->Name());
    referenceMap_[object->InstanceId()] = object;
    if (free) AddToPool(*object);
    return object;
}

void Pool::AddToPool(SceneObject& object) {
    if (!container_) return;
    object.SetActive(false);
    object.SetParent(container_.Get());
    objects_.push_back(&object);
}

SceneObject* Pool::Request(SceneObject* parent) {
    SceneObject* object = nullptr;
    if (!objects_.empty()) {
        object = objects_.front().Get();
        objects_.pop_front();
    }
    const bool mayGrow = config_.MaxSize < 1 || Size() < std::size_t(config_.MaxSize);
    if (!object && HasFlags(PoolBehaviorType::AutoGrow) && mayGrow) object = AddNew(false);
    if (!object && HasFlags(PoolBehaviorType::OverSize)) object = CreateNew();
    if (!object) return nullptr;
    object->SetParent(parent);
    if (auto* pooled = object->Get<IPooledSceneObject>()) pooled->OnRequested();
    SafeInvoke(OnRequested, *object);
    return object;
}

SceneObject* Pool::Request(SceneObject& parent, const engine::Vec3& position, bool local) {
    SceneObject* const object = Request();
    if (!object) return nullptr;
    object->SetParent(&parent);
    object->Transform().SetLocalScale(parent.Transform().LocalScale());
    if (local)
        object->Transform().SetLocalPosition(position);
    else
        object->Transform().SetPosition(position);
    return object;
}

bool Pool::IsPooled(const SceneObject* object) const {
    return object && !object->IsDestroyed() && referenceMap_.contains(object->InstanceId());
}

bool Pool::Return(SceneObject* object) {
    if (!IsPooled(object)) return false;
    if (std::ranges::find(objects_, engine::Ref(object)) != objects_.end()) return true;
    if (auto* pooled = object->Get<IPooledSceneObject>()) pooled->OnReturned();
    SafeInvoke(OnReturned, *object);
    AddToPool(*object);
    return true;
}

void Pool::Clear() {
    SafeInvoke(OnPreDestroyed, *this);
    objects_.clear();
    for (const auto& [id, object] : std::exchange(referenceMap_, {}))
        if (object) object->Destroy();
}

void Pool::DestroyPool() {
    Clear();
    if (container_) container_->Destroy();
}

void Pool::RemoveDeadObjects() {
    std::erase_if(referenceMap_, [](const auto& entry) { return !entry.second; });
}

void SceneObjectPool::OnAwake() {
    PersistentSingleton::OnAwake();
    container_ = &SceneObject::Create(GetType().FullName() + ".Container", Object());
    AddEventListener<&SceneObjectPool::OnPreLoadScene>(this);
}

void SceneObjectPool::OnShutdown() {
    for (const Entry& entry : std::exchange(objectPools_, {})) SafeInvoke(entry.onDestroyed, *entry.pool);
    PersistentSingleton::OnShutdown();
}

std::shared_ptr<Pool> SceneObjectPool::InitPool(const SceneObject* pooled, const PoolConfig& config,
                                                engine::Delegate<void(Pool&)> onPoolDestroyed) {
    if (!pooled || !container_) return nullptr;
    const auto pool = std::make_shared<Pool>(*pooled, config, *container_);
    pool->Init();
    objectPools_.push_back({pool, std::move(onPoolDestroyed)});
    return pool;
}

std::shared_ptr<Pool> SceneObjectPool::InitPool(const std::string& assetPath, StringAssetRefType assetType,
                                                const PoolConfig& config,
                                                engine::Delegate<void(Pool&)> onPoolDestroyed) {
    std::shared_ptr<Pool> pool;
    TemplateSpawner::Load(assetPath, assetType, {*this, [&](std::shared_ptr<SceneObject> loaded) {
                                                     pool = InitPool(loaded.get(), config, onPoolDestroyed);
                                                 }});
    return pool;
}

bool SceneObjectPool::RemovePool(const std::shared_ptr<Pool>& pool) {
    if (std::erase_if(objectPools_, [&](const Entry& entry) { return entry.pool == pool; }) == 0) return false;
    pool->Clear();
    return true;
}

std::shared_ptr<Pool> SceneObjectPool::GetPoolByTemplate(const SceneObject* pooled) const {
    for (const Entry& entry : objectPools_)
        if (entry.pool->Template() == pooled) return entry.pool;
    return nullptr;
}

void SceneObjectPool::OnPreLoadScene(const Events::AppLifeCycleTravelPreLoadSceneEvent&) {
    const auto persists = [](const Entry& entry) { return entry.pool->HasFlags(PoolBehaviorType::Persistent); };
    const auto ended = std::stable_partition(objectPools_.begin(), objectPools_.end(), persists);
    const std::vector<Entry> doomed(ended, objectPools_.end());
    objectPools_.erase(ended, objectPools_.end());
    for (const Entry& entry : doomed) entry.pool->DestroyPool();
    for (const Entry& entry : objectPools_) entry.pool->RemoveDeadObjects();
}

void SceneObjectPool::OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) {
    PersistentSingleton::OnTravelToSceneCompleted(prevScene, newScene);
    for (const Entry& entry : objectPools_) entry.pool->RemoveDeadObjects();
}

}  // namespace KestrowLib
