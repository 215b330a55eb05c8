#pragma once

#include <compare>
#include <utility>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {

/// Turns its object about the view axis: a prize wheel with pins on its rim, or the pointer that they push aside.
/// Angles are degrees, counter-clockwise, and count on over full turns; a negative speed turns clockwise.
///   wheel.SetSpeed(-380);                    // slows down by its drag
///   wheel.Turn(-speed * clock.Delta());      // or by hand, where something else says how fast: in the frame pass, so
///                                            // that it runs evenly
///   flipper.SetSpeed(600);                   // swings as far as its limits let it
class TurningBody : public Component {
public:
    static void Describe(ClassBuilder<TurningBody>& type);

    double Angle() const { return angle_; }
    /// At once: no pin passes.
    void SetAngle(double angle);
    /// Tells of all that passes on the way, the first one first.
    void Turn(double degrees);

    float Speed() const { return speed_; }  ///< degrees a second
    void SetSpeed(const float& speed) { speed_ = speed; }
    /// After 1 / drag seconds a third of its speed is left.
    void SetDrag(const float& drag) { drag_ = drag; }

    /// Where they are on the body; 0 is what stands at the top at angle 0. Borders between segments are pins too.
    void SetPins(std::vector<float> angles) { pins_ = std::move(angles); }
    /// Where they pass; 0 is the top.
    void SetPointer(const float& angle) { pointer_ = angle; }
    /// The pin's place in the list, each time that it passes the pointer.
    void OnPinPassed(Delegate<void(int pin)> listener) { passed_.push_back(std::move(listener)); }

    /// It stops where it reaches the least or the most. Two equal ones are none.
    void SetLimits(const Vec2& leastAndMost) { limits_ = leastAndMost; }
    /// With the speed that it had. A flipper swings back with another one.
    void OnLimit(Delegate<void(float speed)> listener) { stopped_.push_back(std::move(listener)); }

protected:
    void Created() override;
    void Frame() override;

private:
    struct Passing {
        double way;
        int pin;
        auto operator<=>(const Passing&) const = default;
    };
    void TellPassed(double from, double to);

    std::vector<float> pins_;
    std::vector<Passing> passing_;  ///< kept for its room
    std::vector<Delegate<void(int)>> passed_;
    std::vector<Delegate<void(float)>> stopped_;
    Vec2 limits_;
    float pointer_ = 0;
    float speed_ = 0, drag_ = 0;
    double angle_ = 0;
};

}  // namespace engine
