#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/rect.h"

namespace engine {
class Type;
}

// Components of the older screens that the helpers for scene objects treat in a way of their own. They find them among
// the components of an object; one without them is what its renderer shows.

namespace KestrowLib {

/// Computes its own box in the world.
class IProceduralBounds {
public:
    virtual ~IProceduralBounds() = default;
    virtual engine::Bounds GetBounds() const = 0;
    /// With all below it but the objects of these names.
    virtual engine::Bounds GetMaxBounds(const std::vector<std::string>& ignore) const = 0;
};

/// Keeps its object out of the boxes of those above it.
class IIgnoreBounds {
public:
    virtual ~IIgnoreBounds() = default;
    virtual bool IgnoresBounds() const = 0;
};

/// Takes the player's input.
class IWidget {
public:
    virtual ~IWidget() = default;
    virtual bool UseColliderIfExists() const = 0;
    virtual engine::Bounds GetWidgetBounds() const = 0;
};

/// Belongs to a group that shows its members only inside a mask.
class IMaskingMember {
public:
    virtual ~IMaskingMember() = default;
    /// The renderer's order has changed, and its layer unless this is empty.
    virtual void UpdateSortingOrderValue(std::string_view layer) = 0;
};

/// On the object of the main camera: how the older screens fit into its view.
class IScreenFit {
public:
    enum class LetterBox { DontOverride, UseLetterBox, DontUseLetterBox };

    virtual ~IScreenFit() = default;
    /// What the screens were made for, in the world.
    virtual engine::Rect NativeScreenExtents() const = 0;
    /// The same in pixels.
    virtual engine::Vec2 TargetResolution() const = 0;
    /// What this screen wants, whatever the project says.
    virtual LetterBox GetLetterBox() const = 0;
};

/// The component class that the objects of the older managers carry besides the manager; none until it exists.
inline const engine::Type* nodeClass = nullptr;

}  // namespace KestrowLib
