/*
 * Makes the ready tweens for transforms, rectangles, colours, texts and paths, by handing closures
 * that read and write the target to Animate or AnimateStraight. What a motion starts from is read
 * in its begin closure, at the first step after the delay, not when the tween is made. Where more
 * than one value must be remembered, begin fills a shared struct that apply reads, as the function
 * that made it has long returned. The target is held by reference: the tween keeps watch on it and
 * ends when it is gone. A caller can still change the ease that is set here.
 */
#include "engine/anim/tween_targets.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "engine/app/application.h"
#include "engine/culture/unicode.h"
#include "engine/render/canvas.h"
#include "engine/render/renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"

namespace engine {
namespace {

Vec3 Snap(Vec3 v) { return {std::round(v.x), std::round(v.y), std::round(v.z)}; }

// One way to read and write a part of a transform, so that moves, shakes, punches and paths can
// share their code. The constants below live as long as the program, which lets closures keep
// references to them.
struct Property {
    Vec3 (*get)(const Transform&);
    void (*set)(Transform&, Vec3);
};
constexpr Property WorldPlace{[](const Transform& t) { return t.Position(); },
                              [](Transform& t, Vec3 v) { t.SetPosition(v); }};
constexpr Property LocalPlace{[](const Transform& t) { return t.LocalPosition(); },
                              [](Transform& t, Vec3 v) { t.SetLocalPosition(v); }};
constexpr Property Scale{[](const Transform& t) { return t.LocalScale(); },
                         [](Transform& t, Vec3 v) { t.SetLocalScale(v); }};
constexpr Property Angles{[](const Transform& t) { return t.LocalRotation().Euler(); },
                          [](Transform& t, Vec3 v) { t.SetLocalRotation(Rotation::FromEuler(v)); }};

/// The axes that don't move keep what they have at any time.
Tween Change(Transform& target, const Property& property, Vec3 to, float seconds, Axes axes) {
    const auto apply = [&target, &property, axes](Vec3 v) {
        // Rounded before the axes that stay are filled in, so that these aren't rounded along with
        // the others.
        if (axes.snaps) v = Snap(v);
        if (!axes.x || !axes.y || !axes.z) {
            const Vec3 now = property.get(target);
            v = {axes.x ? v.x : now.x, axes.y ? v.y : now.y, axes.z ? v.z : now.z};
        }
        property.set(target, v);
    };
    return Animate<Vec3>(
        target, seconds, [&target, &property] { return property.get(target); }, apply, to);
}

}  // namespace

Tween MoveTo(Transform& target, Vec3 worldPosition, float seconds, Axes axes) {
    return Change(target, WorldPlace, worldPosition, seconds, axes);
}

Tween MoveLocalTo(Transform& target, Vec3 localPosition, float seconds, Axes axes) {
    return Change(target, LocalPlace, localPosition, seconds, axes);
}

Tween ScaleTo(Transform& target, Vec3 scale, float seconds, Axes axes) {
    return Change(target, Scale, scale, seconds, axes);
}

// Rotations

namespace {

struct Turn {
    Rotation from, to;
    Vec3 fromAngles;
};

// Fast knows just the two end rotations, for which 0 and 360 degrees are the same. FastBeyond360
// runs over the angles, so that 0 to 360 is a full turn. The two adding modes turn by the degrees
// from where it stood, even without SetRelative.
Tween Rotate(Transform& target, Vec3 degrees, float seconds, RotateMode mode, bool isLocal) {
    auto turn = std::make_shared<Turn>();
    auto angles = std::make_shared<Vec3>(degrees);
    const auto get = [&target, isLocal] { return isLocal ? target.LocalRotation() : target.WorldRotation(); };
    const auto set = [&target, isLocal](const Rotation& rotation) {
        isLocal ? target.SetLocalRotation(rotation) : target.SetWorldRotation(rotation);
    };
    const auto begin = [turn, angles, get] {
        turn->from = get();
        turn->fromAngles = turn->from.Euler();
        turn->to = Rotation::FromEuler(*angles);
    };
    // Both must change: Fast reads the rotation, FastBeyond360 the angles.
    const auto makeRelative = [turn, angles] { turn->to = Rotation::FromEuler(*angles = turn->fromAngles + *angles); };
    const auto apply = [turn, angles, set, mode](float t) {
        switch (mode) {
            case RotateMode::Fast:
                return set(Rotation::Slerp(turn->from, turn->to, t));
            case RotateMode::FastBeyond360:
                return set(Rotation::FromEuler(Lerp(turn->fromAngles, *angles, t)));
            case RotateMode::WorldAxisAdd:
                // The added turn stands on the left here, so it goes about the axes outside the
                // object; on the right, as below, it goes about the object's own.
                return set(Rotation::FromEuler(*angles * t) * turn->from);
            case RotateMode::LocalAxisAdd:
                return set(turn->from * Rotation::FromEuler(*angles * t));
        }
    };
    return AnimateStraight(target, seconds, begin, apply, makeRelative);
}

}  // namespace

// An adding mode, so that full turns count: 450 degrees are one turn and a quarter.
Tween RotateBy(Transform& target, float degrees, float seconds) {
    return RotateLocalTo(target, {0, 0, degrees}, seconds, RotateMode::WorldAxisAdd);
}
Tween RotateTo(Transform& target, Vec3 degrees, float seconds, RotateMode mode) {
    return Rotate(target, degrees, seconds, mode, false);
}
Tween RotateLocalTo(Transform& target, Vec3 degrees, float seconds, RotateMode mode) {
    return Rotate(target, degrees, seconds, mode, true);
}

Tween LookAt(Transform& target, Vec3 worldPoint, float seconds) {
    auto turn = std::make_shared<Turn>();
    // The point is fixed when the tween is made, but the direction to it is taken from where the
    // target stands at the first step.
    const auto begin = [&target, turn, worldPoint] {
        turn->from = turn->to = target.WorldRotation();
        const Vec3 way = worldPoint - target.Position();
        // A target that stands on the point has no direction to look in and keeps its rotation.
        if (way.SquaredLength() > 0) turn->to = Rotation::LookAt(way);
    };
    return Animate(target, seconds, begin,
                   [&target, turn](float t) { target.SetWorldRotation(Rotation::Slerp(turn->from, turn->to, t)); });
}

// Rectangles and looks

Tween MoveAnchoredTo(RectTransform& target, Vec2 position, float seconds) {
    // What is captured by reference here is the target alone. A parameter passed by value would be
    // gone by the first step.
    return Animate<Vec2>(
        target, seconds, [&] { return target.AnchoredPosition(); }, [&](Vec2 v) { target.SetAnchoredPosition(v); },
        position);
}

Tween ResizeTo(RectTransform& target, Vec2 sizeDelta, float seconds) {
    return Animate<Vec2>(
        target, seconds, [&] { return target.SizeDelta(); }, [&](Vec2 v) { target.SetSizeDelta(v); }, sizeDelta);
}

Tween ColorTo(Renderer& target, const Color& color, float seconds) {
    return Animate<Color>(
        target, seconds, [&] { return target.Color(); }, [&](Color c) { target.SetColor(c); }, color);
}

Tween FadeTo(Renderer& target, float alpha, float seconds) {
    return Animate<float>(
        target, seconds, [&] { return target.Alpha(); }, [&](float a) { target.SetAlpha(a); }, alpha);
}

Tween FadeTo(CanvasGroup& target, float alpha, float seconds) {
    return Animate<float>(
        target, seconds, [&] { return target.Alpha(); }, [&](float a) { target.SetAlpha(a); }, alpha);
}

// Texts

namespace {

/// The visible characters of a text, each with the tags before it; tags at the end are a piece of their own.
std::vector<std::string_view> SplitVisible(std::string_view text) {
    // The pieces are views, so the text must outlive them unchanged. "<b>ab</b>" gives "<b>a", "b"
    // and "</b>". A '<' that no '>' follows counts as a character like others.
    std::vector<std::string_view> pieces;
    for (std::size_t start = 0, at = 0; at < text.size();) {
        while (at < text.size() && text[at] == '<' && text.find('>', at) != text.npos) at = text.find('>', at) + 1;
        // May go on by several bytes, so that a character is never cut in two.
        if (at < text.size()) at = VisibleCharacterEnd(text, at);
        pieces.push_back(text.substr(start, at - start));
        start = at;
    }
    return pieces;
}

char RandomCharacter(ScrambleMode mode) {
    static constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    // The modes without a line of their own below choose among all 62 characters: 26 large
    // letters, 26 small ones and 10 digits.
    std::string_view choice = Letters;
    if (mode == ScrambleMode::Uppercase) choice = Letters.substr(0, 26);
    if (mode == ScrambleMode::Lowercase) choice = Letters.substr(26, 26);
    if (mode == ScrambleMode::Numerals) choice = Letters.substr(52);
    return choice[std::size_t(Application::Current().Random().Below(int(choice.size())))];
}

}  // namespace

Tween TextTo(TextRenderer& target, std::string text, float seconds, ScrambleMode scramble) {
    // The lists hold views into the two strings beside them, so neither string may change once it
    // is split.
    struct Change {
        std::string from, to;
        std::vector<std::string_view> old, written;
    };
    auto change = std::make_shared<Change>();
    change->to = std::move(text);
    const auto begin = [&target, change] {
        change->from = target.Text();
        change->old = SplitVisible(change->from);
        change->written = SplitVisible(change->to);
    };
    const auto apply = [&target, change, scramble](float t) {
        const std::size_t length = change->written.size();
        // Rounds to the nearest piece: of three, half the time shows 1.5 + 0.5 = 2. The clamp
        // keeps an ease that overshoots from reading past the end.
        const auto count = std::size_t(std::clamp(t, 0.f, 1.f) * float(length) + 0.5f);
        std::string shown;
        for (std::size_t i = 0; i < count; ++i) shown += change->written[i];
        // At 0 the old text comes back whole, which a rewind needs.
        if (t <= 0) {
            shown = change->from;
        } else if (t < 1 && scramble == ScrambleMode::None) {
            // The new text is written over the old one: "Hello" to "Bye" shows "Byllo" half way.
            // What is left of a longer old text goes at the end.
            for (std::size_t i = count; i < change->old.size(); ++i) shown += change->old[i];
        } else if (t < 1) {
            // One random character stands for each piece to come. The tags of that piece appear
            // together with its real character.
            for (std::size_t i = count; i < length; ++i) shown += RandomCharacter(scramble);
        }
        target.SetText(shown);
    };
    // Steady, so that the characters come at an even rate.
    return Animate(target, seconds, begin, apply).SetEase(Ease::Linear);
}

// Shakes and punches

namespace {

/// Straight from one place to the next, at a steady beat.
Tween Swing(Transform& target, const Property& property, float seconds, bool snaps,
            std::function<std::vector<Vec3>()> plan) {
    struct Way {
        Vec3 home;
        std::vector<Vec3> stops;
    };
    auto way = std::make_shared<Way>();
    // The plan is made at the first step and kept, so all loops of one tween swing the same way.
    // Its stops are offsets from home, not places.
    const auto begin = [&target, &property, way, plan = std::move(plan)] {
        way->home = property.get(target);
        way->stops = plan();
    };
    const auto apply = [&target, &property, way, snaps](float t) {
        const float at = std::clamp(t, 0.f, 1.f) * float(way->stops.size() - 1);
        // Needs at least two stops. With five, t 0.6 gives 2.4: between stops 2 and 3, at 0.4 of
        // the way. At t 1 the index stays at 3 and the part becomes 1, which is the last stop.
        const std::size_t i = std::min(std::size_t(at), way->stops.size() - 2);
        const Vec3 offset = Lerp(way->stops[i], way->stops[i + 1], at - float(i));
        property.set(target, way->home + (snaps ? Snap(offset) : offset));
    };
    return Animate(target, seconds, begin, apply).SetEase(Ease::Linear);
}

Tween ShakeValue(Transform& target, const Property& property, const Shake& shake, Vec3 axes) {
    return Swing(target, property, shake.seconds, shake.snaps, [shake, axes] {
        Random& random = Application::Current().Random();
        // Stops a second times seconds: 10 for one second make 10 stretches. At least 2, so that a
        // very short shake still leaves its place once.
        const int count = std::max(2, int(float(shake.vibrato) * shake.seconds));
        float angle = random.Between(0.f, 360.f);
        // The first and the last stop are no offset, so that it starts and ends at home.
        std::vector<Vec3> stops{{}};
        for (int i = 1; i < count; ++i) {
            // With 10 stretches, stop 5 has half the strength when it fades.
            const float strength = shake.strength * (shake.fadesOut ? 1 - float(i) / float(count) : 1);
            // Half a turn takes it to the other side each time; the random part keeps it from
            // swinging along one line.
            angle += 180 + random.Between(-shake.randomness, shake.randomness);
            const Vec3 way = Rotation::AroundZ(angle) * Vec3{strength, 0};
            // The depth takes the value of x, so that a shake about z alone, as for rotations, has
            // something to swing by. The axes then clear what isn't wanted.
            stops.push_back(Vec3{way.x, way.y, way.x} * axes);
        }
        stops.push_back({});
        return stops;
    });
}

Tween PunchValue(Transform& target, const Property& property, Vec3 by, float seconds, int vibrato, float elasticity,
                 bool snaps = false) {
    auto home = std::make_shared<Vec3>();
    const auto apply = [=, &target, &property](float t) {
        // Vibrato counts half swings a second: 10 over one second go out five times and back five
        // times. The squared factor leaves a quarter of the strength at half time and nothing at
        // the end.
        const float swing = std::sin(t * seconds * float(vibrato) * Pi) * (1 - t) * (1 - t);
        // Elasticity scales just the swings to the far side of home; with 0 it doesn't go beyond
        // it.
        const Vec3 offset = by * (swing < 0 ? swing * elasticity : swing);
        property.set(target, *home + (snaps ? Snap(offset) : offset));
    };
    return Animate(
               target, seconds, [&target, &property, home] { *home = property.get(target); }, apply)
        .SetEase(Ease::Linear);
}

}  // namespace

Tween ShakePosition(Transform& target, const Shake& shake) { return ShakeValue(target, LocalPlace, shake, {1, 1, 0}); }
Tween ShakeRotation(Transform& target, const Shake& shake) { return ShakeValue(target, Angles, shake, {0, 0, 1}); }
Tween ShakeScale(Transform& target, const Shake& shake) { return ShakeValue(target, Scale, shake, {1, 1, 0}); }

Tween PunchPosition(Transform& target, Vec3 by, float seconds, int vibrato, float elasticity, bool snaps) {
    return PunchValue(target, LocalPlace, by, seconds, vibrato, elasticity, snaps);
}
Tween PunchRotation(Transform& target, Vec3 degrees, float seconds, int vibrato, float elasticity) {
    return PunchValue(target, Angles, degrees, seconds, vibrato, elasticity);
}
Tween PunchScale(Transform& target, Vec3 by, float seconds, int vibrato, float elasticity) {
    return PunchValue(target, Scale, by, seconds, vibrato, elasticity);
}

// Paths

namespace {

/// A place on the way from b to c, bent as its neighbours a and d want it.
Vec3 OnCatmullRom(Vec3 a, Vec3 b, Vec3 c, Vec3 d, float t) {
    const float t2 = t * t, t3 = t2 * t;
    // At t 0 this comes to b and at t 1 to c, so the path goes through its places, while a and d
    // only bend it.
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * t2 + (b * 3 - a - c * 3 + d) * t3) * 0.5f;
}
Vec3 OnBezier(Vec3 a, Vec3 pullA, Vec3 pullB, Vec3 b, float t) {
    const float u = 1 - t;
    return a * (u * u * u) + pullA * (3 * u * u * t) + pullB * (3 * u * t * t) + b * (t * t * t);
}

/// The way of a path tween, measured so that equal times are equal lengths.
struct MeasuredPath {
    std::vector<Vec3> samples;
    std::vector<float> lengths;    // at each sample, from the start
    std::vector<float> reachedAt;  // for each place
    // The place that was told last; -1 before the start, which is place 0.
    int reported = -1;

    // Fills samples and lengths side by side, one entry for each sample, and reachedAt with one
    // for each place. The place where the target stands comes first and must not be among the
    // points.
    void Measure(Vec3 start, const TweenPath& path) {
        // A cubic curve takes its points in threes: the end, then the pull at its start and the
        // pull at its end. Points left over from a group of three are ignored.
        const std::size_t stride = path.kind == TweenPath::CubicBezier ? 3 : 1;
        const int steps = path.kind == TweenPath::Linear ? 1 : std::max(1, path.resolution);
        std::vector<Vec3> places{start};
        for (std::size_t i = 0; i + stride <= path.points.size(); i += stride) places.push_back(path.points[i]);
        samples.assign(1, start);
        lengths.assign(1, 0);
        reachedAt.assign(1, 0);
        for (std::size_t i = 0; i + 1 < places.size(); ++i) {
            const Vec3 from = places[i], to = places[i + 1];
            for (int k = 1; k <= steps; ++k) {
                const float t = float(k) / float(steps);
                Vec3 place = Lerp(from, to, t);
                // The first and last stretch have no neighbour on one side and use their own end
                // in its place.
                if (path.kind == TweenPath::CatmullRom)
                    place =
                        OnCatmullRom(places[i ? i - 1 : 0], from, to, places[std::min(i + 2, places.size() - 1)], t);
                if (path.kind == TweenPath::CubicBezier)
                    place = OnBezier(from, path.points[3 * i + 1], path.points[3 * i + 2], to, t);
                // Measured in straight lines from sample to sample, so a higher resolution comes
                // closer to the true length.
                lengths.push_back(lengths.back() + (place - samples.back()).Length());
                samples.push_back(place);
            }
            reachedAt.push_back(lengths.back());
        }
    }
    Vec3 At(float part) const {
        const float length = part * lengths.back();
        // Finds the first sample beyond the wanted length. With lengths 0, 3 and 7, half the way
        // is 3.5: that is sample 2, and 0.5 / 4 = 0.125 of the way to it from sample 1.
        const auto behind = std::upper_bound(lengths.begin(), lengths.end(), length);
        if (behind == lengths.end()) return samples.back();
        const std::size_t i = std::size_t(behind - lengths.begin());
        if (i == 0) return samples.front();
        const float span = lengths[i] - lengths[i - 1];
        return Lerp(samples[i - 1], samples[i], span > 0 ? (length - lengths[i - 1]) / span : 1);
    }
};

}  // namespace

Tween FollowPath(Transform& target, TweenPath path, float seconds) {
    const Property& property = path.local ? LocalPlace : WorldPlace;
    auto way = std::make_shared<MeasuredPath>();
    // Measured at the first step, since the path begins wherever the target stands by then.
    const auto begin = [&target, &property, way, path] { way->Measure(property.get(target), path); };
    const auto apply = [&target, &property, way, onPoint = path.onPoint, facing = path.facing,
                        ahead = path.facing == TweenPath::Ignore ? 0 : path.lookAhead](float t) {
        // Back at the start, the points are told anew.
        if (t <= 0) way->reported = std::min(way->reported, -1);
        const Vec3 place = way->At(t);
        property.set(target, place);
        if (ahead > 0) {
            // Looks a part of the whole path ahead, at most to its end. There both places are the
            // same, and the target keeps the rotation that it had last.
            const Vec3 forward = way->At(std::min(1.f, t + ahead)) - place;
            const Rotation inPlane = Rotation::AroundZ(std::atan2(forward.y, forward.x) * RadiansToDegrees);
            if (forward.SquaredLength() > 0)
                target.SetWorldRotation(facing == TweenPath::Full3D ? Rotation::LookAt(forward) : inPlane);
        }
        // A little longer than it is, so that rounding doesn't put off a place that was just
        // reached to the next frame.
        const float length = t * way->lengths.back() * 1.00001f;
        // A long step may pass several places; they are told in order, beginning with 0 for the
        // start. At t 1 all that are left are told, whatever the lengths say.
        while (onPoint && way->reported + 1 < int(way->reachedAt.size()) &&
               (t >= 1 || way->reachedAt[std::size_t(way->reported + 1)] <= length))
            onPoint(++way->reported);
    };
    return Animate(target, seconds, begin, apply).SetEase(Ease::InOutQuad);
}

}  // namespace engine
