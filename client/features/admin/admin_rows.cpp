/*
 * Builds panel rows from one template and lays out what each of them shows. AdminRows::Add
 * instantiates a row below the list; the With... calls then activate single controls, fill them
 * and return the row for chaining. Each of them ends in Fit, which reserves room from the right
 * and leaves the rest to the label. LateFrame fits again when the row's width has changed.
 */
#include "client/features/admin/admin_rows.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/screens/content/resources/redirector.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {
namespace {

constexpr const char* RowTemplate = "templates/admin/row";
constexpr float LeastHeight = 84, TextMargin = 36;
constexpr float SwitchWidth = 100, ControlShare = 0.5f, NarrowShare = 0.36f, ButtonWidth = 130, Gap = 14;
constexpr float TitleSize = 28;

const engine::Color SwitchOn = engine::Color::Hex(0x2FB574), SwitchOff = engine::Color::Hex(0xB5AAC9);

engine::RectTransform& RectOf(engine::Component& component) {
    return dynamic_cast<engine::RectTransform&>(component.Transform());
}

}  // namespace

void AdminRow::Describe(engine::ClassBuilder<AdminRow>& type) {
    type.Base<UIActor>()
        .Field("label", &AdminRow::label_)
        .Field("switch", &AdminRow::switch_)
        .Field("knob", &AdminRow::knob_)
        .Field("choice", &AdminRow::choice_)
        .Field("field", &AdminRow::field_)
        .Field("button", &AdminRow::button_)
        .Field("buttonText", &AdminRow::buttonText_);
}

void AdminRow::SetLabel(const std::string& text) {
    label_->SetText(text);
    Fit();
}

void AdminRow::SetPlain() {
    label_->Style().richText = false;
    Fit();
}

AdminRow& AdminRow::WithSwitch(bool isOn, engine::Delegate<void(bool)> onChanged) {
    switch_->Object().SetActive(true);
    switch_->OnClick.AddListener<&AdminRow::Flip>(this);
    onSwitched_ = std::move(onChanged);
    SetOn(isOn);
    Fit();
    return *this;
}

// Changes the look and isOn_ without calling onSwitched_, so code can set the switch without
// hearing an echo. Flip does the reporting, after the new state is in place.
void AdminRow::SetOn(bool isOn) {
    isOn_ = isOn;
    switch_->Object().Get<engine::SpriteRenderer>()->SetColor(isOn ? SwitchOn : SwitchOff);
    auto& knob = dynamic_cast<engine::RectTransform&>(knob_->Transform());
    knob.SetAnchoredPosition({isOn ? 20.f : -20.f, 0});
}

void AdminRow::Flip() {
    SetOn(!isOn_);
    onSwitched_(isOn_);
}

AdminRow& AdminRow::WithChoice(const std::vector<std::string>& options, int chosen) {
    choice_->Object().SetActive(true);
    choice_->SetOptions(options, chosen);
    Fit();
    return *this;
}

AdminRow& AdminRow::WithField(const std::string& text) {
    field_->Object().Parent()->SetActive(true);
    field_->SetText(text);
    Fit();
    return *this;
}

AdminRow& AdminRow::WithButton(const std::string& text, engine::Delegate<void()> onClick) {
    button_->Object().SetActive(true);
    buttonText_->SetText(text);
    button_->OnClick.AddListener(std::move(onClick));
    Fit();
    return *this;
}

/// The list gives it its width, and the phone turns.
void AdminRow::LateFrame() {
    const float width = RectOf(*this).LocalRect().width;
    // fittedWidth_ starts at 0, so the first real width also gets past this line. The list is
    // rebuilt below because a new width can break the label into more lines and make the row
    // higher.
    if (std::exchange(fittedWidth_, width) == width) return;
    Fit();
    if (auto* list = Object().Parent()->Get<Kestrow::SDK::UI::Layouts::LayoutGroup>()) list->Rebuild();
}

void AdminRow::Fit() {
    const auto isOn = [](const engine::SceneObject& object) { return object.IsActive(); };
    auto& row = RectOf(*this);
    const float width = row.LocalRect().width;
    float taken = 0;
    if (isOn(button_->Object())) taken += ButtonWidth + Gap;
    // Switch, choice and field are all placed from this value and not from taken, so a row has
    // room for just one of them beside its button.
    const float controls = taken;
    auto& field = *field_->Object().Parent();
    if (isOn(switch_->Object())) {
        RectOf(*switch_).SetAnchoredPosition({-controls - SwitchWidth / 2, 0});
        taken += SwitchWidth + Gap;
    }
    for (engine::SceneObject* control : {&choice_->Object(), &field}) {
        if (!isOn(*control)) continue;
        auto& rectangle = dynamic_cast<engine::RectTransform&>(control->Transform());
        // On a row 1000 wide without a button a choice gets 500, centred at -250. With a button,
        // controls is 130 + 14 = 144, so it gets 360, centred at -144 - 180 = -324, and taken ends
        // at 518.
        const float wide = width * (controls > 0 ? NarrowShare : ControlShare);
        rectangle.SetSize({wide, rectangle.Size().y});
        rectangle.SetAnchoredPosition({-controls - wide / 2, 0});
        taken += wide + Gap;
    }
    auto& label = RectOf(*label_);
    label.SetAnchoredPosition({-taken / 2, 0});
    label.SetSizeDelta({-taken, 0});
    // Measured after the label has its width, since line breaks depend on it. Text 40 high would
    // give 76 and is raised to 84; text 100 high gives 136.
    const float height = std::max(LeastHeight, label_->PreferredSize().y + TextMargin);
    row.SetSize({row.Size().x, height});
}

AdminRow& AdminRows::Add(const std::string& label) {
    const auto original = Redirector::LoadResource<engine::SceneObject>(RowTemplate);
    // The caller gets a reference, so there is no way to return without a row.
    if (!original) throw engine::EngineException(std::string("The template of rows is missing: ") + RowTemplate);
    AdminRow& row = *IOC::ActiveContainer::Instantiate(original.get(), list_.Get()).Get<AdminRow>();
    row.SetLabel(label);
    return row;
}

AdminRow& AdminRows::Title(const std::string& text) {
    AdminRow& row = Add("<b>" + text + "</b>");
    row.SetColor(engine::Color::Hex(0xFFC94A));
    return row;
}

void AdminRows::Clear() {
    // A copy is walked, because destroying a row changes the list's own children.
    const std::vector<std::shared_ptr<engine::SceneObject>> rows = list_->Children();
    for (const auto& row : rows) row->DestroyNow();
}

void AdminRows::Arrange() {
    if (auto* group = list_->Get<Kestrow::SDK::UI::Layouts::LayoutGroup>()) group->Rebuild();
}

}  // namespace KestrowLib
