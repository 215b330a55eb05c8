#pragma once

// Only data uses these: older scenes of other games.

#include <string>
#include <vector>

#include "client/screens/legacy_ui/node/node.h"
#include "engine/anim/animation_curve.h"
#include "engine/scene/event_call.h"

namespace KestrowLib {

// Small things that templates of the older screens do without a class of their own.

/// Calls, each so many seconds after the one before.
struct KWActionEvent {
    static void Describe(engine::ClassBuilder<KWActionEvent>& type);
    float delay = 0;
    std::vector<engine::EventCall> kwEvent;
};
struct KWActionEventSequence {
    static void Describe(engine::ClassBuilder<KWActionEventSequence>& type);
    std::string Tag;
    std::vector<KWActionEvent> eventSequence;
};

/// Plays one of its sequences. Another one takes its place.
class KWActionEventTrigger : public Node {
public:
    static void Describe(engine::ClassBuilder<KWActionEventTrigger>& type);
    // Nothing happens for one that there isn't.
    void TriggerEventByIndex(int index);
    void TriggerEventByTag(const std::string& tag);

private:
    engine::Routine Execute(std::vector<KWActionEvent> events);

    std::vector<KWActionEventSequence> eventList_;
    engine::RoutineHandle executionRoutine_;
};

enum class NodeEventType { OnAwake, OnEnable, OnDisable, OnStart, OnDestroy };
std::vector<engine::EnumValue> EnumNames(NodeEventType*);

/// Plays a sound at a moment in the life of the node on its object.
class NodeEventPlayShout : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<NodeEventPlayShout>& type);

protected:
    void Created() override;
    virtual void ExecuteEvent();

    std::string shout_;
    bool loop_ = false;

private:
    NodeEventType eventType_ = NodeEventType::OnAwake;
};
/// Ends a sound that repeats.
class NodeEventStopShout : public NodeEventPlayShout {
protected:
    void ExecuteEvent() override;
};

/// Keeps some of its place, turn and size in the world, whatever it hangs on does.
class LockTransfom : public Node {
public:
    static void Describe(engine::ClassBuilder<LockTransfom>& type);

protected:
    void OnAwake() override;
    void OnLateUpdate() override;

private:
    bool lockPositionX_ = false, lockPositionY_ = false, lockPositionZ_ = false;
    bool lockRotationX_ = false, lockRotationY_ = false, lockRotationZ_ = false;
    bool lockScale_ = false;
};

/// As large as its distance from the middle of the screen says: at 0, and at 1 on the edge.
class ScaleablePosition : public Node {
public:
    static void Describe(engine::ClassBuilder<ScaleablePosition>& type);

protected:
    void OnStart() override;
    void OnLateUpdate() override;

private:
    engine::AnimationCurve scalingCurve_;
    float screenHalfWidthInUnits_ = 1;
};

struct AdaptedLook {
    engine::Color color = engine::Color::White();
    engine::Vec3 scale{1, 1, 1};
    std::string sortingLayer = "UI";
    int orderInLayer = 0;

    bool operator==(const AdaptedLook&) const = default;
};
/// Lets events and animations change the look of the picture or text of its object by its own fields: whatever changes
/// here is applied there.
class SpriteAnimationAdapter : public engine::Component, public AdaptedLook {
public:
    static void Describe(engine::ClassBuilder<SpriteAnimationAdapter>& type);

protected:
    void FirstFrame() override;
    void Frame() override;

private:
    AdaptedLook applied_;
};

}  // namespace KestrowLib
