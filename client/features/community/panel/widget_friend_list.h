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
    /// Not while it slides: the second half of a double tap would close it.
    void OnInputOutOfView() override;

protected:
    void OnAwake() override;

private:
    engine::Task<> Slide(bool comes);
    void ShowTab(int tab);
    void Close() { Quit(); }
    /// At once, or it would cover the way to the next scene.
    void Leave(const std::string& from, const std::string& to);

    engine::Ref<TandrelRudivirod::Presentation::ChoiceRow> tabs_;
    std::vector<engine::Ref<engine::SceneObject>> contents_;
    engine::Ref<WidgetFriendMenu> friendMenu_;
    engine::Ref<MatchListWidget> matches_;
    engine::Ref<engine::RectTransform> panel_;
    engine::Ref<engine::CanvasGroup> dim_;
    engine::Task<> slide_ = engine::Task<>::Done();
};

}  // namespace KestrowLib::UI::Friends
