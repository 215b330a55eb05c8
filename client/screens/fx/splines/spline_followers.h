#pragma once

// Only data uses these: older scenes of other games.

#include <vector>

#include "client/base/core/game_names.h"
#include "client/screens/fx/splines/b_spline.h"

namespace KestrowLib {

using Kestrow::SDK::Behaviour::Actor;

/// What a follower does at the end of its way.
enum class FollowMode { Once, Loop, PingPong };
inline std::vector<engine::EnumValue> EnumNames(FollowMode*) { return {{"Once", 0}, {"Loop", 1}, {"PingPong", 2}}; }

/// Glides along the whole way.
class BSplinePathController : public Actor {
public:
    static void Describe(engine::ClassBuilder<BSplinePathController>& type);

    bool Play = false;

protected:
    void OnAwake() override;
    void Frame() override;

private:
    engine::Ref<BSpline> spline_;
    float duration_ = 1;  ///< seconds for the whole way
    bool lookForward_ = false;
    FollowMode mode_ = FollowMode::Once;
    bool playOnAwake_ = false;
    float progress_ = 0;
    bool goingForward_ = true;
};

/// Lays copies of its items along a way, at even distances of its time.
class BSplinePlacer : public Actor {
public:
    static void Describe(engine::ClassBuilder<BSplinePlacer>& type);
    void RefreshPlacements();

protected:
    void OnAwake() override;

private:
    engine::Ref<BSpline> spline_;
    int frequency_ = 1;  ///< how often all items are laid
    bool lookForward_ = false;
    bool placeOnAwake_ = false;
    std::vector<engine::Ref<engine::Transform>> items_;
};

/// Goes from stop to stop: the anchors of its way, and the chunks between them. At each it waits for Resume, or goes on
/// by itself after a rest.
class BSplineStepFollow : public Actor {
public:
    using Event = Kestrow::SDK::React::Event<BSplineStepFollow&>;
    static void Describe(engine::ClassBuilder<BSplineStepFollow>& type);

    /// From the beginning.
    void Play();
    /// Back to the beginning; the object stays where it is.
    void Stop();
    void Pause();
    void Resume();
    /// Only shows it there.
    void SnapTo(int curve) { SetToTime(spline_ ? spline_->GetCurveTime(curve).first : 0); }
    void SnapToInit() { SnapTo(0); }
    /// With two of them the next stop is passed without a pause.
    void AddIgnorePauseStep() { ++ignorePauseSteps_; }
    /// Takes one away; true when none is left.
    bool ConsumeIgnorePause();

    Event OnPlay, OnStop, OnFinished, OnPause, OnResume, OnStep;

    bool IsStopped() const { return isStopped_; }
    bool IsPlaying() const { return isPlaying_; }
    bool IsPaused() const { return isPaused_; }
    bool IsSleeping() const { return Now() < sleepEndTime_; }
    float Progress() const { return progress_; }
    bool IsAtJoint() const { return progress_ <= 0 || progress_ >= 1; }
    int Joint() const { return joint_; }  ///< the anchor that it reached last
    int Curve() const { return curve_; }

protected:
    void OnAwake() override;
    void Frame() override;

private:
    struct Turn {
        bool isFinished, isCeiling;
    };
    bool IsStreaming() const { return autoStep_ && stepSleepTime_ <= 0; }
    double Now() const;
    /// Keeps the progress between 0 and 1, as its mode says.
    Turn TurnAtEnds();
    /// True at a new stop.
    bool ReachChunk(bool hasStepped);
    void Step();
    void SetToTime(float time);

    engine::Ref<BSpline> spline_;
    float duration_ = 1;  ///< seconds for each curve
    bool lookForward_ = false;
    bool forwardDirection_ = true;
    bool autoStep_ = false;
    float stepSleepTime_ = 0;
    bool useRealTime_ = true;
    bool stopOnFinish_ = true;
    FollowMode mode_ = FollowMode::Once;
    bool playOnAwake_ = false;

    bool isStopped_ = false, isPlaying_ = false, isPaused_ = false;
    float progress_ = 0;
    int joint_ = 0, curve_ = 0, chunk_ = 0;
    int previousJoint_ = 0, previousChunk_ = 0;  ///< -1: none since Play
    int ignorePauseSteps_ = 0;
    double sleepEndTime_ = 0;
};

}  // namespace KestrowLib
