#pragma once

#include "client/legacy_ui/input/widget.h"

namespace KestrowLib {

/// A widget whose box isn't that of what it draws. It lets those below it have the touches first.
class ProceduralBounds : public Widget {
public:
    static void Describe(engine::ClassBuilder<ProceduralBounds>& type) { type.Base<Widget>(); }

    engine::Bounds GetBounds() const override { return GenerateBounds(); }
    engine::Bounds GetMaxBounds(const std::vector<std::string>&) const override { return GenerateBounds(); }

protected:
    virtual engine::Bounds GenerateBounds() const = 0;
    bool ShouldPropagateTouch() const override { return true; }
};

/// As large as the template says, around the object.
class SimpleBounds : public ProceduralBounds {
public:
    static void Describe(engine::ClassBuilder<SimpleBounds>& type) {
        type.Base<ProceduralBounds>().Field("extense", &SimpleBounds::Extense);
    }
    engine::Vec2 Extense;

protected:
    engine::Bounds GenerateBounds() const override { return {Transform().Position(), Extense}; }
};

/// As the program says.
class ProgramaticBounds : public ProceduralBounds {
public:
    static void Describe(engine::ClassBuilder<ProgramaticBounds>& type) { type.Base<ProceduralBounds>(); }
    engine::Bounds MyBounds;

protected:
    engine::Bounds GenerateBounds() const override { return MyBounds; }
};

}  // namespace KestrowLib
