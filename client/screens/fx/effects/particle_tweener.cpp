/*
 * Sends bursts of objects along a tween sequence and tells listeners when they leave, when each
 * arrives and when a burst is over. Each Emit starts a routine with a Burst of its own, so
 * overlapping calls count separately; RequestParticle, Fly and Arrive then carry an object from
 * the pool through its flight and back. A burst ends once nothing more will leave and its count of
 * flying objects is 0. OnAwake has to run first, as it creates the pool that the objects return
 * to.
 */
#include "client/screens/fx/effects/particle_tweener.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/engine/vector_extensions.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::VFX::Particles {

using Extensions::VectorExtensions::RandomRange;
using Tweening::Sequencer::SequenceStep;

namespace {

void Raise(const React::Event<>& event, const std::vector<engine::EventCall>& calls) {
    event.Invoke();
    // The calls run from a copy, so one that changes the list can't upset the loop.
    const auto all = calls;
    for (const engine::EventCall& call : all) call();
}

/// Above 1 the step takes its duration and up to so many times more.
float RandomDuration(float duration, engine::Vec2 multiplier) {
    // A roll of 2 on a duration of 0.5 gives something between 0.5 and 1.5; a roll of 1 or less
    // keeps exactly 0.5.
    const float most = RandomRange(multiplier);
    return most > 1 ? RandomRange(engine::Vec2{duration, duration + most * duration}) : duration;
}

}  // namespace

void ParticleTweener::Describe(engine::ClassBuilder<ParticleTweener>& type) {
    using Self = ParticleTweener;
    type.Base<Actor>()
        .Field("playOnAwake", &Self::playOnAwake_)
        .Field("spawnBehaviour", &Self::spawnBehaviour_)
        .Field("renderCanvas", &Self::renderCanvas_)
        .Field("particleSprite", &Self::particleSprite_)
        .Field("sourceTransform", &Self::sourceTransform_)
        .Field("destinationTransform", &Self::destinationTransform_)
        .Field("useExternalDestination", &Self::useExternalDestination_)
        .Field("externalDestination", &Self::externalDestination_)
        .Field("randomSpawnAmount", &Self::randomSpawnAmount_)
        .Field("randomSpawnOffset", &Self::randomSpawnOffset_)
        .Field("randomDurationMultiplier", &Self::randomDurationMultiplier_)
        .Field("sequencer", &Self::sequencer_)
        .Field("onBeforeEmit", &Self::onBeforeEmit_)
        .Field("onParticleComplete", &Self::onParticleComplete_)
        .Field("onAllParticleComplete", &Self::onAllParticleComplete_)
        .Field("onAfterEmit", &Self::onAfterEmit_)
        .Operation("emit", &Self::Emit);
}

void ParticleTweener::OnAwake() {
    Actor::OnAwake();
    auto* const parent = Object().Parent();
    auto& pool = parent ? engine::SceneObject::Create("ParticleAttractor_Pool", *parent)
                        : engine::SceneObject::Create("ParticleAttractor_Pool");
    // The pool is a sibling rather than a child of this object, which is why OnDie destroys it
    // separately. Being inactive, it keeps what is parked in it out of sight.
    pool.SetActive(false);
    pool.Transform().SetLocalPosition(Transform().LocalPosition());
    particlePoolRoot_ = &pool;
}

void ParticleTweener::OnStart() {
    Actor::OnStart();
    if (playOnAwake_) Emit();
}

/// Nothing more leaves then; what flies goes on.
void ParticleTweener::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    if (active) return;
    // EndIfAllArrived may erase from bursts_, hence the loop over a copy. A burst that still has
    // objects in the air is only marked here and ends with its last Arrive.
    for (const auto& burst : std::vector(bursts_)) {
        burst->isComplete = true;
        EndIfAllArrived(burst);
    }
}

void ParticleTweener::OnDie() {
    // Those on a canvas would stay there for ever.
    for (const auto& particle : activeParticles_)
        if (particle) particle->Destroy();
    if (particlePoolRoot_) particlePoolRoot_->Destroy();
    Actor::OnDie();
}

void ParticleTweener::Emit() { StartRoutine(EmitParticles()); }

engine::Routine ParticleTweener::EmitParticles() {
    const auto burst = std::make_shared<Burst>();
    // Listed before the first event is raised, so that OnActiveChanged finds the burst even if a
    // listener switches this object off.
    bursts_.push_back(burst);
    Raise(OnBeforeEmit, onBeforeEmit_);
    // With 3 and 6, this gives 3, 4 or 5 objects.
    const int count = RandomRange(int(randomSpawnAmount_.x), int(randomSpawnAmount_.y));
    burst->destination = FindDestination();
    for (int i = 0; i < count; ++i) {
        Fly(RequestParticle(), burst);
        // Waits after each object, the last included: five objects leave over five frames.
        // SingleFrame launches all of them and then waits once.
        if (spawnBehaviour_ == SpawnBehaviour::MultipleFrames) co_await engine::EndOfFrame();
    }
    if (spawnBehaviour_ == SpawnBehaviour::SingleFrame) co_await engine::EndOfFrame();
    // Set only after the last launch. Otherwise an object that arrives before the next one leaves
    // would bring the count to 0 and end the burst too early.
    burst->isComplete = true;
    Raise(OnAfterEmit, onAfterEmit_);
    if (count <= 0) co_await engine::NextFrame();  // who emits again at the end isn't called within Emit
    // Needed when all objects arrived during the launches, or none were sent, because no later
    // Arrive would end the burst then.
    EndIfAllArrived(burst);
}

engine::Transform* ParticleTweener::FindDestination() const {
    if (!useExternalDestination_) return destinationTransform_.Get();
    if (auto* object = engine::Application::Current().Scenes().FindObject(externalDestination_))
        return &object->Transform();
    Diagnostics::CoreLogger::UI().Warning()(
        "Could not find {0} gameObject. Check that you have assigned the exact name.", externalDestination_);
    return destinationTransform_.Get();
}

void ParticleTweener::ResetParticle(engine::SceneObject& particle, engine::SceneObject& parent) {
    // The parent comes first, since the local position and scale that follow are relative to it.
    particle.SetParent(&parent, false);
    particle.Transform().SetLocalPosition({});
    particle.Transform().SetLocalScale({});
    particle.Transform().SetWorldRotation({});
    particle.SetActive(false);
}

engine::SceneObject& ParticleTweener::RequestParticle() {
    engine::SceneObject* particle = nullptr;
    // A pooled object may have been destroyed meanwhile; such empty references are dropped until a
    // live one turns up or the pool is empty.
    while (!particle && !pooledParticles_.empty()) {
        particle = pooledParticles_.back().Get();
        pooledParticles_.pop_back();
    }
    if (!particle) particle = &KestrowLib::IOC::ActiveContainer::Instantiate(particleSprite_);
    ResetParticle(*particle, renderCanvas_ ? renderCanvas_->Object() : Object());
    const engine::Vec3 source = (sourceTransform_ ? *sourceTransform_ : Transform()).Position();
    // Set in world space, as the source may hang elsewhere in the tree than the new parent. Each
    // axis gets its own roll.
    particle->Transform().SetPosition(source +
                                      engine::Vec3{RandomRange(randomSpawnOffset_), RandomRange(randomSpawnOffset_)});
    activeParticles_.push_back(particle);
    return *particle;
}

void ParticleTweener::Fly(engine::SceneObject& particle, std::shared_ptr<Burst> burst) {
    engine::TweenSequence flight;
    if (sequencer_)
        for (SequenceStep step : sequencer_->tweens) {
            using enum Tweening::Sequencer::TwType;
            if (step.action.tweenType == Show || step.action.tweenType == Hide) continue;
            step.target = &particle.Transform();
            step.action.targetPosition = burst->destination;
            const engine::Tween tween = step.GetTween(RandomDuration(step.duration, randomDurationMultiplier_));
            if (tween.GetState()) flight.Append(tween);
        }
    // Counted before the flight can report its arrival, so that the count can't fall below 0.
    ++burst->flying;
    // The call owns the burst but only refers to this object and the particle; if this object is
    // gone by then, nothing happens.
    flight.AppendCall([self = engine::Ref(this), arrived = engine::Ref(&particle), burst] {
        if (self) self->Arrive(arrived, burst);
    });
    particle.SetActive(true);
}

void ParticleTweener::Arrive(const engine::Ref<engine::SceneObject>& particle, std::shared_ptr<Burst> burst) {
    std::erase(activeParticles_, particle);
    if (particle && particlePoolRoot_) {
        ResetParticle(*particle, *particlePoolRoot_);
        pooledParticles_.push_back(particle);
    }
    // Counts down even if the particle was destroyed on its way, or the burst would never end. The
    // object is already back in the pool when listeners hear of it, so an Emit from there can use
    // it again.
    --burst->flying;
    Raise(OnParticleComplete, onParticleComplete_);
    EndIfAllArrived(burst);
}

void ParticleTweener::EndIfAllArrived(const std::shared_ptr<Burst>& burst) {
    const bool hasEnded = burst->isComplete && burst->flying == 0;
    // Several paths lead here for the same burst. Only the one that really removes it from the
    // list raises the event, so it comes once per burst.
    if (hasEnded && std::erase(bursts_, burst) > 0) Raise(OnAllParticleComplete, onAllParticleComplete_);
}

}  // namespace Kestrow::SDK::VFX::Particles
