#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/screens/views/kit/ui_utils.h"
#include "engine/ui/mesh_effect.h"

namespace Kestrow::SDK::UI::Effects {

enum class GradiantType { Linear, TwoDimensional, ComplexLinear };
std::vector<engine::EnumValue> EnumNames(GradiantType*);

/// One colour of a gradient with several.
struct GradientStop {
    static void Describe(engine::ClassBuilder<GradientStop>& type);
    engine::Color color = engine::Color::White();
    float time = 0;  ///< 0 is the lower end, 1 the upper one
    bool operator==(const GradientStop&) const = default;
};

/// Colours the image on its object. Change it by Set, so that the image is drawn anew:
///   gradient_->Set(&GradientEffect::EndColor, Color::White());
class GradientEffect : public engine::Component, public engine::IMeshEffect {
public:
    static void Describe(engine::ClassBuilder<GradientEffect>& type);

    ColorBlendMode BlendMode = ColorBlendMode::Override;
    GradiantType GradientType = GradiantType::Linear;
    engine::Color StartColor{1, 235 / 255.f, 4 / 255.f, 1}, EndColor{1, 0, 0, 1};
    engine::Color UpperLeft{1, 0, 0, 1}, UpperRight{1, 235 / 255.f, 4 / 255.f, 1};
    engine::Color LowerRight{0, 1, 0, 1}, LowerLeft{0, 0, 1, 1};
    std::vector<GradientStop> LinearGradient;  ///< in order of time

    template <class T>
    void Set(T GradientEffect::*field, const std::type_identity_t<T>& value) {
        if (this->*field == value) return;
        this->*field = value;
        SetDirty();
    }
    float AlphaBlend() const { return alphaBlend_; }
    void SetAlphaBlend(const float& alpha);
    /// Degrees, from 0 up to 360.
    float Angle() const { return angle_; }
    void SetAngle(const float& degrees);

    void ModifyMesh(engine::Mesh& mesh, const engine::Rect& area) override;
    engine::Color Evaluate(float time) const;

private:
    void SetDirty();
    void CutAtStops(engine::Mesh& mesh, const engine::Rect& area) const;
    engine::Color ColorAt(engine::Vec2 place) const;

    float alphaBlend_ = 1, angle_ = 0;
};

/// Mirrors the image on its object within its rectangle.
class Flippable : public engine::Component, public engine::IMeshEffect {
public:
    static void Describe(engine::ClassBuilder<Flippable>& type);
    void ModifyMesh(engine::Mesh& mesh, const engine::Rect& area) override;
    bool Horizontal = false, Vertical = false;
};

}  // namespace Kestrow::SDK::UI::Effects

namespace Kestrow::SDK::UI::Layouts {

/// Places its children on a circle.
class CircleLayoutGroup : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<CircleLayoutGroup>& type);

    float Radius = 0;
    float StartAngle = 0, EndAngle = 360, Rotation = 0;  ///< degrees
    bool LookAtCenter = false, OnlyActiveChildren = false;
    void Arrange();

protected:
    void EnabledChanged(bool enabled) override;
    void LateFrame() override { Arrange(); }
};

}  // namespace Kestrow::SDK::UI::Layouts
