#pragma once

#include "client/screens/legacy_ui/input/widget.h"

namespace KestrowLib {

/// A widget whose box isn't that of what it draws. It lets those below it have the touches first.
class ProceduralBounds : public Widget, public IProceduralBounds {
public:
    static void Describe(engine::ClassBuilder<ProceduralBounds>& type);

    engine::Bounds GetBounds() const override { return GenerateBounds(); }
    engine::Bounds GetMaxBounds(const std::vector<std::string>& = {}) const override { return GenerateBounds(); }

protected:
    virtual engine::Bounds GenerateBounds() const = 0;
    bool ShouldPropagateTouch() const override { return true; }
};

/// As large as the template says, around the object.
class SimpleBounds : public ProceduralBounds {
public:
    static void Describe(engine::ClassBuilder<SimpleBounds>& type);
    engine::Vec2 Extense;

protected:
    engine::Bounds GenerateBounds() const override { return {Transform().Position(), Extense}; }
};

/// As the program says.
class ProgramaticBounds : public ProceduralBounds {
public:
    static void Describe(engine::ClassBuilder<ProgramaticBounds>& type);
    engine::Bounds MyBounds;

protected:
    engine::Bounds GenerateBounds() const override { return MyBounds; }
};

/// As large as the text beside it, which takes no touches of its own.
class RichTextWidgetBounds : public ProceduralBounds {
public:
    RichTextWidgetBounds() { HasInput = false; }
    static void Describe(engine::ClassBuilder<RichTextWidgetBounds>& type);

protected:
    engine::Bounds GenerateBounds() const override;
};

namespace UI {

/// Around the corners of a polygon.
class PolygonBounds : public ProceduralBounds {
public:
    static void Describe(engine::ClassBuilder<PolygonBounds>& type);

    std::vector<engine::Vec2> Polygon;
    engine::Ref<engine::Transform> Origin;  ///< whose space the corners are in; none: this object's
    /// Measures again at each so many-th question; below 1 only when it is told to.
    int UpdateTickRate = -1;
    void RefreshBounds() const;

protected:
    void OnAwake() override;
    void OnStart() override;
    engine::Bounds GenerateBounds() const override;

private:
    mutable engine::Bounds box_;
    mutable int ticks_ = 0;
};

}  // namespace UI

/// Makes the picture beside it as large as the ProceduralBounds there, as for the shape of a mask.
class WidgetMaskDinamic : public Node {
public:
    static void Describe(engine::ClassBuilder<WidgetMaskDinamic>& type);

protected:
    void OnStart() override;
};

}  // namespace KestrowLib
