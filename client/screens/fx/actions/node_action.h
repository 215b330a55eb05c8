#pragma once

#include <memory>
#include <string>

#include "client/base/core/react/callback_chain.h"
#include "client/screens/fx/actions/interpolator.h"
#include "engine/base/ref.h"
#include "engine/scene/scene_object.h"

namespace KestrowLib {

class NodeAction;
using NodeActionPtr = std::shared_ptr<NodeAction>;
using NodeActionHandler = engine::Delegate<void(NodeAction&)>;

/// A motion of the older screens: changes one object over a span of time, advanced at the end of every frame by the
/// node that runs it (see Node::RunAction), and held while that node is switched off. node_actions.h has the kinds:
///   node.RunAction(NodeActionScaleTo::Create(0.4f, 1.2f)
///                      ->SetInterpolator(Interpolator::BackOutInst)
///                      ->OnFinish(NodeActionHandler::Of<&Prize::OnGrown>(this)));
/// An ended action may be run again; it then starts from the values that its target had at the first run. For new
/// screens use engine::Tween.
class NodeAction : public virtual engine::Tracked, public std::enable_shared_from_this<NodeAction> {
public:
    // How it runs. Each answers the action itself.

    /// When it has come to its end.
    NodeActionPtr OnFinish(NodeActionHandler callback);
    /// When it ends in whatever way.
    NodeActionPtr OnEnd(NodeActionHandler callback);
    /// From the start again and again, `NumRepeats` times.
    NodeActionPtr Repeat(bool repeat = false);
    /// There and back within its time.
    NodeActionPtr SetPingPong(bool pingPong = false);
    NodeActionPtr SetReverse(bool reverse = false);
    /// Waits while the camera is frozen.
    NodeActionPtr SetPauseOnFreeze(bool pauseOnFreeze = false);
    NodeActionPtr SetInterpolator(Interpolator::Ptr interpolator);
    /// For actions inside others, which change the same object as those otherwise.
    NodeActionPtr SetTargetObject(const engine::Component* component);
    NodeActionPtr SetTag(std::string tag);

    /// What it changes.
    engine::Ref<engine::SceneObject> GameObject;
    float Duration;       ///< seconds of one run
    int NumRepeats = -1;  ///< no limit
    std::string Tag;      ///< to find it again, see Node::StopAction

    // Whoever runs it calls these.

    virtual void Run();
    virtual void Update(float dt);
    /// Comes to its end.
    void End() { Stop(); }
    /// With force it ends without having finished. An ended one stays as it is.
    void Stop(bool force = false);

    bool HasStarted() const { return hasStarted_; }
    bool HasFinished() const { return hasFinished_; }
    /// Of the present run, in seconds.
    float AccTime() const { return accTime_; }
    void SetAccTime(float seconds) { accTime_ = seconds; }
    /// How much of the present run lies behind it, from 0 to 1: the other way round, or there and back, if asked for.
    float Percent() const { return percent_; }

    Kestrow::SDK::React::CallbackChain<NodeAction&> onEnd, onFinished, onUpdate;

protected:
    explicit NodeAction(float duration = 0) : Duration(duration) {}

    /// Before the first run: remembers where the target starts from.
    virtual void FetchNodeProperties() {}
    /// Gives the target what belongs to the present Percent.
    virtual void PerformActionLogic() {}
    virtual bool ActionHasEnded() const { return accTime_ >= Duration; }

    /// Where the curve is between the two now.
    float Eval(float from, float to) const { return interpolator_->Eval(from, to, percent_); }
    /// Its run is over, and it has to begin the next one.
    bool CheckForRepeat();
    bool IsFrozen() const;
    bool IsReverse() const { return reverse_; }
    /// It had a target, which has died since.
    bool IsTargetGone() const { return GameObject.WasSet() && !GameObject; }

    void MarkRunning(bool running) {
        hasStarted_ = running;
        hasFinished_ = !running;
    }

    bool repeatAgain_ = false;

private:
    void UpdateActionTime(float dt);

    Interpolator::Ptr interpolator_ = Interpolator::LinearInst;
    float accTime_ = 0;
    float percent_ = 0;
    bool hasStarted_ = false;
    bool hasFinished_ = false;
    bool propsFetched_ = false;
    bool pingPong_ = false;
    bool reverse_ = false;
    bool pauseOnFreeze_ = false;
};

}  // namespace KestrowLib
