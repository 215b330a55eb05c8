#include "client/screens/views/kit/dropdown.h"

#include <algorithm>

#include "client/screens/views/kit/button.h"
#include "engine/anim/tween_targets.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/render/canvas.h"
#include "engine/render/text_renderer.h"

namespace Kestrow::SDK::UI {
namespace {

using engine::RectTransform;
using engine::SceneObject;
using engine::Vec2;

/// Between the list and its owner, and at least between the list and the edges of the screen.
constexpr float Gap = 8, Margin = 24;
constexpr float ComingSeconds = 0.12f;

/// Nothing there hides the list, and it hides everything.
SceneObject& CanvasAround(SceneObject& object) {
    SceneObject* around = &object;
    while (around->Parent() && !around->Get<engine::Canvas>()) around = around->Parent();
    return *around;
}

RectTransform& RectangleOf(const SceneObject& object) { return dynamic_cast<RectTransform&>(object.Transform()); }

}  // namespace

// The choice

void Dropdown::Describe(engine::ClassBuilder<Dropdown>& type) {
    type.Base<UIActor>()
        .Field("label", &Dropdown::label_)
        .Field("list", &Dropdown::listTemplate_)
        .Field("options", &Dropdown::options_);
}

void Dropdown::OnAwake() {
    UIActor::OnAwake();
    Get<Button>()->OnClick.AddListener<&Dropdown::Show>(this);
    SetValue(value_);
}

void Dropdown::OnActiveChanged(bool active) {
    UIActor::OnActiveChanged(active);
    if (!active) Hide();
}

void Dropdown::SetOptions(std::vector<std::string> options, int value) {
    Hide();
    options_ = std::move(options);
    SetValue(value);
}

void Dropdown::AddOptions(const std::vector<std::string>& options) {
    std::vector<std::string> all = options_;
    all.insert(all.end(), options.begin(), options.end());
    SetOptions(std::move(all), value_);
}

void Dropdown::SetValue(int value) {
    value_ = options_.empty() ? -1 : std::clamp(value, 0, int(options_.size()) - 1);
    if (label_) label_->SetText(Text());
}

std::string Dropdown::Text() const { return value_ < 0 ? std::string() : options_[std::size_t(value_)]; }

void Dropdown::Show() {
    if (IsOpen() || options_.empty() || !IsActive()) return;
    SceneObject& sheet = engine::Application::Current().Scenes().Clone(*listTemplate_, &CanvasAround(Object()));
    list_ = sheet.Get<DropdownList>();
    list_->Open(*this);
}

void Dropdown::Hide() {
    if (const auto list = std::exchange(list_, {})) list->Object().Destroy();
}

void Dropdown::Choose(int value) {
    Hide();
    const int before = value_;
    SetValue(value);
    if (value_ != before) OnValueChanged.Invoke(value_);
}

// The list

void DropdownList::Describe(engine::ClassBuilder<DropdownList>& type) {
    type.Base<UIActor>()
        .Field("card", &DropdownList::card_)
        .Field("scrollView", &DropdownList::scrollView_)
        .Field("option", &DropdownList::option_);
}

void DropdownList::Open(Dropdown& owner) {
    owner_ = &owner;
    const RectTransform& card = RectangleOf(*card_);
    leastWidth_ = card.Size().x;
    border_ = card.Size().y - RectangleOf(scrollView_->Object()).Size().y;
    optionHeight_ = RectangleOf(*option_).Size().y;
    Place();
    scrollView_->Controller = this;
    scrollView_->RefreshData(0);
    const float chosen = scrollView_->GetScrollPositionForDataIndex(owner.Value(), ScrollViewItemPosition::Previous);
    scrollView_->SetScrollPosition(chosen - (scrollView_->ViewportSize() - optionHeight_) / 2);
    auto& group = card_->GetOrAdd<engine::CanvasGroup>();
    group.SetAlpha(0);
    engine::FadeTo(group, 1, ComingSeconds);
}

void DropdownList::OnActiveChanged(bool active) {
    UIActor::OnActiveChanged(active);
    auto& input = engine::Application::Current().Get<engine::Input>();
    const auto taker = engine::Delegate<bool()>::Of<&DropdownList::TakeBackKey>(this);
    active ? input.OnBack(taker) : input.RemoveOnBack(taker);
}

/// It follows its owner: the phone may be turned, or the page that the owner is on may still be coming in.
void DropdownList::LateFrame() {
    if (owner_) Place();
}

/// Below the owner, or above it where that leaves more room.
void DropdownList::Place() {
    const auto* const face = owner_->Transform().AsRect();
    if (!face) return;
    const engine::Rect owner =
        face->To(Transform()).TransformBounds({face->LocalRect().Center(), face->LocalRect().Size()}).Flat();
    const engine::Rect screen = RectangleOf(Object()).LocalRect();
    const float wanted = border_ + optionHeight_ * float(owner_->Options().size());
    const float below = owner.y - screen.y - Gap - Margin, above = screen.Max().y - owner.Max().y - Gap - Margin;
    const bool isBelow = below >= std::min(wanted, above);
    const Vec2 size{std::min(std::max(owner.width, leastWidth_), screen.width - 2 * Margin),
                    std::min(wanted, isBelow ? below : above)};
    const float sideways = std::max((screen.width - size.x) / 2 - Margin, 0.f), middle = screen.Center().x;
    RectTransform& card = RectangleOf(*card_);
    card.SetSize(size);
    card.SetLocalPosition({std::clamp(owner.Center().x, middle - sideways, middle + sideways),
                           isBelow ? owner.y - Gap - size.y / 2 : owner.Max().y + Gap + size.y / 2});
}

IScrollViewItem& DropdownList::GetViewItem(BaseScrollView& scrollView, int dataIndex, int) {
    auto& option = scrollView.GetViewItem(*option_->Get<DropdownOption>());
    option.Show(owner_->Options()[std::size_t(dataIndex)], dataIndex == owner_->Value());
    return option;
}

void DropdownList::Choose(int value) {
    if (owner_) owner_->Choose(value);
}

bool DropdownList::TakeBackKey() {
    if (owner_) owner_->Hide();
    return true;
}

/// Beside the card: nothing else hears of the tap.
void DropdownList::Tapped(const engine::TouchEvent& event) {
    if (event.area && &event.area->Object() == &Object()) TakeBackKey();
}

// An option

void DropdownOption::Describe(engine::ClassBuilder<DropdownOption>& type) {
    type.Base<ScrollViewItem>().Field("label", &DropdownOption::label_).Field("mark", &DropdownOption::mark_);
}

void DropdownOption::OnAwake() {
    ScrollViewItem::OnAwake();
    Get<Button>()->OnClick.AddListener<&DropdownOption::OnClick>(this);
}

void DropdownOption::Show(const std::string& text, bool isChosen) {
    label_->SetText(text);
    mark_->SetActive(isChosen);
}

}  // namespace Kestrow::SDK::UI
