#include "client/features/community/panel/older_bars.h"

namespace KestrowLib::UI::Friends {

void OlderBar::Describe(engine::ClassBuilder<OlderBar>& type) { type.Base<Button>(); }

void OlderBarList::Describe(engine::ClassBuilder<OlderBarList>& type) { type.Base<TabContent>(); }

void OlderBarList::FindRegion(const char* name) {
    scrollRegion_ = GetChildWidget<ScrollRegion>(name);
    const auto unselect = [this](ScrollRegion&, engine::Vec2) { BarUnselected(); };
    if (scrollRegion_) scrollRegion_->OnDrag += ScrollRegion::Callbacks::Callback(*this, unselect);
}

OlderBar* OlderBarList::AddBar(const engine::SceneObject* original, const char* name) {
    engine::SceneObject* const content = scrollRegion_ ? GetChildSceneObject("Content", *scrollRegion_) : nullptr;
    if (!content || !original) return nullptr;
    engine::SceneObject* const next = bars_.empty() ? nullptr : bars_.back()->GetChildSceneObject("NextPosition");
    engine::SceneObject& object = InstantiateObject(*original, next ? next : content);
    object.SetParent(content);
    object.Transform().SetLocalScale({1, 1, 1});
    object.SetName(std::string(name) + "0" + std::to_string(bars_.size()));
    auto& bar = *object.Get<OlderBar>();
    bar.OnTouched += Button::Callback(
        *this, [this, &bar](Button&) { selectedBar_.Get() == &bar ? BarUnselected() : BarSelected(bar); });
    bars_.emplace_back(&bar);
    return &bar;
}

void OlderBarList::BarSelected(OlderBar& bar) {
    BarUnselected();
    selectedBar_ = &bar;
    bar.Select();
}

void OlderBarList::BarUnselected() {
    if (selectedBar_) selectedBar_->Unselect();
    selectedBar_ = nullptr;
}

/// It begins at its top when it is seen again.
void OlderBarList::OnTabChangedCompleted(bool active) {
    TabContent::OnTabChangedCompleted(active);
    BarUnselected();
    if (!active && scrollRegion_) scrollRegion_->SetScrollPosition(1, UITypes::Axis2D::Y);
}

}  // namespace KestrowLib::UI::Friends
