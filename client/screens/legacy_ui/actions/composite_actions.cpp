/*
 * Builds larger actions out of smaller ones: one after another, side by side, or as a group that
 * ends with the first to finish. Run starts children and hands them the target; Update passes the
 * time on, then checks whether the whole is done or goes on. A target that is gone stops the whole
 * group. Children are held by shared pointers and updated through local copies, because a child's
 * own code may change the group while it runs.
 */
#include "client/screens/legacy_ui/actions/composite_actions.h"

#include <algorithm>

#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib {
namespace {

void RunOn(const engine::Ref<engine::SceneObject>& target, NodeAction& action) {
    // A child that was given its own target keeps it, so one group can move several objects.
    if (!action.GameObject.WasSet()) action.GameObject = target;
    action.Run();
}

}  // namespace

std::shared_ptr<NodeActionSequence> NodeActionSequence::Create(NodeActions actions) {
    return std::make_shared<NodeActionSequence>(std::move(actions));
}

NodeActionSequence::NodeActionSequence(NodeActions actions) : actionQueue_(actions.begin(), actions.end()) {}

std::shared_ptr<NodeActionSequence> NodeActionSequence::Add(const NodeActions& actions) {
    actionQueue_.insert(actionQueue_.end(), actions.begin(), actions.end());
    // shared_from_this needs a shared pointer that already owns the action, so Add must not be
    // called on one made on the stack.
    return std::static_pointer_cast<NodeActionSequence>(shared_from_this());
}

void NodeActionSequence::Run() {
    NodeAction::Run();
    if (actionQueue_.empty()) return;
    runningAction_ = actionQueue_.front();
    actionQueue_.pop_front();
    // A repeated child goes to the back, so the queue turns instead of emptying: A, B becomes B, A
    // while A runs.
    if (CheckForRepeat()) actionQueue_.push_back(runningAction_);
    RunOn(GameObject, *runningAction_);
}

void NodeActionSequence::Update(float dt) {
    if (!HasStarted() || IsFrozen()) return;
    if (IsTargetGone()) return Stop(true);
    const NodeActionPtr running = runningAction_;
    if (running) running->Update(dt);
    // The child may have ended the whole sequence during its update, so that is asked first. An
    // empty sequence has no running child and goes on to End.
    if (HasFinished() || (running && !running->HasFinished())) return;
    runningAction_ = nullptr;
    if (actionQueue_.empty())
        End();
    else
        Run();
}

std::shared_ptr<NodeActionParallel> NodeActionParallel::Create(NodeActions actions) {
    return std::make_shared<NodeActionParallel>(std::move(actions));
}

std::shared_ptr<NodeActionParallel> NodeActionParallel::Add(const NodeActions& actions) {
    actions_.insert(actions_.end(), actions.begin(), actions.end());
    return std::static_pointer_cast<NodeActionParallel>(shared_from_this());
}

void NodeActionParallel::Run() {
    NodeAction::Run();
    // Runs over a copy, since a child that calls Add would otherwise invalidate the iteration.
    for (const NodeActionPtr& action : NodeActions(actions_)) RunOn(GameObject, *action);
}

void NodeActionParallel::Update(float dt) {
    if (!HasStarted() || IsFrozen()) return;
    if (IsTargetGone()) return Stop(true);
    const NodeActions actions = actions_;
    for (auto action = actions.rbegin(); action != actions.rend(); ++action) (*action)->Update(dt);
    if (HasFinished()) return;
    // This also holds for an empty list, so a group without children is done at its first update.
    if (!std::all_of(actions.begin(), actions.end(), [](const auto& action) { return action->HasFinished(); })) return;
    if (CheckForRepeat())
        Run();
    else
        End();
}

NodeActionPtr NodeActionSpawn::Create(NodeActions actions) {
    return std::make_shared<NodeActionSpawn>(std::move(actions));
}

void NodeActionSpawn::Run() {
    // The list is emptied as it is taken, so a second Run does not start the same children again.
    // Unlike RunOn, this replaces a target that a child already had.
    for (const NodeActionPtr& action : std::exchange(actions_, {})) {
        action->GameObject = GameObject;
        action->Run();
        running_.push_back(action);
    }
    MarkRunning(true);
}

void NodeActionSpawn::Update(float dt) {
    if (!HasStarted()) return;
    if (IsTargetGone()) return Stop(true);
    const NodeActions running = running_;
    for (const NodeActionPtr& action : running) action->Update(dt);
    if (std::any_of(running.begin(), running.end(), [](const auto& action) { return action->HasFinished(); })) Stop();
}

NodeActionPtr NodeActionBlink::Create(float duration, float maxAlpha) {
    return std::make_shared<NodeActionBlink>(duration, maxAlpha);
}

NodeActionBlink::NodeActionBlink(float duration, float maxAlpha)
    : NodeActionSequence(
          {NodeActionAlphaTo::Create(duration / 2, maxAlpha), NodeActionAlphaTo::Create(duration / 2, 0)}) {
    // With a duration of 1, each half of the blink takes 0.5.
    repeatAgain_ = true;
}

NodeActionPtr NodeActionFactory::CreateShowHideNodeAnim(Node& node, bool show, float duration,
                                                        Interpolator::Ptr interpolator) {
    const auto scale = NodeActionScaleTo::Create(duration, show ? 1 : 0)
                           ->SetInterpolator(interpolator ? std::move(interpolator) : Interpolator::Elastic2OutInst);
    if (show) return scale;
    const auto switchOff = engine::Delegate<void()>::Of<&Node::DisableNode>(&node);
    // Switching off comes after the scaling in the sequence, so the node stays visible while it
    // shrinks.
    return NodeActionSequence::Create({scale, NodeActionInvoke::Create(switchOff)});
}

}  // namespace KestrowLib
