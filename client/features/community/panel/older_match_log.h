#pragma once

#include "client/features/community/friends/match_log.h"
#include "client/screens/legacy_ui/controls/tab_widget.h"
#include "client/screens/legacy_ui/lists/scroll_region.h"

namespace KestrowLib::UI::Friends {

/// A past match in the log of older screens. Children that it knows: "TitleBar", "LabelTitle", "LabelPriceAmount",
/// "GridPrice", "SpriteGameIcon" and "SpriteVersus".
class WidgetMatchLogBar : public Button {
public:
    static void Describe(engine::ClassBuilder<WidgetMatchLogBar>& type);

    void Init(const Model::Match::Game& match);
    const Model::Match::Game& GameInfo() const { return match_; }
    bool IsLocalPlayerWinner() const;

    void Select() { Tint(selectedColors_); }
    void Unselect() { Tint(IsLocalPlayerWinner() ? winColors_ : lossColors_); }

private:
    /// The title's colour, and the bar's.
    void Tint(const std::vector<engine::Color>& colors);

    engine::Color winColor_, lossColor_;  ///< of the title's text
    std::vector<engine::Color> selectedColors_, winColors_, lossColors_;
    Model::Match::Game match_;
};

/// The log itself: a tab with the list "ScrollMatchLog", for screens that have matches to show:
///   tab->UpdateMatches(MatchLog::Get().MatchList());
/// One of them can be chosen by a tap, until the next tap, or until the list moves or goes.
class ContentMatchLog : public TabContent {
public:
    static void Describe(engine::ClassBuilder<ContentMatchLog>& type);

    /// Below those that it has.
    void UpdateMatches(const std::vector<Model::Match::Game>& matches);
    const std::vector<engine::Ref<WidgetMatchLogBar>>& MatchBars() const { return matchBars_; }
    WidgetMatchLogBar* SelectedBar() const { return selectedBar_.Get(); }

    void BarSelected(WidgetMatchLogBar& bar);
    void BarUnselected();
    void OnHideWidget() { BarUnselected(); }
    void OnTabChangedCompleted(bool active) override;

protected:
    void OnAwake() override;

private:
    WidgetMatchLogBar& InstantiateMatchBar();

    std::shared_ptr<engine::SceneObject> templateMatchLogBarWidget_;
    engine::Ref<ScrollRegion> scrollRegion_;
    std::vector<engine::Ref<WidgetMatchLogBar>> matchBars_;
    engine::Ref<WidgetMatchLogBar> selectedBar_;
};

}  // namespace KestrowLib::UI::Friends
