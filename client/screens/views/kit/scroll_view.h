#pragma once

#include <functional>
#include <map>
#include <vector>

#include "client/base/core/react/event.h"
#include "client/screens/views/kit/scroll_line.h"
#include "client/screens/views/kit/scroll_view_config.h"
#include "client/screens/views/kit/ui_actor.h"
#include "engine/ui/scroll_area.h"

namespace Kestrow::SDK::UI {

class BaseScrollView;

/// A row of a BaseScrollView. Derive it as ScrollViewItem<Row>.
class IScrollViewItem : public UIActor {
public:
    static void Describe(engine::ClassBuilder<IScrollViewItem>& type);

    /// Rows that are alike serve each other's data.
    virtual const engine::Type& Type() const = 0;
    int ViewIndex = 0;  ///< its place in the list, which may hold the data several times
    int DataIndex = 0;
    bool Visible = false;

    /// The data that it shows have changed.
    virtual void Refresh() {}
    virtual void OnSpawned() {}
    virtual void OnRecycled() {}
};

template <class T>
class ScrollViewItem : public IScrollViewItem {
public:
    static void Describe(engine::ClassBuilder<ScrollViewItem>& type) { type.template Base<IScrollViewItem>(); }
    const engine::Type& Type() const override { return engine::TypeOf<T>(); }
};

/// Whoever has the data of a list.
class IScrollViewController {
public:
    virtual ~IScrollViewController() = default;
    virtual int Count(const BaseScrollView& scrollView) const = 0;
    /// Along the list, without the gap to the next one.
    virtual float Size(const BaseScrollView& scrollView, int dataIndex) const = 0;
    /// Filled: `auto& row = scrollView.GetViewItem<Row>(*template_); row.Show(data[dataIndex]); return row;`
    virtual IScrollViewItem& GetViewItem(BaseScrollView& scrollView, int dataIndex, int viewIndex) = 0;
};

/// A list of any length with a handful of rows: those that are seen. It lies on the object of a ScrollArea and asks its
/// controller for everything else:
///   list_->Controller = this;     // counts, measures and fills
///   list_->RefreshData(0);        // and again when the number or the sizes change
class BaseScrollView : public UIActor, public engine::IDragHandler {
public:
    static void Describe(engine::ClassBuilder<BaseScrollView>& type);

    using EasingFunction = Tweening::EasingFunction;
    using Completion = std::function<void()>;

    IScrollViewController* Controller = nullptr;
    float Spacing = 0;
    ScrollViewLoopingConfig LoopingConfig;
    ScrollViewSnappingConfig SnappingConfig;
    ScrollViewSwipeConfig SwipeConfig;

    React::Event<IScrollViewItem&> OnViewVisibilityChanged, OnViewWillRecycle;
    React::Event<BaseScrollView&, IScrollViewItem&> OnViewReused, OnViewCreated;
    /// With the normalized and the scroll position.
    React::Event<BaseScrollView&, const engine::Vec2&, float> OnScrolled;
    /// With the row, if it is there, its place and its data.
    React::Event<BaseScrollView&, IScrollViewItem*, int, int> OnSnapped;
    React::Event<BaseScrollView&, bool> OnStateChangedScrolling, OnStateChangedEasing;

    // The data.

    int Count() const { return Controller ? Controller->Count(*this) : 0; }
    /// From the start on, at a part of the way. Before the list is awake it waits, and begins at the start.
    void RefreshData(float normalizedScrollPosition);
    /// The rows show their data anew.
    void RefreshVisibleViewItems();
    /// One that is free, or a new one.
    IScrollViewItem& GetViewItem(const IScrollViewItem& original);
    template <class T>
    T& GetViewItem(const T& original) {
        return dynamic_cast<T&>(GetViewItem(static_cast<const IScrollViewItem&>(original)));
    }
    IScrollViewItem* GetViewItemAtDataIndex(int dataIndex) const;
    const std::vector<engine::Ref<IScrollViewItem>>& VisibleViewItems() const { return visible_; }
    void Clear();
    void ClearVisible();
    void ClearRecycled();

    // How it looks.

    /// Rows beyond the edges that are there already, in canvas units.
    void SetRegionOvershoot(float previous, float next);
    UI::ScrollbarVisibility ScrollbarVisibility() const { return scrollbarVisibility_; }

    // Where it is: canvas units from its start.

    float ScrollPosition() const { return scrollPosition_; }
    void SetScrollPosition(float position);
    float NormalizedScrollPosition() const;
    float ScrollSize() const { return Max(0, ContentSize() - ViewportSize()); }
    float ViewportSize() const;
    float GetScrollPositionForViewIndex(int viewIndex, ScrollViewItemPosition pivot) const {
        return line_.PositionOf(viewIndex, pivot);
    }
    float GetScrollPositionForDataIndex(int dataIndex, ScrollViewItemPosition pivot) const;
    int GetViewIndexAtPosition(float position) const { return line_.IndexAt(position); }
    /// The rows that are there.
    int FistScrollViewItemIndex() const { return range_.start; }
    int LastScrollViewItemIndex() const { return range_.end; }
    int FistDataIndex() const { return DataIndexOf(range_.start); }
    int LastDataIndex() const { return DataIndexOf(range_.end); }
    engine::Vec2 Velocity() const { return area_ ? area_->Velocity() : engine::Vec2(); }
    void SetVelocity(const engine::Vec2& velocity);
    float LinearVelocity() const;
    void SetLinearVelocity(float velocity);

    // Moves. The offsets say which place of the item, from 0 to 1, comes to which place of the viewport.

    void MoveToByTime(int dataIndex, float scrollOffset, float itemOffset, bool withSpacing, EasingFunction easing,
                      float easeTime, ScrollViewLoopDirection direction = ScrollViewLoopDirection::Nearest,
                      Completion onComplete = {});
    /// In parts of the way a second, until it is that near.
    void MoveToBySpeed(int dataIndex, float scrollOffset, float itemOffset, bool withSpacing, EasingFunction easing,
                       float easeSpeed, ScrollViewLoopDirection direction, float threshold, Completion onComplete = {});
    int LastMoveToDataIndex() const { return lastMoveToDataIndex_; }
    bool IsEasing() const { return isEasing_; }
    bool IsScrolling() const { return isScrolling_; }

    // Looping and snapping.

    bool Loop() const { return LoopingConfig.Enabled; }
    void SetLoop(bool loop);
    /// To the item at the watched place, or to one so many further.
    void Snap(int offset = 0);
    void SnapNext() { Snap(1); }
    void SnapPrevious() { Snap(-1); }

    void DragBegan(const engine::TouchEvent& event) override;
    void Dragged(const engine::TouchEvent& event) override;
    void DragEnded(const engine::TouchEvent& event) override;

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;
    void Frame() override;

private:
    struct Range {
        int start = 0, end = -1;
        bool operator==(const Range&) const = default;
    };
    static float Max(float a, float b) { return a > b ? a : b; }
    static constexpr float Near = 1e-4f;
    static bool IsNear(float a, float b) { return a - b <= Near && b - a <= Near; }

    float LeadingPadding() const { return vertical_ ? paddingTop_ : paddingLeft_; }
    float TrailingPadding() const { return vertical_ ? paddingBottom_ : paddingRight_; }
    float ClampScrollPosition(float position, ScrollViewItemPosition pivot) const;
    float ContentSize() const { return line_.End() + LeadingPadding() + TrailingPadding(); }

    void CalculateSizes(bool maintainPosition);
    void ResizeContent();
    void SyncScrollBars();
    int DataIndexOf(int viewIndex) const { return Count() > 0 ? viewIndex % Count() : viewIndex; }
    void PlaceArea(float position);
    void KeepPlace(float formerSize);
    void OnAreaChanged(const engine::Vec2& normalized);
    float WithinLoop(float position) const;
    void JumpWithinLoop();
    Range VisibleRange() const;
    void RefreshVisibleList(bool force);
    void AddItem(int viewIndex, bool atFront);
    void Place(IScrollViewItem& item);
    void Recycle(IScrollViewItem& item);
    void RecycleAll();

    /// Nothing when it is there already.
    bool PrepareMove(int dataIndex, float scrollOffset, float itemOffset, bool withSpacing,
                     ScrollViewLoopDirection direction, float& target);
    float LoopTarget(int dataIndex, float scrollOffset, float offset, ScrollViewLoopDirection direction) const;
    engine::Routine Ease(float target, EasingFunction easing, std::function<float(float)> progress,
                         Completion onComplete);
    void CompleteMove(float target, const Completion& onComplete);
    void CacheSnapIndex();
    void EndSnap();
    void SnapWhenSlow(const engine::Vec2& normalized);

    bool vertical_ = true;
    float paddingLeft_ = 0, paddingRight_ = 0, paddingTop_ = 0, paddingBottom_ = 0;
    float previousRegionOvershoot_ = 0, nextRegionOvershoot_ = 0;
    UI::ScrollbarVisibility scrollbarVisibility_ = UI::ScrollbarVisibility::IfNeeded;
    engine::Ref<engine::SceneObject> scrollbar_;

    engine::Ref<engine::ScrollArea> area_;
    engine::Ref<engine::RectTransform> content_;
    engine::Ref<engine::SceneObject> pool_;
    std::vector<engine::Ref<IScrollViewItem>> visible_, recycled_;
    Range range_;
    ScrollLine line_;
    float scrollPosition_ = 0;
    float lastViewportSize_ = 0;
    bool lastLoop_ = false;
    bool isAwake_ = false, isRefreshDue_ = false;
    bool isScrolling_ = false, isEasing_ = false;

    int lastMoveToDataIndex_ = 0;
    engine::RoutineHandle move_;

    float loopFirstPosition_ = 0, loopLastPosition_ = 0;
    int snapViewIndex_ = 0, snapDataIndex_ = 0;
    bool isSnapping_ = false, hadInertia_ = true;
    bool isSnapStarting_ = false;                      ///< the move that begins is that of the snap
    double flickTime_ = 0;                             ///< when the finger last moved as quickly as in one
    std::optional<std::pair<bool, bool>> beforeDrag_;  ///< snapping and looping
};

class ScrollView : public BaseScrollView {
public:
    static void Describe(engine::ClassBuilder<ScrollView>& type);
};

}  // namespace Kestrow::SDK::UI
