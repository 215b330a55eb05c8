#pragma once

#include <string>
#include <vector>

#include "client/base/core/react/event.h"
#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace TandrelRudivirod::Presentation {

/// How a pawn gets to its next square.
enum class MovementType { Direct, StepByStep, Teleport };

/// Moves its object over a number of places in the world. Each pawn has one for every way of moving; the template says
/// how it moves.
class BaseMovement : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<BaseMovement>&) {}

    /// Without places it has arrived at once.
    virtual void DoMove(const std::vector<engine::Vec3>& path) = 0;
    /// Back to where the move began, and waits there.
    virtual void Stop() {}
    /// The move that was made last, once more from its beginning.
    virtual void Restart() {}
    /// Ends the move where the object is. Nobody hears of an arrival.
    virtual void Abandon() = 0;

    /// Seconds for each place.
    virtual void SetCellDuration(float) {}
    virtual float CalculateDuration(const std::vector<engine::Vec3>&) const { return 0; }

    Kestrow::SDK::React::Event<> OnStart;
    /// At each place but the last.
    Kestrow::SDK::React::Event<> OnWayPoint;
    Kestrow::SDK::React::Event<> OnArrive;
};

/// What the ways along a path share.
class PathMovement : public BaseMovement {
public:
    static void Describe(engine::ClassBuilder<PathMovement>& type);

    void DoMove(const std::vector<engine::Vec3>& path) override;
    void Stop() override { move_.Rewind(); }
    void Restart() override { move_.Restart(); }
    void Abandon() override { move_.Kill(); }
    void SetCellDuration(float seconds) override { cellDuration_ = seconds; }
    float CalculateDuration(const std::vector<engine::Vec3>& path) const override {
        return cellDuration_ * float(path.size());
    }

protected:
    virtual void ReachWayPoint() { OnWayPoint.Invoke(); }
    engine::Ease Ease() const { return engine::EaseByName(easeType_); }

    engine::Tween move_;

private:
    float cellDuration_ = 0.5f;
    std::string easeType_ = "InOutQuad";
    bool lookAhead_ = false;             ///< turns it along its way,
    float lookAheadPercentage_ = 0.05f;  ///< towards where it will be after this part of the path
};

/// Glides along the whole path without a halt.
class DirectMovement : public PathMovement {
public:
    static void Describe(engine::ClassBuilder<DirectMovement>& type);
};

/// Goes from place to place and rests on each.
class StepByStepMovement : public PathMovement {
public:
    static void Describe(engine::ClassBuilder<StepByStepMovement>& type);

    void Stop() override;
    void Restart() override;
    void Abandon() override;

private:
    void ReachWayPoint() override;
    engine::Task<> Rest(engine::CancellationToken rest);

    float wayPointDuration_ = 0.5f;  ///< seconds of a rest
    engine::CancellationSource rest_;
};

/// Waits, and is at the last place.
class TeleportMovement : public BaseMovement {
public:
    static void Describe(engine::ClassBuilder<TeleportMovement>& type);

    void DoMove(const std::vector<engine::Vec3>& path) override;
    void Abandon() override { jump_ = engine::CancellationSource(); }

private:
    engine::Task<> Jump(engine::Vec3 destination, engine::CancellationToken jump);

    float teleportTime_ = 0.5f;
    engine::CancellationSource jump_;
};

}  // namespace TandrelRudivirod::Presentation
