#pragma once

#include <deque>
#include <vector>

#include "client/screens/fx/actions/node_action.h"

namespace KestrowLib {

class Node;

// Node actions made of others. Those inside change the target of the whole unless they have one of their own, and run
// only through it.

using NodeActions = std::vector<NodeActionPtr>;

/// One after another; each begins in the update in which the one before it ends. Repeated, it goes round without end.
class NodeActionSequence : public NodeAction {
public:
    static std::shared_ptr<NodeActionSequence> Create(NodeActions actions);
    explicit NodeActionSequence(NodeActions actions = {});
    /// Before it runs.
    std::shared_ptr<NodeActionSequence> Add(const NodeActions& actions);

    void Run() override;
    void Update(float dt) override;

private:
    std::deque<NodeActionPtr> actionQueue_;
    NodeActionPtr runningAction_;
};

/// All at once, until the last has ended.
class NodeActionParallel : public NodeAction {
public:
    static std::shared_ptr<NodeActionParallel> Create(NodeActions actions);
    explicit NodeActionParallel(NodeActions actions) : actions_(std::move(actions)) {}
    std::shared_ptr<NodeActionParallel> Add(const NodeActions& actions);

    void Run() override;
    void Update(float dt) override;

private:
    NodeActions actions_;
};

/// All at once and all on its own target, until the first has ended.
class NodeActionSpawn : public NodeAction {
public:
    static NodeActionPtr Create(NodeActions actions);
    explicit NodeActionSpawn(NodeActions actions) : actions_(std::move(actions)) {}

    void Run() override;
    void Update(float dt) override;

private:
    NodeActions actions_, running_;
};

/// Fades between an opacity and nothing until it is stopped.
class NodeActionBlink : public NodeActionSequence {
public:
    static NodeActionPtr Create(float duration = 0.25f, float maxAlpha = 0.5f);
    NodeActionBlink(float duration, float maxAlpha);
};

namespace NodeActionFactory {
/// Grows the node to its full size, or shrinks it to nothing and switches it off. With a swing, unless told otherwise.
NodeActionPtr CreateShowHideNodeAnim(Node& node, bool show, float duration = 0.4f, Interpolator::Ptr interpolator = {});
}  // namespace NodeActionFactory

}  // namespace KestrowLib
