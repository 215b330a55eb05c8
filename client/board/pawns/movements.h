#pragma once

#include <string>
#include <vector>

#include "client/core/react/event.h"
#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace TandrelRudivirod::Presentation {

/// How a pawn gets to its next square.
enum class MovementType { Direct, StepByStep, Teleport };

/// Moves its object over a number of places in the world. Each pawn has one for every way of moving; the scene file
/// says how fast it is.
class BaseMovement : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<BaseMovement>&) {}

    /// Without places it has arrived at once.
    virtual void DoMove(const std::vector<engine::Vec3>& path) = 0;
    /// Ends the move where the object is. Nobody hears of an arrival.
    virtual void Stop() = 0;

    Kestrow::SDK::React::Event<> OnStart;
    /// At each place but the last.
    Kestrow::SDK::React::Event<> OnWayPoint;
    Kestrow::SDK::React::Event<> OnArrive;
};

/// Glides along the whole path without a halt.
class DirectMovement : public BaseMovement {
public:
    static void Describe(engine::ClassBuilder<DirectMovement>& type);
    void DoMove(const std::vector<engine::Vec3>& path) override;
    void Stop() override { move_.Kill(); }

private:
    float cellDuration_ = 0.5f;  ///< for each place
    std::string ease_ = "InOutQuad";
    engine::Tween move_;
};

/// Goes from place to place and rests on each.
class StepByStepMovement : public BaseMovement {
public:
    static void Describe(engine::ClassBuilder<StepByStepMovement>& type);
    void DoMove(const std::vector<engine::Vec3>& path) override;
    void Stop() override { steps_ = engine::CancellationSource(); }

private:
    engine::Task<> Walk(std::vector<engine::Vec3> path, engine::CancellationToken steps);

    float cellDuration_ = 0.4f;      ///< for each place
    float wayPointDuration_ = 0.5f;  ///< of the rest between two steps
    std::string ease_ = "InOutQuad";
    engine::CancellationSource steps_;
};

/// Waits, and is at the last place.
class TeleportMovement : public BaseMovement {
public:
    static void Describe(engine::ClassBuilder<TeleportMovement>& type);
    void DoMove(const std::vector<engine::Vec3>& path) override;
    void Stop() override { jump_ = engine::CancellationSource(); }

private:
    engine::Task<> Jump(engine::Vec3 destination, engine::CancellationToken jump);

    float teleportTime_ = 0.5f;
    engine::CancellationSource jump_;
};

}  // namespace TandrelRudivirod::Presentation
