#pragma once

#include <vector>

#include "engine/base/delegate.h"
#include "engine/ui/scroll_area.h"

namespace engine {

/// Implemented by components on the panels of a ScrollSnap.
class ISnapPanel {
public:
    virtual ~ISnapPanel() = default;
    /// It has come into the middle, or left it.
    virtual void SnapChanged(bool isInMiddle) = 0;
};

/// Lets a row of panels rest with one of them in the middle. Lies beside a horizontal ScrollArea, whose content,
/// anchored to its left edge, holds the panels, all as wide as the first:
///   for (const Gift& gift : gifts) scenes.Clone(*template_, content);
///   snap_->Refresh();
/// A flick moves on by one. Only the panel in the middle can be touched if the panels have a CanvasGroup; a tap beside
/// it brings its neighbour.
class ScrollSnap : public Component, public ITouchHandler {
public:
    static void Describe(ClassBuilder<ScrollSnap>& type);

    /// The panels are others now: puts them into a row, stands on the first and tells everybody so.
    void Refresh();
    /// The one nearest to the middle; -1 without panels.
    int Panel() const { return panel_; }
    int Count() const { return int(panels_.size()); }
    void GoTo(int panel);
    void OnPanelChanged(Delegate<void(int panel)> listener) { listeners_.push_back(std::move(listener)); }

    void Tapped(const TouchEvent& event) override;

protected:
    void Frame() override;

private:
    void Arrange();
    void Follow(float position);
    void ChooseTarget(const ScrollArea& area);
    int Nearest(float position) const;
    void Tell(int panel);

    float spacing_ = 24;
    float sideScale_ = 0.86f;  ///< of the panels beside the middle one
    std::vector<Ref<SceneObject>> panels_;
    std::vector<Delegate<void(int)>> listeners_;
    float step_ = 0;         ///< from one panel to the next
    float arrangedFor_ = 0;  ///< width of the view
    float seen_ = -1;
    int panel_ = -1;
    int target_ = -1;  ///< on its way there
    int dragStart_ = -1;
};

}  // namespace engine
