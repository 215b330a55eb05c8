/*
 * Brings a scroll region to rest on one of its pages, which are the children of its content, and
 * keeps a row of tabs in step. Positions are shares of the hidden length, so the current page is
 * the one whose position is nearest to the region's. Ended drags, ended movements and touched tabs
 * all lead to MoveTo, which tells the tabs and scrolls. Changes of position are passed on as a
 * page number with a fraction. The popup connects its tab buttons to the snapper and moves its
 * arrow and colours when the tab changes.
 */
#include "client/legacy_ui/lists/page_snapper.h"

#include "client/fx/actions/node_actions.h"
#include "client/legacy_ui/widgets/button.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using engine::Vec2;
using UI::ScrollRegion;

namespace {

/// Slower drags are no swipes.
constexpr double SwipeSeconds = 0.5;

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
        .Field("tabs", &PageSnapper::Tabs);
}

void PageSnapper::FirstFrame() {
    region_ = Object().Get<ScrollRegion>();
    if (!region_) return;
    region_->OnDrag += ScrollRegion::Callbacks::Callback::Of<&PageSnapper::OnDrag>(this);
    region_->OnEndDrag += ScrollRegion::Callbacks::Callback::Of<&PageSnapper::OnEndDrag>(this);
    region_->OnEndMove += decltype(region_->OnEndMove)::Callback::Of<&PageSnapper::OnEndMove>(this);
    region_->OnPositionChanged += ScrollRegion::Callbacks::Callback::Of<&PageSnapper::OnPositionChanged>(this);
    Reload();
}

void PageSnapper::Reload() {
    // MoveTo works out the page's position from these bounds, so they are renewed first.
    if (region_) region_->UpdateBounds();
    MoveTo(StartingScreen, false);
}

int PageSnapper::Screens() const {
    return region_ && region_->ContentRect() ? region_->ContentRect()->ChildCount() : 0;
}

/// Where the region stands when the page is in the middle of the view.
Vec2 PageSnapper::PositionOf(int screen) const {
    // Needs a region with content and a page that exists; callers make sure of that through
    // Screens().
    const engine::Bounds view = region_->GetViewRectBounds(), content = region_->GetContentRectBounds();
    const auto& page = *region_->ContentRect()->Object().Children()[std::size_t(screen)];
    const Vec2 hidden = (content.size - view.size).Xy();
    const Vec2 way = (page.Transform().Position() - content.Min() - view.size * 0.5f).Xy();
    // In a view 100 wide over content 300 wide, 200 are hidden. A page whose middle is 150 from
    // the left edge gives (150 - 50) / 200 = 0.5. An axis on which nothing is hidden gives 0.
    return region_->ClearAxis({hidden.x > 0 ? way.x / hidden.x : 0, hidden.y > 0 ? way.y / hidden.y : 0});
}

int PageSnapper::CurrentScreen() const {
    int nearest = 0;
    float least = 0;
    for (int i = 0; i < Screens(); ++i) {
        const float distance = (PositionOf(i) - region_->ClearAxis(region_->ScrollPosition())).Length();
        // The first page is taken in any case; after that only a nearer one wins, so of two
        // equally near pages the earlier stays.
        if (i > 0 && distance >= least) continue;
        nearest = i;
        least = distance;
    }
    return nearest;
}

void PageSnapper::MoveTo(int screen, bool animate) {
    // The tabs are told before pages are looked for, so they follow even while the region is
    // empty. The index is limited to the tabs by itself, as their number may differ from that of
    // the pages.
    if (!Tabs.empty())
        if (const auto& tab = Tabs[std::size_t(std::clamp(screen, 0, int(Tabs.size()) - 1))]) OnTabChanged(*tab, Tabs);
    if (Screens() == 0) return;
    currentScreen_ = std::clamp(screen, 0, Screens() - 1);
    const Vec2 position = PositionOf(currentScreen_);
    if (animate) return region_->MoveTo(position);
    // An axis is left alone only when the region scrolls solely along the other one.
    if (region_->Mode != ScrollRegion::ScrollDirection::Vertical)
        region_->SetScrollPosition(position.x, ScrollRegion::Axis2D::X);
    if (region_->Mode != ScrollRegion::ScrollDirection::Horizontal)
        region_->SetScrollPosition(position.y, ScrollRegion::Axis2D::Y);
}

void PageSnapper::Turn(int steps) {
    // The remembered page is already the target of a running movement, so two quick turns from
    // page 1 reach 3. Otherwise the count starts at the page now nearest.
    MoveTo((SwipeUsesCachedNeighbour ? currentScreen_ : CurrentScreen()) + steps, true);
}

void PageSnapper::OnDrag(ScrollRegion& region, Vec2) {
    // Only the first call of a drag notes place and time; the later ones would shorten the way and
    // the duration.
    if (std::exchange(isDragging_, true)) return;
    startPosition_ = region.ContentRect()->LocalPosition();
    dragBegan_ = engine::Application::Current().Clock().RealTime();
}

void PageSnapper::OnEndDrag(ScrollRegion& region, Vec2) {
    // Without SnapOnDrag the flag stays set, which lets OnEndMove snap once the region has come to
    // rest.
    if (!isDragging_ || !SnapOnDrag) return;
    isDragging_ = false;
    if (region.Mode == ScrollRegion::ScrollDirection::Free) return;
    // Content dragged from 0 to -80 gives 80 on x, which counts as forward.
    const Vec2 way = region.ClearAxis(startPosition_ - region.ContentRect()->LocalPosition());
    const bool isQuick = engine::Application::Current().Clock().RealTime() - dragBegan_ <= SwipeSeconds;
    if (isQuick && way.Length() > SwipeThreshold) {
        // From the page where the finger began: a long swipe may have reached the next one already.
        const bool isForward = way.x > 0 || way.y < 0;
        const int from = SwipeUsesCachedNeighbour ? currentScreen_ : CurrentScreen();
        // From page 2, a swipe that still leaves 2 nearest goes to 3; if 3 is nearest already, it
        // stays the target and 4 isn't reached.
        MoveTo(from == currentScreen_ ? from + (isForward ? 1 : -1) : from, true);
    } else if (AutoSnap) {
        MoveTo(CurrentScreen(), true);
    }
}

void PageSnapper::OnEndMove(ScrollRegion&) {
    // Only a movement that began with a drag snaps. Clearing the flag keeps the movement started
    // here from snapping again at its own end.
    if (!MoveToSelectedScreenWhenStopped || !std::exchange(isDragging_, false)) return;
    MoveTo(CurrentScreen(), true);
}

void PageSnapper::OnPositionChanged(ScrollRegion& region, Vec2 position) {
    if (Screens() == 0) return;
    const int screen = CurrentScreen();
    const Vec2 way = region.ClearAxis(position) - PositionOf(screen);
    const float pages = float(Screens() - 1);
    // Vertical shares shrink towards later pages, so the sign is turned.
    const float between = region.Mode == ScrollRegion::ScrollDirection::Vertical ? -way.y : way.x;
    // With three pages and a position of 0.6, page 1 at 0.5 is nearest, and 1 + 0.1 * 2 gives 1.2.
    // This takes the pages to be evenly spaced.
    OnScreenChanged(*this, screen, std::clamp(float(screen) + between * pages, 0.f, pages));
}

void PopupTabs::OnAwake() {
    Popup::OnAwake();
    const auto* body = GetChildSceneObject("Body");
    const engine::Ref snapper(body ? body->Get<PageSnapper>() : nullptr);
    if (!snapper) return;
    for (std::size_t i = 0; i < snapper->Tabs.size(); ++i) {
        auto* button = snapper->Tabs[i] ? snapper->Tabs[i]->Get<Button>() : nullptr;
        // A tab without a button is passed over but keeps its number, so tab i still opens page i.
        if (!button) continue;
        button->OnTouched = Button::Callback::Free([snapper, i](Button&) {
            // The button may outlive the snapper, so the reference is tested at each touch.
            if (snapper) snapper->MoveTo(int(i), true);
        });
    }
    snapper->OnTabChanged += decltype(snapper->OnTabChanged)::Callback::Of<&PopupTabs::OnTabsChanged>(this);
    tabsArrow_ = GetChildSprite("Arrow");
}

void PopupTabs::OnTabsChanged(engine::SceneObject& newTab, const PageSnapper::SceneObjects& tabs) {
    constexpr float Seconds = 0.8f;
    if (tabsArrow_) {
        auto& arrow = tabsArrow_->Object().GetOrAdd<Node>();
        const Vec2 place{newTab.Transform().LocalPosition().x, arrow.Transform().LocalPosition().y};
        // A move still running from an earlier change would pull the arrow elsewhere. The new one
        // follows the tab on x only and keeps the arrow's height.
        arrow.StopAllActions();
        arrow.RunAction(NodeActionMoveTo::Create(Seconds, place, false, Interpolator::Elastic07OutInst));
    }
    for (const auto& tab : tabs) {
        if (!tab) continue;
        // All tabs are coloured anew, since the one chosen before isn't remembered.
        const TabColors& colors = tab == &newTab ? ChosenTab : OtherTab;
        if (auto* face = tab->Get<engine::SpriteRenderer>()) face->SetColor(colors.face);
        if (auto* label = GetChildLabel("Label", *tab)) label->SetColor(colors.text);
    }
}

}  // namespace KestrowLib
