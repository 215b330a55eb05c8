/*
 * Moves, turns, scales and fades a target over time, or plays a clip. FetchNodeProperties reads
 * the start value or finds the component to work on, and PerformActionLogic then writes what Eval
 * gives between start and goal. Moving between two transforms reads both ends anew instead, and
 * playing a clip leaves the course to the ClipPlayer. Where an action has an `absolut` flag, it
 * must read and write in the same space, or the target would jump.
 */
#include "client/screens/legacy_ui/actions/node_actions.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/screens/legacy_ui/node/node.h"
#include "engine/anim/clip_player.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

using engine::Rotation;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

NodeActionPtr NodeActionMoveTo::Create(float duration, Vec2 position, bool absolut, Interpolator::Ptr interpolator) {
    return std::make_shared<NodeActionMoveTo>(duration, position, absolut)->SetInterpolator(std::move(interpolator));
}

NodeActionMoveTo::NodeActionMoveTo(float duration, Vec2 position, bool absolut)
    : NodeAction(duration), finalPosition_(position), absolut_(absolut) {}

// Used for the target as well as for the two ends of a NodeActionMoveBetween, so that all places
// are measured in the space in which MoveBetween writes them.
Vec2 NodeActionMoveTo::PlaceOf(const Transform& transform) const {
    return (absolut_ ? transform.Position() : transform.LocalPosition()).Xy();
}

void NodeActionMoveTo::FetchNodeProperties() { initialPosition_ = PlaceOf(GameObject->Transform()); }

// Reads the depth afresh on each call and writes it back, so a depth that something else changes
// during the move is kept.
void NodeActionMoveTo::MoveBetween(Vec2 from, Vec2 to) {
    Transform& target = GameObject->Transform();
    const Vec2 place{Eval(from.x, to.x), Eval(from.y, to.y)};
    if (absolut_)
        target.SetPosition({place, target.Position().z});
    else
        target.SetLocalPosition({place, target.LocalPosition().z});
}

NodeActionPtr NodeActionMoveBetween::Create(float duration, Transform* startTransform, Transform* endTransform,
                                            bool absolut, Interpolator::Ptr interpolator) {
    return std::make_shared<NodeActionMoveBetween>(duration, startTransform, endTransform, absolut)
        ->SetInterpolator(std::move(interpolator));
}

// The goal of the base stays empty, because PerformActionLogic is overridden and passes its own
// two places to MoveBetween.
NodeActionMoveBetween::NodeActionMoveBetween(float duration, Transform* start, Transform* end, bool absolut)
    : NodeActionMoveTo(duration, {}, absolut), start_(start), end_(end) {}

void NodeActionMoveBetween::PerformActionLogic() {
    // Both ends belong to others and may be missing. Without either of them there is no way to go,
    // so the action stops itself instead of moving the target.
    if (start_ && end_)
        MoveBetween(PlaceOf(*start_), PlaceOf(*end_));
    else
        Stop(true);
}

NodeActionPtr NodeActionRotateTo::Create(float duration, float degrees, bool absolut, Interpolator::Ptr interpolator) {
    return std::make_shared<NodeActionRotateTo>(duration, degrees, absolut)->SetInterpolator(std::move(interpolator));
}

NodeActionRotateTo::NodeActionRotateTo(float duration, float degrees, bool absolut)
    : NodeAction(duration), degrees_(degrees), absolut_(absolut) {}

// Keeps only the angle around z as the start; the other two are read again in each step.
void NodeActionRotateTo::FetchNodeProperties() {
    const Transform& target = GameObject->Transform();
    initialRotation_ = (absolut_ ? target.WorldRotation() : target.LocalRotation()).Euler().z;
}

void NodeActionRotateTo::PerformActionLogic() {
    Transform& target = GameObject->Transform();
    Vec3 angles = (absolut_ ? target.WorldRotation() : target.LocalRotation()).Euler();
    // Plain numbers are interpolated here: half of an even way from 350 to 10 is 180. The x and y
    // angles go back as they were just read.
    angles.z = Eval(initialRotation_, degrees_);
    if (absolut_)
        target.SetWorldRotation(Rotation::FromEuler(angles));
    else
        target.SetLocalRotation(Rotation::FromEuler(angles));
}

NodeActionPtr NodeActionRotateToQuat::Create(float duration, const Rotation& targetRotation, bool absolut, bool slerp,
                                             Interpolator::Ptr interpolator) {
    return std::make_shared<NodeActionRotateToQuat>(duration, targetRotation, absolut, slerp)
        ->SetInterpolator(std::move(interpolator));
}

NodeActionRotateToQuat::NodeActionRotateToQuat(float duration, const Rotation& target, bool absolut, bool slerp)
    : NodeAction(duration), targetRotation_(target), absolut_(absolut), slerp_(slerp) {}

void NodeActionRotateToQuat::FetchNodeProperties() {
    const Transform& target = GameObject->Transform();
    initialRotation_ = absolut_ ? target.WorldRotation() : target.LocalRotation();
}

void NodeActionRotateToQuat::PerformActionLogic() {
    // An interpolator may swing past its ends. The clamp holds such a value at the start or the
    // goal, so this action doesn't overshoot, unlike NodeActionRotateTo, which uses Eval as it
    // comes.
    const float t = std::clamp(Eval(0, 1), 0.f, 1.f);
    const Rotation rotation = slerp_ ? Rotation::Slerp(initialRotation_, targetRotation_, t)
                                     : Rotation::Lerp(initialRotation_, targetRotation_, t);
    if (absolut_)
        GameObject->Transform().SetWorldRotation(rotation);
    else
        GameObject->Transform().SetLocalRotation(rotation);
}

// The one factor also applies to z, while the overload below leaves z at 1 unless told otherwise.
NodeActionPtr NodeActionScaleTo::Create(float duration, float scale, bool spriteOnly) {
    return std::make_shared<NodeActionScaleTo>(duration, Vec3{scale, scale, scale}, spriteOnly);
}

NodeActionPtr NodeActionScaleTo::Create(float duration, float scaleX, float scaleY, bool spriteOnly, float scaleZ) {
    return std::make_shared<NodeActionScaleTo>(duration, Vec3{scaleX, scaleY, scaleZ}, spriteOnly);
}

NodeActionScaleTo::NodeActionScaleTo(float duration, Vec3 scale, bool spriteOnly)
    : NodeAction(duration), finalScale_(scale), scaleSprite_(spriteOnly) {}

void NodeActionScaleTo::FetchNodeProperties() {
    // The sprite is looked up only if asked for. If the target has none, `sprite_` stays empty and
    // the transform is scaled instead.
    if (scaleSprite_) sprite_ = GameObject->Get<engine::SpriteRenderer>();
    // A sprite's scale has two parts, so z is filled with 1 here and dropped again when
    // PerformActionLogic writes the sprite. The start must come from the same object that is
    // written later, which is why both places test `sprite_`.
    initialScale_ = sprite_ ? Vec3{sprite_->Scale(), 1} : GameObject->Transform().LocalScale();
}

void NodeActionScaleTo::PerformActionLogic() {
    const Vec3 scale{Eval(initialScale_.x, finalScale_.x), Eval(initialScale_.y, finalScale_.y),
                     Eval(initialScale_.z, finalScale_.z)};
    if (sprite_)
        sprite_->SetScale(scale.Xy());
    else
        GameObject->Transform().SetLocalScale(scale);
}

NodeActionPtr NodeActionAlphaTo::Create(float duration, float alpha, Interpolator::Ptr interpolator) {
    return std::make_shared<NodeActionAlphaTo>(duration, alpha)->SetInterpolator(std::move(interpolator));
}

NodeActionAlphaTo::NodeActionAlphaTo(float duration, float alpha) : NodeAction(duration), finalAlpha_(alpha) {}

// Only looks for a Node and doesn't add one, unlike NodeActionFadeIn.
void NodeActionAlphaTo::FetchNodeProperties() { node_ = GameObject->Get<Node>(); }

void NodeActionAlphaTo::PerformActionLogic() {
    // The start is the present opacity and not a stored one, so the steps build on each other. An
    // even fade from 1 to 0, updated at half and at three quarters of its time, gives 0.5 and then
    // 0.125, where a stored start would give 0.25. The course thus depends on how often it is
    // updated.
    if (node_)
        node_->SetOpacity(Eval(node_->GetOpacity(), finalAlpha_));
    else
        KWLog::W(CommonLogCategories::NodeActions)("NodeActionAlphaTo action can only be applied to Nodes!");
}

NodeActionPtr NodeActionFadeIn::Create(float duration, Interpolator::Ptr interpolator) {
    return std::make_shared<NodeActionFadeIn>(duration)->SetInterpolator(std::move(interpolator));
}

// NodeActionFadeOut inherits this and the step below, and differs only in Opacity(), which runs
// from 1 to 0. Both ignore the opacity that the node had before, so a half transparent node jumps
// to the start of the fade.
void NodeActionFadeIn::FetchNodeProperties() { node_ = &GameObject->GetOrAdd<Node>(); }
void NodeActionFadeIn::PerformActionLogic() {
    if (node_) node_->SetOpacity(Opacity());
}

NodeActionPtr NodeActionPlayAnimation::Create(engine::ClipPlayer* animation) {
    return std::make_shared<NodeActionPlayAnimation>(animation);
}

// The duration of 1 doesn't decide the end, since ActionHasEnded asks the player instead.
NodeActionPlayAnimation::NodeActionPlayAnimation(engine::ClipPlayer* animation)
    : NodeAction(1), animation_(animation) {}

void NodeActionPlayAnimation::Run() {
    NodeAction::Run();
    // The empty first argument leaves the choice of clip to the player, and the sign of the speed
    // gives the direction.
    if (animation_) animation_->Play({}, IsReverse() ? -1 : 1);
}

// Without a player it counts as ended from the start, so a sequence isn't held up by a missing
// animation.
bool NodeActionPlayAnimation::ActionHasEnded() const { return !animation_ || !animation_->IsPlaying(); }

NodeActionPtr NodeActionFadeOut::Create(float duration, Interpolator::Ptr interpolator) {
    return std::make_shared<NodeActionFadeOut>(duration)->SetInterpolator(std::move(interpolator));
}

}  // namespace KestrowLib
