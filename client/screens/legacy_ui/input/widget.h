#pragma once

#include "client/base/core/neighbours/legacy_widgets.h"
#include "client/screens/legacy_ui/input/input_data.h"
#include "client/screens/legacy_ui/node/node.h"
#include "engine/input/touch.h"

namespace KestrowLib {

/// Something to touch on the older screens: a button, a list, a slider. It gets its touches through the container that
/// it lies in (a scene, a popup), together with the widgets in front of it and below it:
///   class Balloon : public Widget {
///   protected:
///       void OnTouchBegan(const UITypes::InputData& data) override { Widget::OnTouchBegan(data); BreakInputChain(); }
///       void OnTouchEnded(const UITypes::InputData& data) override { Widget::OnTouchEnded(data); Pop(); }
///   };
/// A touch goes to every widget under the finger until one breaks the chain. What the finger has begun on stays with
/// the widget until it is lifted, wherever that is.
class Widget : public Node,
               public IWidget,
               public UITypes::IInputHandler,
               public UITypes::IInputGenerator,
               public engine::ITouchHandler {
public:
    static void Describe(engine::ClassBuilder<Widget>& type);

    // How it takes touches. A template can set all of these.

    bool HasInput = true;                    ///< at all
    bool MoveEventInside = false;            ///< hears of moves within it, and never of a long press
    bool PropagateTouch = false;             ///< offers what is on it to the widgets below it first
    bool PropagateTouchPassThrough = false;  ///< offers them what is beside it
    bool AlwaysCaptureInput = false;         ///< gets its touches also when a widget below it has taken them
    bool UseMaxBounds = false;               ///< is as large as all that is drawn below it
    bool ContainsEvenIfNotVisible = false;   ///< can be touched before anything of it is seen
    float ScaleBounds = 1;                   ///< how much larger than that it is to the finger
    /// Can be touched where its object's touch area is, whatever is drawn.
    bool UseColliderIfExists() const override { return useCollider_; }
    /// Doesn't count for the size of those around it.
    void IgnoreBounds(bool ignore);

    bool IsTouching() const { return isTouching_; }
    /// Lets go of the finger: no release follows.
    virtual void UnTouch();
    /// Nobody after this widget gets the touch of this frame.
    void BreakInputChain();
    // The scene takes no touches until everybody who blocked it has unblocked it.
    void BlockInputMutex();
    void UnblockInputMutex();
    /// A container that it lies in may take touches now.
    virtual bool CheckInputs() const;

    // Where it is. Boxes are in the world.

    virtual bool ContainsPoint(engine::Vec2 point) const { return CheckContainsPoint(point); }
    engine::Bounds GetWidgetBounds() const override;
    virtual engine::Bounds GetBounds() const;
    virtual engine::Bounds GetMaxBounds(const std::vector<std::string>& ignore = {}) const;
    /// Beside all that is drawn of it.
    virtual bool CheckInputOutside(engine::Vec2 point) const;
    bool Contains(engine::Vec2 point) const;  ///< anything of it
    bool Intersects(const Widget& other) const;
    bool ContainsOther(const Widget& other) const;
    bool IsNear(const Widget& other, float threshold) const;
    /// The square of the distance to its place, depth aside.
    float SqrtDistTo(engine::Vec2 point) const;
    float SqrtDistTo(const Widget& other) const { return SqrtDistTo(other.Transform().Position().Xy()); }
    /// In game time, when a camera saw it last.
    double LastRenderedTime() const;

    bool IsAlive() const override { return Node::IsAlive(); }
    int GetInputOrder() const override;
    UITypes::InputHandlers GenerateInputList() override;
    bool HandleInput(const UITypes::InputData& data, UITypes::InputNode& node) override;
    /// When a newer list or a call takes the finger away.
    void TouchUp(const engine::TouchEvent& event) override;

    /// Handlers in front come first.
    static void Sort(UITypes::InputHandlers& handlers);

protected:
    void OnAwake() override;
    void OnActiveChanged(bool enabled) override;
    void OnVisibilityChanged(bool visible) override;
    void OnDie() override;

    // What the finger does. Call the base's own.

    virtual void OnTouchBegan(const UITypes::InputData& data);
    /// It moves on the widget, if that wants to know; or it has left it, in every frame until it is lifted.
    virtual void OnTouchMoved(const UITypes::InputData& data);
    /// It has been there for half a second. True ends the touch.
    virtual bool OnTouchLongPress(const UITypes::InputData& data);
    virtual void OnTouchEnded(const UITypes::InputData& data);

    virtual bool CanHandleInput(const UITypes::InputData& data) const;
    virtual bool CheckContainsPoint(engine::Vec2 point) const;
    virtual bool ShouldPropagateTouch() const;
    virtual bool ShouldPropagateTouchPassThrough() const;

private:
    /// For administrators who want to know what they touch.
    void ShowWidgetInfoDialog();
    bool HandleHeld(const UITypes::InputData& data, UITypes::InputNode& node);
    bool DoHandleInput(const UITypes::InputData& data, UITypes::InputNode& node);
    void Trace(const char* step, const UITypes::InputData* data = nullptr) const;

    bool useCollider_ = false;
    bool initialIgnoreBounds_ = false;
    bool isTouching_ = false;
    bool isSeen_ = false;
    double lastRenderedTime_ = 0;
};

}  // namespace KestrowLib
