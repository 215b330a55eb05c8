#pragma once

#include "client/base/core/behaviour/actor.h"
#include "engine/anim/ease.h"

namespace KestrowLib {

/// The pointer of a RouletteCanvas. A kick swings it away, and it falls back.
class RouletteCanvasFlipper : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<RouletteCanvasFlipper>& type) { type.Base<Actor>(); }

    virtual void Init(engine::Ease away, engine::Ease back);
    /// So many degrees, and so many seconds for each way. One that swings already gets there sooner.
    virtual void RotateAway(float degrees, float seconds);
    bool IsRotating() const { return state_ != State::NotRotating; }
    /// Degrees from where it rests.
    float Away() const { return away_; }

private:
    enum class State { NotRotating, RotatingAway, RotatingBack };

    void Turn(State state, float degrees, float seconds);

    State state_ = State::NotRotating;
    engine::Ease awayCurve_ = engine::Ease::OutCubic, backCurve_ = engine::Ease::InCubic;
    float away_ = 0;
    float part_ = 0;      ///< how far it is away: of the time that it takes
    float length_ = 0;    ///< seconds of this way
    float duration_ = 0;  ///< seconds of the way back
};

/// A wheel that turns to whatever was drawn, in a given time, without any physics:
///   wheel->Spin(wheel->GetAngleFromSliceId(prize), [this] { ShowPrize(); });
class RouletteCanvas : public Kestrow::SDK::Behaviour::Actor {
public:
    static constexpr int NumSlices = 12;
    static constexpr float AnglePerSlice = 360.f / NumSlices;

    static void Describe(engine::ClassBuilder<RouletteCanvas>& type);

    /// Some full turns, and then to that angle.
    virtual void Spin(float angle, std::function<void()> onComplete = {});
    /// Somewhere in the slice, but not at its edge.
    float GetAngleFromSliceId(int slice) const;
    void SetInitialAngle(float degrees);

protected:
    void OnAwake() override;

private:
    void Turn(float degrees, float kick, float kickSeconds);

    engine::Ref<engine::Transform> rouletteTransform_;
    engine::Ref<RouletteCanvasFlipper> flipper_;
    int fullRotationsPerSpin_ = 3;
    float spinDuration_ = 8;
    engine::Ease spinCurve_ = engine::Ease::OutCubic;
    float randomAngleMultiplier_ = 0.35f;  ///< of a slice, to both sides
    // Kicks grow weaker and slower until it stands.
    float angleStart_ = 80, angleEnd_ = 45;
    engine::Ease angleCurve_ = engine::Ease::OutCubic;
    float durationStart_ = 0.1f, durationEnd_ = 0.5f;
    engine::Ease durationCurve_ = engine::Ease::OutCubic;
    float maxAngleRestart_ = 30;  ///< a pointer that is further away isn't kicked
    engine::Ease rotateAwayCurve_ = engine::Ease::OutCubic, rotateBackCurve_ = engine::Ease::InCubic;
    float startingAngle_ = 0, currentAngle_ = 0;
};

}  // namespace KestrowLib
