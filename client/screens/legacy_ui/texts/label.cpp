/*
 * Shows plain, counting and self-scaling texts through the TextRenderer beside each component. A
 * count begins in SetNextValue, which enables updates; OnUpdate then lets CountingNumber step and
 * hand its values to Show, until the count ends and updates are switched off again. ScaleableLabel
 * measures its room once and fits the font size after each change of text, while OutlineFont
 * writes its colours and width to the renderer again every frame.
 */
#include "client/screens/legacy_ui/texts/label.h"

#include <cmath>

#include "client/base/core/neighbours/i_locales.h"
#include "engine/app/application.h"
#include "engine/text/glyph_atlas.h"

namespace KestrowLib {

void Label::Describe(engine::ClassBuilder<Label>& type) { type.Base<Node>(); }

engine::Color Label::GetColor() const { return Mesh() ? Mesh()->Color() : engine::Color{0, 1, 1, 1}; }

void Label::SetColor(const engine::Color& color) {
    if (Mesh()) Mesh()->SetColor(color);
}

void Label::SetOutlineColor(const engine::Color& color) {
    if (Mesh()) Mesh()->Style().outlineColor = color;
}

void LabelAnimatedNumber::Describe(engine::ClassBuilder<LabelAnimatedNumber>& type) {
    type.Base<Label>()
        .Field("Duration", &LabelAnimatedNumber::Duration)
        .Field("Decimals", &LabelAnimatedNumber::Decimals);
}

void LabelAnimatedNumber::OnStart() {
    Label::OnStart();
    UpdateHandlers::RegisterUpdateCallback(*this);
    SetText(ILocales::Current().CI().Format(number_.Value(), "N0"));
}

void LabelAnimatedNumber::SetNextValue(std::int64_t number) {
    if (number_.SetNext(double(number))) SetEnabled(true);
}

void LabelAnimatedNumber::ForceValue(std::int64_t number) {
    number_.Force(double(number));
    SetText(ILocales::Current().CI().Format(number, "N0"));
    SetEnabled(false);
}

void LabelAnimatedNumber::OnUpdate() {
    Label::OnUpdate();
    const float delta = engine::Application::Current().Clock().Delta();
    if (number_.Step(Duration, delta, [this](double number) { Show(number); })) return;
    // Disabled before the listeners are told, so that one that calls SetNextValue from there keeps
    // its new count running.
    SetEnabled(false);
    OnNextValueFinished();
}

void LabelAnimatedNumber::Show(double number) {
    // The sign is dropped to keep the format valid: 2 and -2 both give "N2".
    const std::string text = ILocales::Current().CI().Format(number, "N" + std::to_string(std::abs(Decimals)));
    // Told when the formatted text differs, not at each step of the number, and before SetText, so
    // GetText still gives the old text to the listeners.
    if (Duration > 0 && text != GetText()) OnValueUpdated();
    SetText(text);
}

void ScaleableLabel::Describe(engine::ClassBuilder<ScaleableLabel>& type) {
    type.Base<Component>()
        .Field("LabelText", &ScaleableLabel::labelText_)
        .Field("InitialScaleIsMin", &ScaleableLabel::initialScaleIsMin_);
}

void ScaleableLabel::Created() {
    mesh_ = Get<engine::TextRenderer>();
    if (!mesh_) return;
    const std::string text = mesh_->Text();
    // The sample text stays just long enough to be measured, then the label gets its own back.
    if (!labelText_.empty()) mesh_->SetText(labelText_);
    room_ = mesh_->PreferredSize();
    mesh_->SetText(text);
    initialSize_ = mesh_->Style().size;
}

void ScaleableLabel::Frame() {
    if (!mesh_ || room_.x <= 0 || mesh_->Text() == oldText_) return;
    oldText_ = mesh_->Text();
    // Back to the first size before measuring, or each change would scale an already scaled text.
    mesh_->Style().size = initialSize_;
    const engine::Vec2 size = mesh_->PreferredSize();
    if (size.x <= 0 || size.y <= 0) return;
    // The tighter direction decides: a room of 200 x 40 and a text of 400 x 40 give min(0.5, 1),
    // so size 30 becomes 15.
    const float scale = std::min(room_.x / size.x, room_.y / size.y);
    // A text of 100 x 20 in that room would give 2, which initialScaleIsMin_ holds at 1.
    mesh_->Style().size = initialSize_ * (initialScaleIsMin_ ? std::min(scale, 1.f) : scale);
}

void OutlineFont::Describe(engine::ClassBuilder<OutlineFont>& type) {
    type.Base<Node>()
        .Field("fontColor", &OutlineFont::FontColor)
        .Field("outlineColor", &OutlineFont::OutlineColor)
        .Field("outlineLimit", &OutlineFont::OutlineLimit);
}

void OutlineFont::OnActiveChanged(bool enabled) {
    Node::OnActiveChanged(enabled);
    if (enabled) Apply();
}

void OutlineFont::Apply() {
    using engine::GlyphAtlas;
    auto* const mesh = Object().Get<engine::TextRenderer>();
    if (!mesh) return;
    mesh->SetColor(FontColor);
    mesh->Style().outlineColor = OutlineColor;
    // From the value at the edge to how far that lies from it.
    const float outwards = std::max(0.5f - OutlineLimit, 0.f) * 2 * GlyphAtlas::Spread / GlyphAtlas::GlyphSize;
    // The width is a share of the font size, so it follows a rescaled text; limits of 0.5 and more
    // give 0.
    mesh->Style().outlineWidth = outwards * mesh->Style().size;
}

void InteractableText::Describe(engine::ClassBuilder<InteractableText>& type) {
    type.Base<Component>().Field("onClick", &InteractableText::onClick_);
}

}  // namespace KestrowLib
