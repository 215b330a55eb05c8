/*
 * Gives scene objects small behaviours that are set up through described fields alone. The trigger
 * runs timed lists of calls as a routine, and the shout components hook themselves to the life of
 * the node beside them. LockTransfom and ScaleablePosition register for updates and correct their
 * transform in OnLateUpdate, after the base's part. SpriteAnimationAdapter takes its look from the
 * renderers on its first frame and afterwards pushes changed fields back to them.
 */
#include "client/screens/legacy_ui/keyed/editor_components.h"

#include <algorithm>

#include "client/base/core/behaviour/update_handlers.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

// Calls

void KWActionEventTrigger::Describe(engine::ClassBuilder<KWActionEventTrigger>& type) {
    type.Base<Node>()
        .Field("eventList", &KWActionEventTrigger::eventList_)
        .Property("triggerEventByIndex", nullptr, &KWActionEventTrigger::TriggerEventByIndex)
        .Property("triggerEventByTag", nullptr, &KWActionEventTrigger::TriggerEventByTag);
}

void KWActionEventTrigger::TriggerEventByIndex(int index) {
    if (index < 0 || index >= int(eventList_.size())) return;
    // One handle serves all sequences, so the one under way ends here, with its remaining calls
    // never made. An index out of range returns before this and leaves it running.
    executionRoutine_.Stop();
    executionRoutine_ = StartRoutine(Execute(eventList_[std::size_t(index)].eventSequence));
}

void KWActionEventTrigger::TriggerEventByTag(const std::string& tag) {
    // The first match wins: if two sequences share a tag, the second can be reached by index only.
    const auto sequence = std::ranges::find(eventList_, tag, &KWActionEventSequence::Tag);
    if (sequence != eventList_.end()) TriggerEventByIndex(int(sequence - eventList_.begin()));
}

// Takes the list by value because the routine outlives the call that starts it: its copy stays
// valid across each wait, even if eventList_ changes meanwhile.
engine::Routine KWActionEventTrigger::Execute(std::vector<KWActionEvent> events) {
    for (const KWActionEvent& event : events) {
        // An event without calls is skipped along with its delay. With delays of 1, 2 and 3
        // seconds and nothing to call in the second, the third is made after 4 seconds, not 6.
        if (event.kwEvent.empty()) continue;
        if (event.delay > 0) co_await engine::Delay(event.delay);
        for (const engine::EventCall& call : event.kwEvent) call();
    }
}

// Sounds

std::vector<engine::EnumValue> EnumNames(NodeEventType*) {
    // The numbers are the enumerators' positions in NodeEventType, so a new one put in the middle
    // has to shift them here too.
    return {{"OnAwake", 0}, {"OnEnable", 1}, {"OnDisable", 2}, {"OnStart", 3}, {"OnDestroy", 4}};
}

void NodeEventPlayShout::Describe(engine::ClassBuilder<NodeEventPlayShout>& type) {
    type.Base<Component>()
        .Field("eventType", &NodeEventPlayShout::eventType_)
        .Field("shout", &NodeEventPlayShout::shout_)
        .Field("loop", &NodeEventPlayShout::loop_);
}

void NodeEventPlayShout::Created() {
    auto* const owner = Get<Node>();
    if (!owner) return;
    // The template may list it behind its node, which is awake and on by then.
    const bool isLate = owner->IsAlive();
    // For a node that is already alive the awake moment has passed, and so has the first
    // activation if it is running. The hooks below would miss these, so the event is made up for
    // here. An OnEnable one still hooks itself, for later activations.
    if (isLate &&
        (eventType_ == NodeEventType::OnAwake || (eventType_ == NodeEventType::OnEnable && owner->IsRunning())))
        ExecuteEvent();
    const Node::Callback execute(*this, [this](Node&) { ExecuteEvent(); });
    if (eventType_ == NodeEventType::OnAwake) owner->OnPostAwake += execute;
    if (eventType_ == NodeEventType::OnStart) owner->OnPostStart += execute;
    if (eventType_ == NodeEventType::OnDestroy) owner->OnPostDie += execute;
    if (eventType_ != NodeEventType::OnEnable && eventType_ != NodeEventType::OnDisable) return;
    // One hook serves both directions. For OnDisable the comparison on the right is false, so it
    // matches active == false; for OnEnable it matches true.
    owner->OnPostActivate += {*this, [this](Node&, bool active) {
                                  if (active == (eventType_ == NodeEventType::OnEnable)) ExecuteEvent();
                              }};
}

void NodeEventPlayShout::ExecuteEvent() {
    loop_ ? IShouter::Current().ShoutLoop(shout_) : IShouter::Current().Shout(shout_);
}

void NodeEventStopShout::ExecuteEvent() {
    // Only a loop is ended; with loop_ off this does nothing and a single shout runs out by
    // itself.
    if (loop_) IShouter::Current().StopShoutLoop(shout_);
}

// Places

void LockTransfom::Describe(engine::ClassBuilder<LockTransfom>& type) {
    type.Base<Node>()
        .Field("lockPositionX", &LockTransfom::lockPositionX_)
        .Field("lockPositionY", &LockTransfom::lockPositionY_)
        .Field("lockPositionZ", &LockTransfom::lockPositionZ_)
        .Field("lockRotationX", &LockTransfom::lockRotationX_)
        .Field("lockRotationY", &LockTransfom::lockRotationY_)
        .Field("lockRotationZ", &LockTransfom::lockRotationZ_)
        .Field("lockScale", &LockTransfom::lockScale_);
}

void LockTransfom::OnAwake() {
    Node::OnAwake();
    UpdateHandlers::RegisterUpdateCallback(*this, true);
}

void LockTransfom::OnLateUpdate() {
    Node::OnLateUpdate();
    // Chooses axis by axis between the present value and the kept one. With only x locked, now (5,
    // 2, 0) and kept (1, 9, 3) give (1, 2, 0), so the free axes still follow the parent.
    const auto mix = [](engine::Vec3 now, engine::Vec3 kept, bool x, bool y, bool z) {
        return engine::Vec3{x ? kept.x : now.x, y ? kept.y : now.y, z ? kept.z : now.z};
    };
    if (lockPositionX_ || lockPositionY_ || lockPositionZ_)
        Transform().SetPosition(mix(Transform().Position(), Initial().InitialPositionAbsolute, lockPositionX_,
                                    lockPositionY_, lockPositionZ_));
    // Locks Euler angles, not the rotation as a whole: both rotations are split into angles, mixed
    // and put together again.
    if (lockRotationX_ || lockRotationY_ || lockRotationZ_)
        Transform().SetWorldRotation(engine::Rotation::FromEuler(mix(Transform().WorldRotation().Euler(),
                                                                     Initial().InitialRotationAbsolute.Euler(),
                                                                     lockRotationX_, lockRotationY_, lockRotationZ_)));
    if (lockScale_) Transform().SetLocalScale({Initial().InitialScale, 0});  // flat, so that nothing leans out
}

void ScaleablePosition::Describe(engine::ClassBuilder<ScaleablePosition>& type) {
    type.Base<Node>().Field("scalingCurve", &ScaleablePosition::scalingCurve_);
}

void ScaleablePosition::OnStart() {
    Node::OnStart();
    // Read once, so a later change of the camera's view isn't followed. Without a main camera the
    // value stays 1 and the curve gets the plain distance in world units.
    if (const auto* camera = engine::Camera::Main()) screenHalfWidthInUnits_ = camera->WorldView().width / 2;
    UpdateHandlers::RegisterUpdateCallback(*this, true);
}

void ScaleablePosition::OnLateUpdate() {
    Node::OnLateUpdate();
    // Left and right count alike, and height doesn't matter. With a half width of 8, x = -4 reads
    // the curve at 0.5; beyond the edge the input exceeds 1.
    const float scale = engine::Evaluate(scalingCurve_, std::abs(Transform().Position().x) / screenHalfWidthInUnits_);
    Transform().SetLocalScale({scale, scale, scale});
}

// Looks

void SpriteAnimationAdapter::Describe(engine::ClassBuilder<SpriteAnimationAdapter>& type) {
    type.Base<Component>()
        .Field("color", &SpriteAnimationAdapter::color)
        .Field("scale", &SpriteAnimationAdapter::scale)
        .Field("sortingLayer", &SpriteAnimationAdapter::sortingLayer)
        .Field("orderInLayer", &SpriteAnimationAdapter::orderInLayer);
}

void SpriteAnimationAdapter::FirstFrame() {
    // With both a picture and a text it begins as the text does.
    for (const auto* renderer : Object().GetAll<engine::Renderer>()) {
        const auto* const sprite = dynamic_cast<const engine::SpriteRenderer*>(renderer);
        // Each renderer overwrites the look of the one before, so among several pictures the last
        // one counts. With no renderer the defaults of AdaptedLook stay.
        static_cast<AdaptedLook&>(*this) = {renderer->Color(),
                                            sprite ? engine::Vec3{sprite->Scale(), 1} : Transform().LocalScale(),
                                            renderer->SortingLayer(), renderer->SortingOrder()};
        if (dynamic_cast<const engine::TextRenderer*>(renderer)) break;
    }
    // Copies only the AdaptedLook part. With both equal, the first Frame writes nothing until a
    // field is changed.
    applied_ = *this;
}

void SpriteAnimationAdapter::Frame() {
    if (static_cast<const AdaptedLook&>(*this) == applied_) return;
    for (auto* renderer : Object().GetAll<engine::Renderer>()) {
        // Compares field by field, so that a change of color alone leaves each renderer its own
        // layer and order, even where these differ from the values held here.
        if (color != applied_.color) renderer->SetColor(color);
        if (sortingLayer != applied_.sortingLayer) renderer->SetSortingLayer(sortingLayer);
        if (orderInLayer != applied_.orderInLayer) renderer->SetSortingOrder(orderInLayer);
        if (scale == applied_.scale) continue;
        // A picture has a scale of its own in x and y; for other renderers the whole object is
        // scaled, children included.
        if (auto* sprite = dynamic_cast<engine::SpriteRenderer*>(renderer))
            sprite->SetScale(scale.Xy());
        else
            Transform().SetLocalScale(scale);
    }
    applied_ = *this;
}

void KWActionEvent::Describe(engine::ClassBuilder<KWActionEvent>& type) {
    type.Field("delay", &KWActionEvent::delay).Field("kwEvent", &KWActionEvent::kwEvent);
}

void KWActionEventSequence::Describe(engine::ClassBuilder<KWActionEventSequence>& type) {
    type.Field("tag", &KWActionEventSequence::Tag).Field("eventSequence", &KWActionEventSequence::eventSequence);
}

}  // namespace KestrowLib
