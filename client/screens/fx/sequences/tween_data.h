#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/anim/animation_curve.h"
#include "engine/anim/tween.h"
#include "engine/assets/data_asset.h"
#include "engine/render/canvas.h"
#include "engine/render/text_renderer.h"

namespace Kestrow::SDK::Tweening::Sequencer {

#define TWEEN_TYPES                                                                                             \
    Color, Fade, Show, Hide, Move, LocalMove, Scale, Rotate, LocalRotate, LookAt, ShakePosition, ShakeRotation, \
        ShakeScale, PunchPosition, PunchRotation, PunchScale, MoveToTarget, AnchorPosition, Text, ScaleX, ScaleY
/// What a step of a sequence does.
enum class TwType { TWEEN_TYPES };
std::vector<engine::EnumValue> EnumNames(TwType*);

/// What it does it to. Colours and fades need one that has them.
enum class TgtType { Transform, SpriteRenderer, Image, CanvasGroup, RichText, RichTextUI };
std::vector<engine::EnumValue> EnumNames(TgtType*);

struct SequenceAction {
    static void Describe(engine::ClassBuilder<SequenceAction>& type);

    TwType tweenType = TwType::Color;
    engine::Ease easeType = engine::Ease::Linear;

    // Where it ends, for the types of these names.
    engine::Vec3 positionOffset;
    engine::Ref<engine::Transform> targetPosition;
    engine::Vec2 anchorPosition;
    engine::Vec3 targetRotation;
    engine::Vec3 targetLookAt;
    float targetScale = 1;
    engine::Color endColor = engine::Color::White();
    float fadeValue = 0;

    // Shakes.
    float strength = 1;
    int vibrato = 10;
    float randomness = 90;
    bool snapping = true;
    bool fadeOut = true;

    // Punches.
    engine::Vec3 punch{1, 1, 1};
    int pVibrato = 10;
    float elasticity = 1;
    bool pSnapping = true;

    // Texts. Without a new one, that of the other component.
    std::string newText;
    engine::Ref<engine::TextRenderer> replaceText, replaceTextUI;
    engine::ScrambleMode scrambleMode = engine::ScrambleMode::None;
};

struct SequenceStep {
    static void Describe(engine::ClassBuilder<SequenceStep>& type);

    float duration = 1;
    float delay = 0;
    bool join = false;      ///< together with the step before
    bool relative = false;  ///< ends that far from the start; not for colours, texts, shakes and the like
    bool useAnimationCurve = false;
    engine::AnimationCurve curve;  ///< in place of the ease
    TgtType targetType = TgtType::Transform;
    engine::Ref<engine::Transform> target;
    engine::Ref<engine::Renderer> spriteRendererTarget, imageTarget;
    engine::Ref<engine::CanvasGroup> canvasGroupTarget;
    engine::Ref<engine::TextRenderer> richTextTarget, richTextUITarget;
    SequenceAction action;

    /// Empty, and logged when something is missing, for what doesn't move. `overwriteDuration` doesn't count for texts.
    engine::Tween GetTween(std::optional<float> overwriteDuration = {}) const;
    /// Of those that show or hide; none for the others.
    std::function<void()> GetCallback() const;

private:
    engine::Tween MakeTween(float seconds) const;
    engine::Tween MoveTransform(engine::Transform& moved, float seconds) const;
    engine::Tween DoText() const;
    engine::Renderer* Renderer() const;
    engine::SceneObject* ObjectOfTarget() const;
};

/// Steps that serve many objects, see TweenSequencer::BindAssetToGameObject.
class TweenSequencerAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<TweenSequencerAsset>& type);
    std::vector<SequenceStep> tweens;
};

}  // namespace Kestrow::SDK::Tweening::Sequencer
