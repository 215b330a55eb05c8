/*
 * Holds the settings of single tweens as plain structs and turns them into engine tweens. Configs
 * get their duration from TweenConfig, some by way of ToTweenConfig, which adds the end value. The
 * free functions in TweenShortcuts pass a config's numbers to an engine call; TweenConfigAsset
 * wraps a config as a shared asset, and the structs derived from it, except the one for colours,
 * offer the shortcuts as methods. A config is read when the tween is made.
 */
#pragma once

#include <vector>

#include "engine/anim/tween.h"
#include "engine/assets/data_asset.h"

/// One motion each, told in data, and the way to set an object going with it:
///   move_ = TweenShortcuts::TweenPath(Transform(), way_->TweenConfig()).SetEase(Ease::OutQuad);
namespace Kestrow::SDK::Tweening::Config {

// Has no Describe, so a type that derives from it must list duration, in seconds, itself or
// through AddFields.
struct TweenConfig {
    float duration = 1;
};

template <class T>
struct ToTweenConfig : TweenConfig {
    static void Describe(engine::ClassBuilder<ToTweenConfig>& type) { AddFields(type); }
    // Takes the builder of a type that has duration and to, so that derived configs can put these
    // two into their own builder ahead of their own fields.
    template <class Derived>
    static void AddFields(engine::ClassBuilder<Derived>& type) {
        type.Field("duration", &Derived::duration).Field("to", &Derived::to);
    }
    // Value-initialised, so a float starts at 0: a Scale1DTweenConfig left as it is shrinks its
    // axis to nothing.
    T to{};
};

template <class T>
struct PositionTweenConfig : ToTweenConfig<T> {
    static void Describe(engine::ClassBuilder<PositionTweenConfig>& type) {
        ToTweenConfig<T>::AddFields(type);
        type.Field("snapping", &PositionTweenConfig::snapping);
    }
    bool snapping = false;  ///< to whole numbers
};
using Position1DTweenConfig = PositionTweenConfig<float>;
using Position2DTweenConfig = PositionTweenConfig<engine::Vec2>;  ///< to depth 0
using Position3DTweenConfig = PositionTweenConfig<engine::Vec3>;

/// To angles in degrees; for TweenLookAt, to a point of the world.
struct Rotation3DTweenConfig : ToTweenConfig<engine::Vec3> {
    static void Describe(engine::ClassBuilder<Rotation3DTweenConfig>& type);
    // Read by TweenRotate and TweenLocalRotate; TweenLookAt leaves it out.
    engine::RotateMode rotateMode = engine::RotateMode::Fast;
};

struct ColorTweenConfig : ToTweenConfig<engine::Color> {
    static void Describe(engine::ClassBuilder<ColorTweenConfig>& type);
    // The member is inherited, so its other default has to be set in a constructor rather than
    // beside the declaration.
    ColorTweenConfig() { to = engine::Color::White(); }
};
using Scale1DTweenConfig = ToTweenConfig<float>;
using Scale3DTweenConfig = ToTweenConfig<engine::Vec3>;

struct ShakeTweenConfig : TweenConfig {
    static void Describe(engine::ClassBuilder<ShakeTweenConfig>& type);
    // Starts at 0, so a shake needs this set to be seen; SequenceAction starts at 1 instead.
    float strength = 0;
    int vibrato = 10;
    float randomness = 90;
    // Counts for TweenShakePosition alone; the shakes of rotation and scale pass false instead.
    bool snapping = true;
    bool fadeOut = true;
};

struct Punch3DTweenConfig : TweenConfig {
    static void Describe(engine::ClassBuilder<Punch3DTweenConfig>& type);
    engine::Vec3 punch{1, 1, 1};
    int vibrato = 10;
    float elasticity = 1;
    bool snapping = true;
};

struct PathTweenConfig : TweenConfig {
    static void Describe(engine::ClassBuilder<PathTweenConfig>& type);
    std::vector<engine::Vec3> wayPoints;
    engine::TweenPath::Kind pathType = engine::TweenPath::Linear;
    engine::TweenPath::Facing pathMode = engine::TweenPath::TopDown2D;
    int resolution = 5;
};

}  // namespace Kestrow::SDK::Tweening::Config

namespace Kestrow::SDK::Tweening::Extensions::TweenShortcuts {

using engine::Transform, engine::Tween;

inline Tween TweenMove(Transform& target, const Config::Position3DTweenConfig& config) {
    return engine::MoveTo(target, config.to, config.duration, {.snaps = config.snapping});
}
// Picked over the one above by the config's type. No axis is turned off, so the depth is moved
// too; an object that must keep its depth needs TweenMoveX and TweenMoveY instead.
inline Tween TweenMove(Transform& target, const Config::Position2DTweenConfig& config) {
    return engine::MoveTo(target, config.to, config.duration, {.snaps = config.snapping});
}
inline Tween TweenLocalMove(Transform& target, const Config::Position3DTweenConfig& config) {
    return engine::MoveLocalTo(target, config.to, config.duration, {.snaps = config.snapping});
}
inline Tween TweenLocalMove(Transform& target, const Config::Position2DTweenConfig& config) {
    return engine::MoveLocalTo(target, config.to, config.duration, {.snaps = config.snapping});
}

// One axis.

inline engine::Vec3 Everywhere(float value) { return {value, value, value}; }
// The engine call takes a whole vector, so the one number is put on all axes and the flags, in the
// order x, y, z, snaps, let one through. With to = 5 an object at (1, 2, 3) ends at (5, 2, 3).
inline Tween TweenMoveX(Transform& target, const Config::Position1DTweenConfig& config) {
    return engine::MoveTo(target, Everywhere(config.to), config.duration, {true, false, false, config.snapping});
}
inline Tween TweenMoveY(Transform& target, const Config::Position1DTweenConfig& config) {
    return engine::MoveTo(target, Everywhere(config.to), config.duration, {false, true, false, config.snapping});
}
inline Tween TweenMoveZ(Transform& target, const Config::Position1DTweenConfig& config) {
    return engine::MoveTo(target, Everywhere(config.to), config.duration, {false, false, true, config.snapping});
}
inline Tween TweenLocalMoveX(Transform& target, const Config::Position1DTweenConfig& config) {
    return engine::MoveLocalTo(target, Everywhere(config.to), config.duration, {true, false, false, config.snapping});
}
inline Tween TweenLocalMoveY(Transform& target, const Config::Position1DTweenConfig& config) {
    return engine::MoveLocalTo(target, Everywhere(config.to), config.duration, {false, true, false, config.snapping});
}
inline Tween TweenLocalMoveZ(Transform& target, const Config::Position1DTweenConfig& config) {
    return engine::MoveLocalTo(target, Everywhere(config.to), config.duration, {false, false, true, config.snapping});
}
// Leaves snaps at its default, as the config has none. A Position1DTweenConfig derives from this
// same type and is accepted too, its snapping ignored.
inline Tween TweenScaleX(Transform& target, const Config::Scale1DTweenConfig& config) {
    return engine::ScaleTo(target, Everywhere(config.to), config.duration, {true, false, false});
}
inline Tween TweenScaleY(Transform& target, const Config::Scale1DTweenConfig& config) {
    return engine::ScaleTo(target, Everywhere(config.to), config.duration, {false, true, false});
}
inline Tween TweenScaleZ(Transform& target, const Config::Scale1DTweenConfig& config) {
    return engine::ScaleTo(target, Everywhere(config.to), config.duration, {false, false, true});
}

// Position3DTweenConfig and Rotation3DTweenConfig derive from the same
// ToTweenConfig<engine::Vec3>, so the compiler takes them here too; choosing the right config is
// up to the caller.
inline Tween TweenScale(Transform& target, const Config::Scale3DTweenConfig& config) {
    return engine::ScaleTo(target, config.to, config.duration);
}
inline Tween TweenRotate(Transform& target, const Config::Rotation3DTweenConfig& config) {
    return engine::RotateTo(target, config.to, config.duration, config.rotateMode);
}
inline Tween TweenLocalRotate(Transform& target, const Config::Rotation3DTweenConfig& config) {
    return engine::RotateLocalTo(target, config.to, config.duration, config.rotateMode);
}
// Uses the rotation config for its vector alone: to is a point here, so a config made for
// TweenRotate gives a different result.
inline Tween TweenLookAt(Transform& target, const Config::Rotation3DTweenConfig& config) {
    return engine::LookAt(target, config.to, config.duration);
}

// Fills the engine's Shake by position, where fadeOut comes before snaps, the reverse of the
// config. Both are bool, so a swap would compile and go unnoticed. snaps is a parameter of its own
// because only shakes of position take it from the config.
inline engine::Shake ToShake(const Config::ShakeTweenConfig& c, bool snaps) {
    return {c.duration, c.strength, c.vibrato, c.randomness, c.fadeOut, snaps};
}
inline Tween TweenShakePosition(Transform& target, const Config::ShakeTweenConfig& config) {
    return engine::ShakePosition(target, ToShake(config, config.snapping));
}
inline Tween TweenShakeRotation(Transform& target, const Config::ShakeTweenConfig& config) {
    return engine::ShakeRotation(target, ToShake(config, false));
}
// Rounded to whole numbers, a scale shaken between 0.8 and 1.2 would stay at 1, so snapping is
// turned off.
inline Tween TweenShakeScale(Transform& target, const Config::ShakeTweenConfig& config) {
    return engine::ShakeScale(target, ToShake(config, false));
}
inline Tween TweenPunchPosition(Transform& target, const Config::Punch3DTweenConfig& c) {
    return engine::PunchPosition(target, c.punch, c.duration, c.vibrato, c.elasticity, c.snapping);
}
inline Tween TweenPunchRotation(Transform& target, const Config::Punch3DTweenConfig& c) {
    return engine::PunchRotation(target, c.punch, c.duration, c.vibrato, c.elasticity);
}
inline Tween TweenPunchScale(Transform& target, const Config::Punch3DTweenConfig& c) {
    return engine::PunchScale(target, c.punch, c.duration, c.vibrato, c.elasticity);
}

// Designated initialisers have to follow the order in which engine::TweenPath declares its
// members. duration isn't part of the path; the callers hand it over separately.
inline engine::TweenPath ToPath(const Config::PathTweenConfig& c, bool local) {
    return {
        .points = c.wayPoints, .kind = c.pathType, .resolution = c.resolution, .local = local, .facing = c.pathMode};
}
inline Tween TweenPath(Transform& target, const Config::PathTweenConfig& c) {
    return engine::FollowPath(target, ToPath(c, false), c.duration);
}
inline Tween TweenLocalPath(Transform& target, const Config::PathTweenConfig& c) {
    return engine::FollowPath(target, ToPath(c, true), c.duration);
}

}  // namespace Kestrow::SDK::Tweening::Extensions::TweenShortcuts

namespace Kestrow::SDK::Tweening::Config {

namespace Shortcuts = Extensions::TweenShortcuts;

/// A config that several objects share: {"class": "PathTweenConfigAsset", "tweenConfig": {"duration": 2, …}}
template <class T>
class TweenConfigAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<TweenConfigAsset>& type) {
        type.template Base<DataAsset>().Field("tweenConfig", &TweenConfigAsset::tweenConfig_);
    }
    // A reference to the asset's own config, not a copy, so it lasts no longer than the asset.
    // Within this class the name means this method and no longer the struct TweenConfig.
    const T& TweenConfig() const { return tweenConfig_; }

protected:
    using Target = engine::Transform;
    using Tween = engine::Tween;

private:
    // Private, so the derived assets can read it through TweenConfig() but not change it for the
    // others that share it.
    T tweenConfig_;
};

// Each sets an object going as its config says now.

struct ColorTweenConfigAsset : TweenConfigAsset<ColorTweenConfig> {};
// The methods bear the names of the shortcuts they call and hide them, so Shortcuts:: is needed: a
// bare TweenPath would find the one-argument method. The same goes for the assets below.
struct PathTweenConfigAsset : TweenConfigAsset<PathTweenConfig> {
    Tween TweenPath(Target& target) const { return Shortcuts::TweenPath(target, TweenConfig()); }
    Tween TweenLocalPath(Target& target) const { return Shortcuts::TweenLocalPath(target, TweenConfig()); }
};
struct Position1DTweenConfigAsset : TweenConfigAsset<Position1DTweenConfig> {
    Tween TweenMoveX(Target& target) const { return Shortcuts::TweenMoveX(target, TweenConfig()); }
    Tween TweenMoveY(Target& target) const { return Shortcuts::TweenMoveY(target, TweenConfig()); }
    Tween TweenMoveZ(Target& target) const { return Shortcuts::TweenMoveZ(target, TweenConfig()); }
    Tween TweenLocalMoveX(Target& target) const { return Shortcuts::TweenLocalMoveX(target, TweenConfig()); }
    Tween TweenLocalMoveY(Target& target) const { return Shortcuts::TweenLocalMoveY(target, TweenConfig()); }
    Tween TweenLocalMoveZ(Target& target) const { return Shortcuts::TweenLocalMoveZ(target, TweenConfig()); }
};
struct Position2DTweenConfigAsset : TweenConfigAsset<Position2DTweenConfig> {
    Tween TweenMove(Target& target) const { return Shortcuts::TweenMove(target, TweenConfig()); }
    Tween TweenLocalMove(Target& target) const { return Shortcuts::TweenLocalMove(target, TweenConfig()); }
};
struct Position3DTweenConfigAsset : TweenConfigAsset<Position3DTweenConfig> {
    Tween TweenMove(Target& target) const { return Shortcuts::TweenMove(target, TweenConfig()); }
    Tween TweenLocalMove(Target& target) const { return Shortcuts::TweenLocalMove(target, TweenConfig()); }
};
struct Punch3DTweenConfigAsset : TweenConfigAsset<Punch3DTweenConfig> {
    Tween TweenPunchPosition(Target& target) const { return Shortcuts::TweenPunchPosition(target, TweenConfig()); }
    Tween TweenPunchScale(Target& target) const { return Shortcuts::TweenPunchScale(target, TweenConfig()); }
    Tween TweenPunchRotation(Target& target) const { return Shortcuts::TweenPunchRotation(target, TweenConfig()); }
};
// An asset fits either the two rotations or TweenLookAt, as to means angles to the former and a
// point to the latter.
struct Rotation3DTweenConfigAsset : TweenConfigAsset<Rotation3DTweenConfig> {
    Tween TweenRotate(Target& target) const { return Shortcuts::TweenRotate(target, TweenConfig()); }
    Tween TweenLocalRotate(Target& target) const { return Shortcuts::TweenLocalRotate(target, TweenConfig()); }
    Tween TweenLookAt(Target& target) const { return Shortcuts::TweenLookAt(target, TweenConfig()); }
};
struct Scale1DTweenConfigAsset : TweenConfigAsset<Scale1DTweenConfig> {
    Tween TweenScaleX(Target& target) const { return Shortcuts::TweenScaleX(target, TweenConfig()); }
    Tween TweenScaleY(Target& target) const { return Shortcuts::TweenScaleY(target, TweenConfig()); }
    Tween TweenScaleZ(Target& target) const { return Shortcuts::TweenScaleZ(target, TweenConfig()); }
};
struct Scale3DTweenConfigAsset : TweenConfigAsset<Scale3DTweenConfig> {
    Tween TweenScale(Target& target) const { return Shortcuts::TweenScale(target, TweenConfig()); }
};
// The same strength goes to all three, in the units of what is shaken: 10 may be a modest turn but
// is a huge scale.
struct ShakeTweenConfigAsset : TweenConfigAsset<ShakeTweenConfig> {
    Tween TweenShakePosition(Target& target) const { return Shortcuts::TweenShakePosition(target, TweenConfig()); }
    Tween TweenShakeScale(Target& target) const { return Shortcuts::TweenShakeScale(target, TweenConfig()); }
    Tween TweenShakeRotation(Target& target) const { return Shortcuts::TweenShakeRotation(target, TweenConfig()); }
};

}  // namespace Kestrow::SDK::Tweening::Config
