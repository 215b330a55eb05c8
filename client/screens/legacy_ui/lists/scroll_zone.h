#pragma once

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// Follows a finger, and flies on when it is lifted. It moves nothing itself: whoever owns it hears of each step.
class ScrollZone : public Widget {
public:
    static void Describe(engine::ClassBuilder<ScrollZone>& type);

    engine::Delegate<void(ScrollZone&)> OnScrolled;

    // Its owner may replace these steps.

    engine::Delegate<bool(engine::Vec2 point)> OnContainsPoint;               ///< none: it is everywhere
    engine::Delegate<engine::Vec2(engine::Vec2 movement)> OnHandleMovemenet;  ///< how far a finger moves it
    engine::Delegate<engine::Vec2(engine::Vec2 speed)> OnHandleDrag;          ///< what is left of a fling
    engine::Delegate<bool(engine::Vec2 movement)> OnCanStartMovemenet;        ///< the finger really drags

    float DragSlowdown = 0.5f;  ///< of a fling, in each frame
    float MovementMultiplier = 1;
    bool StopIfOutOfBounds = false;
    bool ShouldLimitScroll = false;
    engine::Vec2 ScrollLimitsX, ScrollLimitsY;  ///< least and greatest
    engine::Vec2 ScrollLimitsSpringDistance;    ///< how far beyond them it gives
    float ScrollLimitsSpringForce = 0;

    engine::Vec2 ScrollPosition;
    engine::Vec2 Displacement() const { return displacement_; }
    engine::Vec2 DragSpeed() const { return speed_; }
    bool IsMoving() const { return !(displacement_ == engine::Vec2()); }
    bool IsDragging() const { return isDragging_; }
    void UnTouch() override;
    /// One step, after which it rests.
    void ForceDisplacemet(engine::Vec2 displacement);

    bool ContainsPoint(engine::Vec2 point) const override { return !OnContainsPoint || OnContainsPoint(point); }

protected:
    void OnAwake() override;
    void OnUpdate() override;
    void OnTouchBegan(const UITypes::InputData& data) override;
    void OnTouchMoved(const UITypes::InputData& data) override;
    void OnTouchEnded(const UITypes::InputData& data) override;

private:
    void LetGo();
    engine::Vec2 HandleMovement(engine::Vec2 movement) const;
    engine::Vec2 HandleDrag(engine::Vec2 speed) const;
    bool CanStartMovement(engine::Vec2 movement) const;
    engine::Vec2 Overshoot() const;
    void UpdateScroll();

    engine::Vec2 displacement_, speed_, lastTouch_;
    bool isDragging_ = false;
};

/// A button on something that scrolls: it is pressed only by a finger that rests, and a drag over it scrolls.
class ButtonScrollBar : public Button {
public:
    static void Describe(engine::ClassBuilder<ButtonScrollBar>& type);
    void UnTouch() override;

protected:
    void OnAwake() override;
    void OnUpdate() override;
    void OnTouchBegan(const UITypes::InputData& data) override;
    void OnTouchMoved(const UITypes::InputData& data) override;
    void OnTouchEnded(const UITypes::InputData& data) override;

private:
    bool HasMoved(engine::Vec2 finger) const;

    std::optional<UITypes::InputData> began_;  ///< of a press that waits
    float timePressed_ = 0;
};

}  // namespace KestrowLib
