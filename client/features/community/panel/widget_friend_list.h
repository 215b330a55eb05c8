#pragma once

#include "client/features/community/friends/widget_friend_menu.h"
#include "client/features/community/panel/match_list_widget.h"
#include "client/screens/views/base_ui_view.h"
#include "client/shell/choice_row.h"

namespace KestrowLib::UI::Friends {

/// The friends panel: friends, past matches and requests, behind tabs. It slides in from the left, over whatever is on,
/// and makes room when one of them leads to another screen.
///   WidgetFriendList::ShowWidget(WidgetFriendList::Tab::Requests);
class WidgetFriendList : public Kestrow::SDK::Views::BaseUIView {
public:
    enum class Tab { Friends, Matches, Requests };
    static void Describe(engine::ClassBuilder<WidgetFriendList>& type);

    /// Not twice.
    static void ShowWidget(Tab tab);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;
    engine::Task<> ExecuteIntroAnimation() override { return Slide(true); }
    engine::Task<> ExecuteOutroAnimation() override { return Slide(false); }

private:
    engine::Task<> Slide(bool comes);
    void ShowTab(int tab);
    void Close() { Quit(); }

    engine::Ref<TandrelRudivirod::Presentation::ChoiceRow> tabs_;
    std::vector<engine::Ref<engine::SceneObject>> contents_;
    engine::Ref<WidgetFriendMenu> friendMenu_;
    engine::Ref<MatchListWidget> matches_;
    engine::Ref<engine::RectTransform> panel_;
    engine::Ref<engine::CanvasGroup> dim_;
};

}  // namespace KestrowLib::UI::Friends
