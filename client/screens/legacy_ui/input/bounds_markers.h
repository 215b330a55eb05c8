#pragma once

#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/neighbours/legacy_widgets.h"
#include "engine/types/type_of.h"

namespace engine {
class TouchArea;
}

namespace KestrowLib::UI {

/// The box in the world around what can be touched.
engine::Bounds BoundsOf(const engine::TouchArea& area);

/// Keeps its object out of the boxes that are measured around it and those above it: shadows, sparks, shades.
class IgnoreBounds : public engine::Component, public IIgnoreBounds {
public:
    static void Describe(engine::ClassBuilder<IgnoreBounds>& type);

    virtual void Ignore(bool ignore) { isIgnored_ = ignore; }
    virtual bool ShouldIgnoreBounds() const { return isIgnored_; }
    bool IgnoresBounds() const override { return ShouldIgnoreBounds(); }

    // The marker of any object. Nothing happens without one, and it has none.

    static void SetIgnoreBounds(Extensions::AnyObject object, bool ignore);
    static void ClearIgnoreBounds(Extensions::AnyObject object);
    static bool HasIgnoreBounds(Extensions::AnyObject object);
    /// Of everything that is drawn from the root down, and of everything there that is switched off.
    static void SetIgnoreBoundsOnChildren(Extensions::AnyObject root, bool ignore);
    static void SetIgnoreBoundsOnDisabledChildren(Extensions::AnyObject root);

private:
    bool isIgnored_ = true;
};

}  // namespace KestrowLib::UI
