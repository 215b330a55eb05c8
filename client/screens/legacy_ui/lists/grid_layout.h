#pragma once

#include <vector>

#include "client/screens/legacy_ui/lists/data_provider.h"
#include "engine/base/delegate.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Puts the children of its object into rows and columns, by the boxes of what is drawn of them. Whoever has added or
/// changed some calls Layout, or LayoutLater, which waits until they are drawn:
///   grid_->MaxCols = 3;
///   grid_->LayoutLater({*this, [this] { ShowFirst(); }});
class GridLayout : public engine::Component {
public:
    using Callback = engine::Delegate<void()>;
    enum class Orientation {
        Horizontal,  ///< rows lie, one below the other
        Vertical     ///< rows stand, one beside the other
    };
    enum class Anchor { TopOrLeft, Center, BottomOrRight };

    static void Describe(engine::ClassBuilder<GridLayout>& type);

    Orientation RowOrientation = Orientation::Horizontal;
    int MaxCols = 1;                                                 ///< children in a row
    UITypes::ScrollDirection Mode = UITypes::ScrollDirection::Free;  ///< which way it may move them
    bool UseWidgetBounds = false;                                    ///< measures what can be touched
    Anchor AnchorX = Anchor::Center, AnchorY = Anchor::Center;       ///< of the whole block, at the object's place
    float RowSpacing = 0, ColSpacing = 0;                            ///< on both sides of each
    bool AnimOnLayout = false;
    float AnimDuration = 0;
    bool EnableDebug = false;  ///< tells the log what it does
    Callback OnLayoutFinished;
    /// How a child gets to its place; none: SetTransformPosition. Its box is in the grid, too.
    engine::Delegate<void(int index, engine::Transform& child, engine::Vec2 position, const engine::Bounds& bounds,
                          UITypes::ScrollDirection mode, bool animate, float duration)>
        TransformPositionSetter;
    /// The middle of what is drawn of it comes to lie there, wherever the child's own place is.
    static void SetTransformPosition(int index, engine::Transform& child, engine::Vec2 position,
                                     const engine::Bounds& bounds, UITypes::ScrollDirection mode, bool animate,
                                     float duration);
    /// Where a block of that size begins. Throws for anything else than an anchor.
    static float ApplyAnchor(Anchor anchor, float size);

    /// At once; while one is due anyway, with that one.
    void Layout(Callback onFinished = {}, bool includeInactive = false);
    /// In some frames; while one is due, with that one.
    void LayoutLater(Callback onFinished = {});
    bool LayoutPending() const { return pendingFrames_ > 0; }
    void SetPendingLayoutTimer(int frames) { delayFrames_ = frames; }
    /// This one, and then the grids around it, from the inside out.
    engine::Task<> LayoutLaterParents();
    /// The grids inside, so many levels deep, and then this one.
    void LayoutLaterChildren(int maxDepth, bool includeInactive);
    /// As it is measured here, in the grid.
    engine::Bounds CalcBounds(engine::SceneObject& child) const;

protected:
    void FirstFrame() override { Layout(); }
    void Frame() override;

private:
    void Arrange(bool includeInactive);
    void Place(std::size_t index, engine::SceneObject& child, const engine::Bounds& bounds, engine::Vec2 target) const;
    void Tell(const char* step) const;

    int delayFrames_ = 2;
    int pendingFrames_ = 0;
    std::vector<Callback> waiting_;
};
std::vector<engine::EnumValue> EnumNames(GridLayout::Orientation*);
std::vector<engine::EnumValue> EnumNames(GridLayout::Anchor*);

}  // namespace KestrowLib
