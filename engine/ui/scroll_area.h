#pragma once

#include <vector>

#include "engine/base/delegate.h"
#include "engine/input/touch.h"
#include "engine/scene/rect_transform.h"

namespace engine {

/// Moves its content under the finger. What lies outside of its own rectangle is hidden by a Mask beside it. Needs a
/// TouchArea; what can be touched in the content keeps its taps, and a drag ends them. A touch also stops it, and means
/// nothing else while it runs too fast to aim.
///
/// Positions are canvas units from the content's left and upper edge to those of the area. Beyond the ends the content
/// follows the finger more and more slowly, and springs back.
class ScrollArea : public Component, public IDragHandler {
public:
    static void Describe(ClassBuilder<ScrollArea>& type);

    void SetContent(RectTransform& content) { content_ = &content; }
    RectTransform* Content() const { return content_.Get(); }

    Vec2 Position() const;
    /// A finger that drags it goes on from there.
    void SetPosition(const Vec2& position);
    /// How far it can be scrolled: 0 for a content that fits.
    Vec2 Range() const;
    /// x is 0 on the left, y is 1 at the top. Below 0 and above 1 while it is pulled over an end.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(const Vec2& position);

    /// Canvas units a second.
    const Vec2& Velocity() const { return velocity_; }
    void SetVelocity(const Vec2& velocity) { velocity_ = velocity; }
    bool IsDragged() const { return pointer_ >= 0; }
    /// Below this velocity fingers still hit what they aim at.
    static constexpr float SlowEnoughToAim = 150;

    // Switches.

    bool Horizontal = false;
    bool Vertical = true;
    bool Inertia = true;

    /// With the normalized position, at most once a frame, after everything else has moved.
    void OnChanged(Delegate<void(const Vec2&)> listener) { listeners_.push_back(std::move(listener)); }
    void RemoveChanged(const Delegate<void(const Vec2&)>& listener) { std::erase(listeners_, listener); }

    bool StopsUnder(const TouchEvent& event) override;
    void DragBegan(const TouchEvent& event) override;
    /// Only of the finger that began last; the end of any drag ends the following.
    void Dragged(const TouchEvent& event) override;
    void DragEnded(const TouchEvent& event) override;

protected:
    void Frame() override;
    void LateFrame() override;
    void EnabledChanged(bool enabled) override;

private:
    const Rect& View() const;
    void MoveBy(const Vec2& way);
    /// How far a position lies beyond the nearer end.
    Vec2 Excess(const Vec2& position) const;
    void MoveAlong(float Vec2::*axis, float seconds);

    Ref<RectTransform> content_;
    std::vector<Delegate<void(const Vec2&)>> listeners_;
    Vec2 velocity_, told_, last_;
    Vec2 dragStart_, dragPosition_;
    int pointer_ = -1;
    bool wasTold_ = false;
};

}  // namespace engine
