#pragma once

#include "client/screens/legacy_ui/controls/tab_widget.h"
#include "client/screens/legacy_ui/lists/scroll_region.h"

namespace KestrowLib::UI::Friends {

/// A row in a tab of older screens. It has another colour while it is the chosen one. The next one begins at its child
/// "NextPosition".
class OlderBar : public Button {
public:
    static void Describe(engine::ClassBuilder<OlderBar>& type);

    virtual void Select() {}
    virtual void Unselect() {}
};

/// The tab, with a list that scrolls. One bar can be chosen by a tap, until the next tap, or until the list moves or
/// goes.
class OlderBarList : public TabContent {
public:
    static void Describe(engine::ClassBuilder<OlderBarList>& type);

    const std::vector<engine::Ref<OlderBar>>& Bars() const { return bars_; }
    OlderBar* SelectedBar() const { return selectedBar_.Get(); }

    virtual void BarSelected(OlderBar& bar);
    virtual void BarUnselected();
    void OnHideWidget() { BarUnselected(); }
    void OnTabChangedCompleted(bool active) override;

protected:
    void FindRegion(const char* name);
    /// Below those that there are. None without a list or an original.
    OlderBar* AddBar(const engine::SceneObject* original, const char* name);

private:
    engine::Ref<ScrollRegion> scrollRegion_;
    std::vector<engine::Ref<OlderBar>> bars_;
    engine::Ref<OlderBar> selectedBar_;
};

}  // namespace KestrowLib::UI::Friends
