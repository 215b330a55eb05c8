#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib {

class ShineSpawner;

/// A place where something may sparkle.
struct ShinePoint {
    static void Describe(engine::ClassBuilder<ShinePoint>& type);

    engine::Ref<engine::Transform> Location;  ///< none sparkles while it is off
    std::string SortingLayer;
    int SortingInc = 0;  ///< above the spawner's own order
    // From and to, by chance:
    engine::Vec2 RandLifeTime{2, 3};
    engine::Vec2 RandScale{0.5f, 1.5f};
    engine::Vec2 RandRotation{0, 360};
    float Opacity = 0.5f;
};

/// Grows, turns and fades in and out at a point, then goes back to its spawner. Lies on the spawner's template.
class Shine : public Node {
public:
    static void Describe(engine::ClassBuilder<Shine>& type);

    void Show(ShineSpawner& spawner, const ShinePoint& point);
    void ReturnToPool();

protected:
    void OnActiveChanged(bool active) override;
    /// With the opacity as it is to begin.
    virtual NodeActionPtr CreateShineAnimation(const ShinePoint& point);

private:
    engine::Ref<ShineSpawner> spawner_;  ///< while it shows
    engine::Ref<engine::Transform> location_;
    int sortingInc_ = 0;
};

/// Lets things sparkle now and then, each time at one of its points. A few sparkles serve for all of them.
class ShineSpawner : public Node {
public:
    static void Describe(engine::ClassBuilder<ShineSpawner>& type);

    /// One for each location.
    void RegisterSpawnPoint(const ShinePoint& point);
    void UnregisterSpawnPoint(const engine::Transform& location);

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;
    void OnDie() override;

private:
    friend class Shine;
    engine::Routine Spawn();
    /// None when all of them show.
    Shine* GetShine();
    void ReturnToPool(Shine& shine, const engine::Ref<engine::Transform>& location);

    std::vector<ShinePoint> spawnPoints_;
    std::shared_ptr<const engine::SceneObject> shineTemplate_;
    int poolSize_ = 5;
    float spawnInterval_ = 2;       ///< seconds between two chances
    float spawnPercentage_ = 0.3f;  ///< from 0 to 1
    bool uniqueSpawnPoints_ = true;
    int baseOrderInLayer_ = 0;

    engine::RoutineHandle spawning_;                     ///< while its object is on
    std::vector<engine::Ref<engine::Transform>> taken_;  ///< where something sparkles now, if that matters
    std::deque<engine::Ref<Shine>> pool_;
    std::vector<engine::Ref<engine::SceneObject>> made_;
};

/// Gives its own place to a spawner.
class ShineSpawnPoint : public Node {
public:
    static void Describe(engine::ClassBuilder<ShineSpawnPoint>& type);
    void Register();
    void Unregister();

protected:
    void OnStart() override;

private:
    engine::Ref<ShineSpawner> spawner_;
    std::string shineSpawnerName_;  ///< to find it by, when it isn't set
    ShinePoint spawnPoint_;
};

}  // namespace KestrowLib
