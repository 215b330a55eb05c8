#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/base/ref.h"
#include "engine/input/input.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"

namespace engine {

class Renderer;
class TouchArea;

/// What happened to an object under a pointer.
struct TouchEvent {
    Pointer pointer;
    Vec3 world;                  ///< where the pointer is, in the world
    TouchArea* area = nullptr;   ///< the one that was pressed
    TouchArea* under = nullptr;  ///< the one that is under the pointer now
};

/// Implemented by components that want the touches of a TouchArea on their own object or below it. The nearest object
/// with a handler that takes the touch gets all of its events; every handler on that object does.
class ITouchHandler {
public:
    virtual ~ITouchHandler() = default;
    /// False lets an object further up have it.
    virtual bool TakesTouch(const TouchEvent&) { return true; }
    virtual void TouchDown(const TouchEvent&) {}
    /// Released, or lost: `under` differs from `area` then.
    virtual void TouchUp(const TouchEvent&) {}
    /// Released over the pressed area, without a drag.
    virtual void Tapped(const TouchEvent&) {}
};

/// For those that can be dragged. The drag goes to the nearest ancestor that has one, and ends the press.
class IDragHandler {
public:
    virtual ~IDragHandler() = default;
    /// A finger has come down on it, or on something below. True where that has stopped it: nothing else is meant then.
    virtual bool StopsUnder(const TouchEvent&) { return false; }
    virtual void DragBegan(const TouchEvent&) {}
    virtual void Dragged(const TouchEvent&) {}
    virtual void DragEnded(const TouchEvent&) {}
};

/// Where an object can be touched: its rectangle on a canvas, else its renderer's box or a size of its own. What is
/// drawn in front of others is touched first; one touch never goes to two.
class TouchArea : public Component {
public:
    static void Describe(ClassBuilder<TouchArea>& type);

    /// Not where what it shows is open.
    virtual bool Contains(Vec3 world) const;
    /// What is drawn there: its layer and order say what lies in front.
    virtual const Renderer* ShownBy() const { return Object().DrawRoles().renderer; }
    /// A size of its own, whatever is drawn.
    bool HasOwnSize() const { return !(size_ == Vec2{}); }
    void SetSize(const Vec2& size) { size_ = size; }
    /// Grows the area on every side.
    void SetMargin(const float& margin) { margin_ = margin; }
    /// Its rectangle in its own space.
    Rect LocalArea() const;

protected:
    void EnabledChanged(bool enabled) override;

private:
    friend class TouchSystem;
    Vec2 size_;
    float margin_ = 0;
};

/// Where a player sees this object, in the world: its rectangle on a canvas, else its touch area, else all that is
/// drawn there and below. None when there is nothing to see.
std::optional<Rect> AreaOf(const SceneObject& object);

/// Finds what is touched and tells it. Runs at the start of the frame pass, before the components.
class TouchSystem {
public:
    /// Pixels that a finger may move before it drags.
    int DragThreshold() const { return dragThreshold_; }
    void SetDragThreshold(int pixels) { dragThreshold_ = pixels; }

    /// While anybody blocks it, nothing new is touched.
    void Block() { ++blocks_; }
    void Unblock() { --blocks_; }
    bool IsBlocked() const { return blocks_ > 0; }

    /// Asked about what a finger meets, as long as the delegate's owner lives; its "no" means that nothing is touched.
    /// There is one gate: whoever shuts it replaces the former one, an empty delegate opens it.
    using Gate = Delegate<bool(const SceneObject& touched)>;
    void SetGate(Gate gate) { gate_ = std::move(gate); }
    bool IsOpenFor(const SceneObject& touched) const { return !gate_.IsAlive() || gate_(touched); }

    /// The area in front there, or none.
    TouchArea* FindUnder(Vec2 pixel) const;

    /// Within which a finger that comes down again is the second half of a double tap. Those who collect one present
    /// after the other are hardly slower.
    static constexpr float SecondsOfADoubleTap = 0.3f;
    /// That one is meant for what the first half met: what has come there since isn't tapped.
    bool IsMeantFor(const TouchArea* area, Vec2 pixel) const;
    void Update(const Input& input);

private:
    friend class TouchArea;
    struct Touch {
        int id;
        Ref<TouchArea> area;
        Ref<SceneObject> taker;
        Ref<SceneObject> dragged;
    };
    void Begin(const Pointer& pointer);
    void Continue(Touch& touch, const Pointer& pointer);
    static TouchEvent MakeEvent(const Touch& touch, const Pointer& pointer, TouchArea* under);

    std::vector<TouchArea*> areas_;
    std::vector<Touch> touches_;
    struct {
        Ref<TouchArea> area;
        Vec2 pixel;
        double pressedAt = -1;  ///< in real seconds
    } lastTap_;
    Gate gate_;
    int dragThreshold_ = 10;
    int blocks_ = 0;
};

}  // namespace engine
