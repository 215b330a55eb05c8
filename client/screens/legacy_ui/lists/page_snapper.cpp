/*
 * Divides a ScrollRegion into pages and links them to tabs. PageSnapper listens to the region's
 * events and keeps the scroll position of each page in positions_; MoveTo goes to one of them, and
 * when the region moves, the nearest page is reported through OnScreenChanged. The first event of
 * a drag records where it began, and its end decides between a swipe and a snap to the nearest
 * page. PopupTabs makes the tab buttons call MoveTo, which raises OnTabChanged before it scrolls,
 * and there the arrow and the colours follow.
 */
#include "client/screens/legacy_ui/lists/page_snapper.h"

#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using engine::Vec2;
using UI::ScrollRegion;

namespace {

/// Drags of more frames are no swipes; where the shortest way is one, they have to be quicker.
constexpr std::uint64_t SwipeFrames = 30, QuickSwipeFrames = 15;

struct TabColors {
    engine::Color face, text;
};
constexpr TabColors ChosenTab{{27 / 255.f, 48 / 255.f, 115 / 255.f, 1}, {1, 172 / 255.f, 0, 1}};
constexpr TabColors OtherTab{{36 / 255.f, 64 / 255.f, 145 / 255.f, 1}, {74 / 255.f, 100 / 255.f, 158 / 255.f, 1}};

}  // namespace

void PageSnapper::Describe(engine::ClassBuilder<PageSnapper>& type) {
    type.Base<Component>()
        .Field("startingScreen", &PageSnapper::StartingScreen)
        .Field("swipeThreshold", &PageSnapper::SwipeThreshold)
        .Field("swipeUsesCachedNeighbour", &PageSnapper::SwipeUsesCachedNeighbour)
        .Field("autoSnap", &PageSnapper::AutoSnap)
        .Field("snapOnDrag", &PageSnapper::SnapOnDrag)
        .Field("moveToSelectedScreenWhenStopped", &PageSnapper::MoveToSelectedScreenWhenStopped)
        .Field("refreshPositionsOnMove", &PageSnapper::RefreshPositionsOnMove)
        .Field("tabs", &PageSnapper::Tabs);
}

void PageSnapper::FirstFrame() {
    // Skipped when someone has called Reload already, as another one would jump back to
    // StartingScreen.
    if (positions_.empty()) Reload();
}

void PageSnapper::FollowRegion() {
    region_ = Object().Get<ScrollRegion>();
    if (!region_) return;
    region_->OnDrag += ScrollRegion::Callbacks::Callback::Of<&PageSnapper::OnDrag>(this);
    region_->OnEndDrag += ScrollRegion::Callbacks::Callback::Of<&PageSnapper::OnEndDrag>(this);
    region_->OnEndMove += decltype(region_->OnEndMove)::Callback::Of<&PageSnapper::OnEndMove>(this);
    region_->OnPositionChanged += ScrollRegion::Callbacks::Callback::Of<&PageSnapper::OnPositionChanged>(this);
}

void PageSnapper::Reload() {
    // Only while there is no region, or each Reload would add the handlers once more.
    if (!region_) FollowRegion();
    UpdatePositions();
    if (Screens() > 0) MoveTo(StartingScreen, false);
}

int PageSnapper::Screens() const {
    // More than 0 also proves that region and content exist; the other methods rely on that before
    // they use them.
    return region_ && region_->ContentRect() ? region_->ContentRect()->ChildCount() : 0;
}

void PageSnapper::UpdatePositions() {
    positions_.clear();
    if (Screens() == 0) return;
    region_->UpdateBounds();
    // The size for which these positions hold; MoveTo compares it to see whether they are out of
    // date.
    contentSize_ = region_->GetContentRectBounds().size;
    const auto& pages = region_->ContentRect()->Object().Children();
    for (const auto& page : pages)
        positions_.push_back(region_->PositionOf(page->Transform(), pages.front()->Transform()));
}

int PageSnapper::CurrentScreen() const {
    if (positions_.empty()) return 0;
    const Vec2 now = region_->ClearAxis(region_->ScrollPosition());
    const auto distance = [now](Vec2 page) { return (page - now).Length(); };
    // The nearest page wins, and the first of two equally near ones. With pages at 0, 0.5 and 1
    // and the region at 0.7, the distances are 0.7, 0.2 and 0.3, so the answer is 1.
    return int(std::ranges::min_element(positions_, {}, distance) - positions_.begin());
}

engine::Transform* PageSnapper::CurrentScreenTransform() const {
    const int screen = CurrentScreen();
    // The positions may be older than the children, so the number is checked against the present
    // count.
    return screen < Screens() ? &region_->ContentRect()->Object().Children()[std::size_t(screen)]->Transform()
                              : nullptr;
}

void PageSnapper::MoveTo(int screen, bool animate) {
    // Tabs are clamped by their own count, as it may differ from the number of pages, and an empty
    // entry is passed over. This happens even when there are no pages yet.
    if (!Tabs.empty())
        if (const auto& tab = Tabs[std::size_t(std::clamp(screen, 0, int(Tabs.size()) - 1))]) OnTabChanged(*tab, Tabs);
    const bool hasOtherPages = int(positions_.size()) != Screens();  // whoever shows the tab may have made one
    if (hasOtherPages || (RefreshPositionsOnMove && region_ && !(region_->GetContentRectBounds().size == contentSize_)))
        UpdatePositions();
    if (Screens() == 0) return;
    // Callers may ask for a page beyond the ends: with 4 pages, 3 + 1 stays at 3, and -1 becomes
    // 0.
    currentScreen_ = std::clamp(screen, 0, Screens() - 1);
    const Vec2 position = positions_[std::size_t(currentScreen_)];
    if (animate) return region_->MoveTo(position);
    // A jump sets the axes one by one and leaves out the one that the mode doesn't scroll; Free
    // sets both.
    if (region_->Mode != ScrollRegion::ScrollDirection::Vertical)
        region_->SetScrollPosition(position.x, ScrollRegion::Axis2D::X);
    if (region_->Mode != ScrollRegion::ScrollDirection::Horizontal)
        region_->SetScrollPosition(position.y, ScrollRegion::Axis2D::Y);
}

void PageSnapper::Turn(int steps) {
    // currentScreen_ is the last target, CurrentScreen() the page nearest now. Two quick turns
    // from page 0 lead to page 2 with the former, while with the latter both may aim at page 1.
    MoveTo((SwipeUsesCachedNeighbour ? currentScreen_ : CurrentScreen()) + steps, true);
}

void PageSnapper::OnDrag(ScrollRegion& region, Vec2) {
    // Only the first event of a drag records its start; later ones would shorten the measured way.
    if (std::exchange(isDragging_, true)) return;
    startPosition_ = region.ContentRect()->LocalPosition();
    startScreen_ = CurrentScreen();
    dragBeganIn_ = engine::Application::Current().Clock().Frame();
}

void PageSnapper::OnEndDrag(ScrollRegion& region, Vec2) {
    // Without SnapOnDrag the flag stays set, so that OnEndMove can still snap once the region has
    // come to rest.
    if (!isDragging_ || !SnapOnDrag) return;
    isDragging_ = false;
    if (region.Mode == ScrollRegion::ScrollDirection::Free) return;
    // Start minus present: content pulled left from x 0 to -120 gives 120, and content pushed up
    // gives a negative y. Both mean forward.
    const Vec2 way = region.ClearAxis(startPosition_ - region.ContentRect()->LocalPosition());
    const std::uint64_t frames = engine::Application::Current().Clock().Frame() - dragBeganIn_;
    if (frames <= (SwipeThreshold < 1 ? QuickSwipeFrames : SwipeFrames) && way.Length() > SwipeThreshold) {
        // From the page where the finger began: a long swipe has reached the next one already.
        const bool isForward = way.x > 0 || way.y < 0;
        const int next = (SwipeUsesCachedNeighbour ? currentScreen_ : startScreen_) + (isForward ? 1 : -1);
        MoveTo(next, true);
    } else if (AutoSnap) {
        MoveTo(CurrentScreen(), true);
    }
}

void PageSnapper::OnEndMove(ScrollRegion&) {
    // Taking the flag back allows one snap per drag; the move begun below can't set off another
    // when it ends.
    if (!MoveToSelectedScreenWhenStopped || !std::exchange(isDragging_, false)) return;
    MoveTo(CurrentScreen(), true);
}

void PageSnapper::OnPositionChanged(ScrollRegion& region, Vec2 position) {
    UpdatePagination(CurrentScreen());
    OnScrollPositionChanged(region, position);
}

void PageSnapper::UpdatePagination(int page) {
    // CurrentScreen answers 0 without positions too, so this test keeps the lines below from
    // reading an empty list.
    if (page < 0 || page >= int(positions_.size())) return;
    const Vec2 way = positions_[std::size_t(page)] - region_->ClearAxis(region_->ScrollPosition());
    // The first page of a column is the highest: its position is 1.
    const float toIt = region_->Mode == ScrollRegion::ScrollDirection::Vertical     ? -way.y
                       : region_->Mode == ScrollRegion::ScrollDirection::Horizontal ? way.x
                                                                                    : (way.x + way.y) / 2;
    // In a column with the first page at 1 and the region at 0.9, way.y is 0.1 and toIt -0.1, so
    // 0.1 is reported. Pulled beyond an end, the value stays at the first or last page.
    OnScreenChanged(*this, page, std::clamp(float(page) - toIt, 0.f, float(Screens() - 1)));
}

void PopupTabs::Describe(engine::ClassBuilder<PopupTabs>& type) {
    type.Base<Popup>().Field("body", &PopupTabs::body_).Field("tabsArrow", &PopupTabs::tabsArrow_);
}

void PopupTabs::OnAwake() {
    Popup::OnAwake();
    // A body or arrow set through the fields is kept; the child names only fill the gaps.
    if (!body_) body_ = GetChildWidget<PageSnapper>("Body");
    if (!tabsArrow_) tabsArrow_ = GetChildSprite("Arrow");
    const engine::Ref snapper = body_;
    if (!snapper) return;
    for (std::size_t i = 0; i < snapper->Tabs.size(); ++i) {
        auto* button = snapper->Tabs[i] ? snapper->Tabs[i]->Get<Button>() : nullptr;
        if (!button) continue;
        // Tab i opens page i, so the tabs have to be in the order of the pages. The callback holds
        // its own Ref and tests it, as the button may outlive the snapper.
        button->OnTouched = Button::Callback::Free([snapper, i](Button&) {
            if (snapper) snapper->MoveTo(int(i), true);
        });
    }
    // Follows the snapper and not the buttons, so the tabs also change after a swipe.
    snapper->OnTabChanged += decltype(snapper->OnTabChanged)::Callback::Of<&PopupTabs::OnTabsChanged>(this);
}

void PopupTabs::OnTabsChanged(engine::SceneObject& newTab, const PageSnapper::SceneObjects& tabs) {
    constexpr float Seconds = 0.8f;
    if (tabsArrow_) {
        auto& arrow = tabsArrow_->Object().GetOrAdd<Node>();
        // Only x comes from the tab; the arrow keeps its height.
        const Vec2 place{newTab.Transform().LocalPosition().x, arrow.Transform().LocalPosition().y};
        // A move still under way would go on pulling the arrow towards the former tab.
        arrow.StopAllActions();
        arrow.RunAction(NodeActionMoveTo::Create(Seconds, place, false, Interpolator::Elastic07OutInst));
    }
    for (const auto& tab : tabs) {
        if (!tab) continue;
        const TabColors& colors = tab == &newTab ? ChosenTab : OtherTab;
        if (auto* face = tab->Get<engine::SpriteRenderer>()) face->SetColor(colors.face);
        if (auto* label = GetChildLabel("Label", *tab)) label->SetColor(colors.text);
    }
}

}  // namespace KestrowLib
