#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/anim/tween.h"

namespace engine {

class CanvasGroup;
class RectTransform;
class Renderer;
class TextRenderer;
class Transform;

/// Which axes a motion touches: {.y = false, .z = false} leaves all but x to others.
struct Axes {
    bool x = true, y = true, z = true;
    bool snaps = false;  ///< to whole numbers
};
Tween MoveTo(Transform& target, Vec3 worldPosition, float seconds, Axes axes = {});
Tween MoveLocalTo(Transform& target, Vec3 localPosition, float seconds, Axes axes = {});
Tween ScaleTo(Transform& target, Vec3 scale, float seconds, Axes axes = {});

/// Degrees about the view axis, added to what it has.
Tween RotateBy(Transform& target, float degrees, float seconds);
enum class RotateMode {
    Fast,           ///< the shorter way round
    FastBeyond360,  ///< by the angles as they are told, perhaps several times round
    WorldAxisAdd,   ///< added, about the axes of the world
    LocalAxisAdd,   ///< added, about its own axes
};
inline std::vector<EnumValue> EnumNames(RotateMode*) {
    return {{"Fast", 0}, {"FastBeyond360", 1}, {"WorldAxisAdd", 2}, {"LocalAxisAdd", 3}};
}
Tween RotateTo(Transform& target, Vec3 degrees, float seconds, RotateMode mode = RotateMode::Fast);
Tween RotateLocalTo(Transform& target, Vec3 degrees, float seconds, RotateMode mode = RotateMode::Fast);
/// Turns its face to a point of the world.
Tween LookAt(Transform& target, Vec3 worldPoint, float seconds);

Tween MoveAnchoredTo(RectTransform& target, Vec2 position, float seconds);
Tween ResizeTo(RectTransform& target, Vec2 sizeDelta, float seconds);
Tween ColorTo(Renderer& target, const Color& color, float seconds);
Tween FadeTo(Renderer& target, float alpha, float seconds);
Tween FadeTo(CanvasGroup& target, float alpha, float seconds);

/// What stands where the new text hasn't come yet.
enum class ScrambleMode {
    None,  ///< the old text
    // Letters and digits by chance:
    All,
    Uppercase,
    Lowercase,
    Numerals,
    Custom,  ///< as All
};
inline std::vector<EnumValue> EnumNames(ScrambleMode*) {
    return {{"None", 0}, {"All", 1}, {"Uppercase", 2}, {"Lowercase", 3}, {"Numerals", 4}, {"Custom", 5}};
}
/// Writes the new text over the old one, a visible character after the other. Tags take no time.
Tween TextTo(TextRenderer& target, std::string text, float seconds, ScrambleMode scramble = ScrambleMode::None);

struct Shake {
    float seconds = 0.5f;
    float strength = 3;
    int vibrato = 10;       ///< how often it changes its direction in a second
    float randomness = 90;  ///< degrees by which the direction strays
    bool fadesOut = true;
    bool snaps = false;  ///< to whole numbers
};
// These return to where they were.
Tween ShakePosition(Transform& target, const Shake& shake);
Tween ShakeRotation(Transform& target, const Shake& shake);
Tween ShakeScale(Transform& target, const Shake& shake);

// Pushes that swing back, `vibrato` times in a second; with an elasticity of 0 never beyond the start.
Tween PunchPosition(Transform& target, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1,
                    bool snaps = false);
Tween PunchRotation(Transform& target, Vec3 degrees, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchScale(Transform& target, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);

struct TweenPath {
    std::vector<Vec3> points;  ///< without the start
    enum Kind {
        Linear,
        CatmullRom,   ///< through the points in a curve
        CubicBezier,  ///< each place is followed by the two that pull the way to it, at its beginning and its end
    } kind = Linear;
    int resolution = 12;  ///< pieces that a curve between two places is made of
    bool local = false;   ///< below the parent, not in the world
    /// Called as each place is reached: 0 is the start, then the places in order.
    std::function<void(int)> onPoint;
    /// Turns the object so that it looks along its way, this part of the path ahead. 0: it doesn't turn.
    float lookAhead = 0;
    enum Facing {
        Ignore,  ///< it never turns
        Full3D,
        TopDown2D,
        Sidescroller2D,
    } facing = TopDown2D;
};
inline std::vector<EnumValue> EnumNames(TweenPath::Facing*) {
    return {{"Ignore", 0}, {"Full3D", 1}, {"TopDown2D", 2}, {"Sidescroller2D", 3}};
}
inline std::vector<EnumValue> EnumNames(TweenPath::Kind*) {
    return {{"Linear", 0}, {"CatmullRom", 1}, {"CubicBezier", 2}};
}
/// Along a way at even speed.
Tween FollowPath(Transform& target, TweenPath path, float seconds);

}  // namespace engine
