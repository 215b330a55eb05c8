#pragma once

#include <array>

#include "client/screens/legacy_ui/camera/anchors.h"
#include "client/screens/legacy_ui/lists/ui_widget.h"
#include "client/servers/settings/project/easing_function.h"

namespace KestrowLib::UI {

/// A window onto something larger: dragged, flung, bouncing. Children: "Content" moves behind "View", which clips it;
/// "ScrollView" takes the touches where that is another area. Positions go from 0 to 1: the left and the lower edge of
/// the content are 0. It measures where its content moves, so it is the same at any scale, and also in a popup that has
/// no size yet; boxes and touches that others hear of are in the world.
class ScrollRegion : public UIWidget {
public:
    using ScrollDirection = UITypes::ScrollDirection;
    using ScrollLimitType = UITypes::ScrollLimitType;
    using Axis2D = UITypes::Axis2D;
    using Callbacks = Kestrow::SDK::React::CallbackChain<ScrollRegion&, engine::Vec2>;

    static void Describe(engine::ClassBuilder<ScrollRegion>& type);

    /// With the position.
    Callbacks OnPositionChanged;
    /// With the place of the finger.
    Callbacks OnDrag, OnEndDrag;
    /// A fling has come to rest.
    Kestrow::SDK::React::CallbackChain<ScrollRegion&> OnEndMove;

    // How it moves. A template can set all of these.

    ScrollDirection Mode = ScrollDirection::Vertical;
    ScrollLimitType Limit = ScrollLimitType::Clamped;
    float DragSlowdown = 0.1f;        ///< how much of a fling's speed is left after a second; 0: it doesn't fly on
    float Elasticity = 0.1f;          ///< seconds to spring back
    float ElasticCoeficient = 0.55f;  ///< how far it gives beyond its limits
    float AutoMoveDuration = 1;       ///< seconds for a move from one end to the other
    Tweener::EasingFunction AutoMoveFunction = Tweener::EasingFunction::Circ;
    bool UseHackUntouch = true;    ///< buttons let go of the finger when it scrolls
    bool UseWidgetBounds = false;  ///< what can be touched counts for its size, not what is drawn
    bool UseWidgetBoundsOnElements = false;
    bool StopIfOutOfBounds = false;
    bool UniqueScroll = true;  ///< not while another one is dragged
    bool DragEnabled = true;
    bool Sleep = false;  ///< stands still entirely

    // Where it is. A move takes its time; setting the position doesn't.

    engine::Vec2 ScrollPosition() const { return {GetScrollPosition(Axis2D::X), GetScrollPosition(Axis2D::Y)}; }
    float GetScrollPosition(Axis2D axis) const;
    void SetScrollPosition(float value, Axis2D axis);
    void SetScrollPosition(engine::Vec2 value);
    void MoveTo(float value, Axis2D axis);
    void MoveTo(engine::Vec2 value);
    void StopMoveTo(Axis2D axis) { moves_[int(axis)].alpha = -1; }
    void StopDrag(Axis2D axis) { (axis == Axis2D::X ? speed_.x : speed_.y) = 0; }

    bool IsDragging() const { return isDragging_; }
    /// No other one is being dragged, or this one doesn't mind.
    bool CheckUnique() const;
    bool IsMoving() const { return !(speed_ == engine::Vec2()); }
    bool IsAutoMoving() const;
    engine::Vec2 DragSpeed() const { return speed_; }
    /// Of length 1, or 0.
    engine::Vec2 GetScrollingDirection() const;
    /// Only the axes that it scrolls.
    engine::Vec2 ClearAxis(engine::Vec2 vector) const;

    /// Where the content stands when this place in it, measured from its pivot, is at the edge of the view.
    engine::Vec2 NormalizeLocalPosition(engine::Vec2 position) const;
    float NormalizeLocalPosition(float position, Axis2D axis) const;
    /// The position that brings this part of the content to where the first one lies at the beginning, or as near as
    /// the content's end lets it.
    engine::Vec2 PositionOf(const engine::Transform& part, const engine::Transform& first) const;
    engine::Bounds GetViewRectBounds() const;
    /// What takes the touches.
    engine::Bounds GetScrollViewRectBounds() const;
    engine::Bounds GetContentRectBounds() const;
    AnchorTransform* ContentRect() const { return contentRect_.Get(); }
    /// Measures the content anew, after it has changed.
    void UpdateBounds();

    bool ContainsPoint(engine::Vec2 point) const override;
    void UnTouch() override;

protected:
    void OnAwake() override;
    void OnActiveChanged(bool enabled) override;
    void OnLateUpdate() override;
    void OnDie() override;
    void OnTouchBegan(const UITypes::InputData& data) override;
    void OnTouchMoved(const UITypes::InputData& data) override;
    void OnTouchEnded(const UITypes::InputData& data) override;

    virtual void NotifyPositionChanged() { OnPositionChanged(*this, ScrollPosition()); }
    virtual bool CanDrag(engine::Vec2 movement) const;

    // In the space in which the content moves.

    const engine::Transform& Space() const;
    virtual engine::Bounds MeasureContent() const;
    /// As they were measured last.
    const engine::Bounds& ViewBounds() const { return viewBounds_; }
    virtual void SetContentPosition(engine::Vec2 position);

private:
    /// A move to a position; one that isn't under way has a negative alpha.
    struct Move {
        float start = 0, target = 0, alpha = -1;
        bool IsRunning() const { return alpha >= 0 && alpha < 1; }
    };

    AnchorTransform* FindRect(const engine::Ref<engine::Transform>& chosen, const char* name) const;
    engine::Bounds Measure(const AnchorTransform& object) const;
    engine::Bounds MeasureWindow(const AnchorTransform& window) const;
    engine::Vec2 FingerIn(const UITypes::InputData& data) const;
    engine::Vec2 CalculateOffset(engine::Vec2 delta) const;
    void Drag(const UITypes::InputData& data);
    void EndDrag();
    void LeaveUniqueScroll();
    void MoveOn(float seconds);
    void StepMove(Move& move, Axis2D axis);
    void ReleaseButtons();

    engine::Ref<engine::Transform> view_, scrollView_, content_;
    engine::Ref<AnchorTransform> viewRect_, scrollViewRect_, contentRect_;
    engine::Bounds viewBounds_, contentBounds_;
    engine::Bounds knownView_, knownContent_;
    engine::Vec2 knownPosition_;
    engine::Vec2 speed_, displacement_, lastTouch_, touchStart_, contentStart_;
    std::array<Move, 2> moves_;
    bool useProjectSettingsConfig_ = false;
    bool isDragging_ = false;
    bool isMoveEndTold_ = true;
    float decelerationSpeedToEndMove_ = 0;
};

/// A plain one, which may return to its beginning when it is switched on.
class ScrollPanel : public ScrollRegion {
public:
    static void Describe(engine::ClassBuilder<ScrollPanel>& type);

protected:
    void OnActiveChanged(bool enabled) override;

private:
    bool scrollToFirstPositionOnEnabled_ = false;
    engine::Vec2 firstPosition_;
};

}  // namespace KestrowLib::UI
