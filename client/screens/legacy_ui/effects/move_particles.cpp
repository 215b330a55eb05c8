#include "client/screens/legacy_ui/effects/move_particles.h"

#include <map>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/screens/fx/effects/particle_flight.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/input/input_state.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/scenes/scene.h"
#include "engine/app/application.h"

namespace KestrowLib {

void MoveParticles::Describe(engine::ClassBuilder<MoveParticles>& type) {
    using Self = MoveParticles;
    type.Base<Node>()
        .Field("currencyType", &Self::currencyType_)
        .Field("destinationObject", &Self::destinationNames_)
        .Field("destinationParent", &Self::destinationParent_)
        .Field("mustBeInCamera", &Self::mustBeInCamera_)
        .Field("moveSpeed", &Self::moveSpeed_)
        .Field("moveDelay", &Self::moveDelay_)
        .Field("moveDelayTime", &Self::moveDelayTime_)
        .Field("moveObject", &Self::moveObject_)
        .Field("moveOnStart", &Self::moveOnStart_)
        .Field("moveDuration", &Self::moveDuration_)
        .Field("moveEffect", &Self::moveEffect_)
        .Field("lifeTime", &Self::lifeTime_)
        .Field("destroyParticles", &Self::destroyParticles_);
}

void MoveParticles::OnActiveChanged(bool active) {
    Node::OnActiveChanged(active);
    if (!active) return StopAllActions();
    originPos_ = Transform().Position().Xy();
    if (moveObject_ && !moveOnStart_) return;
    StartRoutine(Live());
    StartRoutine(moveObject_ ? MoveObject() : SteerParticles());
}

void MoveParticles::ResetPosition() {
    StopAllActions();
    Transform().SetPosition(originPos_);
}

engine::Routine MoveParticles::Live() {
    co_await engine::Delay(lifeTime_);
    if (OnBehaviorCompleted)
        OnBehaviorCompleted(Object());
    else if (moveObject_ && destroyParticles_)
        Object().Destroy(lifeTime_);
}

engine::Routine MoveParticles::MoveObject() {
    co_await engine::Delay(moveDelayTime_);
    const auto* destination = GetDestinationObj();
    auto curve = Interpolator::GetFromTypeName(moveEffect_);
    if (!curve) curve = Interpolator::LinearInst;
    if (destination) RunAction(NodeActionMoveTo::Create(moveDuration_, destination->Position().Xy(), true, curve));
}

/// Once there are both particles and a destination.
engine::Routine MoveParticles::SteerParticles() {
    constexpr float MagnitudeFactor = 0.01f;
    if (moveDelay_) co_await engine::Delay(moveDelayTime_);
    auto* const emitter = Get<engine::ParticleEmitter>();
    if (!emitter) co_return;
    const engine::Transform* destination = nullptr;
    while (emitter->Particles().empty() || !(destination = GetDestinationObj())) co_await engine::NextFrame();
    const engine::Vec2 target = Transform().InverseTransformPoint(destination->Position()).Xy();
    for (auto& particle : emitter->Particles())
        particle.velocity = (target - particle.position) * (moveSpeed_ * MagnitudeFactor);
}

/// Looked for each time: bursts are made before the first counter, and outlive the scenes.
engine::Transform* MoveParticles::GetDestinationObj() const {
    if (const auto* scene = CurrentScene::Get(); scene && currencyType_ != CurrencyType::None)
        if (auto* display = scene->GetCurrencyTransform(currencyType_)) return display;
    for (const std::string& name : destinationNames_)
        if (auto* found = FindFirstVisible(name)) return found;
    return nullptr;
}

/// Older scenes may have several things of one name, each in a container of its own.
engine::Transform* MoveParticles::FindFirstVisible(const std::string& name) const {
    if (destinationParent_) return ParticleFlight::FindFirstVisible(destinationParent_.Get(), name, mustBeInCamera_);
    if (dynamic_cast<const Core::ScenesLogic::Scene*>(CurrentScene::Get())) {
        auto* const anywhere = engine::Application::Current().Scenes().FindObject(name);
        return anywhere ? &anywhere->Transform() : nullptr;
    }
    for (const auto& container : InputState::Current().openWidgetContainers)
        if (auto* found =
                container ? ParticleFlight::FindFirstVisible(&container->Object(), name, mustBeInCamera_) : nullptr)
            return found;
    return nullptr;
}

// Their pools

namespace ParticlesManagerStatic {
namespace {

struct Pools {
    std::map<std::int32_t, std::shared_ptr<Pool>> byHandle;
};
auto& AllPools() { return engine::Application::Current().Get<Pools>().byHandle; }

}  // namespace

std::int32_t InitPool(const std::string& resourceName, int initialSize, int maxSize, PoolBehaviorType behavior) {
    const auto handle = std::int32_t(std::hash<std::string>()(resourceName));
    auto* const pools = SceneObjectPool::Instance();
    if (AllPools().contains(handle))
        KWLog::W(CommonLogCategories::Core)("Pool {0} already initialized", resourceName);
    else if (pools)
        AllPools()[handle] =
            pools->InitPool(resourceName, StringAssetRefType::Resources, {initialSize, maxSize, behavior});
    return handle;
}

engine::SceneObject* Spawn(std::int32_t handle) {
    const auto known = AllPools().find(handle);
    if (known == AllPools().end() || !known->second) {
        KWLog::L(CommonLogCategories::Core)("Pool not ready");
        return nullptr;
    }
    const std::shared_ptr<Pool> pool = known->second;
    engine::SceneObject* const object = pool->Request();
    if (!object) {
        KWLog::L(CommonLogCategories::Core)("Pool request returned NULL");
        return nullptr;
    }
    if (auto* burst = object->Get<MoveParticles>())
        burst->OnBehaviorCompleted = {*pool, [pool = pool.get()](engine::SceneObject& done) { pool->Return(&done); }};
    else
        KWLog::L(CommonLogCategories::Core)("No MoveParticles script for pool item");
    return object;
}

}  // namespace ParticlesManagerStatic

void ChangeParticleSortingLayer::Describe(engine::ClassBuilder<ChangeParticleSortingLayer>& type) {
    type.Base<Component>()
        .Field("sortingLayer", &ChangeParticleSortingLayer::sortingLayer_)
        .Field("orderInLayer", &ChangeParticleSortingLayer::orderInLayer_);
}

void ChangeParticleSortingLayer::Created() {
    auto* const emitter = Get<engine::ParticleEmitter>();
    if (!emitter) return;
    emitter->SetSortingLayer(sortingLayer_);
    emitter->SetSortingOrder(orderInLayer_);
}

void ParticleAttractor::Describe(engine::ClassBuilder<ParticleAttractor>& type) {
    type.Base<Component>().Field("target", &ParticleAttractor::target_).Field("speed", &ParticleAttractor::speed_);
}

void ParticleAttractor::Frame() {
    auto* const emitter = Get<engine::ParticleEmitter>();
    if (emitter && emitter->Particles().size() > MAX_PARTICLES_WARNING)
        KWLog::W(CommonLogCategories::Core)(
            "Warning, ParticleAttractor is setting more than {0} particles. Be careful with the performance.",
            MAX_PARTICLES_WARNING);
    if (emitter && target_)
        ParticleFlight::Attract(*emitter, target_->Position(), speed_ * engine::Application::Current().Clock().Delta());
}

}  // namespace KestrowLib
