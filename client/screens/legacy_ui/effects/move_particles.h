#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/screens/content/templates/scene_object_pool.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/servers/net/users/currency_type.h"
#include "engine/anim/particles.h"

namespace KestrowLib {

/// A burst of a gain that flies to where the player sees the currency, or to the first thing on the screen that bears
/// one of its names: the particles do, or all of the object.
class MoveParticles : public Node, public IPooledSceneObject {
public:
    static void Describe(engine::ClassBuilder<MoveParticles>& type);

    /// Where to look for the names; none: anywhere.
    void SetDestinationParent(engine::SceneObject* parent) { destinationParent_ = parent; }
    /// Back to where it was switched on.
    void ResetPosition();
    /// The burst is over. Whoever listens keeps the object: it isn't destroyed then.
    Kestrow::SDK::React::CallbackChain<engine::SceneObject&> OnBehaviorCompleted;

    void OnRequested() override { Object().SetActive(true); }
    void OnReturned() override { Object().SetActive(false); }

protected:
    void OnActiveChanged(bool active) override;

private:
    engine::Routine Live();
    engine::Routine MoveObject();
    engine::Routine SteerParticles();
    engine::Transform* GetDestinationObj() const;
    engine::Transform* FindFirstVisible(const std::string& name) const;

    CurrencyType currencyType_ = CurrencyType::None;
    std::vector<std::string> destinationNames_;  ///< in the order in which they are tried
    engine::Ref<engine::SceneObject> destinationParent_;
    bool mustBeInCamera_ = false;
    float moveSpeed_ = 0;     ///< 100: there in a second
    bool moveDelay_ = false;  ///< the particles wait for the time that follows; the object does so anyway
    float moveDelayTime_ = 0;
    bool moveObject_ = false;  ///< all of it, not its particles
    bool moveOnStart_ = true;  ///< it goes as soon as it is switched on
    float moveDuration_ = 1;
    std::string moveEffect_ = "Exp10";  ///< the name of an interpolator
    float lifeTime_ = 5;
    bool destroyParticles_ = true;

    engine::Vec2 originPos_;
};

/// Pools of such bursts, by the hash of their template's name.
namespace ParticlesManagerStatic {
/// The handle for Spawn; a second time the same.
std::int32_t InitPool(const std::string& resourceName, int initialSize, int maxSize, PoolBehaviorType behavior);
/// Goes back when it is over. None when all are under way.
engine::SceneObject* Spawn(std::int32_t handle);
}  // namespace ParticlesManagerStatic

/// Puts the particles of its object on another layer of the drawing order.
class ChangeParticleSortingLayer : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<ChangeParticleSortingLayer>& type);

protected:
    void Created() override;

private:
    std::string sortingLayer_ = "Default";
    int orderInLayer_ = 0;
};

/// Pulls all particles of its object towards a target, frame by frame.
class ParticleAttractor : public engine::Component {
public:
    static constexpr std::size_t MAX_PARTICLES_WARNING = 10;  ///< more of them are mentioned in the log

    static void Describe(engine::ClassBuilder<ParticleAttractor>& type);

protected:
    void Frame() override;

private:
    engine::Ref<engine::Transform> target_;
    float speed_ = 5;  ///< units in a second
};

}  // namespace KestrowLib
