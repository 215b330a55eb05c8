/*
 * Turns each step of a sequence, as described in data, into a tween or a callback for the engine.
 * GetTween asks MakeTween, which makes colours and fades itself, leaves texts to DoText and sends
 * the rest to MoveTransform; GetTween then adds delay, relativity and easing. Show and Hide take
 * no time and go through GetCallback instead. A step whose target is missing yields an empty tween
 * or an empty function, so callers must test what they get.
 */
#include "client/screens/fx/sequences/tween_data.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/util/collections/enum_extensions.h"
#include "engine/scene/rect_transform.h"

namespace Kestrow::SDK::Tweening::Sequencer {

// The names come from the list that makes the enum, so the two can't drift apart. The pointer
// isn't read; its type picks the overload.
std::vector<engine::EnumValue> EnumNames(TwType*) { return NAMES_OF_LIST(TWEEN_TYPES); }
// Written by hand, so a name added to TgtType needs its number here too, in the enum's order:
// Transform 0 to RichTextUI 5.
std::vector<engine::EnumValue> EnumNames(TgtType*) {
    return {{"Transform", 0},   {"SpriteRenderer", 1}, {"Image", 2},
            {"CanvasGroup", 3}, {"RichText", 4},       {"RichTextUI", 5}};
}

void SequenceAction::Describe(engine::ClassBuilder<SequenceAction>& type) {
    using Self = SequenceAction;
    type.Field("tweenType", &Self::tweenType)
        .Field("easeType", &Self::easeType)
        .Field("positionOffset", &Self::positionOffset)
        .Field("targetPosition", &Self::targetPosition)
        .Field("anchorPosition", &Self::anchorPosition)
        .Field("targetRotation", &Self::targetRotation)
        .Field("targetLookAt", &Self::targetLookAt)
        .Field("targetScale", &Self::targetScale)
        .Field("endColor", &Self::endColor)
        .Field("fadeValue", &Self::fadeValue)
        .Field("strength", &Self::strength)
        .Field("vibrato", &Self::vibrato)
        .Field("randomness", &Self::randomness)
        .Field("snapping", &Self::snapping)
        .Field("fadeOut", &Self::fadeOut)
        .Field("punch", &Self::punch)
        .Field("pVibrato", &Self::pVibrato)
        .Field("elasticity", &Self::elasticity)
        .Field("pSnapping", &Self::pSnapping)
        .Field("newText", &Self::newText)
        .Field("replaceText", &Self::replaceText)
        .Field("replaceTextUI", &Self::replaceTextUI)
        .Field("scrambleMode", &Self::scrambleMode);
}

void SequenceStep::Describe(engine::ClassBuilder<SequenceStep>& type) {
    type.Field("duration", &SequenceStep::duration)
        .Field("delay", &SequenceStep::delay)
        .Field("join", &SequenceStep::join)
        .Field("relative", &SequenceStep::relative)
        .Field("useAnimationCurve", &SequenceStep::useAnimationCurve)
        .Field("curve", &SequenceStep::curve)
        .Field("targetType", &SequenceStep::targetType)
        .Field("target", &SequenceStep::target)
        .Field("spriteRendererTarget", &SequenceStep::spriteRendererTarget)
        .Field("imageTarget", &SequenceStep::imageTarget)
        .Field("canvasGroupTarget", &SequenceStep::canvasGroupTarget)
        .Field("richTextTarget", &SequenceStep::richTextTarget)
        .Field("richTextUITarget", &SequenceStep::richTextUITarget)
        .Field("action", &SequenceStep::action);
}

// Null when targetType is neither of the two, even if their references are set, or when the chosen
// one is unset.
engine::Renderer* SequenceStep::Renderer() const {
    if (targetType == TgtType::SpriteRenderer) return spriteRendererTarget.Get();
    return targetType == TgtType::Image ? imageTarget.Get() : nullptr;
}

// None for the two text targets, so Show and Hide have no callback for those.
engine::SceneObject* SequenceStep::ObjectOfTarget() const {
    if (targetType == TgtType::Transform && target) return &target->Object();
    if (targetType == TgtType::CanvasGroup && canvasGroupTarget) return &canvasGroupTarget->Object();
    const auto* renderer = Renderer();
    return renderer ? &renderer->Object() : nullptr;
}

std::function<void()> SequenceStep::GetCallback() const {
    const bool show = action.tweenType == TwType::Show;
    if (!show && action.tweenType != TwType::Hide) return {};
    // Held as a Ref and copied into the callback, which runs later: the object may have gone by
    // then, hence the second test inside.
    engine::Ref<engine::SceneObject> object = ObjectOfTarget();
    if (!object) return {};
    return [object, show] {
        if (object) object->SetActive(show);
    };
}

namespace {

/// Those that can end at a distance from where they began.
bool CanBeRelative(TwType type) {
    // For types left out of this list GetTween ignores relative and logs nothing.
    constexpr TwType Relative[] = {TwType::Move,           TwType::LocalMove,   TwType::Scale,
                                   TwType::Rotate,         TwType::LocalRotate, TwType::MoveToTarget,
                                   TwType::AnchorPosition, TwType::ScaleX,      TwType::ScaleY};
    return std::ranges::find(Relative, type) != std::end(Relative);
}

}  // namespace

engine::Tween SequenceStep::GetTween(std::optional<float> overwriteDuration) const {
    // An overwrite of 0 counts, as value_or falls back on duration only when none was given.
    engine::Tween tween = MakeTween(overwriteDuration.value_or(duration));
    // Show and Hide would end up here as well, as MakeTween gives nothing for them; callers have
    // to sort those out first and use GetCallback.
    if (!tween.GetState()) {
        Diagnostics::CoreLogger::UI().Warning()("A step of a sequence has nothing to act on: {0}",
                                                SDK::Extensions::EnumExtensions::ToString(action.tweenType));
        return tween;
    }
    tween.SetDelay(delay);
    if (relative && CanBeRelative(action.tweenType)) tween.SetRelative();
    // The tween gets its own copy of the keys, so it doesn't depend on the step after this.
    if (useAnimationCurve)
        tween.SetCurve([keys = curve](float t) { return engine::Evaluate(keys, t); });
    else
        tween.SetEase(action.easeType);
    return tween;
}

engine::Tween SequenceStep::MakeTween(float seconds) const {
    engine::Renderer* const renderer = Renderer();
    switch (action.tweenType) {
        case TwType::Show:
        case TwType::Hide:
            return {};
        case TwType::Color:
            return renderer ? engine::ColorTo(*renderer, action.endColor, seconds) : engine::Tween();
        case TwType::Fade:
            // An unset group falls through to the renderer, which is null for this targetType, so
            // the result is an empty tween.
            if (targetType == TgtType::CanvasGroup && canvasGroupTarget)
                return engine::FadeTo(*canvasGroupTarget, action.fadeValue, seconds);
            return renderer ? engine::FadeTo(*renderer, action.fadeValue, seconds) : engine::Tween();
        case TwType::Text:
            return DoText();
        // The remaining types move target, whatever targetType says.
        default:
            return target ? MoveTransform(*target, seconds) : engine::Tween();
    }
}

engine::Tween SequenceStep::MoveTransform(engine::Transform& moved, float seconds) const {
    const SequenceAction& a = action;
    const engine::Vec3 scale{a.targetScale, a.targetScale, a.targetScale};
    // Filled by position: fadeOut comes before snapping, and both are bool, so the compiler
    // wouldn't notice a swap.
    const engine::Shake shake{seconds, a.strength, a.vibrato, a.randomness, a.fadeOut, a.snapping};
    engine::Shake smoothShake = shake;
    smoothShake.snaps = false;
    switch (a.tweenType) {
        case TwType::Move:
            // The offset is the end place itself unless relative is set: with an offset of 2, an
            // object at 3 ends at 2, or at 5 when relative.
            return engine::MoveTo(moved, a.positionOffset, seconds);
        case TwType::LocalMove:
            return engine::MoveLocalTo(moved, a.positionOffset, seconds);
        case TwType::MoveToTarget:
            // The place is read now, so if targetPosition moves later the tween still ends where
            // it was.
            return a.targetPosition ? engine::MoveTo(moved, a.targetPosition->Position(), seconds) : engine::Tween();
        case TwType::AnchorPosition: {
            // Null for an object without a rectangle; the step then comes out empty and is logged
            // by GetTween.
            auto* const rectangle = moved.AsRect();
            return rectangle ? engine::MoveAnchoredTo(*rectangle, a.anchorPosition, seconds) : engine::Tween();
        }
        case TwType::Scale:
            return engine::ScaleTo(moved, scale, seconds);
        case TwType::ScaleX:
            // x isn't named and stays on: with targetScale 2, (1, 1, 1) becomes (2, 1, 1).
            return engine::ScaleTo(moved, scale, seconds, {.y = false, .z = false});
        case TwType::ScaleY:
            return engine::ScaleTo(moved, scale, seconds, {.x = false, .z = false});
        case TwType::Rotate:
            return engine::RotateTo(moved, a.targetRotation, seconds);
        case TwType::LocalRotate:
            return engine::RotateLocalTo(moved, a.targetRotation, seconds);
        case TwType::LookAt:
            return engine::LookAt(moved, a.targetLookAt, seconds);
        case TwType::ShakePosition:
            return engine::ShakePosition(moved, shake);
        case TwType::ShakeRotation:
            return engine::ShakeRotation(moved, smoothShake);
        case TwType::ShakeScale:
            return engine::ShakeScale(moved, smoothShake);
        case TwType::PunchPosition:
            return engine::PunchPosition(moved, a.punch, seconds, a.pVibrato, a.elasticity, a.pSnapping);
        case TwType::PunchRotation:
            return engine::PunchRotation(moved, a.punch, seconds, a.pVibrato, a.elasticity);
        case TwType::PunchScale:
            return engine::PunchScale(moved, a.punch, seconds, a.pVibrato, a.elasticity);
        default:
            return {};
    }
}

engine::Tween SequenceStep::DoText() const {
    const bool isUI = targetType == TgtType::RichTextUI;
    if (!isUI && targetType != TgtType::RichText) return {};
    const auto& text = isUI ? richTextUITarget : richTextTarget;
    const auto& replacement = isUI ? action.replaceTextUI : action.replaceText;
    // An empty newText means to take the other component's text, so it can't be used to clear one.
    // Without either there is nothing to do.
    if (!text || (action.newText.empty() && !replacement)) return {};
    // replacement is read only if newText is empty, and for that case the test above has made sure
    // it is set.
    return engine::TextTo(*text, action.newText.empty() ? replacement->Text() : action.newText, duration,
                          action.scrambleMode);
}

void TweenSequencerAsset::Describe(engine::ClassBuilder<TweenSequencerAsset>& type) {
    type.Base<DataAsset>().Field("tweens", &TweenSequencerAsset::tweens);
}

}  // namespace Kestrow::SDK::Tweening::Sequencer
