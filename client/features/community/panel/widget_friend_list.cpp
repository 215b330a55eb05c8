#include "client/features/community/panel/widget_friend_list.h"

#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/screens/views/named_screens.h"
#include "engine/anim/tween_targets.h"
#include "engine/app/application.h"
#include "engine/render/canvas.h"

namespace KestrowLib::UI::Friends {
namespace {

constexpr float SlideSeconds = 0.314f;
constexpr const char* TabKey = "tab";

}  // namespace

void WidgetFriendList::Describe(engine::ClassBuilder<WidgetFriendList>& type) {
    type.Base<BaseUIView>()
        .Field("tabs", &WidgetFriendList::tabs_)
        .Field("contents", &WidgetFriendList::contents_)
        .Field("friendMenu", &WidgetFriendList::friendMenu_)
        .Field("matches", &WidgetFriendList::matches_)
        .Field("panel", &WidgetFriendList::panel_)
        .Field("dim", &WidgetFriendList::dim_)
        .Operation("close", &WidgetFriendList::Close);
}

void WidgetFriendList::ShowWidget(Tab tab) {
    IPopups::Current().Open({.popup = "WidgetFriendList", .data = {{TabKey, int(tab)}}, .unique = true});
}

void WidgetFriendList::OnAwake() {
    BaseUIView::OnAwake();
    SceneTravel::OnTravelStart.AddListener<&WidgetFriendList::Leave>(this);
}

void WidgetFriendList::Leave(const std::string&, const std::string&) {
    engine::Application::Current().Scenes().Unload(*Object().Scene());
}

void WidgetFriendList::OnInputOutOfView() {
    if (slide_.IsDone()) Close();
}

engine::Task<> WidgetFriendList::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    const auto data = parameters.Get<engine::Table>(Kestrow::SDK::Views::NamedScreens::DATA_KEY);
    const int tab = int(data[TabKey].ToInt64());
    tabs_->OnChosen.AddListener<&WidgetFriendList::ShowTab>(this);
    friendMenu_->OnLeft.AddListener<&WidgetFriendList::Close>(this);
    matches_->OnLeft.AddListener<&WidgetFriendList::Close>(this);
    tabs_->Choose(tab);
    ShowTab(tab);
    return engine::Task<>::Done();
}

void WidgetFriendList::ShowTab(int tab) {
    for (std::size_t i = 0; i < contents_.size(); ++i) contents_[i]->SetActive(int(i) == tab);
}

engine::Task<> WidgetFriendList::Slide(bool comes) {
    const float outside = -panel_->Size().x * 1.1f;
    if (comes) panel_->SetAnchoredPosition({outside, 0});
    if (comes) dim_->SetAlpha(0);
    engine::FadeTo(*dim_, comes ? 1 : 0, SlideSeconds);
    slide_ = engine::MoveAnchoredTo(*panel_, {comes ? 0 : outside, 0}, SlideSeconds)
                 .SetEase(comes ? engine::Ease::OutCubic : engine::Ease::InCubic)
                 .Done();
    return slide_;
}

}  // namespace KestrowLib::UI::Friends
