#pragma once

#include "client/screens/legacy_ui/lists/scroll_region.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// Makes pages of a scroll region on the same object, one of each child of its content. A quick swipe turns one page, a
/// slow drag ends at the nearest one:
///   GetChild<PageSnapper>("Body")->MoveTo(2, true);
class PageSnapper : public engine::Component {
public:
    template <class... Arguments>
    using Callbacks = Kestrow::SDK::React::CallbackChain<Arguments...>;
    using SceneObjects = std::vector<engine::Ref<engine::SceneObject>>;

    static void Describe(engine::ClassBuilder<PageSnapper>& type);

    // How it turns. A template can set all of these.

    int StartingScreen = 0;
    float SwipeThreshold = 100;                    ///< how far a swipe goes at least
    bool SwipeUsesCachedNeighbour = false;         ///< starts from the page last turned to, not from the nearest one
    bool AutoSnap = true;                          ///< to the nearest page after a slow drag
    bool SnapOnDrag = true;                        ///< when the finger is lifted
    bool MoveToSelectedScreenWhenStopped = false;  ///< when a fling has come to rest
    bool RefreshPositionsOnMove = false;           ///< measures the pages anew when their content has another size
    SceneObjects Tabs;                             ///< one for each page

    Callbacks<engine::SceneObject&, const SceneObjects&> OnTabChanged;
    /// With the nearest page, and that less the way to it.
    Callbacks<PageSnapper&, int, float> OnScreenChanged;
    /// Passed on from the region.
    Callbacks<UI::ScrollRegion&, engine::Vec2> OnScrollPositionChanged;

    int Screens() const;
    /// The nearest one.
    int CurrentScreen() const;
    engine::Transform* CurrentScreenTransform() const;
    /// The one last turned to.
    int CurrentScreenCached() const { return currentScreen_; }
    /// After pages came or went.
    void Reload();
    void UpdatePositions();
    /// Stops at the first and the last page.
    void MoveTo(int screen, bool animate);
    void NextScreen() { Turn(1); }
    void PrevScreen() { Turn(-1); }
    void LeftScreen(int steps = 1, bool animate = true) { MoveTo(CurrentScreen() - steps, animate); }
    void RightScreen(int steps = 1, bool animate = true) { MoveTo(CurrentScreen() + steps, animate); }
    void UpdatePagination(int page);

protected:
    void FirstFrame() override;

private:
    void FollowRegion();
    void Turn(int steps);
    void OnDrag(UI::ScrollRegion& region, engine::Vec2 touch);
    void OnEndDrag(UI::ScrollRegion& region, engine::Vec2 touch);
    void OnEndMove(UI::ScrollRegion& region);
    void OnPositionChanged(UI::ScrollRegion& region, engine::Vec2 position);

    engine::Ref<UI::ScrollRegion> region_;
    std::vector<engine::Vec2> positions_;  ///< of the region, for each page
    engine::Vec3 contentSize_;             ///< as they were measured
    engine::Vec2 startPosition_;
    std::uint64_t dragBeganIn_ = 0;  ///< frame
    bool isDragging_ = false;
    int startScreen_ = 0;
    int currentScreen_ = 0;
};

/// A popup with pages: its child "Body" is a PageSnapper, whose tabs are buttons, each with a "Label". The child
/// "Arrow" points at the one that is open. A template may name others.
class PopupTabs : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupTabs>& type);

protected:
    void OnAwake() override;
    virtual void OnTabsChanged(engine::SceneObject& newTab, const PageSnapper::SceneObjects& tabs);

private:
    engine::Ref<PageSnapper> body_;
    engine::Ref<engine::SpriteRenderer> tabsArrow_;
};

}  // namespace KestrowLib
